/*
 * Plays out conflicts between devices of one login, whose tour and sheet of terms lie as files in
 * the server's folder. The constructor sets up D and then C, which stays in hand. TakeUp exchanges
 * the data folder, the DatabaseManager and the TermSource for those of another device, StartAgain
 * restarts the one in hand from its folder, and Send uploads. Tests tamper with the server's files
 * or its answers in between, then compare the device's texts, the change flags and what
 * VisitorsRead finds. To the question between two tours, "No" keeps the device's own and "Yes"
 * takes the server's.
 */
namespace Lumavo.Tests.Content;

/// <summary>
/// One author with several devices, each with a data folder of its own. All begin before anything was sent, so they give the
/// same numbers to their places, and their texts lie under the same keys.
/// </summary>
public class TwoDevicesTests : ServedTest
{
    private const string Author = "a@x.org", Neighbour = Author + "-b";
    private const string Title = Author + "-station001.title", Story = Author + "-station001.noARText", Scene = Author + "-scene001.description";

    /// <summary>
    /// The live objects of each device that was taken up. StartAgain replaces the entry, so a
    /// device that is put down and taken up goes on with its latest pair.
    /// </summary>
    private readonly Dictionary<string, (DatabaseManager Database, TermSource Texts)> running = [];
    /// <summary>
    /// "none" has no entry in running, so the first TakeUp finds no folder to move away.
    /// </summary>
    private string inHand = "none";

    public TwoDevicesTests() : base(Author, Neighbour)
    {
        Settings.requireLogin = true;
        LogIn(Author);
        // The order matters: C comes last and is therefore in hand when a test begins.
        foreach (string device in (string[])["D", "C"]) TakeUp(device);
    }

    /// <summary>
    /// Looked up at each use, because TakeUp and StartAgain put another manager in its place.
    /// </summary>
    private static DatabaseManager Found => Global.Instance.databaseManager;

    private string Sheet => Path.Combine(folder, "terms.csv");

    [Theory]
    [InlineData("while sending")]
    [InlineData("at the login")]
    [InlineData("at the login, and the program ends before it sends")]
    [InlineData("at the login, after an earlier version")]
    public void Whoever_keeps_a_tour_sends_it_with_all_its_texts(string when)
    {
        SendFromBoth();
        AddPlace("The well");
        if (when == "while sending") Assert.True(Send("No"));
        else
        {
            // The restart then finds no texts.json in the data folder, and the same texts have to
            // come out all the same.
            if (when.EndsWith("version", StringComparison.Ordinal)) File.Delete(InData("texts.json"));
            StartAgain("No");
            // No answer is handed in this time: the "No" given before has to outlast the restart.
            if (when.EndsWith("sends", StringComparison.Ordinal)) StartAgain();
            // The scene is empty because C never wrote one. "Its wheel turns." came from D, whose
            // tour was turned down, and must not slip in under the shared key.
            Assert.Equal(("The tower", "It leans.", ""), (Localisation.Translate(Title), Localisation.Translate(Story), Localisation.Translate(Scene)));
            Assert.True(Send());
        }
        Assert.False(Found.dataChanged || Found.termDataChanged);
        // D's "The mill" and "Its wheel turns." are gone from the sheet, and "Der Turm" and "It
        // leans." are back, though D's sending had removed them and C hasn't written them since.
        Assert.Equal(["Der Turm", "It leans.", "The bridge", "The tower", "The well"], VisitorsRead().Select(text => text.Text).Order(StringComparer.Ordinal));

        // The other device follows, and still has a copy of what it said itself.
        TakeUp("D");
        StartAgain();
        Assert.Equal(["The tower", "The bridge", "The well"], Found.stations.Select(station => Localisation.Translate(station.titleTerm)));
        AssertHolds([InData("texts.json.backup")], "The mill", "Its wheel turns.");
    }

