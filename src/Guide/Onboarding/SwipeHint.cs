/*
 * Builds a pointer on a round backing and slides it sideways, over and over, while IsPlaying is
 * true. Build leaves it at alpha 0 and not playing, so the owner must both set IsPlaying and fade
 * Group in.
 */
using System.Numerics;

namespace Lumavo.UI;

/// <summary>A hand that shows how pages are turned, on the side where no words stand.</summary>
public sealed class SwipeHint(CanvasGroup group) : Component, IUiComponent
{
    private const float Way = 240, Seconds = 1.2f, Size = 192;

    private static readonly Vector2 Place = new(0.76f, 0.6f);

    private Tween? swing;

    public CanvasGroup Group => group;

    /// <summary>
    /// Setting the same value again leaves a running swing alone. A change puts the hand back at x
    /// = 120, half of Way, and a start swings it from there to -120.
    /// </summary>
    public bool IsPlaying
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            swing?.Kill();
            Node.Rect.Anchored = new(Way / 2, Node.Rect.Anchored.Y);
            if (value) swing = Node.AnchoredTo(new(-Way / 2, Node.Rect.Anchored.Y), Seconds).Eased(Ease.InOutSine).Looped(-1);
        }
    }

    public static SwipeHint Build(Node under)
    {
        var hint = under.Child("Swipe Hint");
        hint.Rect.InReadingOrder().Pin(0.5f, 0.5f, Size, Size).Anchor(Place, Place);
        hint.Add(new RoundedImage { Colour = Theme.Colour(ColorName.OnboardingBackgroundColor).WithAlpha(0.7f), Radii = new(Size / 2), TakesTouches = false });
        hint.Picture("pointer", 108, Theme.Colour(ColorName.OnboardingForegroundColor)).Node.Rect.Pin(0.5f, 0.5f, 108, 108);
        return hint.Add(new SwipeHint(hint.Add(new CanvasGroup { Alpha = 0, BlocksInput = false })));
    }
}
