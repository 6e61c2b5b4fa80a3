using System.Numerics;

namespace Lumavo.Engine;

/// <summary>One touch event on its way up from the node that was hit.</summary>
public sealed class PointerEvent
{
    /// <summary>Below 0 for what no finger does, such as the screen reader's click: nothing was pressed before that.</summary>
    public required int Finger { get; init; }

    /// <summary>Screen pixels, origin bottom-left.</summary>
    public Vector2 Position { get; internal set; }
    public Vector2 PressPosition { get; internal set; }
    public Vector2 Delta { get; internal set; }

    /// <summary>Notches times 120.</summary>
    public float Wheel { get; internal set; }

    /// <summary>The topmost touch surface under the finger.</summary>
    public Node? Hit { get; internal set; }

    /// <summary>The touch surface that was pressed.</summary>
    internal Node? PressedSurface { get; set; }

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

/// <summary>Receives drags of one direction only; others go to the next receiver above.</summary>
internal interface IDirectedDrag
{
    bool TakesDrag(Axis axis);
}

/// <summary>Goes on moving after the finger has let go.</summary>
internal interface IGliding
{
    /// <summary>Stops under a finger; true if it was too quick for the touch to mean anything else.</summary>
    bool Catch();
}