    /// <summary>The sheet couldn't be had when the tour came to this device, so it learned only by sending how its own reads.</summary>
    [Fact]
    public void Whoever_keeps_a_tour_that_came_without_its_texts_keeps_what_they_have_sent_since()
    {
        Write(Title, "The tower");
        Write(Story, "It leans.");
        Assert.True(Send());
        TakeUp("D");
        // Only the sheet fails to come. Null passes a call on to the real server, so D gets the
        // tour itself without its texts.
        Http.Handler = (call, _) => call.Address.EndsWith("/terms.csv", StringComparison.Ordinal)
            ? Task.FromResult(new HttpAnswer(HttpOutcome.ConnectionError, 0, [], "cut off", null)) : null!;
        StartAgain();
        Http.Handler = null;
        Write(Title, "The mill");
        Write(Story, "Its wheel turns.");
        Assert.True(Send());

        TakeUp("C");
        StartAgain();
        Write(Title, "The gate");
        Write(Story, "It is shut.");
        Assert.True(Send());
        TakeUp("D");
        Write(Title, "The old mill");
        // D has changed just the title since C sent. The story must nevertheless go up as D last
        // sent it, "Its wheel turns.", in place of C's "It is shut.".
        Assert.True(Send("No"));
        Assert.Equal([(Story, "Its wheel turns."), (Title, "The old mill")], VisitorsRead());
    }

    [Theory]
    [InlineData("while sending")]
    [InlineData("at the login")]
    public void Whoever_gives_up_a_tour_finds_all_its_texts_in_the_copy(string when)
    {
        SendFromBoth();
        var others = VisitorsRead().ToArray();
        AddPlace("The well");
        // Sending counts as false here, since with "Yes" the server's tour is taken and nothing of
        // C's arrives.
        if (when == "while sending") Assert.False(Send("Yes"));
        else StartAgain("Yes");
        // The story is empty, as D never wrote one; C's "It leans." would be a leftover of the
        // tour given up.
        Assert.Equal(("The mill", "", "Its wheel turns."), (Localisation.Translate(Title), Localisation.Translate(Story), Localisation.Translate(Scene)));
        Assert.False(Found.dataChanged || Found.termDataChanged);
        Assert.Equal(others, VisitorsRead());
        // The copy holds more than the unsent "The well": texts that C had sent earlier are no
        // longer on the server either, so this is where they can still be found.
        AssertHolds(Directory.GetFiles(StoredDatabase.AsideFolder, "*", SearchOption.AllDirectories), "The tower", "Der Turm", "It leans.", "The bridge", "The well");
    }

    [Fact]
    public void A_text_that_was_emptied_is_gone_for_all()
    {
        Write(Title, "The tower", "Der Turm");
        Write(Story, "It leans.", "Er neigt sich.");
        Assert.True(Send());
        const string others = Neighbour + "-station001.title";
        // A row of the neighbour, put in behind the author's back. It has to survive the next
        // sending, which rewrites the author's rows.
        File.AppendAllText(Sheet, $"{others},The gate\n");
        Write(Story, "");
        Assert.True(Send());
        // Emptying the story in English leaves its German text alone. Ordinal order puts the
        // neighbour's key first, because "b" sorts before "s" after the common beginning.
        Assert.Equal([(others, "The gate"), (Story, "Er neigt sich."), (Title, "The tower"), (Title, "Der Turm")], VisitorsRead());
        TakeUp("D");
        StartAgain();
        Assert.Equal(("The tower", ""), (Localisation.Translate(Title), Localisation.Translate(Story)));
    }

    [Theory]
    [InlineData("at the login", true)]
    [InlineData("at the login", false)]
    [InlineData("at the login, after somebody else", true)]
    [InlineData("while sending", true)]
    [InlineData("while sending", false)]
    public void A_server_that_has_lost_its_store_gets_all_texts_again(string when, bool hasSheet)
    {
        Write(Title, "The tower", "Der Turm");
        Write(Story, "It leans.");
        AddPlace("The bridge");
        Assert.True(Send());
        // The tour is gone from the server, and the sheet is either gone too or holds a shipped
        // row and none of the author's.
        File.Delete(SentBy(Author));
        if (hasSheet) File.WriteAllText(Sheet, "Term,English [en],German [de]\nstation001.title,Shipped,\n");
        else File.Delete(Sheet);

        if (when.EndsWith("else", StringComparison.Ordinal)) Await(Found.DeleteCurrentDatabase(reload: false));
        if (when != "while sending")
        {
            StartAgain();
            // Nothing was edited, yet tour and texts count as unsent again, or the next sending
            // would have no reason to bring them back.
            Assert.True(Found.dataChanged && Found.termDataChanged);
        }
        else Write(Scene, "Its wheel turns.");
        Assert.Equal(["The tower", "The bridge"], Found.stations.Select(station => Localisation.Translate(station.titleTerm)));
        Assert.True(Send());
        Assert.False(Found.dataChanged || Found.termDataChanged);
        // A superset, because the sheet may hold more: the scene's text is in it when the loss
        // shows while sending.
        Assert.Superset(new HashSet<string> { "Der Turm", "It leans.", "The bridge", "The tower" }, VisitorsRead().Select(text => text.Text).ToHashSet());

        // The other device has never seen it.
        TakeUp("D");
        StartAgain();
        Assert.Equal(["The tower", "The bridge"], Found.stations.Select(station => Localisation.Translate(station.titleTerm)));
    }

