/*
 * Follows an author's edits from the moment they are made until the server has them. Begin leaves
 * device and server with the same tour, and Edit then makes unsent work. StartAgain puts a new
 * DatabaseManager in place that knows just what was stored, and DownloadDatabaseFromLogin settles
 * which tour stays. In between, tests cut the network, change the server's files, replace answers
 * or switch logins. What counts afterwards is the change flags, the stored tour, the server's copy
 * and the tours set aside.
 */
using Lumavo.ContentServer;

namespace Lumavo.Tests.Content;

/// <summary>An author's work, through whatever happens to the program, the network and the account.</summary>
public class UnsentWorkTests() : ServedTest(Author, Other, "new@x.org")
{
    private const string Author = "a@x.org", Other = "b@x.org";

    private static string StoredTour => File.ReadAllText(InData(DatabaseManager.databaseFileName));

    /// <summary>Tours for which their author has preferred the server's.</summary>
    private static IEnumerable<string> GivenUp => Directory.GetFiles(StoredDatabase.AsideFolder, "*Database.json", SearchOption.AllDirectories)
        .Order(StringComparer.Ordinal).Select(File.ReadAllText);

    [Fact]
    public void Each_edit_is_stored_at_once_and_known_after_the_program_was_killed()
    {
        Begin(Author, stations: 3);
        // All these edits fall into one frame. The step after them lets storing begin, and the
        // next edit comes while that may still be going on; the file has to end with the last one.
        for (int number = 1; number <= 200; number++) Edit($"title {number}");
        Host.Step(1 / 60.0);
        Edit("the last one");
        Host.Run(0.1);
        Assert.Contains("\"the last one\"", StoredTour);

        var next = StartAgain();
        Assert.Equal("the last one", next.stations[0].titleTerm);
        // That there is unsent work is stored as well. The flags for texts and deletions stay
        // false, since Edit changed neither.
        Assert.Equal((true, false, false), (next.dataChanged, next.termDataChanged, next.dataDeleted));
    }

    [Fact]
    public void Whoever_puts_the_device_away_right_after_an_edit_loses_nothing()
    {
        Begin(Author, stations: 1);
        Edit("a moment before");
        // Losing the focus must store the edit within a single frame, as a device put away may
        // give the program no more time.
        App.SetFocus(false);
        Host.Step(1 / 60.0);
        Assert.Contains("\"a moment before\"", StoredTour);
        App.SetFocus(true);
        Host.Run(0.1);
        Edit("a moment later");
        // Not even one frame passes between this edit and the end of the program.
        Host.Quit();
        Assert.Contains("\"a moment later\"", StoredTour);
    }

    /// <summary>Large tours take more than a frame to be written.</summary>
    [Fact]
    public void Edits_are_stored_though_another_tour_comes_at_that_moment()
    {
        Begin(Author, stations: 400);
        Edit("a moment before");
        // Fetched before the other tour comes, so that it is the storing of this edit that is
        // awaited.
        var stored = Database.EditsStored;
        Database.LoadFromParsedJSON(RecordTests.Root(stations: 400));
        Await(stored);
        Assert.Contains("\"a moment before\"", StoredTour);

        // Here a large tour may still be on its way to the disk when a small one replaces it and
        // is edited too. If the slower write ended last, it would cover "a moment later".
        Edit("the last one");
        Database.LoadFromParsedJSON(RecordTests.Root(stations: 1));
        Host.Step(1 / 60.0);
        Edit("a moment later");
        Await(Database.EditsStored);
        Assert.Contains("\"a moment later\"", StoredTour);
    }

