/*
 * Turns the positions of one finger into enter, exit, down, up, click, drag and drop events.
 * Pointer keeps one Touch per finger and calls Press once, Move any number of times, then Release.
 * Press settles who may be pressed, clicked or dragged; Move may hand the touch over to a drag,
 * which can take the press and the click away; Release sends what is left. One PointerEvent is
 * changed in place and passed to every handler, so a handler that keeps it will see later values.
 */
using System.Numerics;

namespace Lumavo.Engine;

/// <summary>One finger's way over the UI from press to release.</summary>
internal sealed class Touch(int finger)
{
    private readonly PointerEvent pointer = new() { Finger = finger };

    // Kept from the press on: a drag goes on with them even when they are disabled.
    private readonly List<Component> dragReceivers = [];
    private Node? entered, clickable;

    public void Press(Vector2 position)
    {
        pointer.Position = pointer.PressPosition = position;
        var hit = pointer.Hit = pointer.PressedSurface = Pointer.HitTest(position);
        Enter(hit);
        if (Catch(hit) is { } moving)
        {
            // No down event and no click follow, as clickable stays null, but a drag can still
            // start from the caught node.
            pointer.Pressed = pointer.PressedSurface = moving;
            return;
        }
        if (!Keyboard.Holds(hit)) Ui.Selected = hit?.Above<Control>() is { IsInteractable: true } control ? control.Node : null;
        clickable = Pointer.NearestWith<IPointerClick>(hit);
        // An echoed press leaves Pressed null, so neither down, up nor click is sent.
        // PressedSurface is set, so it can still become a drag.
        if (LastClick.IsEchoedBy(position, clickable))
        {
            clickable = null;
            return;
        }
        // Without a down handler the clickable node counts as pressed, and so still gets the up
        // event.
        pointer.Pressed = Pointer.NearestWith<IPointerDown>(hit) ?? clickable;
        Send<IPointerDown>(pointer.Pressed, static (handler, e) => handler.OnPointerDown(e));
    }

    public void Move(Vector2 position)
    {
        // Must come before Position is overwritten.
        pointer.Delta = position - pointer.Position;
        pointer.Position = position;
        pointer.Hit = Pointer.HitTest(position);
        Enter(pointer.Hit);
        // A way of (6, 8) is exactly 10 pixels and does not start a drag yet; (6, 9) does. If
        // nobody takes the drag, each further move tries again.
        if (!pointer.IsDragging && Vector2.Distance(position, pointer.PressPosition) > Pointer.DragThreshold) BeginDrag();
        if (!pointer.IsDragging) return;
        SendDrag<IDrag>(static (handler, e) => handler.OnDrag(e));
        if (pointer.Pressed is { } pressed && pressed != pointer.Dragged) LosePress();
    }

    public void Release()
    {
        pointer.Delta = Vector2.Zero;
        // Tested again, since the UI may have changed under a resting finger.
        pointer.Hit = Pointer.HitTest(pointer.Position);
        Send<IPointerUp>(pointer.Pressed, static (handler, e) => handler.OnPointerUp(e));
        // The finger may leave and come back: only the node under it at the end counts.
        if (clickable.Exists() && Pointer.NearestWith<IPointerClick>(pointer.Hit) == clickable)
        {
            LastClick.Remember(clickable, pointer.Position);
            Send<IPointerClick>(clickable, static (handler, e) => handler.OnPointerClick(e));
        }
        if (pointer.IsDragging)
        {
            // The drop comes before the end of the drag, and IsDragging holds until both are sent.
            Send<IDrop>(Pointer.NearestWith<IDrop>(pointer.Hit), static (handler, e) => handler.OnDrop(e));
            SendDrag<IEndDrag>(static (handler, e) => handler.OnEndDrag(e));
            pointer.IsDragging = false;
        }
        Enter(null);
    }

    private void BeginDrag()
    {
        var way = Vector2.Abs(pointer.Position - pointer.PressPosition);
        if (DragReceiver(way) is not { } node) return;
        pointer.Dragged = node;
        pointer.IsDragging = true;
        // A node that takes both drags and clicks keeps its click; a button inside a dragged list
        // loses it.
        if (node != clickable) clickable = null;
        foreach (var component in node.Components)
            if (component is IBeginDrag or IDrag or IEndDrag && component.IsEnabledNow) dragReceivers.Add(component);
        SendDrag<IBeginDrag>(static (handler, e) => handler.OnBeginDrag(e));
    }

    // After the first movement, so that whoever was pressed can see that a list moves under the finger.
    private void LosePress()
    {
        Send<IPointerUp>(pointer.Pressed, static (handler, e) => handler.OnPointerUp(e));
        // Keeps Release from sending a second up event.
        pointer.Pressed = null;
    }

    /// <summary>The nearest receiver from what was pressed; one that moves across the finger's way leaves it to those above.</summary>
    private Node? DragReceiver(Vector2 way)
    {
        var first = Pointer.NearestWith<IDrag>(pointer.PressedSurface);
        if (way.X == way.Y) return first;
        var axis = way.X > way.Y ? Axis.Horizontal : Axis.Vertical;
        // A way of (12, 5) is horizontal, so a receiver that takes only vertical drags is passed
        // over for the next one above. If all refuse, the nearest gets it after all.
        for (var node = first; node is not null; node = Pointer.NearestWith<IDrag>(node.Parent))
            if (node.Get<IDirectedDrag>() is not { } directed || directed.TakesDrag(axis)) return node;
        return first;
    }

    /// <summary>A touch stops what glides under it, and does nothing else if that was quick.</summary>
    private static Node? Catch(Node? hit)
    {
        Node? caught = null;
        // The walk does not end at the first catch: everything gliding above is stopped too, and
        // the nearest caught node is the answer.
        for (var node = hit; node is not null; node = node.Parent)
            foreach (var component in node.Components)
                if (component is IGliding gliding && component.IsEnabledNow && gliding.Catch()) caught ??= node;
        return caught;
    }

    private void Enter(Node? hit)
    {
        var now = NearestHoverable(hit);
        if (now == entered) return;
        // Exit goes out while entered still names the old node; one that no longer exists is
        // skipped by Send.
        Send<IPointerExit>(entered, static (handler, e) => handler.OnPointerExit(e));
        entered = now;
        Send<IPointerEnter>(entered, static (handler, e) => handler.OnPointerEnter(e));
    }

    private static Node? NearestHoverable(Node? from)
    {
        for (var node = from; node is not null; node = node.Parent)
            foreach (var component in node.Components)
                if (component is IPointerEnter or IPointerExit && component.IsEnabledNow) return node;
        return null;
    }

    private void Send<THandler>(Node? node, Action<THandler, PointerEvent> call) where THandler : class
    {
        if (node.Exists()) Pointer.Send(node, pointer, call);
    }

    private void SendDrag<THandler>(Action<THandler, PointerEvent> call) where THandler : class
    {
        foreach (var component in dragReceivers)
            if (component is THandler handler && component.Exists()) Pointer.Call(handler, pointer, call);
    }
}
