namespace Lumavo.UI;

/// <summary>For names that others give: takes no more room than a text of so many lines, first with smaller letters, then without its end.</summary>
internal sealed class FewLines(int lines, float widest) : Component, IUiComponent
{
    private const float SmallLetters = 0.7f;

    private TextGraphic text = null!;
    private LayoutElement room = null!;
    private string? fitted;
    private float letters;

    protected override void OnCreated()
    {
        text = Node.Get<TextGraphic>()!;
        room = Node.GetOrAdd<LayoutElement>();
        (text.Wraps, text.Shortens, text.AutomaticSize) = (true, true, (text.Size * SmallLetters, text.Size));
    }

    /// <summary>Whoever changes the text does so before, so that no frame shows it unfitted.</summary>
    protected override void OnLateUpdate()
    {
        if (text.Text == fitted && text.Enlargement == letters) return;
        (fitted, letters) = (text.Text, text.Enlargement);
        room.PreferredWidth = MathF.Min(widest, text.Measure(fitted).X);
        room.PreferredHeight = MathF.Min(lines * text.LineHeight * letters, text.Measure(fitted, room.PreferredWidth).Y);
    }
}
