namespace Lumavo.UI;

/// <summary>What full-screen pages are made of that speak to the visitor from the foot of a picture.</summary>
public static class PicturePages
{
    private const int Margin = 60;
    private const float WidestColumn = 1260;

    /// <summary>The edition's picture, with a shade for the words.</summary>
    public static void StillBackdrop(this Node page)
    {
        var place = Ground(page);
        Film.Still(place.Frame);
        place.Shade();
    }

    /// <summary>The same with the film that the term names.</summary>
    public static Film FilmBackdrop(this Node page, string clipTerm)
    {
        var place = Ground(page);
        var film = Film.Fill(place.Frame, clipTerm);
        place.Shade();
        return film;
    }

    /// <summary>A column at the foot of the page, on the side where reading begins.</summary>
    /// <param name="above">What stands at the page's top keeps so much for itself.</param>
    public static Node WordsAtFoot(this Node page, string name = "Foot", int above = Margin)
    {
        var foot = page.Row(name, 0, new Padding(Margin, Margin, above, Margin), Alignment.LowerLeft);
        foot.Rect.Fill();
        var words = foot.Column("Words", 30);
        words.Add(new LayoutElement { PreferredWidth = WidestColumn, MinimumWidth = 0, FlexibleWidth = 0 });
        words.Add(new UIPushAway());
        words.Add(new WordsOnPicture());
        return words;
    }

    /// <summary>What a page says, above its buttons: where there is no room for all of it, it scrolls, and they stand still.</summary>
    public static Node Told(this Node words) => words.ScrollingFirst("Told", Theme.Colour(ColorName.OnboardingBackgroundColor), 30);

    /// <summary>Sets the buttons off from the words.</summary>
    public static void Gap(this Node words) => words.Sized("Gap", float.NaN, 12);

    private static PicturePlace Ground(Node page)
    {
        page.Add(new Image { Colour = Theme.Colour(ColorName.OnboardingBackgroundColor) });
        return PicturePlace.Build(page);
    }
}