    [Fact]
    public void Sending_clears_only_what_was_in_it()
    {
        Begin(Author, stations: 1);
        Edit("sent");
        Database.KeepEdit(isDeletion: true);
        Assert.True(Await(Database.UploadDatabase(allowNotLoggedIn: false)));
        Assert.False(Database.dataChanged || Database.dataDeleted);

        Edit("sent, too");
        // Emptied to serve as a signal: once the upload has set a new timestamp, it has begun to
        // put the tour together, and an edit from then on isn't part of what is sent.
        Database.dataRoot.timestamp = "";
        var sending = Database.UploadDatabase(allowNotLoggedIn: false);
        Assert.True(Host.RunUntil(() => Database.dataRoot.timestamp != ""));
        Edit("meanwhile");
        Assert.True(Await(sending));
        // The upload succeeded, but clearing the flag would lose sight of "meanwhile". The same
        // must be true after a restart.
        Assert.True(Database.dataChanged);
        Assert.True(StartAgain().dataChanged);

        // A sending that fails leaves the flag as it was.
        Engine.Network.IsOffline = true;
        Assert.False(Await(Database.UploadDatabase(allowNotLoggedIn: false)));
        Assert.True(Database.dataChanged);
    }

    [Theory]
    [InlineData("as it was")]
    [InlineData("none")]
    [InlineData("no connection")]
    [InlineData("another")]
    [InlineData("sent just before the end")]
    public void A_login_leaves_unsent_work_in_its_place(string copyOnServer)
    {
        Begin(Author, stations: 2);
        Edit("my edit");
        Host.Run(0.1);
        string sent = SentBy(Author);
        if (copyOnServer == "none") File.Delete(sent);
        // Any difference in the text makes it another tour than the one this device last exchanged
        // with the server.
        if (copyOnServer == "another") File.WriteAllText(sent, File.ReadAllText(sent).Replace("2024", "2025", StringComparison.Ordinal));
        if (copyOnServer == "sent just before the end") Await(Database.UploadDatabase(allowNotLoggedIn: false));
        Engine.Network.IsOffline = copyOnServer == "no connection";

        var next = StartAgain();
        Assert.True(Await(next.DownloadDatabaseFromLogin(Author)));
        // The edit stands in all five cases. With another tour on the server it does so although
        // nobody has answered a question.
        Assert.Equal("my edit", next.stations[0].titleTerm);
        // Only a sending that was completed before the restart leaves nothing to send.
        Assert.Equal(copyOnServer != "sent just before the end", next.dataChanged);
    }

    [Theory]
    [InlineData("GET", "/files/")]
    [InlineData("POST", "/files/")]
    [InlineData("POST", "/terms")]
    [InlineData("POST", "/files/", "text/plain")]
    [InlineData("POST", "/terms", "text/plain")]
    public void Only_what_the_server_itself_has_taken_counts_as_sent(string method, string what, string type = "text/html")
    {
        Localisation.Sources[0].RemoteAddress = Backend.TermSheetAddress;
        Begin(Author, stations: 1);
        string before = File.ReadAllText(SentBy(Author)), name = RecordTerms.SetText("station001.title", "My words");
        Edit(name);
        // A success that somebody else gives, such as the welcome page of a network. Status 200
        // alone must therefore not count as the server's word, be it HTML or plain text.
        var welcome = Task.FromResult(new HttpAnswer(HttpOutcome.Success, 200, "Welcome"u8.ToArray(), null, type));
        // Only the calls named by the case get the false answer. Null lets the others reach the
        // server.
        Http.Handler = (call, _) => call.Method == method && call.Address.Contains($"/backend{what}", StringComparison.Ordinal) ? welcome : null!;
        Assert.False(Await(Database.UploadDatabase(allowNotLoggedIn: false)));
        Assert.True(Database.dataChanged);
        Assert.Equal(before, File.ReadAllText(SentBy(Author)));
        // Nor has the server another tour.
        Assert.True(Await(Database.DownloadDatabaseFromLogin(null)));
        Assert.Equal(name, StartAgain().stations[0].titleTerm);

        Http.Handler = null;
        // Found instead of Database, as StartAgain has put a new manager in place.
        Assert.True(Await(Found.UploadDatabase(allowNotLoggedIn: false)));
        Assert.False(Found.dataChanged || Found.termDataChanged);
    }

