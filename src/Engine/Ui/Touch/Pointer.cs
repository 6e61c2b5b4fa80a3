using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Finds what a finger hits and sends the events.</summary>
public static class Pointer
{
    /// <summary>A drag begins after this many pixels.</summary>
    public const float DragThreshold = 10;

    private static readonly Dictionary<int, Touch> Touches = [];

    static Pointer() => Host.OnReset(Touches.Clear);

    /// <summary>The topmost touch surface at a screen point, or none.</summary>
    public static Node? HitTest(Vector2 screenPoint) => Engine.HitTest.Topmost(screenPoint);

    /// <summary>All touch surfaces at a screen point, topmost first.</summary>
    public static List<Node> HitTestAll(Vector2 screenPoint) => Engine.HitTest.All(screenPoint);

    /// <summary>A screen point on the plane of a node, in its own space.</summary>
    public static Vector2 ToLocal(Node node, Vector2 screenPoint) => Engine.HitTest.ToLocal(node, screenPoint);

    /// <summary>Clicks a node from code.</summary>
    public static void Click(Node node)
    {
        var place = node.HasRect ? ScreenPoint(node) : default;
        var click = new PointerEvent { Finger = -1, Position = place, PressPosition = place, Hit = node, Pressed = node };
        Forward<IPointerClick>(node, handler => handler.OnPointerClick(click));
    }

    /// <summary>Hands an event to the nearest handler from this node up; answers the node that took it.</summary>
    public static Node? Forward<THandler>(Node to, Action<THandler> call) where THandler : class
    {
        if (NearestWith<THandler>(to) is not { } node) return null;
        Send<THandler, Action<THandler>>(node, call, static (handler, action) => action(handler));
        return node;
    }

    /// <summary>Where the middle of a UI node is seen on the screen.</summary>
    public static Vector2 ScreenPoint(Node node) => ScreenPoint(node, node.Rect.Local.Centre);

    /// <summary>Where a point of the node's own space is seen on the screen.</summary>
    public static Vector2 ScreenPoint(Node node, Vector2 local)
    {
        var world = node.ToWorld(new(local, 0));
        var seen = node.Above<Canvas>()?.ShownBy is { } camera ? camera.WorldToScreen(world) : world;
        return new(seen.X, seen.Y);
    }

    /// <summary>What a touch there would press or drag.</summary>
    internal static Node? ControlAt(Vector2 position)
    {
        var hit = HitTest(position);
        return NearestWith<IPointerDown>(hit) ?? NearestWith<IPointerClick>(hit) ?? NearestWith<IDrag>(hit);
    }

    internal static void Press(int finger, Vector2 position)
    {
        Release(finger);
        var touch = Touches[finger] = new Touch(finger);
        touch.Press(position);
    }

    internal static void Move(int finger, Vector2 position)
    {
        if (Touches.TryGetValue(finger, out var touch)) touch.Move(position);
    }

    internal static void Release(int finger)
    {
        if (Touches.Remove(finger, out var touch)) touch.Release();
    }

    internal static void Wheel(Vector2 position, float amount)
    {
        var wheel = new PointerEvent { Finger = -1, Position = position, PressPosition = position, Wheel = amount, Hit = HitTest(position) };
        var receiver = NearestWith<IWheel>(wheel.Hit);
        for (var node = receiver; node is not null; node = NearestWith<IWheel>(node.Parent))
            if (node.Get<ScrollView>() is not { TakesWheel: false })
            {
                receiver = node;
                break;
            }
        if (receiver is not null) Send<IWheel, PointerEvent>(receiver, wheel, static (handler, e) => handler.OnWheel(e));
    }

    /// <summary>This node or the nearest above with an enabled handler.</summary>
    internal static Node? NearestWith<THandler>(Node? from) where THandler : class
    {
        for (var node = from; node is not null; node = node.Parent)
            foreach (var component in node.Components)
                if (component is THandler && component.IsEnabledNow) return node;
        return null;
    }

    /// <summary>Calls every enabled handler of one node.</summary>
    internal static void Send<THandler, TArgument>(Node node, TArgument argument, Action<THandler, TArgument> call) where THandler : class
    {
        for (int i = 0; i < node.Components.Count; i++)
            if (node.Components[i] is THandler handler && node.Components[i].IsEnabledNow) Call(handler, argument, call);
    }

    internal static void Call<THandler, TArgument>(THandler handler, TArgument argument, Action<THandler, TArgument> call)
    {
        try
        {
            call(handler, argument);
        }
        catch (Exception error)
        {
            Log.Exception(error);
        }
    }
}