    /// <summary>A proxy may say "not found" while its server begins anew.</summary>
    [Theory]
    [InlineData("at the login", 1)]
    [InlineData("at the login", 99)]
    [InlineData("while sending", 1)]
    public void What_another_device_has_sent_outlasts_a_server_that_isnt_found_for_a_moment(string when, int times)
    {
        Write(Title, "The tower", "Der Turm");
        Write(Story, "It leans.");
        Assert.True(Send());
        TakeUp("D");
        StartAgain();
        Write(Title, "The mill");
        Write(Story, "Its wheel turns.");
        Assert.True(Send());
        var others = VisitorsRead().ToArray();

        TakeUp("C");
        if (when == "while sending") Write(Story, "It has fallen.");
        // The count goes down only for calls that ask for the tour, since && stops before times--
        // for others. With 1 the first such call fails and the next gets through; with 99 they
        // fail until the handler is taken off.
        Http.Handler = (call, _) => call.Address.EndsWith(DatabaseManager.databaseFileName, StringComparison.Ordinal) && times-- > 0
            ? Task.FromResult(new HttpAnswer(HttpOutcome.HttpError, 404, [], "HTTP 404", null)) : null!;
        if (when == "while sending") Assert.False(Send("Yes"));
        else StartAgain();
        Http.Handler = null;
        // A tour that isn't found for a moment must not be taken for a lost store: were everything
        // marked unsent here, C's older tour would go up over D's.
        Assert.False(Found.dataChanged || Found.termDataChanged);
        StartAgain();
        Assert.Equal(("The mill", "Its wheel turns."), (Localisation.Translate(Title), Localisation.Translate(Story)));
        Assert.Equal(others, VisitorsRead());
    }

    [Theory]
    [InlineData("while sending")]
    [InlineData("at the login")]
    [InlineData("at the login, before anything new is written")]
    [InlineData("at the login, days after it was sent")]
    public void A_server_that_was_brought_back_from_a_backup_gets_all_texts_again(string when)
    {
        Write(Title, "The tower");
        AddPlace("The bridge");
        Assert.True(Send());
        // Tour and sheet are kept as they were after the first sending and put back after the
        // second, so the server ends up behind what this device knows it has sent.
        var backup = Array.ConvertAll([SentBy(Author), Sheet], file => (Name: file, Text: File.ReadAllText(file)));
        Write(Title, "The old tower", "Der alte Turm");
        AddPlace("The well");
        Assert.True(Send());
        if (when.EndsWith("sent", StringComparison.Ordinal)) StartAgain();
        foreach (var file in backup) File.WriteAllText(file.Name, file.Text);

        // The two cases with a comma log in before the story is written. "at the login" writes
        // first and restarts then, and "while sending" doesn't restart at all.
        if (when.Contains(',')) StartAgain();
        Write(Story, "It leans.");
        if (when == "at the login") StartAgain();
        // The device's newer tour stays without a question, as the server holds nothing but an
        // earlier state of the same work.
        Assert.Equal(["The old tower", "The bridge", "The well"], Found.stations.Select(station => Localisation.Translate(station.titleTerm)));
        Assert.True(Send());
        Assert.False(Found.dataChanged || Found.termDataChanged);
        Assert.Equal(["Der alte Turm", "It leans.", "The bridge", "The old tower", "The well"], VisitorsRead().Select(text => text.Text).Order(StringComparer.Ordinal));
    }

