using System.Numerics;

namespace Lumavo.UI.GuideMode;

// What is picked up rides before the camera until it is put down.
public sealed partial class ObjectManipulation
{
    private const double BetweenLooks = 0.05;
    private const float BeforeWall = 0.1f, NearestToEye = 0.25f;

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

    /// <summary>It stays upright, however the device is held, and comes nearer before floors and walls.</summary>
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
        float? wall = rig.arRaycastManager.Nearest(Screen.Size / 2)?.Distance;
        float distance = wall < ARSceneManager.defaultPickedUpDistance ? MathF.Max(wall.Value - BeforeWall, NearestToEye) : ARSceneManager.defaultPickedUpDistance;
        held.LocalPosition = held.LocalPosition with { Z = distance };
    }
}
