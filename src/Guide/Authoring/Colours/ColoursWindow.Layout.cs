using System.Numerics;

namespace Lumavo.UI.GuideMode.EditTools.CameraAdjustment;

public sealed partial class ColoursWindow
{
    private const float Most = 100, PresetsHeight = 216, NameHeight = 48, FiguresWidth = 90, NameWidth = 240, BlendWidth = 400, BlendHeight = 108;

    /// <summary>Edge, toolbar and title.</summary>
    private const float AroundValues = 470;

    private const int KnobReach = 36;

    /// <summary>White first, which changes nothing.</summary>
    private static readonly Colour[] Tints =
        [Colour.White, .. new[] { "#F3DDB0", "#E3A34B", "#C0583C", "#8A5A86", "#4C7FBE", "#4FA7A0", "#8DB96A" }.Select(Colour.Hex)];

    /// <summary>Show a value without changing it, by the name that the shader knows.</summary>
    private readonly Dictionary<string, Action<CameraAdjustmentProperty>> controls = [];

    private ToolWindow window = null!;
    private Node presets = null!;
    private ColorSlider tint = null!;
    private Dropdown blend = null!;

    public static ColoursWindow Build(Node root, ToolFace tool)
    {
        var made = new ColoursWindow();
        made.window = ToolWindow.Build(root, "Colours", positionEnum.UpperLeft, made.Fill);
        made.window.Title.SetTerm("Edit.Colours");
        made.window.OpenBy(tool);
        return root.Add(made);
    }

    private void Fill(Node card)
    {
        var values = card.ScrollingOnCard("Values", AroundValues, 30);
        // The knobs reach over the ends of their lines, and what scrolls is cut off at its edge.
        var edge = card.Get<VerticalLayout>()!;
        edge.Padding = edge.Padding with { Left = edge.Padding.Left - KnobReach, Right = edge.Padding.Right - KnobReach };
        values.Get<VerticalLayout>()!.Padding = card.FindNode("Title")!.Get<HorizontalLayout>()!.Padding = new(KnobReach, 0);
        BuildPresets(values);
        AddValue(values, "Edit.Colours.Brightness", CameraAdjustment.Brightness);
        AddValue(values, "Edit.Colours.Contrast", CameraAdjustment.Contrast);
        AddValue(values, "Edit.Colours.Saturation", CameraAdjustment.Saturation);
        AddTint(values);
        AddBlend(values.Row(CameraAdjustment.BlendAmount, 48));
        values.Line();
        AddBypass(values.Row(CameraAdjustment.Bypass, 24, new Padding(0, 0, 0, 24)));
    }

    private void BuildPresets(Node card)
    {
        var view = card.Sized("Presets", float.NaN, PresetsHeight);
        var room = view.Get<LayoutElement>()!;
        view.Add(new LetterWatch(letters => room.MinimumHeight = room.PreferredHeight = PresetsHeight + (letters - 1) * NameHeight));
        view.Add(new TouchSurface());
        view.Add(new Mask());
        presets = view.Row("Names", 6, default, Alignment.UpperLeft);
        presets.Rect.InReadingOrder().Anchor(Vector2.Zero, Vector2.UnitY);
        presets.Rect.Pivot = new(0, 0.5f);
        presets.Rect.SizeDelta = presets.Rect.Anchored = Vector2.Zero;
        presets.Add(new SizeFitter { Horizontal = Fit.Preferred });
        view.Add(new ScrollView { Content = presets.Rect, Viewport = view.Rect, Horizontal = true, Vertical = false });
    }

    private void AddValue(Node card, string term, string property)
    {
        var (name, below) = AddLine(card, term, property);
        var slider = below.ValueBar(Most, usual: Most / 2);
        slider.Node.Get<LayoutElement>()!.FlexibleWidth = 1;
        name.Names(slider);
        Bind(slider, AddFigures(name.Node.Parent!), property);
    }

