/*
 * Keeps one canvas with a frame of three lines, built on the first Show and used again until Hide
 * or a host reset drops it. Show sets the target; Follow places or hides the frame and must be
 * called again whenever the target may have moved.
 */
using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Shows where the reader is: a frame above all views, which follows what it frames.</summary>
internal static class ReaderFrame
{
    private const float Around = 18, Line = 12, Corner = 48;

    public static readonly Colour Mark = Colour.Hex("#FFEB04");

    private static Node? canvas, framed, frame;

    static ReaderFrame() => Host.OnReset(() => canvas = framed = frame = null);

    /// <summary>What is framed lies in the lower half of the screen.</summary>
    public static bool IsAtFoot => frame.Exists() && frame.Active && Pointer.ScreenPoint(frame).Y < Screen.Height / 2;

    public static void Show(Node node)
    {
        framed = node;
        if (!canvas.Exists()) Build();
        Follow();
    }

    public static void Hide()
    {
        canvas.OrNull()?.Destroy();
        canvas = framed = frame = null;
    }

    public static void Follow()
    {
        if (!frame.Exists()) return;
        // A target that is gone or inactive only hides the frame; a later Follow brings it back
        // once the target is active.
        frame.Active = framed.Exists() && framed.ActiveInTree;
        if (!frame.Active) return;
        var local = framed!.Rect.Local;
        var (a, b) = (Pointer.ScreenPoint(framed, local.Position), Pointer.ScreenPoint(framed, local.Position + local.Size));
        float scale = canvas!.Get<Canvas>()!.ScaleFactor;
        // Pixels become canvas units, held 12 from the screen's edge: at scale 2, a corner at 20
        // pixels gives 10 - 18 = -8, raised to 12.
        var low = Vector2.Max(Vector2.Min(a, b) / scale - new Vector2(Around), new(Line));
        var high = Vector2.Min(Vector2.Max(a, b) / scale + new Vector2(Around), Screen.Size / scale - new Vector2(Line));
        // With both anchors at the lower left, SizeDelta is the size itself, held at zero for a
        // target off the screen.
        frame.Rect.Anchor(Vector2.Zero, Vector2.Zero);
        (frame.Rect.Pivot, frame.Rect.Anchored, frame.Rect.SizeDelta) = (Vector2.Zero, low, Vector2.Max(high - low, Vector2.Zero));
    }

    private static void Build()
    {
        canvas = DeviceLayer.AddCanvas("Reader", order: 3);
        canvas.Add(new CanvasGroup { BlocksInput = false });
        frame = canvas.Child("Frame");
        // Dark, with a light line on either side: seen on every ground.
        AddLine(-Line / 2, Line / 2, Mark);
        // Each inset begins where the line before ended: -6 to 0, 0 to 12, 12 to 16.
        AddLine(0, Line, DeviceLook.Ink);
        AddLine(Line, Line / 3, Colour.White);
    }

    private static void AddLine(float inset, float width, Colour colour)
    {
        var line = frame!.Child("Line");
        line.Rect.Fill(inset);
        // The radius shrinks as the inset grows, so the lines' corners share a centre.
        line.Add(new RoundedImage { Colour = Colour.Clear, Radii = new(Corner - inset), TakesTouches = false });
        line.Add(new Border { Colour = colour, Width = width });
    }
}
