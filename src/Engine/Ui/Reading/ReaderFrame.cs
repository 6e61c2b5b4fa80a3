using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Shows where the reader is: a frame above all views, which follows what it frames.</summary>
internal static class ReaderFrame
{
    private const float Around = 12, Width = 9;

    private static Node? canvas, framed, frame;

    static ReaderFrame() => Host.OnReset(() => canvas = framed = frame = null);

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
        frame.Active = framed.Exists() && framed.ActiveInTree;
        if (!frame.Active) return;
        var local = framed!.Rect.Local;
        var (a, b) = (Pointer.ScreenPoint(framed, local.Position), Pointer.ScreenPoint(framed, local.Position + local.Size));
        float scale = canvas!.Get<Canvas>()!.ScaleFactor;
        var low = Vector2.Max(Vector2.Min(a, b) / scale - new Vector2(Around), new(Width));
        var high = Vector2.Min(Vector2.Max(a, b) / scale + new Vector2(Around), Screen.Size / scale - new Vector2(Width));
        frame.Rect.Anchor(Vector2.Zero, Vector2.Zero);
        (frame.Rect.Pivot, frame.Rect.Anchored, frame.Rect.SizeDelta) = (Vector2.Zero, low, Vector2.Max(high - low, Vector2.Zero));
    }

    private static void Build()
    {
        canvas = DeviceLayer.AddCanvas("Reader", order: 3);
        canvas.Add(new CanvasGroup { BlocksInput = false });
        frame = canvas.Child("Frame");
        frame.Add(new RoundedImage { Colour = Colour.Clear, Radii = new(30), TakesTouches = false });
        frame.Add(new Border { Colour = Colour.Hex("#1E73D8"), Width = Width });
    }
}