    /// <summary>As one does whose store was brought back from an older copy.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void A_server_that_has_forgotten_who_is_signed_in_gets_the_work_if_it_still_knows_the_login(bool isKnown)
    {
        Begin(Author, stations: 1);
        Edit("my edit");
        using (var store = Store.In(folder))
        {
            // Without its session the server no longer knows the caller. If the account is still
            // there, the upload signs in again by itself and succeeds; otherwise it fails and the
            // work stays unsent.
            store.Execute("delete from sessions");
            if (!isKnown) store.Execute("delete from accounts");
        }
        Assert.Equal(isKnown, Await(Database.UploadDatabase(allowNotLoggedIn: false)));
        Assert.Equal(!isKnown, Database.dataChanged);
        Assert.Contains("\"my edit\"", StoredTour);
        if (isKnown) return;

        // The same login works again once its account is back, and the upload needs no new LogIn
        // before it.
        server.Accounts.Add(Author, "secret");
        Assert.True(Await(Database.UploadDatabase(allowNotLoggedIn: false)));
        Assert.Contains("\"my edit\"", File.ReadAllText(SentBy(Author)));
    }

    /// <summary>Whichever of the two the server is slow to take.</summary>
    [Theory]
    [InlineData("/terms", "a colleague logs in")]
    [InlineData("/files/", "a colleague logs in")]
    [InlineData("/terms", "the tour is taken off")]
    [InlineData("/files/", "the tour is taken off")]
    public void A_tour_that_leaves_the_device_while_it_is_sent_is_taken_for_no_other(string late, string what)
    {
        Localisation.Sources[0].RemoteAddress = Backend.TermSheetAddress;
        Begin(Other, stations: 5);
        Begin(Author, stations: 2);
        string own = RecordTerms.SetText("station001.title", "My words");
        Edit(own);
        // The call is answered late and never reaches the server, so whatever arrives there comes
        // from elsewhere.
        Http.Handler = (call, _) => call.Method == "POST" && call.Address.Contains(late, StringComparison.Ordinal) ? TakeLate() : null!;
        var sending = Database.UploadDatabase(allowNotLoggedIn: false);
        Host.Run(2);
        // The upload must still be waiting when the tour leaves the device, or the case isn't
        // tested. The answer takes 10, and just 2 have passed.
        Assert.False(sending.IsCompleted);

        if (what == "the tour is taken off") Await(Database.DeleteCurrentDatabase(reload: true));
        else LogIn(Other);
        // New calls go to the server again, while the late answer is still to come.
        Http.Handler = null;
        if (what == "a colleague logs in") Assert.True(Await(Database.DownloadDatabaseFromLogin(null)));
        Edit(RecordTerms.SetText("station001.title", "Other words"));
        Await(sending);
        // By now the late success has arrived. It belongs to the tour that left, so it must not
        // clear the flags of the one edited since.
        Assert.True(Database.dataChanged && Database.termDataChanged);
        // Nor may the words of the first tour be noted as sent for the second one.
        Assert.DoesNotContain(own, Database.Unsent.SentTerms?.Keys ?? []);
        // The numbers of stations tell the tours apart: 5 for the colleague and 2 for the author,
        // both on the server and in the copy kept for each login.
        foreach (var (login, stations) in new[] { (Other, 5), (Author, 2) })
        {
            Assert.Equal(stations, DatabaseText.Read(File.ReadAllText(SentBy(login))).stations.Count);
            Assert.Equal(stations, DatabaseText.Read(Await(DatabaseCache.Read(login))!).stations.Count);
        }

        static async Task<HttpAnswer> TakeLate()
        {
            await Clock.Delay(10);
            return new(HttpOutcome.Success, 204, [], null, null);
        }
    }

