/*
 * Checks how terms find their texts: from the headings of a sheet, through the order of the
 * sources and the languages to fall back on, to labels and sheets fetched from the network. The
 * constructor puts one small source into Localisation, and most tests add to it, replace it or
 * switch the current language before they translate. Http.Handler stands in for the network, and a
 * second TermSource with the same name shows what an import has kept for the next start.
 */
using System.Text;
using Lumavo.Engine;

namespace Lumavo.Engine.Tests.Localisation;

using Localisation = Lumavo.Engine.Localisation;

public sealed class LocalisationTests : HostTest
{
    /// <summary>
    /// "Bye" has no German text, and the notes column is no language although its heading has
    /// brackets like the others.
    /// </summary>
    private const string Sheet = "Term,English [en],German [de],Notes [for translators]\nHello,Hello,Hallo,greeting\nBye,Bye,,\n";

    private readonly TermSource source = new("texts");

    /// <summary>
    /// HostTest has reset and started the host before this runs, so the source goes to the fresh
    /// one.
    /// </summary>
    public LocalisationTests()
    {
        source.ImportCsv(Sheet, replace: true);
        Localisation.Sources.Add(source);
    }

    /// <summary>
    /// Null asks for the current language, here English. With a language given there is no falling
    /// back: a missing text, column or term gives the empty string.
    /// </summary>
    [Theory]
    [InlineData("Hello", null, "Hello")]
    [InlineData("Hello", "de", "Hallo")]
    [InlineData("Hello", "german", "Hallo")]
    [InlineData("Hello", "French", "")]
    [InlineData("Hello", "Notes", "")]
    [InlineData("Bye", "de", "")]
    [InlineData("Nothing", null, "")]
    public void A_term_has_a_text_per_language_or_none(string term, string? language, string text) =>
        Assert.Equal(text, Localisation.Translate(term, language));

    /// <summary>
    /// A code in brackets counts before the words around it, and its case and underscore are put
    /// right: "Brasil [pt_br]" gives pt-BR. Short words that merely look like codes, such as "in"
    /// or "do-not", must not become languages.
    /// </summary>
    [Theory]
    [InlineData("fr", "fr")]
    [InlineData("french", "fr")]
    [InlineData("Français", "fr")]
    [InlineData("pt_BR", "pt-BR")]
    [InlineData("Brasil [pt_br]", "pt-BR")]
    [InlineData("Latin [la]", "la")]
    [InlineData("zh-CN", "zh-CN")]
    [InlineData("zh_tw", "zh-TW")]
    [InlineData("sr-RS", "sr-RS")]
    [InlineData("no-NO", "no-NO")]
    [InlineData("Cat", null)]
    [InlineData("in", null)]
    [InlineData("x-notes", null)]
    [InlineData("do-not", null)]
    [InlineData("Notes [draft]", null)]
    [InlineData("Notes [fr, de]", null)]
    [InlineData("Notes", null)]
    [InlineData("", null)]
    public void A_column_is_a_language_however_people_head_it_and_notes_are_none(string heading, string? code)
    {
        var sheet = new TermSource("sheet");
        // Csv.Write puts quotes around a heading with a comma, such as "Notes [fr, de]", which
        // would otherwise split into two columns. Trim takes off the line end, so that the heading
        // can stand inside the row.
        sheet.ImportCsv($"Term,en,{Csv.Write([[heading]]).Trim()}\nHello,Hi,there\n", replace: true);
        Assert.Equal(code is null ? ["en"] : ["en", code], sheet.Languages.Select(language => language.Code));
        if (code is not null) Assert.Equal("there", sheet.GetText("Hello", code));
    }

    /// <summary>Scenes ask for "German".</summary>
    [Theory]
    [InlineData("de", "German")]
    [InlineData("German [de-DE]", "German")]
    [InlineData("Deutsch [de]", "German")]
    [InlineData("Brasil [pt-BR]", "Portuguese (Brazil)")]
    public void A_language_bears_its_English_name(string heading, string name) => Assert.Equal(name, Language.OfHeading(heading)?.Name);

    [Theory]
    [InlineData("en", "3 October 2026")]
    [InlineData("de", "3. Oktober 2026")]
    public void A_day_is_written_as_people_write_it(string language, string text)
    {
        Localisation.CurrentLanguage = language;
        // The format names just month and year; the day is added in the manner of the language,
        // with a dot in German.
        Assert.Equal(text, Localisation.WriteDay(new(2026, 10, 3), "MMMM yyyy"));
    }

    [Fact]
    public void The_device_remembers_the_chosen_language()
    {
        Localisation.CurrentLanguage = "German";
        // Saved at once, so the choice is on the disk before the restart.
        Preferences.Save();
        Restart();
        Localisation.Sources.Add(source);
        // A new run starts in English, and the remembered choice takes effect with RecallChoice.
        Assert.Equal("en", Localisation.CurrentCode);
        Localisation.RecallChoice();
        Assert.Equal("de", Localisation.CurrentCode);
    }