    /// <summary>From a proxy's store, or because it was long on its way.</summary>
    [Theory, InlineData("while sending"), InlineData("at the login")]
    public void An_old_answer_is_taken_for_no_backup(string when)
    {
        Write(Title, "The tower");
        Assert.True(Send());
        // C's first sending. Seen alone, it looks just like a server brought back from a backup,
        // since C has sent a newer tour after it.
        string earlier = File.ReadAllText(SentBy(Author));
        Write(Story, "It leans.");
        Assert.True(Send());
        TakeUp("D");
        StartAgain();
        Write(Title, "The mill");
        AddPlace("The well");
        Assert.True(Send());
        string newest = File.ReadAllText(SentBy(Author));
        var others = VisitorsRead().ToArray();

        TakeUp("C");
        if (when == "while sending") Write(Story, "It has fallen.");
        bool isOld = true;
        // Sets the server's file before each call: the first GET for the tour finds the earlier
        // text, all later ones the newest. Returning null lets the server answer from the file
        // just written.
        Http.Handler = (call, _) =>
        {
            bool isAsked = call.Method == "GET" && call.Address.EndsWith(DatabaseManager.databaseFileName, StringComparison.Ordinal);
            File.WriteAllText(SentBy(Author), isAsked && isOld ? earlier : newest);
            isOld &= !isAsked;
            return null!;
        };
        if (when == "while sending") Assert.False(Send("Yes"));
        else StartAgain();
        // isOld has turned false only if the old answer was really handed out; otherwise the test
        // would prove nothing.
        Assert.False(isOld || Found.dataChanged || Found.termDataChanged);
        Assert.Equal(["The mill", "The well"], Found.stations.Select(station => Localisation.Translate(station.titleTerm)));
        Assert.Equal(others, VisitorsRead());
    }

    /// <summary>Another device has sent its texts already, but not yet the tour that they belong to.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void A_tour_that_is_sent_again_after_a_fault_leaves_other_texts_alone(bool hadArrived)
    {
        Write(Title, "The tower");
        Assert.True(Send());
        // Stands for the other device's texts. The key is under the same login, so a second
        // sending that replaced all of the author's rows would wipe it out.
        File.AppendAllText(Sheet, $"{Scene},Its wheel turns.\n");
        Write(Story, "It leans.");
        // Fails the first POST of the tour and takes itself off. With hadArrived the file is put
        // in place first, so the tour is there and just the answer is lost.
        Http.Handler = (call, _) =>
        {
            if (call.Method != "POST" || !call.Address.EndsWith(DatabaseManager.databaseFileName, StringComparison.Ordinal)) return null!;
            Http.Handler = null;
            if (hadArrived) File.Copy(call.Form![0].FilePath!, SentBy(Author), overwrite: true);
            return Task.FromResult(new HttpAnswer(HttpOutcome.ConnectionError, 0, [], "cut off", null));
        };
        // One call is enough: the upload tries again by itself after the fault and asks nothing,
        // even if it finds its own tour on the server.
        Assert.True(Send());
        Assert.Null(Http.Handler);
        Assert.Equal(["It leans.", "Its wheel turns.", "The tower"], VisitorsRead().Select(text => text.Text).Order(StringComparer.Ordinal));
    }

    /// <summary>More often than the device remembers what it has sent.</summary>
    [Fact]
    public void However_often_a_tour_doesnt_arrive_its_author_isnt_asked_about_the_one_before()
    {
        Write(Title, "The tower");
        Assert.True(Send());
        Write(Story, "It leans.");
        // Texts still go through, since they aren't sent to "/files/". So the sheet runs ahead of
        // the tour on the server with each attempt.
        Http.Handler = (call, _) => call.Method != "POST" || !call.Address.Contains("/files/", StringComparison.Ordinal) ? null!
            : Task.FromResult(new HttpAnswer(HttpOutcome.ConnectionError, 0, [], "cut off", null));
        for (int times = 0; times < 3; times++) Assert.False(Send("Okay"));
        Http.Handler = null;
        // No answer is handed in. A question about the tour sent first would leave this upload
        // waiting.
        Assert.True(Send());
    }

    /// <summary>C sends a tour; D keeps its own instead, and C doesn't know that yet.</summary>
    private void SendFromBoth()
    {
        // C has to be in hand here, and is again at the end. D never learns of C's tour before it
        // sends, which is why it has to answer.
        Write(Title, "The tower", "Der Turm");
        Write(Story, "It leans.");
        AddPlace("The bridge");
        Assert.True(Send());

        TakeUp("D");
        Write(Title, "The mill");
        Write(Scene, "Its wheel turns.");
        Assert.True(Send("No"));
        // D's sending took C's rows out of the sheet, the German one included.
        Assert.Equal([(Scene, "Its wheel turns."), (Title, "The mill")], VisitorsRead());
        TakeUp("C");
    }