    [Theory]
    [InlineData("Button.Yes", "of another device", false)]
    [InlineData("Button.No", "my edit", true)]
    public void Between_two_tours_of_a_login_its_author_decides(string answer, string title, bool isUnsent)
    {
        Begin(Author, stations: 1);
        Edit("of another device");
        Assert.True(Await(Database.UploadDatabase(allowNotLoggedIn: false)));
        string sent = SentBy(Author);
        // One more line break is enough to make the server's file differ from what this device
        // sent, while it still reads as the same tour.
        File.AppendAllText(sent, "\n");
        Edit("my edit");
        Host.Run(0.1);

        var next = StartAgain();
        Await(next.DownloadDatabaseFromLogin(Author));
        // Until there is an answer, the author's own tour stays in place.
        Assert.Equal("my edit", next.stations[0].titleTerm);
        Answer(answer);
        Assert.Equal((title, isUnsent), (next.stations[0].titleTerm, next.dataChanged));
        // With "No" the edit stays in the stored tour. With "Yes" it moves to the tours set aside,
        // and Single makes sure that this happens once.
        Assert.Contains("my edit", isUnsent ? StoredTour : GivenUp.Single());

        // The decision lasts: another start brings the same result without an answer.
        next = StartAgain();
        Await(next.DownloadDatabaseFromLogin(Author));
        Assert.Equal((title, isUnsent), (next.stations[0].titleTerm, next.dataChanged));
    }

    [Fact]
    public void Whoever_wants_the_newest_tour_gives_up_unsent_work_only_for_one_that_comes()
    {
        Begin(Author, stations: 2);
        string title = Database.stations[0].titleTerm;
        Edit("my edit");
        Engine.Network.IsOffline = true;
        // Renewing fails without a network, and then the edit must neither go nor count as sent.
        Assert.False(Await(Database.RenewDatabase()));
        Assert.Equal(("my edit", true), (Database.stations[0].titleTerm, Database.dataChanged));

        Engine.Network.IsOffline = false;
        // With a tour at hand the edit is replaced without a question, but it is set aside first.
        Assert.True(Await(Database.RenewDatabase()));
        Assert.Equal((title, false), (Database.stations[0].titleTerm, Database.dataChanged));
        Assert.Contains("my edit", GivenUp.Single());
    }

    [Theory]
    [InlineData("Button.Yes", "of another device", "Its words")]
    [InlineData("Button.No", "my edit", "My words")]
    public void What_another_device_has_sent_meanwhile_is_never_replaced_unasked(string answer, string title, string words)
    {
        Localisation.Sources[0].RemoteAddress = Backend.TermSheetAddress;
        Begin(Author, stations: 1);
        string name = RecordTerms.SetText("station001.title", "Its words");
        Edit("of another device");
        Assert.True(Await(Database.UploadDatabase(allowNotLoggedIn: false)));
        // Read now and put back after the author's edit, so the server has changed between two
        // sendings of this device.
        string others = File.ReadAllText(SentBy(Author)) + "\n";

        RecordTerms.SetText(name, "My words");
        Edit("my edit");
        File.WriteAllText(SentBy(Author), others);
        var sending = Database.UploadDatabase(allowNotLoggedIn: false);
        Assert.True(Until(() => Global.Instance.genericPopup.currentlyActive));
        Assert.Equal((false, others), (sending.IsCompleted, File.ReadAllText(SentBy(Author))));
        // The sheet is untouched as well while the question is open. Texts sent before the answer
        // would already have replaced the other device's words.
        Assert.DoesNotContain("My words", File.ReadAllText(Path.Combine(folder, "terms.csv")));

        Answer(answer);
        Assert.Equal(answer == "Button.No", Await(sending));
        // No flag is left in either case: after "No" the work has been sent, and after "Yes" it
        // has made way.
        Assert.Equal((title, words, false), (Database.stations[0].titleTerm, Localisation.Translate(name), Database.dataChanged || Database.termDataChanged));
        Assert.Contains($"\"{title}\"", File.ReadAllText(SentBy(Author)));
        Assert.Contains(words, File.ReadAllText(Path.Combine(folder, "terms.csv")));
    }

