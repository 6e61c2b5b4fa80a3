namespace Lumavo.General;

/// <summary>A text that may be longer than its place: then its letters are a little smaller, a finger moves it, and it fades where it goes on.</summary>
public sealed class LongCaption : Component, IUiComponent
{
    private const float SmallLetters = 0.8f, Fading = 0.09f, AtEnd = 0.02f;

    [Setting] public Label? Text;

    /// <summary>Lies over the last line while there is more.</summary>
    [Setting] public Node? More;

    private ScrollView place = null!;
    private string? fitted;

    /// <summary>On a card; answers the text, whose node has this name.</summary>
    public static Label Build(Node card, string name, float width, float height, float y)
    {
        var view = card.Field($"{name} Place", width, height, 0, y);
        view.Add(new Mask());
        view.Add(new ScrollView());
        var text = view.Field(name, width, height).Letters("Body", "SecondInkColor");
        (text.AutomaticSize, text.Shortens, text.TakesTouches, text.Align) = (null, false, true, TextAlign.Centre);
        var more = view.Child("More");
        more.Rect.Pin(0.5f, 0, width, Fading);
        var ground = Theme.Colour("SurfaceColor");
        more.Add(new Image { TakesTouches = false });
        more.Add(new Gradient { From = ground.WithAlpha(0), To = ground });
        more.Active = false;
        view.Add(new LongCaption { Text = text, More = more });
        return text;
    }

    protected override void OnEnabled()
    {
        place = Node.Get<ScrollView>()!;
        place.Content = Text!.Node.Rect;
        Fit();
    }

    protected override void OnUpdate()
    {
        if (Text!.Text != fitted) Fit();
        More!.SetActiveSafe(Text.Node.Active && place.Elastic && place.Position.Y > AtEnd);
    }

    private void Fit()
    {
        fitted = Text!.Text;
        var rect = Text.Node.Rect;
        float room = Node.Rect.Height / Text.Node.LocalScale.Y;
        Text.Enlargement = 1;
        if (Height() > room) Text.Enlargement = SmallLetters;
        place.Elastic = Height() > room;
        rect.SizeDelta = rect.SizeDelta with { Y = MathF.Max(room, Height()) };
        place.Offset = default;

        float Height() => Text.Measure(fitted, rect.Width).Y;
    }
}
