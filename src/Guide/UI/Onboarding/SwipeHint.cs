/*
 * Swings a picture of a hand sideways while IsPlaying is true. Build creates it transparent, and
 * its owner has to fade Group as well as set IsPlaying, since neither does the other.
 */
namespace Lumavo.UI;

/// <summary>A hand that shows how pages are turned.</summary>
public sealed class SwipeHint(CanvasGroup group) : Component, IUiComponent
{
    private const float Way = 240, Seconds = 1.2f;

    private Tween? swing;

    public CanvasGroup Group => group;

    public bool IsPlaying
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            swing?.Kill();
            // The hand returns to 120, half the way, on stopping too, so each swing runs from 120
            // to -120.
            Node.Rect.Anchored = new(Way / 2, Node.Rect.Anchored.Y);
            if (value) swing = Node.AnchoredTo(new(-Way / 2, Node.Rect.Anchored.Y), Seconds).Eased(Ease.InOutSine).Looped(-1);
        }
    }

    public static SwipeHint Build(Node under)
    {
        var hand = under.Picture("pointer", 132, Theme.Colour(ColorName.OnboardingForegroundColor)).Node;
        hand.Rect.Pin(0.5f, 0.62f, 132, 132);
        return hand.Add(new SwipeHint(hand.Add(new CanvasGroup { Alpha = 0, BlocksInput = false })));
    }
}
