using System.Numerics;

namespace Lumavo.Engine;

/// <summary>One touch event on its way up from the node that was hit.</summary>
public sealed class PointerEvent
{
    public required int Finger { get; init; }

    /// <summary>Screen pixels, origin bottom-left.</summary>
    public Vector2 Position { get; internal set; }
    public Vector2 PressPosition { get; internal set; }
    public Vector2 Delta { get; internal set; }

    /// <summary>Notches times 120.</summary>
    public float Wheel { get; internal set; }

    /// <summary>The topmost touch surface under the finger.</summary>
    public Node? Hit { get; internal set; }

    /// <summary>Who handled the press.</summary>
    public Node? Pressed { get; internal set; }

    /// <summary>Who is being dragged.</summary>
    public Node? Dragged { get; internal set; }

    public bool IsDragging { get; internal set; }
}

public interface IPointerEnter { void OnPointerEnter(PointerEvent pointer); }
public interface IPointerExit { void OnPointerExit(PointerEvent pointer); }
public interface IPointerDown { void OnPointerDown(PointerEvent pointer); }
public interface IPointerUp { void OnPointerUp(PointerEvent pointer); }
public interface IPointerClick { void OnPointerClick(PointerEvent pointer); }
public interface IDrop { void OnDrop(PointerEvent pointer); }
public interface IBeginDrag { void OnBeginDrag(PointerEvent pointer); }
public interface IDrag { void OnDrag(PointerEvent pointer); }
public interface IEndDrag { void OnEndDrag(PointerEvent pointer); }
public interface IWheel { void OnWheel(PointerEvent pointer); }

/// <summary>Finds what a finger hits and sends the events.</summary>
public static class Pointer
{
    /// <summary>A drag begins after this many pixels.</summary>
    public const float DragThreshold = 10;

    /// <summary>The topmost touch surface at a screen point, or none.</summary>
    public static Node? HitTest(Vector2 screenPoint) => throw new NotImplementedException();

    /// <summary>All touch surfaces at a screen point, topmost first.</summary>
    public static List<Node> HitTestAll(Vector2 screenPoint) => throw new NotImplementedException();

    /// <summary>Clicks a node from code.</summary>
    public static void Click(Node node) => throw new NotImplementedException();

    /// <summary>Hands an event to the nearest handler from this node up.</summary>
    public static Node? Forward<THandler>(Node to, Action<THandler> call) where THandler : class => throw new NotImplementedException();
}

/// <summary>What concerns the whole UI.</summary>
public static class Ui
{
    /// <summary>The control last pressed.</summary>
    public static Node? Selected { get; set; }

    /// <summary>Whether the current language runs from right to left.</summary>
    public static bool IsRightToLeft => Localisation.IsRightToLeft;
}