    [Fact]
    public void Whoever_copies_a_colleagues_tour_has_it_for_good_with_all_its_words()
    {
        Localisation.Sources[0].RemoteAddress = Backend.TermSheetAddress;
        Begin(Other, stations: 5);
        Edit(RecordTerms.SetText("station001.title", "The lantern"));
        Assert.True(Await(Database.UploadDatabase(allowNotLoggedIn: false)));
        Begin(Author, stations: 2);
        Edit("my draft");
        RecordTerms.SetText(Author + "-station002.title", "my words");
        Assert.True(Await(Database.DownloadDatabaseFromLogin(Other)));
        Await(Database.KeepCopy(Other));
        // These words belonged to the tour that the copy has replaced. Exported with it, they
        // would show up in a tour they were never written for.
        Assert.DoesNotContain("my words", RecordTerms.Export([], withOwn: true));
        Assert.True(Await(Database.UploadDatabase(allowNotLoggedIn: false), limit: 20));

        LogIn(Other);
        // A bare header takes the colleague's words off the server. The copy can keep its title
        // only if the words were sent under the author's own keys.
        Assert.True(Await(Backend.UploadTerms("Term,en\n", replace: true)).IsSuccess);
        LogIn(Author);
        Await(DatabaseManager.DownloadTerms());
        var next = StartAgain();
        Assert.True(Await(next.DownloadDatabaseFromLogin(null)));
        Assert.Equal((5, "The lantern", false), (next.stations.Count, next.stations[0].GetTitle(), next.dataChanged || next.termDataChanged));
        // The author's former tour had unsent work, so the copy sets it aside instead of dropping
        // it.
        Assert.Contains("my draft", GivenUp.Single());
    }

    /// <summary>As the server does once it no longer takes their password.</summary>
    [Fact]
    public void What_an_author_is_still_at_when_they_are_shown_out_is_theirs()
    {
        Begin(Author, stations: 1);
        LogOut();
        // Written after the logout, under the key of the login that has just ended. It has to be
        // kept for that login and come back with it.
        Edit(RecordTerms.SetText(Author + "-station001.title", "Its wheel turns."));
        Host.Run(0.1);
        LogIn(Author);
        var next = StartAgain();
        Assert.True(Await(next.DownloadDatabaseFromLogin(null)));
        Assert.Equal(("Its wheel turns.", true), (next.stations[0].GetTitle(), next.dataChanged && next.termDataChanged));
    }

    [Fact]
    public void Two_devices_that_send_in_the_same_moment_dont_cross()
    {
        Begin(Author, stations: 1);
        File.Copy(SentBy(Author), InData("copy"));
        File.WriteAllText(InData("mine"), "mine");
        File.AppendAllText(SentBy(Author), "\n");
        // The last argument is the file that the caller believes to be on the server. The other
        // device's line break makes it outdated, so the server refuses.
        Assert.False(Await(Backend.ReplaceFromFile("mine", $"guides/{Author}/{DatabaseManager.databaseFileName}", "copy")).IsSuccess);
        // Null claims that there is nothing on the server yet, which is just as wrong.
        Assert.False(Await(Backend.ReplaceFromFile("mine", $"guides/{Author}/{DatabaseManager.databaseFileName}", null)).IsSuccess);
        File.Copy(SentBy(Author), InData("copy"), overwrite: true);
        Assert.True(Await(Backend.ReplaceFromFile("mine", $"guides/{Author}/{DatabaseManager.databaseFileName}", "copy")).IsSuccess);
        Assert.Equal("mine", File.ReadAllText(SentBy(Author)));
        // Neither the two refusals nor the success may leave a partly received file behind.
        Assert.Empty(Directory.GetFiles(folder, "*.part", SearchOption.AllDirectories));
    }

