namespace Lumavo.UI;

/// <summary>What comes without being asked for, such as a toast, is said once when it appears or changes.</summary>
/// <param name="outlastsView">News are said also when they had to wait and are gone; an instruction would mislead then.</param>
internal sealed class SaidByItself(TextGraphic label, bool outlastsView) : Component, IUiComponent
{
    private const float FaintestAlpha = 0.05f;

    private string said = "";

    protected override void OnDisabled() => said = "";

    protected override void OnLateUpdate()
    {
        if (!ScreenReader.IsActive || label.Text == said || !IsSeen()) return;
        Say(said = label.Text);
    }

    private void Say(string text) =>
        ScreenReader.Announce(label is RichLabel rich ? rich.PlainText : text, outlastsView ? null : () => this.Exists() && label.Text == text && IsSeen());

    private bool IsSeen()
    {
        if (!IsActiveAndEnabled) return false;
        for (var node = label.Node; node is not null; node = node.Parent)
            if (node.Get<CanvasGroup>() is { Enabled: true, Alpha: < FaintestAlpha }) return false;
        return true;
    }
}

internal static class Announcements
{
    /// <summary>The reader says this text by itself, whatever it is reading, as long as it stands there.</summary>
    public static TextGraphic SaidByItself(this TextGraphic label)
    {
        label.Node.Add(new SaidByItself(label, outlastsView: false));
        return label;
    }

    /// <summary>The same for news that may be gone before the reader has time for them.</summary>
    public static void SaidAsNews(this TextGraphic label) => label.Node.Add(new SaidByItself(label, outlastsView: true));

    /// <summary>Leads whoever writes or listens back to a field, and says what is wrong there.</summary>
    public static void PointOut(this TextField field, string term)
    {
        // The field may only just be ending its edit.
        Timers.NextFrame(field.BeginEdit);
        field.Node.Get<ReaderElement>()?.Select(repeat: true);
        ScreenReader.Announce(Localisation.Translate(term));
    }
}
