using System.Numerics;

namespace Lumavo.Engine.Tests.Ui;

/// <summary>A canvas in pixels (y up from the bottom left) and a hand that touches it.</summary>
public abstract class UiTest : HostTest
{
    protected const float Frame = 1 / 60f;

    protected UiTest()
    {
        CanvasNode = new Node("Canvas");
        CanvasNode.Add(new Canvas());
    }

    protected Node CanvasNode { get; }

    /// <summary>A touch surface at a place measured from the parent's bottom left.</summary>
    protected static Node Surface(Node parent, string name, float x, float y, float width, float height)
    {
        var node = parent.Child(name);
        node.Rect.Pin(0, 0, width, height, x, y);
        node.Add(new TouchSurface());
        return node;
    }

    protected static void Press(float x, float y, int finger = 0) => Do(() => InputFeed.Press(finger, new(x, y)));

    protected static void Move(float x, float y, int finger = 0) => Do(() => InputFeed.Move(finger, new(x, y)));

    protected static void Release(int finger = 0) => Do(() => InputFeed.Release(finger));

    protected static void Tap(float x, float y)
    {
        Press(x, y);
        Release();
    }

    /// <summary>Draws a finger at even speed and lifts it.</summary>
    protected static void Drag(Vector2 from, Vector2 to, float seconds, bool lift = true)
    {
        Press(from.X, from.Y);
        int steps = Math.Max(1, (int)MathF.Round(seconds / Frame));
        for (int i = 1; i <= steps; i++)
        {
            var place = Vector2.Lerp(from, to, (float)i / steps);
            Move(place.X, place.Y);
        }
        if (lift) Release();
    }

    private static void Do(Action input)
    {
        input();
        Host.Step(Frame);
    }
}
