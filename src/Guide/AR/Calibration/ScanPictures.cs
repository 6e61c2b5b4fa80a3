using System.Numerics;

namespace Lumavo.AR;

/// <summary>Small moving drawings of what to do with the phone.</summary>
internal static class ScanPictures
{
    public const string Name = "Picture";

    private const float Height = 400, PhoneSize = 168, BoardSize = 150, FrameSize = 300;

    /// <summary>Rows of dots on the ground, the nearest first: how high they lie, how far apart, how large.</summary>
    private static readonly (float Up, float Apart, float Size)[] Rows = [(36, 156, 21), (90, 126, 16), (132, 102, 12), (165, 84, 9)];

    /// <summary>A phone sweeps over the ground.</summary>
    public static void ShowFloor(this Node page)
    {
        var panel = page.Panel();
        foreach (var (up, apart, size) in Rows)
        {
            for (int column = -3; column <= 3; column++)
            {
                var dot = panel.Child("Dot");
                dot.Rect.Pin(0.5f, 0, size, size, (column - 0.5f + up / 90 % 1) * apart, up);
                dot.Add(new RoundedImage { Colour = Colour.White.WithAlpha(0.85f), Radii = new(size / 2), TakesTouches = false });
            }
        }
        var phone = panel.Picture("smartphone", PhoneSize, Colour.White).Node;
        phone.Rect.Pin(0.5f, 1, PhoneSize, PhoneSize, 0, -42);
        phone.Add(new Sweep(new(190, 0)));
    }

    /// <summary>A frame closes round a picture.</summary>
    public static void ShowBoard(this Node page)
    {
        var panel = page.Panel();
        panel.Picture("image", BoardSize, Colour.White).Node.Rect.Pin(0.5f, 0.5f, BoardSize, BoardSize);
        var frame = panel.Picture("scan", FrameSize, Colour.White);
        frame.Stroke = 1;
        frame.Node.Rect.Pin(0.5f, 0.5f, FrameSize, FrameSize);
        frame.Node.Add(new Sweep(new(0, 14)));
    }

    private static Node Panel(this Node page)
    {
        var panel = page.Sized(Name, float.NaN, Height);
        panel.Add(new RoundedImage { Colour = Theme.Colour("WayColor"), Radii = new(Pieces.PictureRadius), TakesTouches = false });
        return panel;
    }
}

/// <summary>Moves its node to and fro for as long as it can be seen.</summary>
internal sealed class Sweep(Vector2 reach) : Component, IUiComponent
{
    private const float Seconds = 1.5f;

    private Tween? motion;

    protected override void OnEnabled()
    {
        var middle = Node.Rect.Anchored;
        Node.Rect.Anchored = middle - reach;
        motion = Node.AnchoredTo(middle + reach, Seconds).Eased(Ease.InOutSine).Looped(-1, LoopKind.Yoyo).WhenKilled(() => Node.Rect.Anchored = middle);
    }

    protected override void OnDisabled() => motion?.Kill();
}
