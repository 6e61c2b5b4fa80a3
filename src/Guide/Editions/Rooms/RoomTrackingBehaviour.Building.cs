/*
 * Sets up the floor plan in two stages. Build makes what the HouseFile gives: reference points,
 * signs and hallway markers, under the given root. OnStarted later reads the device's map on a
 * worker, adds an unseen box to rooms for each volume and raises HasRooms. Listeners read rooms
 * and GeoJson at that moment, so they have to subscribe before it; without a readable map the
 * event doesn't come.
 */
using System.Numerics;

namespace Lumavo.General;

// The rooms come from the map on the device, everything else from the edition's file about its house.
public sealed partial class RoomTrackingBehaviour
{
    private MapPoint origin;
    private string geoJson = "";

    /// <summary>The map from which the rooms were read; empty until then.</summary>
    internal string GeoJson => geoJson;

    /// <summary>The rooms are there.</summary>
    internal event Action? HasRooms;

    internal static RoomTrackingBehaviour Build(Node root, HouseFile house)
    {
        // Signs and markers hang below this node, so they stay hidden until ToggleSigns(true).
        var signs = root.Child("Signs");
        signs.Active = false;
        var plan = root.Add(new RoomTrackingBehaviour { origin = house.Origin, signsParent = signs });
        foreach (var spot in house.referencePoints)
        {
            var point = root.Child("Reference point " + spot.identifier);
            (point.LocalPosition, point.LocalAngles) = (HouseFile.At(spot.at), new(0, spot.heading, 0));
            point.Add(new SceneObjectRelationship { identifier = spot.identifier });
        }
        plan.HangSigns(root.Child("Sign maker").Add(new MavrenSignageManager()), house);
        return plan;
    }

    private void HangSigns(MavrenSignageManager maker, HouseFile house)
    {
        // Signs count from 1 and the list from 0, so sign 5 takes titles[4]. This has to come
        // before CreateSigns, which writes the titles into texts and node names.
        maker.titles[MavrenSignageManager.ExhibitionSign - 1] = house.exhibition;
        signs = maker.CreateSigns();
        for (int i = 0; i < signs.Count; i++)
        {
            // When two places bear the same number, the first one counts.
            if (house.signs.Find(place => place.number == i + 1) is { } place) Hang(signs[i], place);
            else
            {
                // A house needs only some of them.
                signs[i].Active = false;
                // It stays in the list too, so that index plus one remains the number of a sign.
                signs[i].SetParent(signsParent, keepWorldPose: false);
            }
        }
        foreach (var place in house.signs.Where(place => place.number < 1 || place.number > signs.Count))
            Log.Warning($"There is no sign {place.number}; they are numbered from 1 to {signs.Count}.");
        // Markers aren't entered in signs, so TranslateSigns passes them by, while ToggleSigns
        // still hides them with the rest.
        foreach (var marked in house.hallwayMarkers) Hang(SignTemplates.Hallway.Create(), marked);
    }

    private void Hang(Node sign, HouseFile.SignPlace place)
    {
        sign.SetParent(signsParent, keepWorldPose: false);
        (sign.LocalPosition, sign.LocalAngles) = (HouseFile.At(place.at), new(0, place.heading, 0));
    }

    protected override async void OnStarted()
    {
        if (Device.MapFile is not { } file)
        {
            Log.Warning("The device has no map, so the house has no rooms.");
            return;
        }
        try
        {
            var volumes = await Work.Run(() =>
            {
                geoJson = File.ReadAllText(file);
                // Read is lazy: without ToList the geometry would be worked out in the loop after
                // the await, not on the worker.
                return RoomVolumes.Read(geoJson, origin).ToList();
            }, Alive);
            var parent = Node.Child("Rooms");
            var box = Mesh.Box(Vector3.One);
            foreach (var volume in volumes) rooms.Add(AddRoom(parent, volume, box));
            HasRooms.Raise();
        }
        catch (Exception fault) when (fault is IOException or System.Text.Json.JsonException)
        {
            Log.Warning($"The map {file} can't be read, so the house has no rooms: {fault.Message}");
        }
    }

    private static MeshRenderer AddRoom(Node parent, RoomVolumes.Volume volume, Mesh box)
    {
        // The boxes of an angled room share its name, by which the small plan joins them again.
        // The mesh has sides of one, so the scale is the size in metres.
        var room = parent.Child(volume.Room);
        (room.LocalPosition, room.LocalAngles, room.LocalScale) = (volume.Centre, new(0, volume.Turn, 0), volume.Size);
        return room.Add(new MeshRenderer { Mesh = box, Enabled = false });
    }
}
