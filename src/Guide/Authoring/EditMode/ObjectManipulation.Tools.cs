/*
 * Holds the chosen tool and its ways of working, and puts them into effect on the picked thing.
 * Each Use changes this state and ends in TakeTools, which sets up the drag, twist and pinch
 * components on the thing and then raises OnToolChanged. Selecting, picking up and dropping go
 * through TakeTools too. LayDownTools takes the components off again before the selection changes.
 */
using System.Numerics;

namespace Lumavo.UI.GuideMode;

/// <summary>Where one finger takes a thing.</summary>
public enum MoveMode { AlongFloor, UpAndDown, AcrossView }

/// <summary>How two fingers turn a thing.</summary>
public enum TurnMode { RoundItself, Forwards, Sideways }

/// <summary>What two fingers do: size it, or turn it.</summary>
public enum HandTool { Move, Turn, Size }

// What fingers do with the picked thing.
public sealed partial class ObjectManipulation
{
    public HandTool Tool { get; private set; }

    public MoveMode Moving { get; private set; }

    public TurnMode Turning { get; private set; }

    /// <summary>A scene keeps no size, and a marker has none of its own.</summary>
    public bool CanSize => selectedObject == null || selectedObjectType == SceneObjectType.Object;

    /// <summary>
    /// Raised at the end of each TakeTools, even if the tool is still the same.
    /// </summary>
    public event Action? OnToolChanged;

    /// <summary>Pressed once more, a tool goes on to its next way of working.</summary>
    public void Use(HandTool tool)
    {
        if (tool == HandTool.Size && !CanSize) return;
        // Must be asked before Tool is assigned. Coming from another tool, the first press keeps
        // the way last used.
        bool isAgain = tool == Tool;
        if (isAgain && tool == HandTool.Move) Moving = Next(Moving);
        if (isAgain && tool == HandTool.Turn) Turning = Next(Turning);
        Tool = tool;
        TakeTools();
    }

    public void Use(MoveMode mode)
    {
        (Tool, Moving) = (HandTool.Move, mode);
        TakeTools();
    }

    public void Use(TurnMode mode)
    {
        (Tool, Turning) = (HandTool.Turn, mode);
        TakeTools();
    }

    private static T Next<T>(T mode) where T : struct, Enum
    {
        var all = Enum.GetValues<T>();
        // Wraps round: from AcrossView, index 2, (2 + 1) % 3 gives 0, AlongFloor.
        return all[(Array.IndexOf(all, mode) + 1) % all.Length];
    }

    private void TakeTools()
    {
        // The tool outlives the selection, so Size may be left over from an object when a scene is
        // picked.
        if (!CanSize && Tool == HandTool.Size) Tool = HandTool.Move;
        if (selectedObject is { } thing && isObjectManipulationEnabled && PlaceCamera.Current is { } camera)
        {
            TakeDrag(thing, camera);
            TakeTwist(thing, camera);
            // Two fingers serve either pinch or twist. A carried thing can still be sized under
            // the Turn tool, because its twist is switched off.
            var pinch = thing.GetOrAdd<PinchScale>();
            (pinch.manipulationCamera, pinch.Enabled, pinch.takesFingers) = (camera, CanSize, pickedUpObject || Tool != HandTool.Turn);
        }
        OnToolChanged.Raise();
    }

    private void TakeDrag(Node thing, Camera camera)
    {
        var drag = thing.GetOrAdd<DragTranslate>();
        drag.manipulationCamera = camera;
        drag.moveXZ = Moving == MoveMode.AlongFloor;
        drag.moveY = Moving == MoveMode.UpAndDown;
        drag.moveXY = drag.moveRelativeToCamera = Moving == MoveMode.AcrossView;
        // While carried, the thing is placed by Carry, so dragging rests.
        drag.Enabled = !pickedUpObject;
    }

    private void TakeTwist(Node thing, Camera camera)
    {
        var twist = thing.GetOrAdd<TwistRotateAxis>();
        twist.manipulationCamera = camera;
        (twist.axis, twist.axisRelativeToCamera, twist.twistX) = Turning switch
        {
            TurnMode.Forwards => (Vector3.UnitX, true, true),
            TurnMode.Sideways => (Vector3.UnitZ, true, false),
            _ => (-Vector3.UnitY, false, false),
        };
        (twist.Enabled, twist.takesFingers) = (!pickedUpObject, Tool == HandTool.Turn);
    }

    private void LayDownTools()
    {
        // Comes first, while selectedObject is still the old thing, so that its last movement is
        // stored and recorded under its own name.
        FinishGesture();
        Unmark();
        if (selectedObject is not { } thing) return;
        thing.Get<DragTranslate>()?.Destroy();
        thing.Get<TwistRotateAxis>()?.Destroy();
        thing.Get<PinchScale>()?.Destroy();
    }
}
