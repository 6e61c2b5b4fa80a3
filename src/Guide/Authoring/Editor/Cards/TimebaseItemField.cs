namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>A line of an editor for a value that may be missing: then it offers to add one, else it shows it and can clear it.</summary>
public sealed class TimebaseItemField : Component, IUiComponent
{
    private const float BoxHeight = 138;

    private TextGraphic valueLabel = null!;
    private Node assignButton = null!, clearButton = null!;

    private Box? box;
    private string? shown;

    /// <summary>What changes in a box when it gets a value. Empty, it names what is missing.</summary>
    private sealed record Box(string Term, Graphic Ground, Border Edge, Node Sign);

    /// <summary>Somebody wants to choose a value.</summary>
    public Action? onSelect;

    /// <summary>Somebody wants none.</summary>
    public Action? onClear;

    public static TimebaseItemField Build(Node under, string icon, string term)
    {
        var row = under.ListRow(icon, term);
        var field = new TimebaseItemField { valueLabel = row.Value("") };
        (field.valueLabel.Shortens, field.valueLabel.Align) = (true, TextAlign.End);
        field.valueLabel.Node.Add(new LayoutElement { MinimumWidth = 0 });
        field.assignButton = Sign(row, "plus");
        field.clearButton = ClearButton(row, field, row.FindNode("Label")!.Get<TextGraphic>()!);
        row.Add(new Button { Face = row.Get<Image>() }).Click += () => field.Press(field.onSelect);
        row.Add(field).SetValue(null);
        return field;
    }

    /// <summary>The same as a box by itself, which is dotted while it is empty.</summary>
    public static TimebaseItemField BuildBox(Node under, string icon, string term)
    {
        var box = under.Row(term, 24, new Padding(42, 24, 0, 0));
        box.Add(new LayoutElement { MinimumHeight = BoxHeight, PreferredHeight = BoxHeight });
        var ground = box.Add(new RoundedImage { Radii = new(Pieces.PictureRadius) });
        var edge = box.Add(new Border { Colour = Theme.Colour("ThirdInkColor").WithAlpha(0.45f), Width = 4, Dash = 18 });
        var field = new TimebaseItemField { assignButton = box.Picture("plus", 54, Theme.Colour("SecondInkColor")).Node };
        field.box = new(term, ground, edge, box.Picture(icon, 54, Theme.Colour("SecondInkColor")).Node);
        field.valueLabel = box.Say("Label", "", "SecondInkColor");
        (field.valueLabel.Wraps, field.valueLabel.Shortens, field.valueLabel.Weight) = (false, true, 500);
        field.valueLabel.Node.Add(new LayoutElement { MinimumWidth = 0, FlexibleWidth = 1 });
        field.clearButton = ClearButton(box, field, field.valueLabel);
        box.Add(new Button { Face = ground }).Click += () => field.Press(field.onSelect);
        box.Add(field).SetValue(null);
        return field;
    }

    /// <summary>Says more than its term does.</summary>
    public void Name(string text) => Node.FindNode("Label")!.Get<TextGraphic>()!.SetTerm(text);

    /// <summary>None or an empty text for a missing value.</summary>
    public void SetValue(string? text)
    {
        shown = text;
        bool isAssigned = !string.IsNullOrWhiteSpace(text);
        valueLabel.SetTerm(isAssigned ? text : box?.Term);
        valueLabel.Node.Active = isAssigned || box != null;
        clearButton.Active = isAssigned;
        assignButton.Active = !isAssigned;
        if (box is null) return;
        box.Ground.Colour = isAssigned ? Theme.Colour(DetailPieces.FillInWords) : Theme.Colour("SurfaceColor").WithAlpha(0.01f);
        (box.Edge.Enabled, box.Sign.Active) = (!isAssigned, isAssigned);
    }

    /// <summary>Shows a medium: its address until the catalogue tells its name.</summary>
    public async Task ShowMedium(string? address)
    {
        SetValue(address);
        if (string.IsNullOrWhiteSpace(address)) return;
        var catalogue = await Network.UploadDownloadManager.LoadAllAssets();
        if (!this.Exists() || shown != address || catalogue.Result is not { } known) return;
        if (known.assets.Find(asset => asset.address == address).name is { Length: > 0 } name) SetValue(name);
    }

    private void Press(Action? action)
    {
        if (Node.Above<ScrollView>() is not { IsHeld: true }) action.Raise();
    }

    private static Node ClearButton(Node row, TimebaseItemField field, TextGraphic what)
    {
        var button = Sign(row, "x");
        button.Add(new TouchSurface());
        button.Add(new Button()).Click += () => field.Press(field.onClear);
        button.Called("Editor.Card.Remove", what);
        return button;
    }

    private static Node Sign(Node row, string icon)
    {
        var sign = row.Sized("Button." + icon, 84, 126);
        sign.Picture(icon, 54, Theme.Colour("ThirdInkColor")).Node.Rect.InReadingOrder().Pin(1, 0.5f, 54, 54);
        return sign;
    }
}
