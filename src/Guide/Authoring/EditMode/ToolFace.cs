/*
 * Builds tool buttons and recolours them as their tools go into and out of use. InRow, Upright and
 * Way each make a node, give it a size through Ask and hand it to Fill, which adds the ground,
 * picture, name and Button, and last the ToolFace that holds on to them. A click only runs the
 * action given; whoever owns the tool sets IsOn, as ToolWindow.OpenBy does when its window opens
 * or closes.
 */
namespace Lumavo.UI.GuideMode.EditTools;

/// <summary>A tool's button: its picture, its name if there is room, and ink while it is in use.</summary>
public sealed class ToolFace : Component, IUiComponent
{
    private const float PictureSize = 60;

    /// <summary>Below larger letters the picture is a smaller one.</summary>
    private const float MostWithPicture = 1.3f, SmallPicture = 45;

    private const int Padding = 36;

    private RoundedImage ground = null!;
    private IconImage? picture;
    private TextGraphic? label;

    public required Button Button { get; init; }

    /// <summary>Its ground while it is not in use.</summary>
    public required Colour Resting { get; init; }

    /// <summary>
    /// Fill already paints the colours of false, so a new face looks right before this is first
    /// set; picture and name are skipped where the face was built without them.
    /// </summary>
    public bool IsOn
    {
        set
        {
            var ink = Theme.Colour(value ? "SurfaceColor" : nameof(ColorName.ToolButtonForegroundColor));
            ground.Colour = value ? Theme.Colour(ColorName.ViewForegroundColor) : Resting;
            if (picture != null) picture.Colour = ink;
            if (label != null) label.Colour = ink;
            Node.GetOrAdd<ReaderElement>().IsChosen = value;
        }
    }

    /// <summary>
    /// Only for a face built with a picture, which one from Way is not.
    /// </summary>
    public string Icon { set => picture!.Name = value; }

    public string Term { set => label!.SetTerm(value); }

    /// <summary>Beside others in a bar, with its name if there is one.</summary>
    public static ToolFace InRow(Node under, string name, string icon, string? term, float height, Action click)
    {
        var node = under.Row(name, 21, term is null ? default : new Padding(Padding, 0), Alignment.MiddleCentre);
        // Without a name the button is as wide as it is high, and a radius of half that makes it a
        // circle: 108 by 108 with radius 54.
        Ask(node, term is null ? height : float.NaN, height);
        return Fill(node, icon, term, "Label", height / 2, Theme.Colour("SurfaceColor").WithAlpha(0), click);
    }

    /// <summary>The name below the picture, where tools share the width of their row.</summary>
    public static ToolFace Upright(Node under, string name, string icon, string term, float height, Action click)
    {
        var node = under.Column(name, 6, new Padding(9, 0), Alignment.MiddleCentre);
        // Asking for no width but a flexible share keeps a long name from claiming more of the row
        // than a short one.
        Ask(node, 0, height).FlexibleWidth = 1;
        var face = Fill(node, icon, term, "Caption", Pieces.PictureRadius, Theme.Colour("SurfaceColor").WithAlpha(0), click);
        var (layout, room) = (node.Get<VerticalLayout>()!, face.picture!.Node.Get<LayoutElement>()!);
        node.Add(new LetterWatch(letters =>
        {
            // At exactly 1.3 the picture keeps its 60; above that, 45 and no spacing leave 21
            // units more for the name.
            bool isLarge = letters > MostWithPicture;
            layout.Spacing = isLarge ? 0 : 6;
            room.MinimumHeight = room.PreferredHeight = isLarge ? SmallPicture : PictureSize;
        }));
        return face;
    }

    /// <summary>Only a name, for a way in which the tool above works.</summary>
    public static ToolFace Way(Node under, string term, Action click)
    {
        const float height = 96;
        var node = under.Row(term, 0, new Padding(Padding, 0), Alignment.MiddleCentre);
        Ask(node, float.NaN, height);
        return Fill(node, null, term, "Caption", height / 2, Theme.Colour("QuietFillColor"), click);
    }

    private static LayoutElement Ask(Node node, float width, float height) =>
        node.Add(new LayoutElement { MinimumWidth = width, PreferredWidth = width, MinimumHeight = height, PreferredHeight = height });

    private static ToolFace Fill(Node node, string? icon, string? term, string textClass, float radius, Colour resting, Action click)
    {
        var ink = Theme.Colour(ColorName.ToolButtonForegroundColor);
        var ground = node.Add(new RoundedImage { Colour = resting, Radii = new(radius) });
        var picture = icon is null ? null : node.Picture(icon, PictureSize, ink);
        var label = term is null ? null : node.Say(textClass, term);
        if (label != null) (label.Wraps, label.Weight, label.Colour) = (false, 600, ink);
        var button = node.Add(new Button { Face = ground });
        button.Click += click;
        return node.Add(new ToolFace { Button = button, Resting = resting, ground = ground, picture = picture, label = label });
    }
}