    [Fact]
    public void Later_sources_are_asked_for_what_the_first_lacks()
    {
        var second = new TermSource("more");
        second.ImportCsv("Term,de\nHello,Moin\nBye,Tschüs\n", replace: true);
        Localisation.Sources.Add(second);
        // Both sources have a German "Hello", and the first one wins. Its "Bye" is empty in
        // German, which counts as lacking, so the second is asked.
        Assert.Equal(("Hallo", "Tschüs"), (Localisation.Translate("Hello", "de"), Localisation.Translate("Bye", "de")));
    }

    /// <summary>The tour speaks French, and leaves the door's story empty in it; the program knows English and German.</summary>
    [Theory]
    [InlineData("Door", "fr", "La porte")]
    [InlineData("Door.Story", "fr", "")]
    [InlineData("Back", "fr", "Back")]
    [InlineData("Welcome", "fr", "Come in")]
    [InlineData("Welcome", "de", "Willkommen")]
    public void Words_that_must_be_read_follow_in_their_first_language_as_the_tour_words_them(string term, string language, string text)
    {
        // MustBeRead asks for some text rather than none. "Back" has no French, so its English is
        // taken. "Welcome" is in both sources, and the tour's English "Come in" goes before the
        // program's "Welcome". "Door.Story" is only in the tour, which doesn't set this, so it
        // stays empty.
        var program = new TermSource("program") { MustBeRead = true };
        program.ImportCsv("Term,en,de\nBack,Back,Zurück\nWelcome,Welcome,Willkommen\n", replace: true);
        // Replacing drops the rows from the constructor, so the tour has just these terms.
        source.ImportCsv("Term,fr,en\nDoor,La porte,The door\nDoor.Story,,It creaks.\nWelcome,,Come in\n", replace: true);
        Localisation.Sources.Add(program);
        Localisation.CurrentLanguage = language;
        Assert.Equal(text, Localisation.Translate(term));
        // Asked for French by name, even a term that must be read gives nothing when it has no
        // French. "Door" is left out because it has one.
        if (language == "fr" && term != "Door") Assert.Equal("", Localisation.Translate(term, language));
    }

    /// <summary>The tour speaks the German of Germany and the English of Britain, the program German and English.</summary>
    [Theory]
    [InlineData("Back", "de-DE", "Zurück")]
    [InlineData("Back", "zh-CN", "Back")]
    [InlineData("Door", "en", "The door")]
    [InlineData("Door", "de", "Die Tür")]
    [InlineData("Door", "zh-CN", "门")]
    public void Words_follow_in_another_kind_of_the_same_language_before_any_other(string term, string language, string text)
    {
        // "de-DE" finds the program's "de", and "en" finds the tour's "en-GB", so kinship works in
        // both directions. Chinese has no relative in the program, so "Back" falls to its first
        // language, English.
        var program = new TermSource("program") { MustBeRead = true };
        program.ImportCsv("Term,en,de\nBack,Back,Zurück\n", replace: true);
        source.ImportCsv("Term,zh-CN,German [de-DE],English [en-GB]\nDoor,门,Die Tür,The door\n", replace: true);
        Localisation.Sources.Add(program);
        Localisation.CurrentLanguage = language;
        Assert.Equal((text, text), (Localisation.Translate(term), Localisation.TranslateIntoAny(term)));
    }

    [Fact]
    public void Edited_texts_are_found_after_rebuilding_and_survive_an_export()
    {
        source.SetText("Hello", "en", "Good day, \"you\"");
        // SetText alone doesn't change what is found; the old text is answered until Rebuild.
        Assert.Equal("Hello", Localisation.Translate("Hello"));
        source.Rebuild();
        Assert.Equal("Good day, \"you\"", Localisation.Translate("Hello"));

        var copy = new TermSource("copy");
        copy.ImportCsv(source.ExportCsv(), replace: true);
        // The edited text has a comma and quotes, so the two exports agree only if these are
        // written and read back correctly.
        Assert.Equal(source.ExportCsv(), copy.ExportCsv());
    }

    [Fact]
    public void A_label_follows_the_language_and_keeps_its_text_without_a_translation()
    {
        var (known, unknown) = (Labelled("Hello"), Labelled("Nothing"));
        // No source has this language, so the known term shows its English text. The unknown one
        // keeps what the label had and is not blanked.
        Localisation.CurrentLanguage = "Klingon";
        Assert.Equal(("Hello", "as written"), (known.Text, unknown.Text));
        Localisation.CurrentLanguage = "de";
        Assert.Equal(("Hallo", "as written"), (known.Text, unknown.Text));

        static Label Labelled(string term)
        {
            var node = new Node(term);
            var label = node.Add(new Label { Text = "as written" });
            node.Add(new Localise { Term = term });
            return label;
        }
    }

