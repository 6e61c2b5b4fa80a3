/*
 * Shows the scene's size as a fading label that follows it on the screen. Build makes the card
 * invisible and deaf to touches; after that OnLateUpdate does the work, asking the shared hands
 * each frame whether a pinch is going on. Without one the card fades where it is, with its last
 * text.
 */
using System.Globalization;
using System.Numerics;

namespace Lumavo.UI.HomeMode;

/// <summary>Tells above the scene how large it is, while fingers size it.</summary>
public sealed class SizeCard(HandsOnScene hands, CanvasGroup group, TextGraphic text) : Component
{
    private const float Height = 120, Above = 60, SecondsToCome = 0.15f, SecondsToGo = 0.6f;

    /// <summary>
    /// No size rounds to -1, so the first pinch writes the text.
    /// </summary>
    private int saidPercent = -1;

    public static SizeCard Build(Node under, HandsOnScene hands)
    {
        var card = under.Row("Size", padding: new Padding(54, 0), alignment: Alignment.MiddleCentre);
        card.Add(new SizeFitter { Horizontal = Fit.Preferred });
        card.Add(new RoundedImage { Colour = Theme.Colour(ColorName.OnboardingBackgroundColor), Radii = new(Height / 2), TakesTouches = false });
        card.Rect.Anchor(Vector2.Zero, Vector2.Zero);
        // Anchored in the screen's lower left corner and held at the middle of its lower edge, the
        // card stands on the point it is given.
        card.Rect.Pivot = new(0.5f, 0);
        card.Rect.SizeDelta = new(0, Height);
        var text = card.Say("Title", "", nameof(ColorName.OnboardingForegroundColor));
        text.Wraps = false;
        return card.Add(new SizeCard(hands, card.Add(new CanvasGroup { Alpha = 0, BlocksInput = false }), text));
    }

    /// <summary>Nobody thinks of a ship as of one that has a hundred per cent.</summary>
    internal static string Describe(float scale)
    {
        // Rounding comes first: 0.5 gives "50%", while 1.004 still counts as real size.
        string percent = (scale * 100).ToString("F0", CultureInfo.CurrentCulture);
        return percent == "100" ? Global.Instance.GetTermTranslationOrTerm("AtHome.RealSize") : percent + "%";
    }

    protected override void OnLateUpdate()
    {
        var sized = hands.Sized;
        // A frame of 0.03 seconds adds 0.2 while sizing and takes away 0.05 afterwards.
        group.Alpha = Math.Clamp(group.Alpha + Clock.Delta / (sized is null ? -SecondsToGo : SecondsToCome), 0, 1);
        if (sized is null || PlaceCamera.Current is not { } camera || Global.Instance.arSceneManager.currentARSceneGO.OrNull() is not { } scene) return;
        // Fingers may size the origin or the scene itself; the world scale covers both.
        float scale = scene.WorldScale.X;
        if ((int)MathF.Round(scale * 100) is var percent && percent != saidPercent)
        {
            saidPercent = percent;
            text.Text = Describe(scale);
        }
        float units = Node.Above<Canvas>()!.ScaleFactor, top = camera.WorldToScreen(Top(scene)).Y;
        var size = Screen.Size / units;
        var at = camera.WorldToScreen(scene.Position);
        // Pixels become canvas units: at a factor of 2, a top at 1000 puts the card at 560. It
        // keeps 240 units from each screen edge.
        Node.Rect.Anchored = Vector2.Clamp(new(at.X / units, top / units + Above), new(Height * 2), size - new Vector2(Height * 2));
    }

    private static Vector3 Top(Node scene)
    {
        // Without a shadow-casting child the scene's own height counts.
        var top = scene.Position;
        foreach (var child in scene.Children)
            if (child.Find<Renderer>() is { CastsShadow: true } shape) top.Y = MathF.Max(top.Y, shape.WorldBounds.Max.Y);
        return top;
    }
}
