namespace Lumavo.UI;

/// <summary>What comes without being asked for, such as a toast, is said once when it appears or changes.</summary>
internal sealed class SaidByItself(TextGraphic label) : Component, IUiComponent
{
    private const float FaintestAlpha = 0.05f;

    private string said = "";

    protected override void OnDisabled() => said = "";

    protected override void OnLateUpdate()
    {
        if (!ScreenReader.IsActive || label.Text == said) return;
        for (var node = label.Node; node is not null; node = node.Parent)
            if (node.Get<CanvasGroup>() is { Enabled: true, Alpha: < FaintestAlpha }) return;
        said = label.Text;
        ScreenReader.Announce(label is RichLabel rich ? rich.PlainText : said);
    }
}

internal static class Announcements
{
    /// <summary>The reader says this text by itself, whatever it is reading.</summary>
    public static TextGraphic SaidByItself(this TextGraphic label)
    {
        label.Node.Add(new SaidByItself(label));
        return label;
    }
}
