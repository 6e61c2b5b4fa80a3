using System.Numerics;

namespace Lumavo.UI.GuideMode;

// What is picked up rides before the camera until it is put down.
public sealed partial class ObjectManipulation
{
    private const double BetweenLooks = 0.05;
    private const float BeforeWall = 0.1f, NearestToEye = 0.25f;

    /// <summary>In widths of the print in its middle; below it is room for a code.</summary>
    private const float BoardWidth = 1.5f, BoardHeight = 3;

    private double lastRaycastTime;

    /// <summary>Something is in the hand.</summary>
    public bool pickedUpObject { get; private set; }

    public void OnPickupButton()
    {
        if (selectedObject is { } node && !pickedUpObject) Scenes.PickupObject(node, keepRotation: true);
    }

    /// <summary>Called while the thing still stands where it is taken from.</summary>
    public void InitializePickupState()
    {
        if (selectedObject is not { } node) return;
        pickedUpObject = true;
        if (EditedThings.FindObject(node.Name) != null || selectedObjectType != SceneObjectType.Object)
            History?.Record(new ObjectPickupAction(ObjectManipulationValues.Of(node).Naming(node.Name, selectedObjectType)));
        TakeTools();
    }

    /// <summary>What is in the hand stands from now on where it is; then nothing is picked any more.</summary>
    public void DropAndDeselect()
    {
        if (pickedUpObject) Drop();
        Deselect();
    }

    /// <summary>Gives up a new thing that was never put down.</summary>
    public void DiscardPickedupObject()
    {
        if (Scenes.currentlyPickedupGO.OrNull() is { } held) TakeAway(held);
    }

    private void Drop()
    {
        var held = Scenes.currentlyPickedupGO.OrNull();
        bool isNew = Scenes.pickedupObjectIsTemporary;
        pickedUpObject = false;
        Scenes.DropCurrentGO();
        if (held != null)
        {
            SaveLastValues();
            var place = ObjectManipulationValues.Of(held).Naming(held.Name, selectedObjectType);
            if (!isNew) History?.Record(new ObjectDropAction(place));
            else if (Scenes.currentlyPickedupObjectRecord is { } record) History?.Record(new ObjectCreateAction(record));
        }
        Scenes.pickedupObjectIsTemporary = false;
        TakeTools();
        OnObjectDropped.Raise();
    }

    private void LetGo()
    {
        pickedUpObject = Scenes.pickedupObjectIsTemporary = false;
        Scenes.currentlyPickedupGO = null;
        TakeTools();
    }

    /// <summary>It stays upright, however the device is held, and comes nearer before floors, walls and boards.</summary>
    private void Carry()
    {
        if (Scenes.currentlyPickedupGO.OrNull() is not { } held)
        {
            LetGo();
            return;
        }
        held.Rotation = Quaternion.Normalize(Angles.Turn(held.Up, Vector3.UnitY) * held.Rotation);
        if (Clock.RealTime - lastRaycastTime < BetweenLooks || Global.arSetupManager.OrNull() is not { } rig) return;
        lastRaycastTime = Clock.RealTime;
        float free = MathF.Min(rig.arRaycastManager.Nearest(Screen.Size / 2)?.Distance ?? float.PositiveInfinity, DistanceOfBoard(rig));
        float distance = free < ARSceneManager.defaultPickedUpDistance ? MathF.Max(free - BeforeWall, NearestToEye) : ARSceneManager.defaultPickedUpDistance;
        held.LocalPosition = held.LocalPosition with { Z = distance };
    }

    /// <summary>Whoever has just scanned a board stands before it, and it would hide what they add. No wall is found there, but the print is known.</summary>
    private static float DistanceOfBoard(ARSetupManager rig)
    {
        float nearest = float.PositiveInfinity;
        var ray = rig.arCamera.RayAt(Screen.Size / 2);
        foreach (var print in rig.arTrackedImageManager.Images)
        {
            if (!print.Exists()) continue;
            var toPrint = Quaternion.Inverse(print.Node.Rotation);
            var (from, way) = (Vector3.Transform(ray.Origin - print.Node.Position, toPrint), Vector3.Transform(ray.Direction, toPrint));
            float distance = -from.Y / way.Y;
            var at = Vector3.Abs(from + way * distance) / print.Reference.Width;
            if (from.Y > 0 && way.Y < 0 && at.X < BoardWidth / 2 && at.Z < BoardHeight / 2) nearest = MathF.Min(nearest, distance);
        }
        return nearest;
    }
}