    [Fact]
    public void Work_that_was_given_up_once_is_never_overwritten()
    {
        Begin(Author, stations: 2);
        // Two tours are given up in a row for one login, which would meet in a single file if its
        // name came from the login alone.
        foreach (string title in (string[])["first", "second"])
        {
            Edit(title);
            Assert.True(Await(Database.RenewDatabase()));
        }
        Begin(Other, stations: 5);
        // The files sort by age, so the first holds "first" and the second "second". Comparing
        // with two values also fails if there are fewer than two.
        Assert.Equal([true, true], GivenUp.Zip(["first", "second"]).Select(work => work.First.Contains($"\"{work.Second}\"", StringComparison.Ordinal)));

        LogIn(Author);
        Await(Database.DownloadDatabaseFromLogin(null));
        // Work set aside stays aside: the login doesn't bring it back as unsent.
        Assert.False(Database.dataChanged);
    }

    /// <summary>So begins a device that was a guest's in between.</summary>
    [Fact]
    public void Work_is_found_also_when_the_program_began_with_another_tour()
    {
        Begin(Author, stations: 2);
        Edit("my edit");
        Host.Run(0.1);
        // LoadJsonFile is left out on purpose: this manager starts with five stations from
        // elsewhere, and the login itself has to find the stored edit.
        var next = Global.Instance.databaseManager = new();
        next.LoadFromParsedJSON(RecordTests.Root(stations: 5));
        Assert.True(Await(next.DownloadDatabaseFromLogin(null)));
        Assert.Equal("my edit", next.stations[0].titleTerm);
    }

    [Theory]
    [InlineData("logged out")]
    [InlineData("another login")]
    [InlineData("a shared tour")]
    [InlineData("guest of a group")]
    public void Work_makes_room_for_another_tour_and_comes_back_with_its_login(string what)
    {
        Begin(Other, stations: 5);
        Begin(Author, stations: 2);
        Edit("my edit");
        Database.stations[1].titleTerm = RecordTerms.SetText("station002.title", "My own words");
        // The tour is taken off before the logout, which follows below for this case too. Only
        // with the shared tour does the author stay logged in.
        if (what == "logged out") Await(Database.DeleteCurrentDatabase(reload: false));
        if (what == "another login") LogIn(Other);
        else if (what != "a shared tour") LogOut();
        if (what == "guest of a group") Database.LoadFromParsedJSON(RecordTests.Root(stations: 5));
        else Await(Database.DownloadDatabaseFromLogin(Other));
        // The other tour begins without flags; those of the work that made room must not pass to
        // it.
        Assert.Equal((5, false, false), (Database.stations.Count, Database.dataChanged, Database.termDataChanged));
        // Storing the other tour writes to the device, so the author's work has to lie where this
        // doesn't cover it.
        Await(Database.SaveFile(updateTimestamp: false));
        // Left out for the shared tour, where the author is still logged in.
        if (what != "a shared tour") Edit("somebody else's");
        Host.Run(0.1);

        LogIn(Author);
        Assert.True(Await(Database.DownloadDatabaseFromLogin(null)));
        Assert.Equal("my edit", Database.stations[0].titleTerm);
        // Texts come back with the tour, not just its stations, and both flags with them.
        Assert.Equal("My own words", Localisation.Translate(Database.stations[1].titleTerm));
        Assert.True(Database.dataChanged && Database.termDataChanged);
    }

