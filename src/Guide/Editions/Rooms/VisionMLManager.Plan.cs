using System.Numerics;

// By the floor plan: which room is the visitor in?
public sealed partial class VisionMLManager
{
    /// <summary>Whether there is one for the room under the visitor.</summary>
    private bool hasStory;

    /// <summary>How far apart they are on the floor.</summary>
    public static float DistanceXZ(Vector3 a, Vector3 b) => new Vector2(a.X - b.X, a.Z - b.Z).Length();

    /// <summary>Whether the point lies in the box or straight above or below it.</summary>
    public static bool PointWithinBoundsXZ(Vector3 point, Bounds bounds) => bounds.Contains(point with { Y = bounds.Centre.Y });

    /// <summary>Answers whether the room has a story that isn't the one chosen last, nor the one that is told.</summary>
    private bool FindRoom()
    {
        if (Global.arSetupManager.OrNull()?.arCamera is not { } camera) return false;
        if (waitingForCalibrationUntil > 0 && Clock.Time > waitingForCalibrationUntil)
        {
            roomTrackingLoadedID = "";
            waitingForCalibrationUntil = -1;
        }
        string room = RoomAt(camera.Node.Position);
        if (room != roomTrackingCandidateID)
        {
            roomTrackingCandidateID = room;
            hasStory = EntryOf(room) is { } entry && Find(entry.value) is not null;
            ShowRoom(room);
        }
        return room != roomTrackingLoadedID && hasStory && !IsBeingTold(room);
    }

    /// <summary>Neighbouring rooms may share a story.</summary>
    private bool IsBeingTold(string room) => Calibration.IsCalibrated() && EntryOf(room)?.value == Station?.stationID;

    /// <summary>The floor plan knows the hall by a name of its own.</summary>
    private kvStationID? EntryOf(string room)
    {
        string key = room == HallRoom ? HallEntry : room;
        foreach (var entry in stations)
            if (entry.key == key) return entry;
        return null;
    }

    /// <summary>Boxes overlap when the plan lies askew: the nearest middle decides.</summary>
    private string RoomAt(Vector3 place)
    {
        var (found, nearest) = ("", float.PositiveInfinity);
        foreach (var room in RoomTracking.rooms)
        {
            var bounds = room.WorldBounds;
            if (!PointWithinBoundsXZ(place, bounds)) continue;
            float distance = DistanceXZ(place, bounds.Centre);
            if (distance < nearest) (found, nearest) = (room.Node.Name, distance);
        }
        return found;
    }
}
