/*
 * Shows that a tour brings its own language along: each case opens one view of a French tour on a
 * French device and compares the labels on the canvases with the words expected. The constructor
 * sets the system language before it enters the tour. The theory then picks an opener from the
 * table by key, lets the host run and gathers the texts.
 */
namespace Lumavo.Tests.UI;

/// <summary>A French tour on a French device. The program itself knows no word of French.</summary>
public sealed class FourthLanguageTests : GuideTest
{
    /// <summary>
    /// Keys match the first argument of each case. The introduction needs no step, since it is
    /// already on screen after entering.
    /// </summary>
    private static readonly Dictionary<string, Action> Views = new()
    {
        ["introduction"] = static () => { },
        ["languages"] = static () => ((SwipeOnboarding)Global.Instance.onboardingController).TurnTo(1),
        ["settings"] = static () => Global.Instance.settingsViewController.Show(),
        ["places"] = static () => OpenPlace(),
        ["name"] = static () =>
        {
            OpenPlace();
            ((StationListItemManager)Global.Instance.stationOrganizer.openedListItemDetailView!).AskForTitle();
        },
    };

    public FourthLanguageTests()
    {
        Localisation.SystemLanguage = "fr";
        Enter("french");
    }

    [Theory]
    [InlineData("introduction", "Skip the introduction")]
    [InlineData("languages", "Français", "Deutsch")]
    [InlineData("settings", "Français", "Settings")]
    [InlineData("places", "Le premier navire", "Film at the start · Français", "Français")]
    [InlineData("name", "Français", "OK")]
    public void The_programs_words_are_read_in_another_language_and_no_language_bears_anothers_name(string view, params string[] texts)
    {
        string tour = Localisation.Sources[0].ExportCsv();
        Views[view]();
        Host.Run(1);
        string[] seen = [.. Canvas.All.SelectMany(canvas => canvas.Node.FindAll<TextGraphic>()).Select(label => label.Text)];
        Assert.All(texts, text => Assert.Contains(text, seen));
        // A label fails if the English lookup has other, non-empty words for it; no entry, or the
        // same words, passes.
        Assert.DoesNotContain(seen, text => Localisation.Translate(text, "en") is { Length: > 0 } words && words != text);
        // Opening a view may change neither the current language nor the tour's own table of
        // words.
        Assert.Equal(("fr", tour), (Localisation.CurrentCode, Localisation.Sources[0].ExportCsv()));
    }

    private static void OpenPlace()
    {
        UserManager.CurrentPersona = new Creator();
        Global.Instance.timebaseManager.GoToStationsScreen();
        Host.Run(1);
        Global.Instance.stationOrganizer.Open(Global.Instance.databaseManager.stations[0]);
        Host.Run(1);
    }
}