    [Fact]
    public void An_authors_words_stand_over_every_sheet_until_the_server_has_them()
    {
        var texts = Localisation.Sources[0];
        texts.ImportCsv("Term,en\nstation001.title,Shipped\nb@x.org-station001.title,Another author's\n", replace: true);
        Begin(Author, stations: 1);
        // Writing what the sheet already says keeps the shared key and counts as no change.
        // Different words get a key of the author's own, as the next step shows.
        Assert.Equal("station001.title", RecordTerms.SetText("station001.title", "Shipped"));
        Assert.False(Database.termDataChanged);

        // Nobody's words are changed but one's own.
        string own = RecordTerms.SetText("b@x.org-station001.title", "Mine");
        Assert.Equal("a@x.org-station001.title", own);
        Assert.Equal("Another author's", Localisation.Translate("b@x.org-station001.title"));
        Host.Run(0.1);

        // Taken out of the source in memory, so the restart can have the words only from what was
        // stored on the device.
        texts.Remove(own);
        StartAgain();
        Assert.Equal("Mine", Localisation.Translate(own));

        // A language that the tour doesn't have yet.
        Localisation.Sources.Add(new TermSource("Common") { Languages = { new Language("German", "de") } });
        Localisation.CurrentLanguage = "de";
        Assert.Equal(own, RecordTerms.SetText(own, "Meins"));
        Localisation.CurrentLanguage = "en";

        texts.RemoteAddress = Backend.TermSheetAddress;
        Assert.True(Await(Found.UploadDatabase(allowNotLoggedIn: false)));
        Assert.False(Found.termDataChanged);
        // Empties the source after the sending, so that both languages can have come back only
        // from the server.
        texts.ImportCsv("Term,en\n", replace: true);
        Await(DatabaseManager.DownloadTerms());
        Assert.Equal(("Mine", "Meins"), (Localisation.Translate(own), Localisation.Translate(own, "de")));
    }

    [Theory]
    [InlineData(true, 1)]
    [InlineData(false, 5)]
    public void An_author_without_a_tour_begins_with_an_empty_one_or_with_that_at_hand(bool requireLogin, int stations)
    {
        // Leaves five stations of another author at hand. With a required login the new author
        // gets an empty tour of one station; otherwise the five stay and become theirs.
        Begin(Other, stations: 5);
        Settings.requireLogin = requireLogin;
        LogIn("new@x.org");
        Assert.True(Await(Database.DownloadDatabaseFromLogin(null)));
        Assert.Equal(stations, Database.stations.Count);
        Assert.True(Database.BelongsToLogin("new@x.org"));
    }

    /// <summary>The server has never heard of it, and only now can say so.</summary>
    [Fact]
    public void A_tour_begun_without_a_network_stays_when_that_returns()
    {
        Localisation.Sources[0].RemoteAddress = Backend.TermSheetAddress;
        Settings.requireLogin = true;
        LogIn("new@x.org");
        // Begin isn't used here, as it would send the tour, and the server must not know of any.
        Database.ResetToEmptyDatabase();
        Database.stations[0].titleTerm = RecordTerms.SetText("station001.title", "The lost compass");
        // Finding nothing on the server counts as success and must neither empty the tour nor mark
        // its words as sent.
        Assert.True(Await(Database.DownloadDatabaseFromLogin(null)));
        Assert.Equal("The lost compass", Localisation.Translate(Database.stations[0].titleTerm));
        Assert.True(Database.termDataChanged);
        Assert.True(Await(Database.UploadDatabase(allowNotLoggedIn: false)));
        Assert.Contains("new@x.org-station001.title", File.ReadAllText(SentBy("new@x.org")));
    }

    [Fact]
    public void Whoever_puts_the_tools_away_is_asked_whether_to_send_until_it_is_sent()
    {
        Begin(Author, stations: 1);
        UserManager.CurrentPersona = new Creator();
        new Node("Offer").Add(new SendingOffer(Database));
        PutToolsAway();
        // There is nothing unsent yet, so putting the tools away asks nothing.
        Assert.False(Global.Instance.genericPopup.currentlyActive);

        Edit("my edit");
        // "No" comes first: it leaves the work unsent, and therefore the question has to come
        // again for "Yes".
        foreach (string answer in (string[])["Button.No", "Button.Yes"])
        {
            PutToolsAway();
            Answer(answer);
            Assert.True(Until(() => Database.dataChanged == (answer == "Button.No")));
        }
        Assert.Contains("my edit", File.ReadAllText(SentBy(Author)));
    }