    private static void AssertHolds(string[] files, params string[] texts)
    {
        // The files are joined, so a text may lie in any of them. The quotes make it match as a
        // whole JSON string: "The tower" isn't found inside "The old tower is shut".
        string all = string.Concat(files.Select(File.ReadAllText));
        Assert.All(texts, text => Assert.Contains($"\"{text}\"", all));
    }

    /// <summary>What visitors find in the sheet.</summary>
    private IEnumerable<(string Term, string Text)> VisitorsRead()
    {
        // A source of its own, filled from the file, so that no device's memory can hide a text
        // missing from the sheet. Pairs come by term and then by language, without empty cells.
        var sheet = new TermSource("Visitor");
        sheet.ImportCsv(File.ReadAllText(Sheet), replace: true);
        return from term in sheet.Terms.Order(StringComparer.Ordinal)
               from language in sheet.Languages
               let text = sheet.GetText(term, language.Code)
               where text != ""
               select (term, text);
    }

    /// <summary>All others go on as they are. One that is new logs in.</summary>
    private void TakeUp(string device)
    {
        // Gives writes that are still under way time to end before their folder is moved.
        Host.Run(2);
        // The device in hand has its folder at Files.DataFolder. It must be moved away before the
        // next one can take that place.
        if (running.ContainsKey(inHand)) Directory.Move(Files.DataFolder, FolderOf(inHand));
        inHand = device;
        if (running.TryGetValue(device, out var awake))
        {
            Directory.Move(FolderOf(device), Files.DataFolder);
            (Global.Instance.databaseManager, Localisation.Sources[0]) = awake;
            return;
        }
        // A device without an entry begins with an empty folder; StartAgain then enters it in
        // running.
        Directory.CreateDirectory(Files.DataFolder);
        StartAgain();
    }

    /// <summary>The program ends and begins anew on the device in hand.</summary>
    private void StartAgain(string? answer = null)
    {
        Host.Run(2);
        var texts = new TermSource("Terms") { Languages = { new("English", "en"), new("German", "de") }, RemoteAddress = Backend.TermSheetAddress };
        texts.ReadKept();
        var database = new DatabaseManager();
        running[inHand] = (database, texts);
        (Global.Instance.databaseManager, Localisation.Sources[0]) = running[inHand];
        // What lies on the device is loaded before the server is asked, as the login has to weigh
        // one against the other.
        Await(database.LoadJsonFile(fallbackFile: null, ignorePersistentFile: false));
        Await(database.DownloadDatabaseFromLogin(null));
        // The login above ends while its question is still open, so the answer can come
        // afterwards.
        if (answer != null) Answer("Button." + answer);
        Host.Run(2);
    }

    /// <summary>Whether all has arrived; the answer is for the question that comes first.</summary>
    private static bool Send(string? answer = null)
    {
        var sending = Found.UploadDatabase(allowNotLoggedIn: false);
        // Unlike the login, an upload waits for its answer, so this has to come before the await.
        // The result is false if the server's tour was chosen.
        if (answer != null) Answer("Button." + answer);
        bool isSent = Await(sending);
        Host.Run(2);
        return isSent;
    }

    private static void AddPlace(string title)
    {
        var station = Found.CreateStation(null, createTerms: true, dontInvokeEvent: false);
        // SetText returns the key it has really written under, which can differ from the one asked
        // for, so the station must take that one.
        station.titleTerm = RecordTerms.SetText(RecordTerms.KeyOf(station, "title"), title);
        Found.KeepTourEdit();
    }

    private static void Write(string term, string text, string? german = null)
    {
        var station = Found.stations[0];
        // Title and story are tied to the first station. The scene's text is written as a term
        // alone, with no field that points to it.
        if (term == Title) station.titleTerm = term;
        if (term == Story) station.noARTextTerm = term;
        RecordTerms.SetText(term, text);
        if (german != null)
        {
            // SetText writes in the current language, so it is switched for the German text and
            // set back to English, in which the tests read.
            Localisation.CurrentLanguage = "de";
            RecordTerms.SetText(term, german);
            Localisation.CurrentLanguage = "en";
        }
        Found.KeepEdit();
    }

    private string FolderOf(string device) => $"{Files.DataFolder}-{device}";
}
