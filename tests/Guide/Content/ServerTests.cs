/*
 * Plays the guide's network code against a running server: media, logins, tours, terms, codes and
 * world maps, and what happens when a connection breaks or something else answers. The base class
 * starts the server with empty data and removes it afterwards; the constructor puts a FragileWire
 * in front of it and points the guide there. Faults come in two ways: the wire runs out of bytes,
 * or Http.Handler answers a call itself, where null lets the call go on to the server. Results are
 * checked at both ends, on the device and in the server's library or folder.
 */
using Lumavo.ContentServer;
using Newtonsoft.Json.Linq;

namespace Lumavo.Tests.Content;

/// <summary>The guide and the real server, over a real connection.</summary>
public class ServerTests : ServedTest
{
    /// <summary>
    /// Stands between guide and server. A test sets how many bytes of an answer or a request may
    /// still pass, and Mend lifts the limit.
    /// </summary>
    private readonly FragileWire wire;
    private readonly WebUploadDownloadHandler handler = new();

    /// <summary>
    /// The first login is the tail of the second, so code that looks for a login somewhere in a
    /// text instead of comparing it whole would mix the two up.
    /// </summary>
    public ServerTests() : base("a@example.org", "ba@example.org")
    {
        wire = new(server.Address);
        // The token follows the address after a #. It is the author's, so the handler may upload,
        // list and delete.
        Network.ContentServer.TryUse($"{wire.Address}#{server.Tokens.Author}");
        UploadDownloadManager.handlers.AddRange([new NullHandler(), handler]);
    }

    public override void Dispose()
    {
        // The wire is closed before the server that it leads to.
        wire.Dispose();
        base.Dispose();
    }

    [Fact]
    public void An_upload_is_listed_and_comes_back_on_another_device()
    {
        LogIn("a@example.org");
        byte[] picture = new Texture(60, 40).EncodePng();
        File.WriteAllBytes(InData("Möwe.png"), picture);
        // Without a folder a picture goes to _Vista Images below the project and the login; the
        // second upload names its folder. An empty message means success.
        Assert.Equal("", Await(handler.UploadAsset(InData("Möwe.png"), null, null)).Message);
        Assert.Equal("", Await(handler.UploadAsset(InData("Möwe.png"), "_Mixies", null)).Message);
        Await(handler.ReloadFileList());

        var entry = handler.AssetListDownloadResult!.assets[0];
        Assert.Equal(("Möwe", "png", "demo/a@example.org/_Vista Images/Möwe"), (entry.name, entry.extension, entry.path));
        Assert.Equal(2, handler.AssetListDownloadResult.assets.Count);
        Assert.Equal(picture, File.ReadAllBytes(server.Library.PathOf(server.Library.GetFile(entry.address)!)));

        // Being listed doesn't put a medium on the device; loading it does.
        Assert.False(Await(handler.IsOnDevice(entry.address)));
        Assert.Equal(60, Await(UploadDownloadManager.LoadAsset<Texture>(entry.address)).Result!.texture!.Width);
        Assert.True(Await(handler.IsOnDevice(entry.address)));

        Assert.True(Await(handler.DeleteAsset(entry.address)).IsSuccess);
        Assert.Equal("Cannot find asset to delete !", Await(handler.DeleteAsset("other")).Message);
        // Two copies were sent under one name, and deleting by address takes just the one that was
        // meant.
        Assert.Single(server.Library.GetFiles());
    }

