using System.Numerics;

namespace Lumavo.AR;

public sealed partial class DirectionIndicator
{
    private const float Size = 168, ArrowSize = 72, IconSize = 144, PointerSize = 78, Gap = 36, Margin = 108;

    /// <summary>Of the height, for the buttons at the top, and as much at the foot.</summary>
    private const float Reserved = 0.12f;

    private CanvasGroup group = null!;
    private Node badge = null!, arrow = null!, caption = null!;
    private RawImage icon = null!;

    public static DirectionIndicator Build(Node canvas)
    {
        var root = canvas.Child("DirectionIndicator");
        root.Rect.Fill();
        var indicator = new DirectionIndicator { group = root.Add(new CanvasGroup { Alpha = 0, BlocksInput = false }) };
        var colour = Theme.Colour(ColorName.DirectionIndicatorColor);

        indicator.badge = root.Sized("Badge", Size, Size);
        indicator.badge.Rect.Pin(0.5f, 0.5f, Size, Size);
        indicator.badge.Add(new RoundedImage { Colour = colour, Radii = new(Size / 2), TakesTouches = false });
        indicator.badge.Add(new Shadow { Softness = 42, Offset = new(0, -12), Colour = Colour.Black.WithAlpha(0.2f) });
        var picture = indicator.badge.Child("Icon");
        picture.Rect.Pin(0.5f, 0.5f, IconSize, IconSize);
        picture.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(IconSize / 2), TakesTouches = false });
        var view = picture.Child("Picture");
        view.Rect.Fill();
        indicator.icon = view.Add(new RawImage { Radii = new(IconSize / 2), TakesTouches = false });
        // Beside a picture, the arrow sits on a knob of its own on the badge's rim.
        indicator.arrow = indicator.badge.Child("Arrow");
        indicator.arrow.Add(new RoundedImage { Colour = colour, Radii = new(PointerSize / 2), TakesTouches = false });
        var tip = indicator.arrow.Child("Tip");
        tip.Rect.Fill(12, 12, 12, 12);
        tip.Add(new IconImage { Name = "arrow-right", Stroke = 2.5f, Colour = Colour.White, TakesTouches = false });

        indicator.caption = Hint.Build(root, "DirectionIndicatorStatic");
        return root.Add(indicator);
    }

    private void ShowIcon(Texture? texture)
    {
        icon.Node.Parent!.Active = texture.Exists();
        icon.Texture = texture;
        if (texture.Exists()) icon.Part = Middle(texture);
    }

    /// <summary>The arrow points outwards; icon and caption stay upright, the caption on the side of the screen's middle.</summary>
    private void Place(Camera camera)
    {
        var turn = TurnTo(Vector3.Transform(landmark.Middle, camera.View));
        float sideways = MathF.Atan(1 / camera.Projection.M11);
        var direction = turn == Vector2.Zero ? -Vector2.UnitY : Vector2.Normalize(turn);
        var place = badge.Rect.Anchored = PlaceAtEdge(Node.Rect, turn, sideways);
        bool hasIcon = icon.Node.Parent!.Active;
        arrow.Rect.SizeDelta = new(hasIcon ? PointerSize : ArrowSize + 24);
        arrow.LocalAngles = new(0, 0, float.RadiansToDegrees(MathF.Atan2(direction.Y, direction.X)));
        arrow.Rect.Anchored = hasIcon ? direction * (Size / 2) : Vector2.Zero;

        var away = new Vector2(Size / 2 + Gap) + caption.Rect.Size / 2;
        caption.Rect.Anchored = place - (MathF.Abs(turn.X) > sideways ? new(MathF.CopySign(away.X, turn.X), 0) : new(0, MathF.CopySign(away.Y, turn.Y)));
    }

    /// <summary>From the middle: where a badge leads to what one would turn to, clear of the buttons at the top and of the sheet.</summary>
    /// <param name="scale">Of the badge.</param>
    internal static Vector2 PlaceAtEdge(UiRect whole, Vector2 turn, float sideways, float scale = 1)
    {
        float size = Size * scale;
        var reach = new Vector2(whole.Width, whole.Height * (1 - 2 * Reserved)) / 2 - new Vector2(Margin + size / 2);
        var place = EdgeTowards(turn, sideways, reach);
        place.Y = MathF.Min(reach.Y, MathF.Max(place.Y, TopOfSheet(whole, place.X, size, Screen.Size) + Gap + (size + PointerSize) / 2));
        return place;
    }

    /// <summary>From the screen's middle, where the arrow would stand.</summary>
    private static float TopOfSheet(UiRect whole, float x, float size, Vector2 screen)
    {
        float scale = screen.X / whole.Width, middle = screen.X / 2 + x * scale, half = size / 2 * scale;
        return (UIPushAway.HeightBetween(middle - half, middle + half) - screen.Y / 2) / scale;
    }

    private static Rectangle Middle(Texture texture)
    {
        float width = Math.Min(1, (float)texture.Height / texture.Width), height = Math.Min(1, (float)texture.Width / texture.Height);
        return new((1 - width) / 2, (1 - height) / 2, width, height);
    }
}