    /// <summary>Tools and editor may be put away together.</summary>
    [Fact]
    public void Guests_get_a_tour_once()
    {
        Settings.accountsOrigin = "";
        Settings.useMultipeerGuideSync = true;
        LogIn(Author);
        UserManager.CurrentPersona = new Creator();
        var offer = new Node("Offer").Add(new SendingOffer(Database));
        Database.ResetToEmptyDatabase();
        Database.KeepTourEdit();
        Host.Run(0.5);

        int handedOver = 0;
        // Counts the lines that end this way in the log, as a measure of how often the tour is
        // handed over.
        Log.Written += line => handedOver += line.Text.EndsWith("Saved JSON database", StringComparison.Ordinal) ? 1 : 0;
        // Both calls start before either has ended. Guests would get the tour twice if the second
        // didn't take note of the first.
        Await(Task.WhenAll(offer.Ask(), offer.Ask()));
        Assert.Equal(1, handedOver);
    }

    [Fact]
    public void A_tour_begun_without_a_server_reaches_one_with_all_its_words()
    {
        Settings.accountsOrigin = "";
        LogIn(Author);
        UserManager.CurrentPersona = new Creator();
        new Node("Offer").Add(new SendingOffer(Database));
        Database.ResetToEmptyDatabase();
        Database.stations[0].titleTerm = RecordTerms.SetText("station001.title", "The lost compass");
        Database.KeepTourEdit();
        PutToolsAway();
        Assert.False(Global.Instance.genericPopup.currentlyActive);
        Await(Database.UploadDatabase(allowNotLoggedIn: false));
        // Whatever the upload returns, tour and words still count as unsent, and so they can go to
        // a server later.
        Assert.True(Database.dataChanged && Database.termDataChanged);

        Settings.accountsOrigin = server.Address;
        // Made anew after the address was set. The source of texts then takes its own address from
        // it, in time for the restart and the upload.
        var backend = Global.Instance.firebaseHandler = new Node("Backend").Add(new FirebaseHandler());
        Localisation.Sources[0].RemoteAddress = backend.TermSheetAddress;
        var next = StartAgain();
        Await(backend.SignInUserWithEmailAndPasswordAsync(Author, "secret"));
        Await(next.DownloadDatabaseFromLogin(null));
        Assert.True(Await(next.UploadDatabase(allowNotLoggedIn: false)));
        // A row is the key and then the English text, so this shows that the words arrived under
        // the very key that the station holds.
        Assert.Contains($"{next.stations[0].titleTerm},The lost compass", File.ReadAllText(Path.Combine(folder, "terms.csv")));
    }

    private static void PutToolsAway()
    {
        // Nobody may be listening, hence the question mark. The time after it lets an offer open
        // its question.
        EditToolbar.onHideToolbar?.Invoke();
        Host.Run(1);
    }

    private static DatabaseManager Found => Global.Instance.databaseManager;

    /// <summary>The login's tour, as it also lies on the server.</summary>
    private void Begin(string login, int stations)
    {
        // The order matters: the tour is sent as that login's and fetched again, after which the
        // device knows what the server has and a test starts without unsent work.
        LogIn(login);
        Database.LoadFromParsedJSON(RecordTests.Root(stations));
        Assert.True(Await(Database.UploadDatabase(allowNotLoggedIn: false)));
        Assert.True(Await(Database.DownloadDatabaseFromLogin(login)));
    }

    private void Edit(string title)
    {
        // The title is set as given, so a test may pass plain words or a key from SetText.
        // KeepEdit then marks the tour as changed and has it stored.
        Found.stations[0].titleTerm = title;
        Found.KeepEdit();
    }

    /// <summary>What a new start finds on the device.</summary>
    private static DatabaseManager StartAgain()
    {
        // The former manager is dropped without being told to finish, as when the program is
        // killed. Edits that must survive need to be stored before this.
        var next = Global.Instance.databaseManager = new();
        Await(next.LoadJsonFile(fallbackFile: null, ignorePersistentFile: false));
        return next;
    }
}
