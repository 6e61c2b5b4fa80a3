/*
 * Fits texts to the screen with two components. The first merges title and description into one
 * label at the start and at a change of language, sets the letters by the screen's height and, a
 * frame later, reads the height that results to divide the room between words and buttons. The
 * second takes the size of another text, also a frame later, when that text has its new size. Both
 * drop the delayed step if they are gone by then.
 */
namespace Lumavo.UI;

/// <summary>Sets title and text of a page in one label, and shares the page between words and buttons by their length.</summary>
public sealed class OnboardingText(RichLabel title, RichLabel description, LayoutElement panelLayoutElement, LayoutElement button) : Component, IUiComponent
{
    private const float SmallestText = 42, LargestText = 80, Seconds = 0.3f;
    private const float ShortText = 100, LongText = 300;

    /// <summary>Instead of what the description says by itself.</summary>
    public string descriptionText = "";
    public float fontMultiplier = 0.018f;

    protected override void OnStarted()
    {
        // Otherwise the label's own translation could write over the merged text; TermOf still
        // reads its Term.
        description.Node.Get<Localise>()?.Enabled = false;
        title.Node.Active = false;
        Word();
        Localisation.Localised += Word;
        DetectDeviceOrientationChange.Listen(Scale);
    }

    protected override void OnDestroyed()
    {
        Localisation.Localised -= Word;
        DetectDeviceOrientationChange.Forget(Scale);
    }

    private void Word()
    {
        string text = descriptionText.Length > 0 ? descriptionText : TermOf(description);
        description.Text = $"<size=120%><b>{TermOf(title)}</b>\n<size=100%><font=\"{Theme.Text("Body").font}\">{text}";
        Scale();
    }

    public void Scale()
    {
        // A height of 3000 gives 54; below about 2334 the lower limit holds, above about 4444 the
        // upper one.
        description.Size = Math.Clamp(fontMultiplier * Screen.Height, SmallestText, LargestText);
        Timers.NextFrame(() =>
        {
            if (!this.Exists()) return;
            // A text 200 high gives 0.5, so the panel goes to 0.28 and the buttons to 0.25.
            float length = Math.Clamp((description.Node.Rect.Height - ShortText) / (LongText - ShortText), 0, 1);
            Share(panelLayoutElement, 0.2f + 0.16f * length);
            Share(button, 0.3f - 0.1f * length);
        });
    }

    private static string TermOf(RichLabel label) => Global.Instance.GetTermTranslationOrTerm(label.Node.Get<Localise>()?.Term ?? label.Text);

    /// <summary>
    /// NaN cannot be a start for a tween, so such a height counts as 0.
    /// </summary>
    private static void Share(LayoutElement element, float share) =>
        Tweens.Between(float.IsNaN(element.FlexibleHeight) ? 0 : element.FlexibleHeight, share, Seconds, height => element.FlexibleHeight = height, element);
}

/// <summary>Gives its text the size of another one, growing into it.</summary>
public sealed class TextSameSizer(TextGraphic toCopy) : Component, IUiComponent
{
    public enum Animation { Grow = 0, None = 1 }

    private const float Start = 10, Overshoot = 1.03f, GrowSeconds = 0.2f, SettleSeconds = 0.4f;

    public Animation animation = Animation.Grow;

    private TextGraphic Text => Node.Get<TextGraphic>()!;

    protected override void OnEnabled()
    {
        DetectDeviceOrientationChange.Listen(CopySize);
        CopySize();
    }

    protected override void OnDisabled() => DetectDeviceOrientationChange.Forget(CopySize);

    public void CopySize()
    {
        // Invisible for the frame in between, so that the old size does not flash up.
        Text.Colour = Text.Colour.WithAlpha(0);
        Timers.NextFrame(() =>
        {
            if (!this.Exists()) return;
            FadeIn();
            Text.Size = animation == Animation.Grow ? Start : toCopy.Size;
            // For a size of 50 it grows from 10 to 51.5, then settles at 50.
            if (animation == Animation.Grow)
                Text.TextSizeTo(Overshoot * toCopy.Size, GrowSeconds).WhenDone(() => Text.TextSizeTo(toCopy.Size, SettleSeconds));
        });
    }

    public void FadeIn()
    {
        Text.Colour = Text.Colour.WithAlpha(0);
        Text.FadeTo(1, SettleSeconds);
    }
}
