/*
 * Lays out one help article from its record and keeps no state: the picture if there is one, a row
 * from Step for each step in order, and a foot that leads to the desk if the caller hands over a
 * way to ask.
 */
using System.Globalization;

namespace Lumavo.UI;

/// <summary>One help article: its picture, its steps, and the way to the desk for whoever is still stuck.</summary>
internal static class HelpArticlePage
{
    private const float NumberSize = 78, PictureHeight = 540;

    public static Template Of(HelpArticle article, Action? ask) => Template.Of("Article", root =>
    {
        var column = root.ListScreen(article.title, root.Add(new StackedView()).PopView);
        if (article.picture is { } path)
        {
            var frame = column.Sized("Picture", float.NaN, PictureHeight);
            // The picture goes to second place in the column, behind its first child.
            frame.SiblingIndex = 1;
            frame.Cover(Resources.LoadLater<Texture>(path), Pieces.CardRadius);
        }
        // Index counts from 0, so the first step is shown as 1.
        foreach (var (index, step) in article.steps.Index()) Step(column, index + 1, step);
        if (ask is null) return;
        var foot = column.Column("Foot", 0, new Padding(0, 0, 48, 0), Alignment.UpperCentre);
        foot.Say("Caption", "Support.StillStuck");
        foot.QuietButton("Support.Ask", ask, "WayColor").Node.Find<TextGraphic>()!.Weight = 600;
    });

    private static void Step(Node column, int number, HelpStep step)
    {
        var row = column.Row("Step", 36, alignment: Alignment.UpperLeft);
        var figure = row.Disc("Number", NumberSize, Theme.Colour("WayColor").WithAlpha(0.12f)).Say("Caption", number.ToString(CultureInfo.InvariantCulture), "WayColor");
        (figure.Weight, figure.Align) = (700, TextAlign.Centre);
        figure.Node.Rect.Fill();
        var words = row.Column("Words", 6);
        // The words take the width that the disc leaves, and may shrink to 0 rather than widen the
        // row.
        words.Add(new LayoutElement { MinimumWidth = 0, FlexibleWidth = 1 });
        words.Say("Body", step.title).Weight = 600;
        words.Say("Body", step.text, "SecondInkColor");
    }
}
