/*
 * Tests how RecordTerms gives an author's texts their keys and keeps shipped texts untouched. The
 * constructor lays two term sources over each other, loads two stations with their scenes and lets
 * both stations share one shipped title. Each test logs in first, because an author's own key
 * begins with the login.
 */
namespace Lumavo.Tests.Content;

/// <summary>Each text of a tour stands under a key of its own, whatever else its author has ever said.</summary>
public sealed class RecordTermsTests : ContentTest
{
    public RecordTermsTests()
    {
        // The first line is a text from another tour under the key that this author's third
        // station would get. The second hides the English title of the source below it, which has
        // German and Arabic besides.
        Localisation.Sources[0].ImportCsv("Term,en\na@x.org-station003.noARText,Told in another tour\nstation001.title,At your place\n", replace: true);
        var below = new TermSource("Below");
        below.ImportCsv("Term,en,de,ar\nstation001.title,At home,Bei dir zu Hause,في منزلك\n", replace: true);
        Localisation.Sources.Add(below);
        Database.LoadFromParsedJSON(RecordTests.Root(stations: 2));
        foreach (var station in Database.stations) station.titleTerm = "station001.title";
    }

    [Fact]
    public void Records_that_share_a_shipped_text_dont_share_what_their_author_makes_of_it()
    {
        LogIn("a@x.org");
        var (first, second) = (Database.stations[0], Database.stations[1]);
        first.titleTerm = RecordTerms.SetText(first.titleTerm, "The mill");
        second.titleTerm = RecordTerms.SetText(second.titleTerm, "The well");
        Assert.Equal(("The mill", "The well"), (first.GetTitle(), second.GetTitle()));
        Assert.Equal("At your place", Localisation.Translate("station001.title"));

        // Earlier versions of the program gave both the same key.
        second.titleTerm = first.titleTerm;
        // Both stations now point to one key, so removing the second must leave the text that the
        // first still uses.
        Database.RemoveStation(second);
        Assert.Equal("The mill", first.GetTitle());
    }

    [Fact]
    public void A_new_text_begins_empty()
    {
        LogIn("a@x.org");
        // Two stations and scenes are loaded, so the next ones get the number 003, for which texts
        // are lying about already.
        Database.scenes[0].titleTerm = RecordTerms.SetText("a@x.org-scene003.title", "Two days late");
        var (station, scene) = (Database.CreateStation(null, createTerms: true, dontInvokeEvent: false), Database.CreateScene(null, createTerms: true));
        Assert.Equal(("003", "003"), (station.stationID, scene.sceneID));
        Assert.Equal(("", ""), (RecordTerms.TextOf(RecordTerms.KeyOf(station, "noARText")), RecordTerms.TextOf(scene.titleTerm)));
    }

    [Fact]
    public void A_new_place_doesnt_speak_by_the_key_of_a_deleted_one_that_the_server_still_has()
    {
        LogIn("a@x.org");
        var gone = Database.stations[1];
        gone.titleTerm = RecordTerms.SetText("a@x.org-station002.title", "The mill");
        Database.RemoveStation(gone);
        var made = Database.CreateStation(null, createTerms: true, dontInvokeEvent: false);
        // The freed number 002 is given out again, so the key has to differ by something other
        // than the number.
        Assert.Equal(gone.stationID, made.stationID);
        Assert.NotEqual(gone.titleTerm, RecordTerms.KeyOf(made, "title"));
    }

    [Fact]
    public void Whoever_corrects_one_language_keeps_the_others_from_whichever_sheet_has_them()
    {
        LogIn("a@x.org");
        string own = RecordTerms.SetText("station001.title", "At your house");
        // English was set in the author's own text; the other two languages were carried over from
        // the lower source.
        Assert.Equal(["At your house", "Bei dir zu Hause", "في منزلك"], ((string[])["en", "de", "ar"]).Select(language => Localisation.Translate(own, language)));
    }
}
