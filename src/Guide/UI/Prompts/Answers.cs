namespace Lumavo.UI.Widgets;

/// <summary>Two short answers share a line, at whose end stands the one that goes on; others stand below each other, and that one comes first.</summary>
internal sealed class Answers : Component, IUiComponent
{
    private const float Gap = 24, AroundWords = 96;

    /// <summary>For buttons, of which some may be hidden.</summary>
    public static Node Build(Node under)
    {
        var line = under.Row("Answers", Gap);
        var layout = line.Get<HorizontalLayout>()!;
        layout.Wraps = layout.Reversed = true;
        line.Add(new Answers());
        return line;
    }

    protected override void OnLateUpdate()
    {
        float whole = Node.Rect.Width, half = (whole - Gap) / 2;
        int count = 0;
        bool areShort = true;
        foreach (var button in Node.Children)
        {
            if (!button.Active) continue;
            count++;
            areShort &= button.Find<TextGraphic>() is { } words && words.Measure(words.Text).X + AroundWords <= half;
        }
        foreach (var button in Node.Children) button.Get<LayoutElement>()!.PreferredWidth = count == 2 && areShort ? half : whole;
    }
}
