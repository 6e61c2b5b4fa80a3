/*
 * Keeps a panel in one of three states, at rest, looked at or chosen, and glides its depth, scale
 * and colours to what that state wants. OnGaze, OffGaze and OnSelect set the goals through
 * HeadFor, and OnUpdate closes a share of the gap with each picture until Moving ends. OnStarted
 * finds materials, texts and GazeImage by the order of the children, so that order must hold. The
 * picture has its own components: CanvasAppear fades it, GazeMove lets it grow.
 */
using System.Numerics;

namespace Lumavo.General;

/// <summary>
/// A panel that lights up, comes nearer and shows a picture while one looks at it, and stands out once it is chosen.
/// Its children: the card, its cover, a canvas with the icon's place, two lines of text, the picture, and if need be a third line.
/// </summary>
public sealed class GazeBehaviour : Component
{
    public enum PanelType { Basale = 0, Gallery = 1, Swipe = 2, Others = 3 }

    private const float Same = 1e-10f;

    public float Speed = 7;
    public Colour SelectedColor = Colour.White, HoverColor = Colour.White, NormalColor = Colour.White;

    /// <summary>Icon and words before the panel is chosen; white suits dark cards.</summary>
    public Colour Ink = Colour.White;

    public PanelType my_Paneltype;

    private Vector3 DesiredScale = Vector3.One, DesiredPosition;
    private Colour DesiredColor, FinalIconColor = Colour.White;
    private Material? PanelMat, PortraitMat;
    private Graphic? PanelIcon;
    private TextGraphic? Text1, Text2, Text3;
    private bool BasaleTxt;

    public bool Moving { get; private set; }

    public bool Selected { get; private set; }

    public bool Gazing { get; private set; }

    public Node? GazeImage { get; private set; }

    private bool HasPicture => my_Paneltype != PanelType.Others;

    public void OnGaze(Sprite? GazeSprite)
    {
        // A chosen panel ignores looks until DeSelect, and a look that lasts sets its goals only
        // once.
        if (Selected || Gazing) return;
        Gazing = true;
        HeadFor(HoverColor, -0.015f, 1.1f, Ink, 3001);
        // The panel has its glow by now; only the picture depends on what follows.
        if (!HasPicture || GazeSprite is null || GazeImage is not { } picture) return;
        var image = picture.Children[0];
        image.Get<Image>()!.Sprite = GazeSprite;
        // The cast comes before the division, or whole numbers would be divided: 300 by 400 gives
        // 0.75, not 0.
        if (image.Get<AspectFitter>() is { } shape) shape.Ratio = (float)GazeSprite.Texture.Width / GazeSprite.Texture.Height;
        picture.SetActiveSafe(true);
        // A picture that is still fading out turns round here and rises from the alpha it has.
        picture.Get<CanvasAppear>()?.MakeAppear();
    }

    public void OffGaze()
    {
        if (Selected || !Gazing) return;
        Gazing = false;
        HeadFor(NormalColor, 0, 1, Ink, 3000);
        if (HasPicture) GazeImage?.Get<CanvasAppear>()?.Disappear();
    }

    public void OnSelect()
    {
        HeadFor(SelectedColor, -0.03f, 1.2f, Colour.Black, 3002);
        Selected = true;
        // A gallery grows its picture only while it is looked at; the other two kinds need just a
        // picture that is switched on, which the next line checks.
        bool grows = my_Paneltype is PanelType.Basale or PanelType.Swipe || my_Paneltype == PanelType.Gallery && Gazing;
        if (!grows || GazeImage is not { Active: true } picture) return;
        picture.Get<GazeMove>()?.Move = true;
        picture.Get<CanvasAppear>()?.FullVisible();
    }

    /// <summary>It counts as looked at; looking away gives it its first look again.</summary>
    public void DeSelect() => (Selected, Gazing) = (false, true);

    protected override void OnStarted()
    {
        PanelMat = Node.Children[0].Get<Renderer>()?.Material;
        PortraitMat = Node.Children[1].Get<Renderer>()?.Material;
        // A canvas with at least four children is required here. The fifth is optional and counts
        // only if it is active at this moment.
        var parts = Node.Find<Canvas>(includeInactive: true)!.Node.Children;
        PanelIcon = parts[0].Children[0].Get<Graphic>();
        (Text1, Text2) = (parts[1].Get<TextGraphic>(), parts[2].Get<TextGraphic>());
        GazeImage = parts[3];
        BasaleTxt = parts.Count > 4 && parts[4].Active;
        if (BasaleTxt) Text3 = parts[4].Get<TextGraphic>();
        Show(NormalColor);
    }

    protected override void OnUpdate()
    {
        if (!Moving) return;
        float share = Sixtieths.Share(Speed / 60);
        Node.LocalScale = Vector3.Lerp(Node.LocalScale, DesiredScale, share);
        var place = Node.LocalPosition;
        // Only the depth glides; X and Y stay as they are.
        Node.LocalPosition = place with { Z = place.Z + (DesiredPosition.Z - place.Z) * share };
        // The mix starts from the panel's own colour and goes to the cover as well, which keeps
        // both in step.
        if (PanelMat is { } panel) Show(Colour.Mix(panel.MainColour, DesiredColor, share));
        if (PanelIcon is { } icon) icon.Colour = Colour.Mix(icon.Colour, FinalIconColor, share);
        if (Text1 is { } first)
        {
            // Mixed once and given to both lines, so they cannot drift apart.
            var ink = Colour.Mix(first.Colour, FinalIconColor, share);
            first.Colour = ink;
            Text2?.Colour = ink;
        }
        if (BasaleTxt && Text3 is { } third) third.Colour = Colour.Mix(third.Colour, FinalIconColor, share);
        // Place and scale decide when to stop; the colours have no test of their own.
        Moving = Vector3.DistanceSquared(Node.LocalPosition, DesiredPosition) >= Same || Vector3.DistanceSquared(Node.LocalScale, DesiredScale) >= Same;
    }

    /// <summary>
    /// Sets goals and wakes OnUpdate. The queue alone changes at once: 3000 at rest, 3001 when
    /// looked at, 3002 when chosen.
    /// </summary>
    private void HeadFor(Colour colour, float depth, float scale, Colour ink, int queue)
    {
        (DesiredColor, DesiredPosition, DesiredScale, FinalIconColor) = (colour, new(0, 0, depth), new(scale), ink);
        PanelMat?.Queue = queue;
        Moving = true;
    }

    private void Show(Colour colour)
    {
        PanelMat?.MainColour = colour;
        PortraitMat?.MainColour = colour;
    }
}
