/*
 * Shows the editor's pages as tabs of equal width and slides a field behind the chosen one. Build
 * makes one tab for each entry of EditorPages.All and registers it with the Menu. A tap goes to
 * the Menu, whose page callback moves the field, marks the tab and tells the caller through
 * turned. OnEnabled lays everything out again from shown and chosen.
 */
namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>The names of the pages side by side; a white field slides to the one that is shown.</summary>
internal sealed class PageSwitch : Component, IUiComponent
{
    public const float Height = 144;

    /// <summary>Larger letters need the pictures' room, so that all names keep one size.</summary>
    private const float MostWithPictures = 1.3f;

    private const int Inset = 12;
    private const float SlideSeconds = 0.2f;

    private readonly List<(Node Node, IconImage Picture, TextGraphic Name)> tabs = [];
    private Node field = null!;
    /// <summary>
    /// Where the field stands, counted in tabs; 0.5 is halfway between the first and the second. It
    /// runs behind chosen during a slide.
    /// </summary>
    private float shown;
    private int chosen;

    public required HorizontalScrollMenu Menu { get; init; }

    public static PageSwitch Build(Node under, Action<int> turned)
    {
        var node = under.Child("Page Switch");
        node.Add(new RoundedImage { Colour = Theme.Colour("LineColor"), Radii = new(Pieces.ButtonRadius) });
        var way = node.Child("Way");
        way.Rect.Fill(Inset);
        var field = way.Child("Field");
        field.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(Pieces.ButtonRadius - Inset), TakesTouches = false });
        // The menu must be there before the loop, since AddTab adds a page to it for each tab.
        var pageSwitch = new PageSwitch { Menu = node.Add(new HorizontalScrollMenu { enableScrolling = false }), field = field };
        for (int i = 0; i < EditorPages.All.Length; i++) pageSwitch.AddTab(way, i, turned);
        node.Add(new LetterWatch(letters => pageSwitch.tabs.ForEach(tab => tab.Picture.Node.Active = letters <= MostWithPictures)));
        return node.Add(pageSwitch);
    }

    protected override void OnEnabled()
    {
        // The tabs are placed here and not in AddTab, because their width depends on the final
        // number of tabs.
        for (int i = 0; i < tabs.Count; i++) Put(tabs[i].Node.Rect, i);
        PutField(shown);
        MarkChosen();
    }

    private void AddTab(Node way, int place, Action<int> turned)
    {
        var (_, icon, term, _) = EditorPages.All[place];
        var tab = way.Row(term, 18, new Padding(24, 0), Alignment.MiddleCentre);
        tab.Add(new TouchSurface());
        var picture = tab.Picture(icon, 48, Theme.Colour("SecondInkColor"));
        var name = tab.Say("Label", term);
        name.Wraps = false;
        tabs.Add((tab, picture, name));
        var mark = tab.Child("Place");
        // The menu gets this empty node as its page. Left out of the layout, it takes no room
        // beside picture and name.
        mark.Add(new LayoutElement { Ignored = true });
        Menu.pages.Add(new(mark, () =>
        {
            chosen = place;
            // The slide starts from shown, so a tap during a slide carries on from where the field
            // is and doesn't jump.
            Tweens.To(this, () => shown, PutField, place, SlideSeconds);
            MarkChosen();
            turned(place);
        }));
        // The tap goes through the menu, so that its own selection and the marked tab stay in
        // step.
        tab.Add(new Button()).Click += () => Menu.SelectPageItem(place);
    }

    private void MarkChosen()
    {
        for (int i = 0; i < tabs.Count; i++)
        {
            var ink = i == chosen ? Theme.Colour(ColorName.ViewForegroundColor) : Theme.Colour("SecondInkColor");
            (tabs[i].Picture.Colour, tabs[i].Name.Colour, tabs[i].Name.Weight) = (ink, ink, i == chosen ? 600 : 500);
            // The choice is also set on the ReaderElement, as colour and weight alone show it only
            // to the eye.
            tabs[i].Node.GetOrAdd<ReaderElement>().IsChosen = i == chosen;
        }
    }

    private void PutField(float place)
    {
        shown = place;
        Put(field.Rect, place);
    }

    private void Put(UiRect part, float place)
    {
        // With four tabs the share is 0.25, so place 1 reaches from 0.25 to 0.5. Place 1.5, in the
        // middle of a slide, reaches from 0.375 to 0.625.
        float share = 1f / tabs.Count;
        part.InReadingOrder().Fill().Anchor(new(place * share, 0), new((place + 1) * share, 1));
    }
}
