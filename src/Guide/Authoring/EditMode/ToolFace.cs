namespace Lumavo.UI.GuideMode.EditTools;

/// <summary>A tool's button: its picture, its name if there is room, and ink while it is in use.</summary>
public sealed class ToolFace : Component, IUiComponent
{
    private const float PictureSize = 60, Padding = 36;

    private RoundedImage ground = null!;
    private IconImage picture = null!;
    private TextGraphic? label;

    public required Button Button { get; init; }

    /// <summary>Its ground while it is not in use.</summary>
    public required Colour Resting { get; init; }

    public bool IsOn
    {
        get;
        set
        {
            field = value;
            ground.Colour = value ? Theme.Colour(ColorName.ViewForegroundColor) : Resting;
            picture.Colour = value ? Colour.White : Theme.Colour(ColorName.ToolButtonForegroundColor);
            if (label != null) label.Colour = picture.Colour;
        }
    }

    public string Icon { set => picture.Name = value; }

    public string Term { set => label?.SetTerm(value); }

    /// <summary>Beside each other in a bar.</summary>
    public static ToolFace InRow(Node under, string name, string icon, string? term, float height, Action click)
    {
        var node = under.Row(name, 21, term is null ? default : new Engine.Padding((int)Padding, 0), Alignment.MiddleCentre);
        float width = term is null ? height : float.NaN;
        node.Add(new LayoutElement { MinimumWidth = width, PreferredWidth = width, MinimumHeight = height, PreferredHeight = height });
        return Fill(node, icon, term, "Label", height / 2, Theme.Colour("SurfaceColor").WithAlpha(0), click);
    }

    /// <summary>The name below the picture, for tools that share a row.</summary>
    public static ToolFace Upright(Node under, string name, string icon, string term, float height, Action click)
    {
        var node = under.Column(name, 6, default, Alignment.MiddleCentre);
        node.Add(new LayoutElement { MinimumWidth = 0, PreferredWidth = 0, FlexibleWidth = 1, MinimumHeight = height, PreferredHeight = height });
        return Fill(node, icon, term, "Caption", Pieces.PictureRadius, Theme.Colour("QuietFillColor"), click);
    }

    private static ToolFace Fill(Node node, string icon, string? term, string textClass, float radius, Colour resting, Action click)
    {
        var ground = node.Add(new RoundedImage { Colour = resting, Radii = new(radius) });
        var picture = node.Picture(icon, PictureSize, Theme.Colour(ColorName.ToolButtonForegroundColor));
        TextGraphic? label = null;
        if (term != null)
        {
            label = node.Say(textClass, term);
            (label.Wraps, label.Weight, label.Colour) = (false, 600, picture.Colour);
        }
        var button = node.Add(new Button { Face = ground });
        button.Click += click;
        return node.Add(new ToolFace { Button = button, Resting = resting, ground = ground, picture = picture, label = label });
    }
}
