namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>A way to order a list, said in words; a line stands under the chosen one, an arrow beside it when it is turned round.</summary>
internal sealed class OrderTab
{
    private readonly TextGraphic label;
    private readonly Graphic line;
    private readonly Node tab, arrow;

    public OrderTab(Node under, string term, Action click)
    {
        tab = under.Column(term, 6, new Padding(0, 18));
        tab.Add(new LayoutElement { FlexibleWidth = 0 });
        tab.Add(new TouchSurface());
        var words = tab.Row("Words", 9);
        label = words.Say("Caption", term);
        label.Wraps = false;
        arrow = words.Picture("arrow-up", 36, Theme.Colour(ColorName.ViewForegroundColor)).Node;
        line = tab.Sized("Line", float.NaN, 6).Add(new RoundedImage { Radii = new(3), TakesTouches = false });
        tab.Add(new Button()).Click += click;
    }

    public void Show(bool isChosen, bool isTurned)
    {
        var ink = Theme.Colour(ColorName.ViewForegroundColor);
        (label.Colour, label.Weight) = isChosen ? (ink, 600) : (Theme.Colour("ThirdInkColor"), 500);
        line.Colour = ink.WithAlpha(isChosen ? 1 : 0);
        arrow.Active = isChosen && isTurned;
        tab.GetOrAdd<ReaderElement>().IsChosen = isChosen;
    }
}