    /// <summary>
    /// An unclosed quote and an empty answer are refused, and "Hello" stays. In 1252 the á is a
    /// single byte that is not valid UTF-8 here, so the encoding has to be told from the bytes.
    /// </summary>
    [Theory]
    [InlineData("Term,en\nHello,Hi\n", true, "Hi")]
    [InlineData("Term,en\nHello,\"Hi\n", false, "Hello")]
    [InlineData("", false, "Hello")]
    [InlineData("Term;en\nHello;Olá\n", true, "Olá", 1252)]
    public void A_remote_sheet_is_merged_or_leaves_everything_as_it_was(string csv, bool isNew, string text, int encoding = 65001)
    {
        byte[] sheet = (CodePagesEncodingProvider.Instance.GetEncoding(encoding) ?? Encoding.UTF8).GetBytes(csv);
        Http.Handler = (_, _) => Task.FromResult(new HttpAnswer(HttpOutcome.Success, 200, sheet, null, null));
        source.RemoteAddress = "https://sheets.example/terms";
        var (hasNewData, error) = Await(source.ImportRemote());
        Assert.Equal((isNew, isNew), (hasNewData, error is null));
        Assert.Equal(text, Localisation.Translate("Hello"));

        // Plays the next start of the program: the built-in sheet first, then what the import
        // kept. After a refused sheet this must still give "Hello", so nothing bad may have been
        // kept.
        var nextStart = new TermSource("texts");
        nextStart.ImportCsv(Sheet, replace: true);
        nextStart.ReadKept();
        nextStart.Rebuild();
        Assert.Equal(text, nextStart.Find("Hello", "en"));
    }

    [Fact]
    public void What_a_later_sheet_no_longer_has_is_gone_and_what_was_never_in_it_stays()
    {
        source.RemoteAddress = "https://sheets.example/terms";
        // The second sheet lacks Scene4 and leaves the German of Scene5 empty, so both texts must
        // vanish. "Hello" came from the constructor and never from a remote sheet, so it stays.
        foreach (string csv in (string[])["Term,en,de\nScene4,Old,Alt\nScene5,Five,Fünf\n", "Term,en,de\nScene5,Five,\n"])
        {
            Http.Handler = (_, _) => Task.FromResult(new HttpAnswer(HttpOutcome.Success, 200, Encoding.UTF8.GetBytes(csv), null, null));
            Await(source.ImportRemote());
        }
        Assert.Equal(("", "Five", ""), (Localisation.Translate("Scene4"), Localisation.Translate("Scene5"), Localisation.Translate("Scene5", "de")));
        Assert.Equal("Hello", Localisation.Translate("Hello"));
    }

    /// <summary>Whoever shares a sheet no longer, or a network that wants a login, answers with a page.</summary>
    [Fact]
    public void A_page_in_the_place_of_the_sheet_takes_no_text_away()
    {
        source.RemoteAddress = "https://sheets.example/terms";
        // The last one's script reads like the heading of a language.
        foreach (string answer in (string[])
        [
            "Term,en\nScene4,The gate\n", "<!doctype html><html><body>Please log in, then go on.</body></html>\n", "<html><script>show(1, all[0])</script></html>\n",
        ])
        {
            Http.Handler = (_, _) => Task.FromResult(new HttpAnswer(HttpOutcome.Success, 200, Encoding.UTF8.GetBytes(answer), null, null));
            // Only the real sheet begins with a T; the two pages must end with an error.
            Assert.Equal(answer[0] == 'T', Await(source.ImportRemote()).Error is null);
        }
        Assert.Equal("The gate", Localisation.Translate("Scene4"));

        // No sheet is imported here, so the text can come only from what was kept, which the pages
        // must not have overwritten.
        var nextStart = new TermSource("texts");
        nextStart.ReadKept();
        Assert.Equal("The gate", nextStart.Find("Scene4", "en"));
    }

    [Fact]
    public void A_silent_server_ends_the_import_within_ten_seconds()
    {
        Http.Handler = async (_, stop) =>
        {
            // Waits far longer than the limit below unless the import cancels the request through
            // this token.
            await Clock.Delay(60, real: true, stop);
            throw new InvalidOperationException("The request was not stopped.");
        };
        source.RemoteAddress = "https://sheets.example/terms";
        // Await throws what a task threw, so the import has to return its failure as an error and
        // not let the cancellation escape.
        Assert.NotNull(Await(source.ImportRemote(), limit: 10).Error);
    }
}