    [Fact]
    public void Large_pictures_arrive_reduced_and_stay_when_the_network_goes()
    {
        // One pixel above the limit of 2048 is enough to be reduced. The height follows and is cut
        // off, not rounded: 100 * 2048 / 2049 = 99.95 becomes 99.
        string id = Add("large.png", new Texture(2049, 100).EncodePng());
        var requests = Await(Task.WhenAll(UploadDownloadManager.LoadAsset<Texture>(id), UploadDownloadManager.LoadAsset<Sprite>(id)));
        Assert.Equal((2048, 99), (requests[0].Result!.texture!.Width, requests[0].Result!.texture!.Height));
        // Two requests at the same time share one texture, though they ask for different types. It
        // therefore has to outlive the first GiveBack and go with the second.
        Assert.Same(requests[0].Result!.texture, requests[1].Result!.texture);
        requests[0].Result!.GiveBack();
        // A step of the engine is needed before it shows whether the texture was destroyed.
        Host.Step(0.1);
        Assert.True(requests[1].Result!.texture.Exists());
        requests[1].Result!.GiveBack();
        Host.Step(0.1);
        Assert.False(requests[1].Result!.texture.Exists());

        Assert.Equal(512, Await(handler.DownloadThumbnail(id)).Result!.texture!.Width);
        // From here on the picture and its thumbnail can come from nowhere but the device.
        Engine.Network.IsOffline = true;
        Assert.Equal(2048, Await(UploadDownloadManager.LoadAsset<Texture>(id)).Result!.texture!.Width);
        Assert.Equal(512, Await(handler.DownloadThumbnail(id)).Result!.texture!.Width);
        // Without a network nobody can say that the medium doesn't exist, so this is an error in
        // general and not NotFound.
        Assert.Equal(UploadDownloadHandlerStatus.GenericError, Await(UploadDownloadManager.LoadAsset<Texture>("unknown")).Status);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Without_a_network_or_an_answer_the_small_picture_is_made_of_the_one_that_was_kept(bool isOffline)
    {
        // Two pictures lie on the server, but only the first is ever loaded in full. From that one
        // a thumbnail can be made on the device.
        string kept = Add("kept.png", new Texture(1600, 1200).EncodePng()), other = Add("other.png", new Texture(1600, 1200).EncodePng());
        Await(UploadDownloadManager.LoadAsset<Sprite>(kept)).Result!.GiveBack();
        var images = new Node("Images").Add(new ImageManager());
        Engine.Network.IsOffline = isOffline;
        // This server takes the call and stays silent far longer than the 6 seconds allowed below,
        // so the caller has to give up by itself.
        if (!isOffline) Http.Handler = async (_, stop) =>
        {
            await Clock.Delay(100, real: true, stop);
            throw new TimeoutException();
        };
        double began = Clock.RealTime;
        var small = Await(images.GetImageForObject(new() { imagePath = kept }, generateThumbnail: true)).texture!;
        // The height goes to 512 and the width to 1600 * 512 / 1200 = 683, as for a thumbnail of a
        // local picture.
        Assert.Equal((683, 512), (small.Width, small.Height));
        Assert.InRange(Clock.RealTime - began, 0, 6);
        Assert.False(Await(images.GetImageForObject(new() { imagePath = other }, generateThumbnail: true)).Exists);
    }

    /// <summary>
    /// The first file isn't recognised at all. The second is, but is refused for its size, before
    /// memory is spent on it.
    /// </summary>
    [Theory]
    [InlineData(new byte[] { 1, 2, 3 }, "The file is no picture.")]
    [InlineData(new byte[] { 0x47, 0x49, 0x46, 0x38, 0x39, 0x61, 0xFF, 0xFF, 0xFF, 0xFF, 0, 0, 0, 0x2C, 0, 0, 0, 0, 0xFF, 0xFF, 0xFF, 0xFF, 0, 2, 2, 0x4C, 1, 0, 0x3B },
        "The picture is too large.")]
    public void A_picture_that_cannot_be_made_smaller_is_refused_in_words(byte[] file, string reason)
    {
        string id = Add("hall.png", file);
        // The question for a smaller size makes the server open the file.
        var answer = Await(Http.Get($"{server.Address}/cms/assets/{id}?access_token={server.Tokens.ReadOnly}&fit=inside&width=64&height=64"));
        // Both are the fault of the file and not of the server, hence 415 with the reason in the
        // text.
        Assert.Equal(415, answer.Status);
        Assert.Contains(reason, answer.Text);
    }

    [Fact]
    public void Only_the_right_token_opens_the_server()
    {
        string id = Add("hall.png", new Texture(4, 4).EncodePng());
        // With a wrong token the list stays null, which differs from an empty list.
        Network.ContentServer.TryUse($"{server.Address}#wrong");
        Await(handler.ReloadFileList());
        Assert.Null(handler.AssetListDownloadResult);
        string seen = $"{server.Address}/cms/assets/{id}?access_token=";
        Assert.Equal(401, Await(Http.Get(seen + "wrong")).Status);
        Assert.Equal(200, Await(Http.Get(seen + server.Tokens.ReadOnly)).Status);
        // The token for reading opens a single medium whose id is known, but not the list of
        // files.
        Assert.Equal(401, Await(Http.Get($"{server.Address}/cms/files/?access_token={server.Tokens.ReadOnly}")).Status);
    }

    /// <summary>Else whoever has no right at all could keep the server reading.</summary>
    [Fact]
    public void A_form_of_endless_fields_is_refused_before_it_ends()
    {
        // A thousand small fields and no file; the form has to be refused for their number, since
        // none of them is large.
        var fields = Enumerable.Repeat(new FormPart("token", "x", ContentType: "text/plain"), 1000);
        Assert.Equal(400, Await(Http.Send(new("POST", $"{server.Address}/vcon/uploader") { Form = [.. fields] })).Status);
    }

    /// <summary>Not by an error of the server's own, which would fill its terminal.</summary>
    [Theory]
    [InlineData("files/guides/a@example.org/hall", "half a map", 400)]
    [InlineData("terms", "Term,en", 400)]
    [InlineData("files/guides/a@example.org/maps/hall/door", "a map\r\n--x--\r\n", 409)]
    [InlineData("files/guides/a@example.org/maps", "a map\r\n--x--\r\n", 409)]
    public void What_breaks_off_or_finds_no_place_is_refused(string where, string sent, int status)
    {
        // This makes hall a file and maps a folder. A map called maps/hall/door would need hall to
        // be a folder, and one called maps would replace a folder, so both clash with what is
        // there and give 409. The first two rows lack the closing boundary and give 400.
        server.Backend.Write("guides/a@example.org/maps/hall", "");
        Assert.Equal(status, SendForm(where, "x", sent));
        // What had arrived until then lies in a .part file, which has to be gone after the
        // refusal.
        Assert.Empty(Directory.GetFiles(folder, "*.part", SearchOption.AllDirectories));
    }

    /// <summary>The standard allows up to 70 letters.</summary>
    [Theory]
    [InlineData(0, 400)]
    [InlineData(1, 204)]
    [InlineData(70, 204)]
    [InlineData(71, 400)]
    [InlineData(5000, 400)]
    public void A_form_has_a_boundary_of_a_sensible_length(int letters, int status)
    {
        // The body is complete and closed in each row, so nothing but the length of the boundary
        // decides.
        string boundary = new('x', letters);
        Assert.Equal(status, SendForm("files/guides/a@example.org/hall", boundary, $"a map\r\n--{boundary}--\r\n"));
    }

    /// <summary>Answers the status.</summary>
    private int SendForm(string where, string boundary, string sent)
    {
        // The token comes from a sign-in of its own, so the guide's state isn't touched.
        string entry = Await(Http.Send(new("POST", $"{server.Address}/backend/sign-in") { Json = """{"login": "a@example.org", "password": "secret"}""" })).Text;
        // A plain HttpClient is used because the body is written by hand: it has to be possible to
        // leave out the end or to choose the boundary, which a proper form wouldn't allow.
        using var web = new HttpClient { DefaultRequestHeaders = { Authorization = new("Bearer", (string?)JObject.Parse(entry)["token"]) } };
        using var form = new StringContent($"--{boundary}\r\nContent-Disposition: form-data; name=\"file\"; filename=\"file\"\r\n\r\n{sent}");
        // StringContent has set a text type of its own; it is replaced by the form's type with the
        // boundary in quotes, as an empty one couldn't stand there otherwise.
        form.Headers.ContentType = new("multipart/form-data") { Parameters = { new("boundary", $"\"{boundary}\"") } };
        return (int)Await(web.PostAsync($"{server.Address}/backend/{where}", form)).StatusCode;
    }

    [Theory]
    [InlineData("""{"text":"The ship is there"}""", "The ship is there")]
    [InlineData("""{"text":[1]}""", """{"text":[1]}""")]
    [InlineData("no chat at all", "no chat at all")]
    public void All_that_is_told_to_the_inbox_is_printed(string post, string printed)
    {
        // The server runs in this process and prints to the same console, so the output can be
        // caught here. It is put back even if the request fails, or later tests would print into
        // this writer.
        var (terminal, lines) = (Console.Out, new StringWriter());
        Console.SetOut(lines);
        try { Assert.Equal(200, Await(Http.Send(new("POST", $"{server.Address}/inbox/chat") { Json = post })).Status); }
        finally { Console.SetOut(terminal); }
        // Just a text that really is a string is unpacked; a list in its place or something that
        // isn't JSON is printed as it came.
        Assert.Contains($"chat: {printed}\n", lines.ToString());
    }

    [Theory]
    [InlineData("page.html")]
    [InlineData("tool.exe")]
    public void Files_that_are_no_media_are_refused(string name)
    {
        LogIn("a@example.org");
        File.WriteAllText(InData(name), "x");
        // The folder is named so that the refusal can't come from the lack of a place for this
        // kind of file.
        Assert.Equal("Could not upload file", Await(handler.UploadAsset(InData(name), "_Mixies", null)).Message);
        Assert.Empty(server.Library.GetFiles());
    }

    [Fact]
    public void A_title_that_is_too_long_is_named_as_what_is_wrong()
    {
        File.WriteAllBytes(InData("hall.png"), new Texture(4, 4).EncodePng());
        // The call is built by hand to send a title of 5000 letters with a proper picture, so the
        // title is all there is to complain about.
        var call = new HttpCall("POST", $"{server.Address}/cms/files") { Form = [new("title", new string('x', 5000)), new("file", FilePath: InData("hall.png"))] };
        call.Headers["Authorization"] = $"Bearer {server.Tokens.Author}";
        var answer = Await(Http.Send(call));
        Assert.Equal(400, answer.Status);
        Assert.Contains("title", answer.Text);
    }

    [Fact]
    public void An_authors_tour_reaches_the_next_device_and_its_old_state_is_kept()
    {
        LogIn("a@example.org");
        Database.LoadFromParsedJSON(RecordTests.Root(stations: 2));
        Await(Database.UploadDatabase(allowNotLoggedIn: false));
        // A third station makes the second upload differ from the first.
        Database.CreateStation(null, createTerms: false, dontInvokeEvent: true);
        Await(Database.UploadDatabase(allowNotLoggedIn: false));
        string sent = File.ReadAllText(InData("zozezizovudDatabase.json"));

        string own = Path.Combine(folder, "files", "guides", "a@example.org");
        Assert.Equal(sent, File.ReadAllText(Path.Combine(own, "zozezizovudDatabase.json")));
        // The first upload had nothing to replace; the second set the first aside, so there is one
        // backup.
        Assert.Single(Directory.GetFiles(own, "*.backup-*"));

        // Logging out and emptying the tour turns this device into another one that is signed in
        // without an account.
        LogOut();
        Await(Backend.SignOut(signInAgainAnonymously: true));
        Database.ResetToEmptyDatabase();
        Assert.True(Await(Database.DownloadDatabaseFromLogin("a@example.org")));
        Assert.Equal(3, Database.stations.Count);
        // This login has sent nothing. The answer is false, and the three stations already loaded
        // must stay.
        Assert.False(Await(Database.DownloadDatabaseFromLogin("ba@example.org")));
        Assert.Equal(3, Database.stations.Count);
    }

    [Fact]
    public void A_damaged_tour_holds_up_no_later_login()
    {
        // It is valid JSON with a word where a number belongs, so it fails while the records are
        // read and not before.
        server.Backend.Write("guides/a@example.org/zozezizovudDatabase.json", """{"stations": [{"anchorPose": {"eunRotation": {"x": "left"}}}]}""");
        server.Backend.Write("guides/ba@example.org/zozezizovudDatabase.json", """{"stations": [{"stationID": "001"}]}""");
        Await(Backend.SignIn(tryWithSavedCredentials: false));
        Assert.False(Await(Database.DownloadDatabaseFromLogin("a@example.org")));
        // The failure before must not leave a download marked as running, for which this one would
        // wait; the limit would end the test then.
        Assert.True(Await(Database.DownloadDatabaseFromLogin("ba@example.org"), limit: 10));
        Assert.Contains("Can't parse JSON", TakeErrors());
    }

    /// <summary>A proxy or a hotel's network may answer in its place.</summary>
    [Theory, InlineData(null), InlineData(403), InlineData(404)]
    public void An_author_whose_server_is_down_works_on_and_is_let_in_later(int? answer)
    {
        LogIn("a@example.org");
        Database.LoadFromParsedJSON(RecordTests.Root(stations: 2));
        Assert.True(Await(Database.UploadDatabase(allowNotLoggedIn: false)));
        // There is also a tour for everybody, empty here, that must not replace the author's when
        // the sign-in fails.
        server.Backend.Write("zozezizovudDatabase.json", "{}");
        UserManager.SaveLogin("a@example.org", "secret");
        LogOut();
        Await(Backend.SignOut(signInAgainAnonymously: false));

        // Either something else answers with an error page, or, for null, the server's answers are
        // cut off at the first byte.
        if (answer is { } status) Http.Handler = (_, _) => Task.FromResult(new HttpAnswer(HttpOutcome.HttpError, status, [], $"HTTP {status}", "text/html"));
        else wire.AnswerBytesLeft = 0;
        Await(Backend.SignIn(tryWithSavedCredentials: true));
        // The saved login counts on the device although no server has confirmed it, so that the
        // author can go on working.
        Assert.Equal("a@example.org", UserManager.CurrentLogin);
        Database.stations[0].titleTerm = "worked on";
        Database.KeepEdit();
        // Time enough for further tries, which have to fail as well.
        Host.Run(12);
        Assert.Null(Backend.loggedinUser);

        Http.Handler = null;
        wire.Mend();
        // Nobody calls SignIn again; the guide has to keep trying by itself.
        Assert.True(Host.RunUntil(() => Backend.loggedinUser?.login == "a@example.org"));
        Host.Run(3);
        // The tour on the server is older than the edit. It must not be loaded over it, and
        // dataChanged stays set because the edit has not been sent.
        Assert.Equal("worked on", Database.stations[0].titleTerm);
        Assert.True(Database.dataChanged);
    }

    /// <summary>Visitors without an account, and with the one that all of them share.</summary>
    [Theory, InlineData(""), InlineData("a@example.org")]
    public void A_tour_that_comes_by_itself_takes_nobody_out_of_a_scene(string shared)
    {
        Settings.clientLoginName = shared;
        if (shared != "") UserManager.SaveLogin(shared, "secret");
        // Visitors without an account get the tour at the top; a shared login has its own below
        // guides.
        string file = shared == "" ? "zozezizovudDatabase.json" : $"guides/{shared}/zozezizovudDatabase.json";
        Serve("first");
        Await(Backend.SignIn(tryWithSavedCredentials: true));
        Assert.True(Host.RunUntil(() => Database.stations is [{ stationID: "first" }]));

        int changes = 0;
        Database.OnDatabaseChanged += () => changes++;
        // The visitor is now in a scene. Neither a download asked for directly nor a new sign-in
        // may announce a change of the tour until the map is back.
        AppStatus.Instance!.SetAppUIState(AppStatus.AppUIState.AR);
        Assert.True(Await(Database.DownloadDatabaseFromLogin(shared)));
        Serve("second");
        Await(Backend.SignOut(signInAgainAnonymously: false));
        Await(Backend.SignIn(tryWithSavedCredentials: true));
        Host.Run(5);
        Assert.Equal(0, changes);

        AppStatus.Instance.SetAppUIState(AppStatus.AppUIState.map);
        Assert.True(Host.RunUntil(() => Database.stations is [{ stationID: "second" }]));
        // Two downloads were held back, but one change is told, with the later tour.
        Assert.Equal(1, changes);

        // Nor does one that was on its way already.
        Serve("third");
        // The download is started and not awaited, and the scene opens before it can end. So the
        // state has to be checked when the tour arrives, not just when it is asked for.
        Backend.BringVisitorsTour(shared).Forget();
        AppStatus.Instance.SetAppUIState(AppStatus.AppUIState.AR);
        Host.Run(5);
        Assert.Equal(1, changes);
        AppStatus.Instance.SetAppUIState(AppStatus.AppUIState.map);
        Assert.True(Host.RunUntil(() => Database.stations is [{ stationID: "third" }]));

        void Serve(string station) => server.Backend.Write(file, $$"""{"stations": [{"stationID": "{{station}}"}]}""");
    }

    [Fact]
    public void Nor_does_the_login_that_visitors_share_where_it_has_no_tour()
    {
        Settings.clientLoginName = "a@example.org";
        LogIn("a@example.org");
        // Logged in with the shared account, but with the rights of a visitor.
        UserManager.CurrentPersona = new Traveller();
        int changes = 0;
        Database.OnDatabaseChanged += () => changes++;
        Backend.BringVisitorsTour("a@example.org").Forget();
        AppStatus.Instance!.SetAppUIState(AppStatus.AppUIState.AR);
        Host.Run(5);
        Assert.Equal(0, changes);
        AppStatus.Instance.SetAppUIState(AppStatus.AppUIState.map);
        // Even without a tour on the server a change is due, and it too waits for the map.
        Assert.True(Host.RunUntil(() => changes == 1));
    }

    /// <summary>It answers, and is gone when the visitor comes back from the camera, or before the tour has arrived.</summary>
    [Theory, InlineData(AppStatus.AppUIState.AR), InlineData(AppStatus.AppUIState.map)]
    public void The_tour_of_all_comes_as_soon_as_its_server_is_back(AppStatus.AppUIState where)
    {
        server.Backend.Write("zozezizovudDatabase.json", """{"stations": [{"stationID": "late"}]}""");
        // Sign-in still reaches the server; just the calls for files find the connection gone.
        Http.Handler = (call, _) => call.Address.Contains("/files/", StringComparison.Ordinal) ? Gone : null!;
        AppStatus.Instance!.SetAppUIState(where);
        Await(Backend.SignIn(tryWithSavedCredentials: false));
        Host.Run(2);
        AppStatus.Instance.SetAppUIState(AppStatus.AppUIState.map);
        // Back on the map and well past the first tries, the tour is still missing, and that must
        // not count as the final answer.
        Host.Run(12);
        Assert.Empty(Database.stations);

        Http.Handler = null;
        // It comes without another sign-in or a change of the screen.
        Assert.True(Host.RunUntil(() => Database.stations is [{ stationID: "late" }], 10));
    }

    [Fact]
    public void An_author_who_logs_in_while_the_server_is_asked_for_the_tour_of_all_does_not_get_it()
    {
        server.Backend.Write("zozezizovudDatabase.json", """{"stations": [{"stationID": "late"}]}""");
        AppStatus.Instance!.SetAppUIState(AppStatus.AppUIState.AR);
        Await(Backend.SignIn(tryWithSavedCredentials: false));
        bool isAsked = false;
        // Just the question whether there is a tour is held up, for 5 seconds; the login in
        // between goes through to the server.
        Http.Handler = (call, _) => call.Method == "HEAD" ? AnswerLate() : null!;
        AppStatus.Instance.SetAppUIState(AppStatus.AppUIState.map);
        // The login must fall exactly between question and answer, so the test waits until the
        // question is under way.
        Assert.True(Host.RunUntil(() => isAsked, 5));
        LogIn("a@example.org");
        Host.Run(10);
        // By now the answer has long arrived. It was meant for a visitor, and the author who is
        // there instead must not be given that tour.
        Assert.Empty(Database.stations);

        async Task<HttpAnswer> AnswerLate()
        {
            isAsked = true;
            await Clock.Delay(5);
            return new(HttpOutcome.Success, 200, [], null, null);
        }
    }

    /// <summary>Some servers only have media, and some networks answer everything with a page of their own.</summary>
    [Theory]
    [InlineData(404, UploadDownloadHandlerStatus.NotFound, 1)]
    [InlineData(200, UploadDownloadHandlerStatus.DataProcessingError, 3)]
    public void Whoever_answers_for_the_accounts_is_asked_again_only_if_that_may_help(int status, UploadDownloadHandlerStatus outcome, int requests)
    {
        int asked = 0;
        Http.Handler = (_, _) =>
        {
            asked++;
            return Task.FromResult(new HttpAnswer(status == 200 ? HttpOutcome.Success : HttpOutcome.HttpError, status, "<html>"u8.ToArray(), null, "text/html"));
        };
        _ = Backend.SignIn(tryWithSavedCredentials: true);
        // Long enough for the repeated tries, whose number is counted next.
        Host.Run(12);
        Assert.Equal(requests, asked);
        Assert.Equal(outcome, Await(Backend.SignInUserWithEmailAndPasswordAsync("a@example.org", "secret")).Status);
    }

    [Theory]
    [InlineData("merge", "ba@example.org-station001.title", false)]
    [InlineData("merge", "station001.title", false)]
    [InlineData("merge", "a@example.org-station002.title", true)]
    [InlineData("replace", "a@example.org-station002.title", true)]
    public void Authors_change_only_texts_of_their_own(string how, string term, bool isTaken)
    {
        string sheet = Path.Combine(folder, "terms.csv");
        // The sheet calls its German column Deutsch and has a column for notes that the guide
        // doesn't send.
        File.WriteAllText(sheet, "Term,Note,Deutsch\na@example.org-station001.title,mine,Halle\nba@example.org-station001.title,yours,Tor\nstation001.title,,Hof\n");
        LogIn("a@example.org");
        Assert.Equal(isTaken, Await(Backend.UploadTerms($"Term,English [en],de\n{term},Tower,Turm\n", replace: how == "replace")).IsSuccess);
        string[] rows = File.ReadAllLines(sheet);
        // The column de goes into Deutsch, and English, which was missing, is added at the end.
        // After a refusal the heading is unchanged.
        Assert.Equal(isTaken ? "Term,Note,Deutsch,English [en]" : "Term,Note,Deutsch", rows[0]);
        // Replacing drops the author's own rows that aren't sent again, here that of station001;
        // merging keeps them, and so does a refusal.
        Assert.Equal(how == "merge", rows.Contains("a@example.org-station001.title,mine,Halle"));
        Assert.Contains("ba@example.org-station001.title,yours,Tor", rows);
        // The note is empty because it wasn't sent, and the values stand in the order of the
        // sheet's columns, not in that of the upload.
        Assert.Equal(isTaken, rows.Contains($"{term},,Turm,Tower"));
        // WriteAllText has written no byte order mark, so its presence shows that the server has
        // written the sheet anew.
        Assert.Equal(isTaken, File.ReadAllBytes(sheet).AsSpan().StartsWith(System.Text.Encoding.UTF8.Preamble));
    }

    [Theory]
    [InlineData("guides/ba@example.org/zozezizovudDatabase.json")]
    [InlineData("guides/a@example.org/preferences.json")]
    [InlineData("guides/a@example.org/../x.json")]
    [InlineData("zozezizovudDatabase.json")]
    [InlineData("usercodes.json")]
    [InlineData("logins.json")]
    public void A_login_writes_only_what_is_its_own(string name)
    {
        LogIn("a@example.org");
        File.WriteAllText(InData("file"), "x");
        Assert.False(Await(Backend.UploadFromFile("file", name)).IsSuccess);
        Assert.True(Await(Backend.UploadFromFile("file", "hall.worldmap")).IsSuccess);
    }

    /// <summary>Whatever a tour calls a map, it never takes the place of the device's own files.</summary>
    [Fact]
    public void World_maps_reach_a_second_device()
    {
        var maps = Global.Instance.arWorldMapController;
        Global.Instance.settings.useWorldmapsForCalibration = true;
        // One ordinary name, none, one that climbs out of the folder, and one that is the name of
        // a file the device itself uses.
        string[] names = ["hall.map", "", "../hall.map", "preferences.json"];
        Database.stations.AddRange(names.Select((name, i) => new StationRecord { stationID = $"00{i + 1}", worldmapFilename = name }));
        LogIn("a@example.org");
        // Four stations were added at the end, so this is the first of them, hall.map. It alone
        // gets a file, and its absence for the others doesn't make the upload fail.
        string hall = Lumavo.AR.ARWorldMapController.PathOf(Database.stations[^4])!;
        Directory.CreateDirectory(Path.GetDirectoryName(hall)!);
        File.WriteAllText(hall, "what the hall looks like");
        Assert.True(Await(maps.UploadAll()));

        File.Delete(hall);
        // A file of the device under the name that the last station gives its map; it has to
        // survive the download.
        File.WriteAllText(InData("preferences.json"), "own");
        // One map that can't be had makes the answer false, yet hall.map has arrived all the same.
        Assert.False(Await(maps.DownloadWorldmaps()), "Nobody has sent a map with the last name.");
        Assert.Equal(("what the hall looks like", "own"), (File.ReadAllText(hall), File.ReadAllText(InData("preferences.json"))));
        Assert.False(maps.worldmapMatched);
    }

    [Fact]
    public void What_is_said_about_people_is_read_by_nobody_else()
    {
        LogIn("a@example.org");
        server.Backend.Write("guides/a@example.org/preferences.json", "{}");
        server.Backend.Write("guides/ba@example.org/preferences.json", "{}");
        // One's own preferences may be read, those of another login not. The list of logins is
        // refused as well, until the right to copy from others is set.
        Assert.True(Await(Backend.DownloadToFile("guides/a@example.org/preferences.json", "own")).IsSuccess);
        Assert.Equal(UploadDownloadHandlerStatus.PermissionDenied, Await(Backend.DownloadToFile("guides/ba@example.org/preferences.json", "others")).Status);
        Assert.Equal(UploadDownloadHandlerStatus.PermissionDenied, Await(Backend.DownloadToFile("logins.json", "logins.json")).Status);
        server.Backend.Write("guides/a@example.org/preferences.json", """{"canCopyDBFromOtherLogins": true}""");
        Assert.True(Await(Backend.DownloadToFile("logins.json", "logins.json")).IsSuccess);
        // No file logins.json has been written so far, so the server makes the list from its
        // accounts.
        Assert.Contains("ba@example.org", File.ReadAllText(InData("logins.json")));

        LogOut();
        Await(Backend.SignOut(signInAgainAnonymously: true));
        Assert.False(Await(Backend.DownloadToFile("logins.json", "logins.json")).IsSuccess);
        // Once somebody puts such a file on the server, it is handed out even to a visitor without
        // an account, with its own contents.
        server.Backend.Write("logins.json", """{"logins": ["c@example.org"]}""");
        Assert.True(Await(Backend.DownloadToFile("logins.json", "logins.json")).IsSuccess);
        Assert.Contains("c@example.org", File.ReadAllText(InData("logins.json")));
    }

    [Fact]
    public void A_code_belongs_to_one_login()
    {
        LogIn("a@example.org");
        Assert.Equal(Lumavo.Users.TourSharing.Results.Success, Await(Backend.StoreUserCode("abc-12")));
        Assert.Equal("a@example.org", Await(Backend.ResolveUserCode("abc-12")).Login);
        LogIn("ba@example.org");
        // The code is taken, and the try of the second login must neither move it nor leave an
        // entry, as the next lookup shows.
        Assert.Equal(Lumavo.Users.TourSharing.Results.Failure, Await(Backend.StoreUserCode("abc-12")));
        Assert.Equal(Lumavo.Users.TourSharing.Results.NotFound, Await(Backend.LookupUserCode("ba@example.org")).results);
        Await(Backend.SignOut(signInAgainAnonymously: true));
        // A sign-in without an account is enough to read, but not to own a code.
        Assert.Equal(Lumavo.Users.TourSharing.Results.NotLoggedIn, Await(Backend.StoreUserCode("abc-13")));

        LogIn("a@example.org");
        // The page comes with status 200. It must not pass for a stored code, nor for the answer
        // that there is no such code.
        Http.Handler = static (_, _) => Page;
        Assert.Equal(Lumavo.Users.TourSharing.Results.Failure, Await(Backend.StoreUserCode("abc-13")));
        Assert.Equal(Lumavo.Users.TourSharing.Results.Failure, Await(Backend.ResolveUserCode("abc-12")).Results);
        Assert.Equal(Lumavo.Users.TourSharing.Results.Failure, Await(Backend.LookFor("usercodes.json")));
    }

    [Fact]
    public void The_demo_tour_is_served_with_its_media()
    {
        new DemoContent(server.Library, server.Backend, server.Accounts, ContentServer.Edition.Find("")!).Add();
        Await(Backend.SignIn(tryWithSavedCredentials: false));
        Assert.True(Host.RunUntil(() => Database.isLoaded));
        var objects = Database.scenes.SelectMany(scene => scene.objects).ToList();
        Assert.NotEmpty(objects);
        // On the device the demo names its media by paths with slashes; on the server these have
        // become ids.
        Assert.All(objects, item => Assert.DoesNotContain('/', item.GetPathFromAssetType()));
        Assert.True(Await(Database.PredownloadAllContent()));
        // Stations without any object are left out here, as there is nothing of theirs to be
        // cached.
        Assert.All(Database.stations.Where(station => station.scenes.Any(scene => scene.objects.Count > 0)),
            station => Assert.Equal(UploadDownloadManager.CacheStatus.Cached, Await(UploadDownloadManager.CheckIfStationContentCached(station))));
        // Nor does a visitor miss a voice or a picture of the way.
        Assert.All(Database.stations, station => Assert.True(Await(UploadDownloadManager.HasAllOf(station))));
    }

    [Fact]
    public void Texts_come_from_the_servers_sheet_and_stay()
    {
        string sheet = Path.Combine(folder, "terms.csv");
        File.WriteAllText(sheet, "Term,en\nstation001.title,Another name\n");
        // The server also needs a tour, because the start of the content asks for it.
        server.Backend.Write("zozezizovudDatabase.json", Await(Database.GetCurrentDatabaseAsJsonAsync()));
        Global.Instance.databaseAsset = Path.Combine(folder, "files", "zozezizovudDatabase.json");
        Start();
        // The sheet on the server outranks the name that was shipped for the same key.
        Assert.True(Host.RunUntil(() => Localisation.Translate("station001.title", "en") == "Another name"));

        // The sheet is gone and the terms in memory are replaced by an empty source, so the name
        // can come from nothing but the copy that the first start left on the device.
        File.Delete(sheet);
        Localisation.Sources[0] = new TermSource("Terms") { Languages = { new Language("English", "en") } };
        Start();
        Assert.Equal("Another name", Localisation.Translate("station001.title", "en"));

        static void Start()
        {
            // The flag is lowered first, or the wait below would end at once with the result of
            // the last start.
            Global.Instance.hasAskedBackend = false;
            new Node("Content").Add(new ContentStart(Global.Instance, Global.Instance.settings));
            Assert.True(Host.RunUntil(() => Global.Instance.hasAskedBackend));
        }
    }

    /// <summary>Its author may have deleted it long after the tour was fetched. A server that knows nothing else has lost its media, or is another one.</summary>
    [Theory]
    [InlineData(true, true, 1)]
    [InlineData(false, true, 0)]
    [InlineData(false, false, 1)]
    public void A_medium_that_the_server_has_no_more_leaves_a_visitors_tour_and_nobody_elses(bool isAuthor, bool hasOthers, int left)
    {
        handler.OnAssetGone += Database.LeaveOut;
        // One other medium makes the difference between a server that lacks something and an empty
        // one.
        if (hasOthers) AddSample("clip.mp4");
        Await(handler.ReloadFileList());
        UserManager.CurrentPersona = isAuthor ? new Creator() : new Traveller();
        Database.LoadFromParsedJSON(RecordTests.Root(stations: 1));
        Database.stations[0].noARObjects.Add(new() { videoPath = "gone" });
        Assert.False(Await(UploadDownloadManager.LoadAsset<VideoClip>("gone")).IsSuccess);
        Assert.Equal(left, Database.stations[0].noARObjects.Count);
        // Leaving it out is no edit and must not be saved or sent as one.
        Assert.False(Database.dataChanged);
    }

    [Fact]
    public void The_same_media_come_as_packages()
    {
        var packages = new ContentPackageDownloadHandler();
        ContentPackages.CatalogueAddress = $"{server.Address}/packages/catalogue.json";
        Await(packages.InitHandler());
        UploadDownloadManager.handlers.Add(packages);
        var entry = Await(packages.ListAllAssets()).Result!.assets.Find(entry => entry.extension == "png");
        Assert.False(Await(packages.IsOnDevice(entry.address)));
        var loaded = Await(UploadDownloadManager.LoadAsset<Sprite>(entry.address)).Result!;
        // Unlike a local picture, one from a package fills both sprite and texture, and both mean
        // the same picture.
        Assert.Same(loaded.sprite!.Texture, loaded.texture);
        Assert.True(Await(packages.IsOnDevice(entry.address)));
        Assert.False(Await(packages.IsOnDevice("unknown")));
        loaded.GiveBack();
    }

    [Fact]
    public void Sounds_films_and_models_of_all_kinds_load_once_and_then_without_a_network()
    {
        string[] sounds = [.. ((string[])["tone.wav", "tone.ogg", "tone.mp3", "tone.m4a"]).Select(AddSample)];
        string film = AddSample("clip.mp4"), model = AddSample("door.glb");
        // The network goes at the end of the first round, so the second has to do with what the
        // first has stored.
        for (int round = 0; round < 2; round++)
        {
            Assert.All(sounds, id => Assert.True(Load<AudioClip>(id).audioClip!.Length > 0.1f));
            var video = Load<VideoClip>(film);
            Assert.True(File.Exists(new Uri(video.videoPath!).LocalPath));
            Assert.Equal((64, 48), SizeOf(Await(AssetPictures.OfVideo(video, isAlphaPacked: false, largestSide: 1024, patience: 10))));
            var parts = Load<GltfModelType>(model);
            // The model is a template: two objects made of it must be separate, or changing one
            // would change the other.
            Assert.NotSame(parts.sceneNode!.Create(), parts.sceneNode.Create());
            Engine.Network.IsOffline = true;
        }
        Assert.All([.. sounds, film, model], id => Assert.True(Await(handler.IsOnDevice(id))));
    }

    /// <summary>Others may have made a film of that name, or its author an earlier one.</summary>
    [Theory]
    [InlineData("mine", 0, true)]
    [InlineData("mine", -1, false)]
    [InlineData("others", 0, false)]
    [InlineData("beside-namesake", 0, false)]
    public void A_film_shows_only_a_picture_that_was_made_of_it(string where, int hoursLater, bool isShown)
    {
        string project = server.Library.GetOrAddFolder("demo", null).id, mine = server.Library.GetOrAddFolder("a@example.org", project).id;
        string others = server.Library.GetOrAddFolder("ba@example.org", project).id;
        var made = DateTime.UtcNow.AddHours(-5);
        // The name has a dot within it, so the match with the thumbnail must cut at the last dot.
        string film = Add("st. nicholas.mp4", Sample("clip.mp4"), mine, made);
        // With two films of one name in a folder nobody can tell which of them the picture belongs
        // to, so it isn't used.
        if (where == "beside-namesake") Add("st. nicholas.mp4", Sample("clip.mp4"), mine, made.AddHours(-2));
        string picture = Add("st. nicholas_thumbnail.png", new Texture(7, 7).EncodePng(), where == "others" ? others : mine, made.AddHours(hoursLater));
        Await(handler.ReloadFileList());
        // The stored picture is 7 wide, the film itself 64, so the width tells whether it was
        // found or made anew.
        Assert.Equal(isShown ? 7 : 64, Await(new ImageManager().GetThumbnailForVideo(film, square: false)).texture!.Width);

        LogIn("a@example.org");
        Assert.True(Await(handler.DeleteAsset(film)).IsSuccess);
        // Deleting a film takes along the picture beside it, but never that of another login.
        Assert.Equal(where == "others", server.Library.GetFile(picture) != null);
    }

    [Fact]
    public void A_films_picture_that_cant_be_sent_leaves_no_copy_on_the_device()
    {
        LogIn("a@example.org");
        string film = Add("film.mp4", Sample("clip.mp4"), server.Library.GetOrAddFolder("a@example.org", server.Library.GetOrAddFolder("demo", null).id).id);
        Await(handler.ReloadFileList());
        Load<VideoClip>(film);
        // The film is on the device already; what breaks off after 500 bytes is the sending of its
        // new thumbnail.
        wire.RequestBytesLeft = 500;
        Assert.NotNull(Await(new ImageManager().GetThumbnailForVideo(film, square: false)).texture);
        // The copy has to be seen first, or its absence below would prove nothing.
        Assert.True(Host.RunUntil(() => HasCopy));
        Assert.True(Host.RunUntil(() => !HasCopy));
    }

    private static bool HasCopy => File.Exists(InData("film_thumbnail.png"));

    [Fact]
    public void Of_two_assets_with_one_name_the_folder_tells_which_is_meant()
    {
        string project = server.Library.GetOrAddFolder("demo", null).id;
        string hall = server.Library.GetOrAddFolder("hall", project).id, tower = server.Library.GetOrAddFolder("tower", project).id;
        byte[] picture = new Texture(4, 4).EncodePng();
        string first = Add("door.png", picture, hall), second = Add("door.png", picture, tower), only = Add("stair.png", picture, hall);
        Await(handler.ReloadFileList());
        (string Name, string? Folder)[] wanted = [("door", hall), ("door", tower), ("door", null), ("stair", null), ("roof", hall)];
        // The same name in two folders needs the folder to decide, and without one the answer is
        // null rather than a guess. A name that exists once is found without it, and roof exists
        // nowhere.
        Assert.Equal([first, second, null, only, null], wanted.Select(asset => handler.FindUuidForAsset(asset.Name, "png", asset.Folder)));
    }

    /// <summary>Whoever logs in, or pulls the list down, may do so while it is still on its way.</summary>
    [Fact]
    public void Two_lists_at_once_both_know_the_folders()
    {
        int asked = 0;
        Http.Handler = async (call, _) =>
        {
            bool wantsFolders = call.Address.Contains("/folders/", StringComparison.Ordinal);
            // The first question for folders is answered at once, the second after 5 seconds and
            // the files after half a second. So the first list is finished while the folders of
            // the second are still on their way.
            await Clock.Delay(!wantsFolders ? 0.5 : ++asked == 1 ? 0 : 5);
            string data = wantsFolders ? """{"id": "1", "name": "demo"}"""
                : call.Address.Contains("/files/", StringComparison.Ordinal) ? """{"id": "2", "folder": "1", "filename_download": "hall.png"}""" : "";
            return new(HttpOutcome.Success, 200, System.Text.Encoding.UTF8.GetBytes($$"""{"data": [{{data}}]}"""), null, null);
        };
        var first = handler.ReloadFileList();
        // This lets the first list ask for its folders before the second begins.
        Host.Run(0.2);
        var second = handler.ReloadFileList();
        Await(first);
        // If the second call had emptied what both share, the folder's name would be missing here.
        Assert.Equal("demo/hall", handler.AssetListDownloadResult!.assets[0].path);
        Await(second);
        Assert.Equal("demo/hall", handler.AssetListDownloadResult.assets[0].path);
    }

    /// <summary>So do networks that want a login, and servers that are being repaired.</summary>
    [Fact]
    public void A_page_that_answers_in_the_servers_place_spoils_nothing_on_the_device()
    {
        Answer(pages: "");
        Load<VideoClip>("known");
        // Now the server's descriptions and files are both replaced by a page; the film on the
        // device must still load, and its stored description must not be overwritten, as the
        // offline load then shows.
        Answer(pages: "/cms/");
        Load<VideoClip>("known");
        Engine.Network.IsOffline = true;
        Load<VideoClip>("known");
        Engine.Network.IsOffline = false;

        // Here the description is right and just the file is a page. It must not be kept as the
        // film, or the next load would find it on the device.
        Answer(pages: "/cms/assets/");
        Assert.False(Await(UploadDownloadManager.LoadAsset<VideoClip>("coming")).IsSuccess);
        Answer(pages: "");
        Assert.Equal("film", File.ReadAllText(new Uri(Load<VideoClip>("coming").videoPath!).LocalPath));

        static void Answer(string pages) => Http.Handler = (call, _) =>
        {
            bool isPage = pages != "" && call.Address.Contains(pages, StringComparison.Ordinal);
            string id = new Uri(call.Address).Segments[^1];
            string text = isPage ? "<html>" : call.SaveTo != null ? "film" : $$"""{"data": {"id": "{{id}}", "filename_disk": "{{id}}.mp4"} }""";
            // Calls with SaveTo expect their answer in a file, so the handler has to write it
            // there as the real transfer would.
            if (call.SaveTo is { } path && !isPage) File.WriteAllText(path, text);
            return Task.FromResult(new HttpAnswer(HttpOutcome.Success, 200, System.Text.Encoding.UTF8.GetBytes(text), null, isPage ? "text/html; charset=utf-8" : null));
        };
    }

    [Fact]
    public void A_medium_is_gone_only_when_the_server_says_so()
    {
        LogIn("a@example.org");
        string id = Add("hall.png", new Texture(4, 4).EncodePng(), server.Library.GetOrAddFolder("a@example.org", server.Library.GetOrAddFolder("demo", null).id).id);
        Await(handler.ReloadFileList());
        Load<Texture>(id);
        Http.Handler = (call, _) => call.Method == "DELETE" ? Page : null!;
        // Success is claimed with a page, so the file stays on the device and the medium counts as
        // not deleted.
        Assert.False(Await(handler.DeleteAsset(id)).IsSuccess);
        Assert.True(Await(handler.IsOnDevice(id)));
        Http.Handler = null;
        Assert.True(Await(handler.DeleteAsset(id)).IsSuccess);
        Assert.Empty(server.Library.GetFiles());
    }

    /// <summary>A server that takes the connection and never answers; one that has too much to do.</summary>
    [Fact]
    public void What_the_device_has_waits_for_no_server_and_a_busy_one_is_asked_again()
    {
        string[] films = [AddSample("clip.mp4"), AddSample("clip.mp4")];
        int asked = 0;
        // Odd calls get 503 and even ones 429, both of which mean that it may work later.
        Http.Handler = (_, _) => Task.FromResult(new HttpAnswer(HttpOutcome.HttpError, ++asked % 2 == 0 ? 429 : 503, [], null, null));
        var loading = Task.WhenAll(films.Select(film => UploadDownloadManager.LoadAsset<VideoClip>(film)));
        Host.Run(1.5);
        // Two films with two tries each: the waits between tries are short enough for four calls
        // in this time and long enough not to flood the server.
        Assert.Equal(4, asked);
        Http.Handler = null;
        Assert.All(Await(loading), film => Assert.True(film.IsSuccess));

        Http.Handler = async (_, stop) =>
        {
            await Clock.Delay(1000, token: stop);
            throw new TimeoutException();
        };
        double began = Clock.RealTime;
        foreach (string film in films) Load<VideoClip>(film);
        // Both films are on the device, but the server is asked first. That wait is given up soon
        // and bounded for the two together, far below the 1000 the server would take.
        Assert.InRange(Clock.RealTime - began, 4, 6);
    }

    [Fact]
    public void A_bundle_stays_open_until_its_last_user_gives_it_back()
    {
        string item = AddBundle("first");
        var loads = Await(Task.WhenAll(UploadDownloadManager.LoadAsset<Template>(item), UploadDownloadManager.LoadAsset<Template>(item)))
            .Select(load => load.Result!).ToList();
        loads.Add(Load<Template>(item));
        string file = loads[0].address;
        Assert.Equal("first", loads[0].sceneNode!.Create().Children[0].Name);
        // Each user gives back twice, and the second time must not count. If it did, the first two
        // users would use up the three claims and the bundle would be closed before the third had
        // finished.
        foreach (var load in loads)
        {
            Assert.True(handler.Bundles.Holds(file));
            load.GiveBack();
            load.GiveBack();
        }
        Assert.False(handler.Bundles.Holds(file));

        // The same ids with a later date: the new contents have to be fetched in place of the
        // stored ones.
        AddBundle("second");
        Assert.Equal("second", Load<Template>(item).sceneNode!.Create().Children[0].Name);
        // The last load was not given back, and CloseAll closes its bundle nevertheless.
        handler.Bundles.CloseAll();
        Assert.False(handler.Bundles.Holds(file));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(100)]
    [InlineData(5000)]
    public void A_download_that_breaks_off_changes_nothing(int after)
    {
        LogIn("a@example.org");
        // Fifty stations make the text long enough to break off even after 5000 bytes.
        Database.LoadFromParsedJSON(RecordTests.Root(stations: 50));
        string own = Await(Database.SaveFile(updateTimestamp: true)).Text;
        server.Backend.Write("guides/ba@example.org/zozezizovudDatabase.json", own);
        string film = Add("film.mp4", new byte[50_000]), sound = AddSample("tone.wav");

        wire.AnswerBytesLeft = after;
        Assert.NotEqual("", Await(Database.DownloadDatabase("ba@example.org")).Message);
        // The file on the device must be whole, neither emptied nor half overwritten by the failed
        // download.
        Assert.Equal(own, File.ReadAllText(InData("zozezizovudDatabase.json")));
        foreach (string id in (string[])[film, sound])
        {
            // The download before has used up the bytes, so the limit is set again.
            wire.AnswerBytesLeft = after;
            Assert.False(Await(id == film ? UploadDownloadManager.LoadAsset<VideoClip>(id) : UploadDownloadManager.LoadAsset<AudioClip>(id)).IsSuccess);
            Assert.False(Await(handler.IsOnDevice(id)));
        }
        // Neither the tour nor a medium may leave its unfinished part behind.
        Assert.Empty(Directory.GetFiles(Files.DataFolder, "*.part", SearchOption.AllDirectories));

        wire.Mend();
        Assert.True(File.Exists(new Uri(Load<VideoClip>(film).videoPath!).LocalPath));
        Assert.NotNull(Load<AudioClip>(sound).audioClip);
        Assert.True(Await(Database.DownloadDatabase("ba@example.org")).IsSuccess);
    }

    [Fact]
    public void An_upload_that_breaks_off_is_tried_again_and_never_half_there()
    {
        LogIn("a@example.org");
        byte[] picture = new byte[300_000];
        new Random(1).NextBytes(picture);
        File.WriteAllBytes(InData("hall.png"), picture);
        // A third of the picture passes, then the connection is cut.
        wire.RequestBytesLeft = 100_000;
        Assert.Equal("Could not upload file", Await(handler.UploadAsset(InData("hall.png"), null, null)).Message);
        Assert.Empty(server.Library.GetFiles());
        // The server notices the break in its own time, so the cleaning up is waited for and not
        // expected at once.
        Assert.True(Until(() => Directory.GetFiles(folder, "*.part", SearchOption.AllDirectories).Length == 0));

        wire.RequestBytesLeft = 100_000;
        // Not awaited, so that the network can change between the tries.
        var upload = handler.UploadAsset(InData("hall.png"), null, null);
        Host.Run(0.5);
        // The second try meets a network that wants somebody to log in there first.
        Http.Handler = static (_, _) => Page;
        Host.Run(1);
        // The page has status 200, but an upload isn't done until the server itself has confirmed
        // it.
        Assert.False(upload.IsCompleted);
        Http.Handler = null;
        wire.Mend();
        Assert.Equal("", Await(upload).Message);
        // One whole file has arrived, and the broken tries have left none beside it.
        Assert.Equal(picture, File.ReadAllBytes(server.Library.PathOf(Assert.Single(server.Library.GetFiles()))));
    }

    [Fact]
    public void A_damaged_file_is_fetched_again_once_the_server_has_a_good_one()
    {
        // Three bytes that no decoder accepts, under names that promise a model, a sound and a
        // picture.
        string model = Add("door.glb", [1, 2, 3]), sound = Add("tone.ogg", [1, 2, 3]), picture = Add("hall.png", [1, 2, 3]);
        Assert.Equal("Could not load gltf model", Await(UploadDownloadManager.LoadAsset<GltfModelType>(model)).Message);
        Assert.Equal("Could not download audio clip", Await(UploadDownloadManager.LoadAsset<AudioClip>(sound)).Message);
        Assert.Equal("Could not download image asset", Await(UploadDownloadManager.LoadAsset<Texture>(picture)).Message);
        // The good files take the place of the bad ones under the same ids, so nothing tells the
        // guide of a change. The loads below succeed only if the damaged copies weren't kept on
        // the device.
        foreach (string id in (string[])[model, sound, picture])
            File.WriteAllBytes(server.Library.PathOf(server.Library.GetFile(id)!),
                id == picture ? new Texture(4, 4).EncodePng() : Sample(id == model ? "door.glb" : "tone.ogg"));
        Assert.NotNull(Load<GltfModelType>(model).sceneNode);
        Assert.NotNull(Load<AudioClip>(sound).audioClip);
        Assert.NotNull(Load<Texture>(picture).texture);
    }

    [Theory]
    [InlineData("../../x.mp4")]
    [InlineData("zozezizovudDatabase.json")]
    [InlineData("x.mp4:y")]
    public void A_server_cannot_choose_which_file_it_writes(string name)
    {
        string id = AddSample("clip.mp4");
        Http.Handler = (call, _) => Task.FromResult(new HttpAnswer(HttpOutcome.Success, 200,
            System.Text.Encoding.UTF8.GetBytes(Json.Write(new { data = new { id, filename_disk = name } })), null, null));
        Assert.Equal(UploadDownloadHandlerStatus.NotFound, Await(UploadDownloadManager.LoadAsset<VideoClip>(id)).Status);
        // What remains on the device under this id is the stored description, not a film.
        Assert.Equal([$"{id}.txt"], Directory.GetFiles(Files.DataFolder).Select(Path.GetFileName).Where(file => file!.StartsWith(id, StringComparison.Ordinal)));
    }

    /// <summary>
    /// For loads that must succeed; a failure shows its message. The result still belongs to the
    /// caller, who gives it back where that matters.
    /// </summary>
    private static AssetDownloadResult Load<T>(string id)
    {
        var loaded = Await(UploadDownloadManager.LoadAsset<T>(id));
        Assert.Equal("", loaded.Message);
        return loaded.Result!;
    }

    /// <summary>
    /// The connection is lost before any status has come, hence 0.
    /// </summary>
    private static Task<HttpAnswer> Gone => Task.FromResult(new HttpAnswer(HttpOutcome.ConnectionError, 0, [], "gone", null));

    private static (int, int) SizeOf(Texture? picture) => (picture!.Width, picture.Height);

    /// <summary>A ready-made object with one node in it. It keeps its ids, as a new version does.</summary>
    private string AddBundle(string node)
    {
        string path = server.Library.NewPath();
        // The archive is closed before it is added, since the listing of contents is written on
        // closing.
        using (var archive = System.IO.Compression.ZipFile.Open(path, System.IO.Compression.ZipArchiveMode.Create))
        using (var writer = new StreamWriter(archive.CreateEntry("bundle.json").Open()))
            writer.Write($$"""{"format":1,"version":"1","templates":["root"],"nodes":[{"id":"root"},{"id":"{{node}}","parent":"root"}]}""");
        // The date grows with the length of the name: first has 5 letters and second 6, so the
        // second bundle is an hour newer although its ids are the same.
        var file = server.Library.Add(path, "Object.bundle", folderId: null, id: "bundle-file", modified: DateTime.UtcNow.AddHours(node.Length));
        return server.Library.AddBundle(file, "Objects/Object", "a@example.org", id: "bundle-item").id;
    }

    private string AddSample(string name) => Add(name, Sample(name));

    private static byte[] Sample(string name)
    {
        var folder = new DirectoryInfo(AppContext.BaseDirectory);
        while (!Directory.Exists(Path.Combine(folder!.FullName, "tests"))) folder = folder.Parent;
        return File.ReadAllBytes(Path.Combine(folder.FullName, "tests", "Engine", "Media", "Files", name));
    }

    private string Add(string name, byte[] file, string? folderId = null, DateTime? modified = null)
    {
        // The file is first written where the library wants it and then registered. Without a
        // folder it lies at the top, and the date matters just to tests that compare ages.
        string path = server.Library.NewPath();
        File.WriteAllBytes(path, file);
        return server.Library.Add(path, name, folderId, modified: modified).id;
    }
}