    /// <summary>Its name stands above the slider; on a phone, where the picture needs the room, before it.</summary>
    private static (TextGraphic Name, Node Below) AddLine(Node card, string term, string property)
    {
        bool isPhone = MobileDeviceInfo.GetDeviceType() == MobileDeviceInfo.MobileDeviceType.Phone;
        var line = isPhone ? card.Row(property, 36) : card.Column(property, 0);
        var name = (isPhone ? line : line.Row("Name", 24)).Say("Caption", term, ColorName.ViewForegroundColor.ToString());
        var room = name.Node.Add(new LayoutElement { FlexibleWidth = isPhone ? 0 : 1 });
        if (isPhone) room.MinimumWidth = room.PreferredWidth = NameWidth;
        return (name, line);
    }

    private void AddTint(Node card)
    {
        var (name, below) = AddLine(card, "Edit.Colours.Tint", CameraAdjustment.Tint);
        var slider = below.FineBar();
        slider.Node.Get<LayoutElement>()!.FlexibleWidth = 1;
        name.Names(slider);
        var fill = slider.FillArea!.Node;
        fill.Active = false;
        var gradient = fill.Parent!.Add(new Gradient { From = Tints[0], Between = Tints[1..^1], To = Tints[^1], Angle = 90 });
        tint = slider.Node.Add(new ColorSlider(slider, gradient, slider.Face!));
        slider.Changed += _ => Colours.SetProperty(Picked());
        slider.Released += _ => Colours.SaveUndoAction(Picked());
        controls[CameraAdjustment.Tint] = colour => tint.SetQuietly(colour.value4);

        CameraAdjustmentProperty Picked()
        {
            var colour = tint.selectedColor;
            return new(CameraAdjustment.Tint, ComponentType.ColorSlider, colour.R) { value2 = colour.G, value3 = colour.B, value4 = slider.Value };
        }
    }

    private void AddBlend(Node row)
    {
        blend = row.Choice();
        blend.Node.Called("Edit.Colours.Blend");
        var caption = blend.Caption!;
        caption.Apply(Theme.Text("Caption").Style);
        caption.Wraps = false;
        caption.Node.Rect.InReadingOrder().Fill(36, 96, 0, 0);
        var size = blend.Node.Get<LayoutElement>()!;
        (size.MinimumWidth, size.PreferredWidth, size.MinimumHeight, size.PreferredHeight) = (BlendWidth, BlendWidth, BlendHeight, BlendHeight);
        blend.Changed += value => Colours.SaveUndoAction(new(CameraAdjustment.Blend, ComponentType.Dropdown, value));
        controls[CameraAdjustment.Blend] = value => blend.SetQuietly((int)value.value1);
        var slider = row.ValueBar(Most);
        slider.Node.Called("Edit.Colours.BlendAmount");
        slider.Node.Get<LayoutElement>()!.FlexibleWidth = 1;
        slider.Changed += OfferTint;
        Bind(slider, AddFigures(row), CameraAdjustment.BlendAmount);
        controls[CameraAdjustment.BlendAmount] += value => OfferTint(value.value1);
    }

    private void AddBypass(Node row)
    {
        var name = row.Say("Caption", "Edit.Colours.AsItIs", ColorName.ViewForegroundColor.ToString());
        name.Node.Add(new LayoutElement { FlexibleWidth = 1 });
        var toggle = row.Switch(isOn: false, isOn => Colours.SaveUndoAction(new(CameraAdjustment.Bypass, ComponentType.Toggle, isOn ? 1 : 0)));
        name.Names(toggle);
        controls[CameraAdjustment.Bypass] = value => toggle.SetQuietly(value.value1 > 0.5f);
    }

    private void Bind(Slider slider, TextGraphic figures, string property)
    {
        slider.Changed += value =>
        {
            figures.Text = Figures(value);
            Colours.SetProperty(new(property, ComponentType.Slider, value));
        };
        slider.Released += value => Colours.SaveUndoAction(new(property, ComponentType.Slider, value));
        controls[property] = value =>
        {
            slider.SetQuietly(value.value1);
            figures.Text = Figures(value.value1);
        };
    }

    private static TextGraphic AddFigures(Node row)
    {
        var figures = row.Say("Caption", "");
        figures.Align = TextAlign.End;
        figures.Node.Add(new LayoutElement { MinimumWidth = FiguresWidth, PreferredWidth = FiguresWidth });
        // The slider itself says them.
        figures.Node.Add(new ReaderElement { IsSilent = true });
        return figures;
    }
}
