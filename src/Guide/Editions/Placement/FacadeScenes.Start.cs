/*
 * Builds the scene that the host opens first: a root that looks after the language, and a canvas
 * with a ground, a square splash and the film page. BuildFilm makes that page hidden and returns
 * it, and SplashScreen holds it as the object to activate. The button on the page then loads the
 * Manager scene.
 */
namespace Lumavo.General;

// The splash, and the film that says what this is about.
public static partial class FacadeScenes
{
    private const string Ink = nameof(ColorName.OnboardingForegroundColor);
    private const float SplashSize = 780, FilmRatio = 16f / 9;

    private static void BuildStart(Scene scene)
    {
        var language = scene.Root("Language");
        language.Add(new StonesLanguage(language.Add(new ParseLocalJsons())));
        var canvas = scene.Screen("Canvas", CanvasOrder.Views);
        canvas.Filling("Ground").Add(new Image { Colour = Theme.Colour(ColorName.OnboardingBackgroundColor) });
        var splash = canvas.Child("Splash");
        splash.Rect.Pin(0.5f, 0.5f, SplashSize, SplashSize);
        splash.Add(new RawImage { Texture = Resources.Load<Texture>("pictures/facades"), TakesTouches = false });
        splash.Add(new SplashScreen { ObjectToActivate = BuildFilm(canvas) });
    }

    private static Node BuildFilm(Node canvas)
    {
        var page = canvas.Filling("Film", visible: false);
        page.Add(new Mask());
        var film = page.Child("Picture");
        // The picture covers the whole page and the Mask cuts off the rest: on a page of 1000 by
        // 2000 it grows to about 3556 by 2000 and loses 1278 on each side.
        film.Add(new AspectFitter { Mode = AspectMode.EnvelopeParent, Ratio = FilmRatio });
        film.Add(new RawImage { TakesTouches = false });
        film.Add(new VideoPlayer { Clip = Resources.Load<VideoClip>("videos/facades"), Loops = true, Sound = VideoSound.None });
        film.Add(new MemorivaIntroVideo { placeholder = Resources.Load<Texture>("pictures/facades-film") });
        page.ShadeFoot("Shade");
        var words = page.Safe().WordsAtFoot();
        words.Tell("Display", "filmTitel", Ink);
        words.Tell("Body", "filmText", Ink);
        words.Gap();
        // "weiter" is a table key, not the final text: FromTable hands it to a LocalizeVardu on
        // the button's label.
        words.PrimaryButton("weiter", static () => Scenes.Load(Manager)).FromTable();
        return page;
    }
}
