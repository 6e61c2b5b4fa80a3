using System.Numerics;

namespace Lumavo.UI;

/// <summary>What full-screen pages are made of that speak to the visitor from the foot of a picture.</summary>
public static class PicturePages
{
    private const int Margin = 60;
    private const float WidestColumn = 1260;

    /// <summary>The edition's picture, with a shade for the words.</summary>
    public static void StillBackdrop(this Node page)
    {
        Ground(page);
        Film.Still(page);
        Shade(page);
    }

    /// <summary>The same with the film that the term names.</summary>
    public static Film FilmBackdrop(this Node page, string clipTerm)
    {
        Ground(page);
        var film = Film.Fill(page, clipTerm);
        Shade(page);
        return film;
    }

    /// <summary>A column at the foot of the page, on the side where reading begins.</summary>
    public static Node WordsAtFoot(this Node page, string name = "Foot")
    {
        var foot = page.Row(name, 0, new Padding(Margin), Alignment.LowerLeft);
        foot.Rect.Fill();
        var words = foot.Column("Words", 30);
        words.Add(new LayoutElement { PreferredWidth = WidestColumn, MinimumWidth = 0, FlexibleWidth = 0 });
        words.Add(new UIPushAway());
        return words;
    }

    /// <summary>Sets the buttons off from the words.</summary>
    public static void Gap(this Node words) => words.Sized("Gap", float.NaN, 12);

    private static void Ground(Node page) => page.Add(new Image { Colour = Theme.Colour(ColorName.OnboardingBackgroundColor) });

    /// <summary>Dark as high as words stand, fading out above them; on a low screen that is all of it. A little at the top, for what stands there.</summary>
    private static void Shade(Node page)
    {
        const float words = 1080, fade = 170, top = 300;
        var above = Band(0, words, fade, 0, 0.6f);
        var below = Band(0, 0, words, 0.6f, 0.95f);
        Band(1, -top, top, 0.4f, 0);
        page.Add(new LetterWatch(scale =>
        {
            (above.Bottom, above.Top) = (words * scale, -words * scale - fade);
            below.Top = -words * scale;
        }));

        UiRect Band(float side, float bottom, float height, float upper, float lower)
        {
            var dark = Theme.Colour(ColorName.OnboardingBackgroundColor);
            var band = page.Child("Shade");
            band.Rect.Fill().Anchor(new(0, side), new(1, side));
            (band.Rect.Bottom, band.Rect.Top) = (bottom, -bottom - height);
            band.Add(new Image { TakesTouches = false });
            band.Add(new Gradient { From = dark.WithAlpha(upper), To = dark.WithAlpha(lower) });
            return band.Rect;
        }
    }
}
