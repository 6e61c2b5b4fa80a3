/*
 * Checks how the static Database saves a tour, replaces it with a download, reads damaged files
 * and hands out ids and terms. A test usually loads a small tour through LoadFromParsedJSON or a
 * JSON file, changes the live records directly, awaits a Database call and compares the records
 * with the files in the data folder. The tour file and its neighbour ending in .backup are
 * compared with the text that SaveFile returned. Tests of downloads log in and upload first, so
 * that the server has a tour to give back. Settings, terms and the network switch are reached
 * statically too, so the order of calls within a test matters.
 */
namespace Lumavo.Tests.Content;

public class StoredDatabaseTests : ContentTest
{
    private const string FileName = "zozezizovudDatabase.json";

    /// <summary>
    /// Three saves are started without awaiting them, and the records change after each. Each
    /// result must show the records as they were when SaveFile was called, and the writes must
    /// reach the disk in the order of the calls.
    /// </summary>
    [Fact]
    public void Saves_land_in_order_and_hold_the_moment_of_their_call()
    {
        LeaveTestRunner();
        Database.LoadFromParsedJSON(RecordTests.Root(stations: 400));
        // The extra objects make the text large, so a save that read the live records late would
        // be likely to meet the changes made below.
        for (int number = 0; number < 5000; number++) Database.scenes[0].objects.Add(new() { objectID = "one of many" });
        var saves = new List<Task<SavedText>>();
        for (int version = 1; version <= 3; version++)
        {
            Database.dataRoot.version = version;
            Database.stations[0].titleTerm = $"title {version}";
            saves.Add(Database.SaveFile(updateTimestamp: false));
        }
        // These changes come before any save is awaited. Index 399 is the 400th scene, so "picture
        // 400" is found in the results only if SaveFile had taken in the whole tour before it
        // returned.
        Database.stations[0].titleTerm = "later";
        Database.scenes[399].objects.Clear();
        Database.scenes.Clear();
        var saved = Await(Task.WhenAll(saves));
        // Task.WhenAll keeps the order of its tasks, so saved[0] belongs to version 1 and must
        // hold "title 1", although the live title is "later" by now.
        Assert.All(Enumerable.Range(0, 3), i => Assert.Contains($"\"title {i + 1}\"", saved[i].Text));
        Assert.All(saved, save => Assert.Contains("\"picture 400\"", save.Text));
        Assert.Equal(saved[2].Text, File.ReadAllText(InData(FileName)));
        Assert.Equal("2024-06-01T09-05-30Z", Database.dataRoot.timestamp);
    }

    /// <summary>
    /// Neither save is awaited, and the file is read as soon as Host.Quit returns. Quit must
    /// therefore let pending writes finish, and the second text must not be overwritten by the
    /// first.
    /// </summary>
    [Fact]
    public void Whoever_closes_the_program_right_after_a_save_loses_nothing()
    {
        LeaveTestRunner();
        Database.LoadFromParsedJSON(RecordTests.Root(stations: 400));
        _ = Database.SaveFile(updateTimestamp: false);
        Database.stations[0].titleTerm = "the last word";
        _ = Database.SaveFile(updateTimestamp: false);
        Host.Quit();
        Assert.Contains("the last word", File.ReadAllText(InData(FileName)));
    }

    [Fact]
    public void A_save_that_fails_says_so_and_leaves_nothing_half_written()
    {
        Database.LoadFromParsedJSON(RecordTests.Root(stations: 1));
        // A folder with something in it now stands where the tour file belongs, so the write
        // cannot succeed.
        Directory.CreateDirectory(Path.Combine(InData(FileName), "in the way"));
        var saved = Await(Database.SaveFile(updateTimestamp: true));
        // The failure comes back in Error instead of as an exception, and Text still carries the
        // JSON that could not be written. No *.part file may remain in the data folder.
        Assert.NotNull(saved.Error);
        Assert.Contains("\"stations\"", saved.Text);
        Assert.Empty(Directory.GetFiles(Files.DataFolder, "*.part"));
    }

    /// <summary>
    /// When the edit on disk cannot be backed up, a download may replace the tour in memory but not
    /// the file, which then holds the only copy of the edit.
    /// </summary>
    [Fact]
    public void Work_outlives_a_tour_that_the_disk_refused()
    {
        LogIn("a@x.org");
        Database.LoadFromParsedJSON(RecordTests.Root(stations: 1));
        Await(Database.UploadDatabase(allowNotLoggedIn: false));
        Database.stations[0].titleTerm = "my edit";
        string edited = Await(Database.SaveFile(updateTimestamp: false)).Text;

        string inTheWay = Path.Combine(InData(FileName + ".backup"), "in the way");
        Directory.CreateDirectory(inTheWay);
        // The download counts as successful although the backup is blocked: the title is back to
        // the uploaded empty one, while the file still holds "my edit".
        Assert.True(Await(Database.DownloadDatabaseFromLogin(null)));
        Assert.Equal("", Database.stations[0].titleTerm);
        Assert.Equal(edited, File.ReadAllText(InData(FileName)));
        // A later save must fail as well while the backup is blocked, since writing the file would
        // destroy the edit.
        Assert.NotNull(Await(Database.SaveFile(updateTimestamp: false)).Error);
        Assert.Equal(edited, File.ReadAllText(InData(FileName)));

        // With the obstacle gone the same save succeeds, and the edit turns up in the backup. The
        // need for a backup must thus be remembered across the failed attempts.
        Directory.Delete(InData(FileName + ".backup"), recursive: true);
        Assert.Null(Await(Database.SaveFile(updateTimestamp: false)).Error);
        Assert.Equal(edited, File.ReadAllText(InData(FileName + ".backup")));
    }

    [Fact]
    public void The_same_tour_in_other_words_needs_no_backup()
    {
        LogIn("a@x.org");
        Database.LoadFromParsedJSON(RecordTests.Root(stations: 1));
        Await(Database.UploadDatabase(allowNotLoggedIn: false));
        File.WriteAllText(InData(FileName + ".backup"), "older work");
        string text = File.ReadAllText(InData(FileName));
        // Without line breaks and double spaces the text differs but the tour does not. If the
        // download compared texts instead of tours, it would make a backup here and overwrite
        // "older work".
        File.WriteAllText(InData(FileName), text.ReplaceLineEndings("").Replace("  ", "", StringComparison.Ordinal));
        Await(Database.DownloadDatabaseFromLogin(null));
        Assert.Equal("older work", File.ReadAllText(InData(FileName + ".backup")));
    }

    [Fact]
    public void A_damaged_file_gives_way_to_the_editions_tour_and_is_kept()
    {
        // The JSON breaks off inside the station list. Because ignorePersistentFile is false
        // below, this file is tried before default.json takes its place.
        File.WriteAllText(InData(FileName), "{\"stations\": [");
        File.WriteAllText(InData("default.json"),
            """{"scenes": [{"sceneID": "001"}], "stations": [{"stationID": "001", "scenes": [{"sceneID": "001"}, {"sceneID": "9"}]}]}""");
        Await(Database.LoadJsonFile(InData("default.json"), ignorePersistentFile: false));
        Assert.StartsWith("Can't parse JSON:", TakeErrors());
        // Scene "9" is not in the scene list and is dropped from the station. Scene "001" must be
        // the very instance in Database.scenes, not a second copy read from the station, or edits
        // to one would miss the other.
        Assert.Same(Database.scenes[0], Assert.Single(Database.stations[0].scenes));
        // The file names no tours, so a single one with the loaded station is made.
        Assert.Equal([Database.stations[0]], Database.tours.Single().stations);
        Assert.False(Database.isLoadedFromPersistent);
        Assert.Equal("{\"stations\": [", File.ReadAllText(Directory.GetFiles(Files.DataFolder, "*.unreadable-*").Single()));
    }

    /// <summary>
    /// A null place means that the text is accepted. Otherwise it is the file and line reported:
    /// the first text breaks off on its second line, hence ":2". Null entries and an empty object
    /// pass, while an empty text or JSON of another kind does not.
    /// </summary>
    [Theory]
    [InlineData("{\"scenes\": [],\n\"stations\": [", "default.json:2")]
    [InlineData("{\"stations\": \"none\"}", "default.json:1")]
    [InlineData("{\"type\": \"FeatureCollection\"}", "default.json:1")]
    [InlineData("", "default.json:1")]
    [InlineData("{\"stations\": [null, {\"stationID\": \"001\"}], \"scenes\": [null]}", null)]
    [InlineData("{}", null)]
    public void A_file_without_a_tour_in_it_is_named(string text, string? place)
    {
        var damaged = new List<string>();
        Database.OnDamagedTourFound += file => damaged.Add(file.File);
        File.WriteAllText(InData("default.json"), text);
        Await(Database.LoadJsonFile(InData("default.json"), ignorePersistentFile: true));
        Assert.Equal(place is null ? [] : [place], damaged);
        Assert.Equal(place is null, Database.isLoaded);
        // Errors are logged exactly when the file is refused.
        Assert.Equal(place is null, TakeErrors() == "");
    }

    /// <summary>
    /// The tour lists 002, 003 and 001. No station 003 exists, so 002 and 001 remain in the tour's
    /// order, not in that of the station list.
    /// </summary>
    [Fact]
    public void Custom_tours_keep_their_order_and_lose_unknown_stations()
    {
        Settings.useCustomTours = true;
        Database.LoadFromParsedJSON(Await(Database.ParseJSON("""
            {"stations": [{"stationID": "001", "stationIDInt": 1}, {"stationID": "002", "stationIDInt": 2}],
             "tours": [{"tourID": "x", "stations": [{"stationID": "002"}, {"stationID": "003"}, {"stationID": "001"}]}]}
            """)));
        Assert.Equal([Database.stations[1], Database.stations[0]], Database.tours.Single().stations);
    }

    /// <summary>
    /// The result describes the other database as seen from the current one: a stamp ending in 31
    /// against 30 gives Newer. A stamp that is missing or cannot be read gives Unknown instead of
    /// an exception.
    /// </summary>
    [Theory]
    [InlineData("2024-06-01T09-05-31Z", DatabaseVersion.Newer)]
    [InlineData("2024-06-01T09-05-30Z", DatabaseVersion.Same)]
    [InlineData("2024-06-01T09-05-29Z", DatabaseVersion.Older)]
    [InlineData("yesterday", DatabaseVersion.Unknown)]
    [InlineData(null, DatabaseVersion.Unknown)]
    public void Timestamps_tell_which_database_is_newer(string? other, DatabaseVersion version)
    {
        Database.LoadFromParsedJSON(new DataRoot { timestamp = "2024-06-01T09-05-30Z" });
        Assert.Equal(version, Database.GetDatabaseVersionComparedToCurrent(new DataRoot { timestamp = other }));
    }

    [Fact]
    public void An_empty_database_has_one_station_and_is_older_than_any_other()
    {
        Settings.mapStartingLat = "54.5";
        // The login is set before the reset because the last assertion checks that the emptied
        // database still belongs to it.
        Database.dataRoot.login = "a@x.org";
        Database.ResetToEmptyDatabase();
        Assert.Equal((54.5, "001"), (Database.stations[0].latitude, Database.scenes[0].sceneID));
        // This is the earliest date that .NET can hold, so a real timestamp compares as newer.
        Assert.Equal("0001-01-01T00-00-00Z", Database.dataRoot.timestamp);
        Assert.Equal(Database.scenes, Database.tours.Single().stations.Single().scenes);
        Assert.True(Database.BelongsToLogin("a@x.org"));
    }

    [Fact]
    public void Only_authors_find_a_place_in_an_empty_tour()
    {
        foreach (var (persona, finds) in new (Lumavo.Users.Persona.Persona, bool)[] { (new Traveller(), false), (new Creator(), true) })
        {
            UserManager.CurrentPersona = persona;
            Database.ResetToEmptyDatabase();
            Assert.Equal(finds, Database.stations.Single().IsOpen());
        }
    }

    /// <summary>
    /// Ids follow the highest number in use and do not fill gaps: stations 7 and 2 lead to 008. For
    /// scenes "002" leads to "003", and "abc" is passed over because it is not a number.
    /// </summary>
    [Fact]
    public void New_records_get_the_next_free_ids_and_terms_of_their_author()
    {
        LogIn("a@x.org");
        Database.stations.AddRange([new() { stationIDInt = 7 }, new() { stationIDInt = 2 }]);
        Database.scenes.AddRange([new() { sceneID = "002" }, new() { sceneID = "abc" }]);
        var station = Database.CreateStation(null, createTerms: true, dontInvokeEvent: false);
        var scene = Database.CreateScene(null, createTerms: true);
        Assert.Equal(("008", "", "003"), (station.stationID, station.titleTerm, scene.sceneID));
        string[] terms = ["a@x.org-scene003.description", "a@x.org-scene003.location", "a@x.org-scene003.title", "a@x.org-station008.title"];
        Assert.Equal(terms, Localisation.Sources[0].Terms.Order(StringComparer.Ordinal));

        // Another author who removes the scene leaves its terms alone. Without a login, the same
        // removal drops the three scene terms, and only the station's title, terms[3], remains.
        LogIn("b@x.org");
        Database.RemoveScene(scene);
        Assert.Equal(terms, Localisation.Sources[0].Terms.Order(StringComparer.Ordinal));
        LogOut();
        Database.scenes.Add(scene);
        Database.RemoveScene(scene);
        Assert.Equal([terms[3]], Localisation.Sources[0].Terms);
    }

    [Theory]
    [InlineData("a@x.org", new[] { "ba@x.org-station001.title", "scene001.title", "scenery" })]
    [InlineData("", new[] { "a@x.org-station001.title", "ba@x.org-station001.title", "scene001.title", "scenery" })]
    public void Deleting_a_tour_removes_only_the_terms_of_its_login(string login, string[] left)
    {
        foreach (string key in (string[])["a@x.org-station001.title", "ba@x.org-station001.title", "scene001.title", "scenery"]) Localisation.Sources[0].Add(key);
        // This term goes in both rows, whereas scene001.title, which was added straight to the
        // source, stays in both. The difference is that this one was worded through RecordTerms.
        RecordTerms.SetText("scene002.title", "Worded on this device, without a name");
        Await(Database.DeleteCurrentDatabase(reload: false, login));
        Assert.Equal(left, Localisation.Sources[0].Terms.Order(StringComparer.Ordinal));
    }

    [Fact]
    public void A_scene_moves_from_station_to_station_and_keeps_its_place_in_its_own()
    {
        Database.LoadFromParsedJSON(RecordTests.Root(stations: 3));
        var (first, second) = (Database.stations[0], Database.stations[1]);
        Database.AddSceneToStation(Database.scenes[2], first);
        // Scene 001 is in this station already, so adding it again must neither duplicate it nor
        // move it behind 003.
        Database.AddSceneToStation(Database.scenes[0], first);
        Assert.Equal(["001", "003"], first.scenes.Select(scene => scene.sceneID));
        // Moving it to another station appends it there after 002 and takes it out of the first,
        // so it is in one of the two at a time.
        Database.AddSceneToStation(Database.scenes[0], second);
        Assert.Equal(["002", "001"], second.scenes.Select(scene => scene.sceneID));
        Assert.Equal(["003"], first.scenes.Select(scene => scene.sceneID));
    }

    [Fact]
    public void Without_a_network_the_last_copy_of_exactly_that_login_is_used()
    {
        LogIn("a@x.org");
        Database.LoadFromParsedJSON(RecordTests.Root(stations: 2));
        Await(Database.UploadDatabase(allowNotLoggedIn: false));
        // This download leaves the copy on the device that the offline part below relies on.
        Assert.True(Await(Database.DownloadDatabaseFromLogin("a@x.org")));

        Engine.Network.IsOffline = true;
        Database.ResetToEmptyDatabase();
        Assert.True(Await(Database.DownloadDatabaseFromLogin("a@x.org")));
        Assert.Equal(2, Database.stations.Count);
        Assert.False(Await(Database.DownloadDatabaseFromLogin("x.org")));
        Assert.Equal("Network is not reachable", Await(Database.DownloadDatabase("x.org")).Message);
        Assert.False(Await(Database.DownloadDatabaseFromLogin("../x")));
    }

    [Fact]
    public void A_download_keeps_edits_that_were_never_sent()
    {
        LogIn("a@x.org");
        Database.LoadFromParsedJSON(RecordTests.Root(stations: 1));
        Await(Database.UploadDatabase(allowNotLoggedIn: false));
        Database.stations[0].titleTerm = "my edit";
        string edited = Await(Database.SaveFile(updateTimestamp: false)).Text;
        Await(Database.DownloadDatabaseFromLogin(null));
        Assert.Equal("", Database.stations[0].titleTerm);
        Assert.Equal(edited, File.ReadAllText(InData(FileName + ".backup")));
        // By now the file holds the server's tour, not an edit. A second download must not put
        // that over the edit in the backup.
        Await(Database.DownloadDatabaseFromLogin(null));
        Assert.Equal(edited, File.ReadAllText(InData(FileName + ".backup")));
    }

    /// <summary>
    /// Of six requests at once the first runs and the others queue up. Only three may wait, so the
    /// second and third give way and return false, while the last three are answered. The clock
    /// must advance by 3 to 3.5 seconds, so those that waited are spaced out.
    /// </summary>
    [Fact]
    public void Of_many_requests_only_the_newest_three_wait()
    {
        LogIn("a@x.org");
        Database.LoadFromParsedJSON(RecordTests.Root(stations: 1));
        Await(Database.UploadDatabase(allowNotLoggedIn: false));
        double started = Clock.RealTime;
        var answers = Await(Task.WhenAll(Enumerable.Range(0, 6).Select(_ => Database.DownloadDatabaseFromLogin("a@x.org"))));
        Assert.Equal([true, false, false, true, true, true], answers);
        Assert.InRange(Clock.RealTime - started, 3, 3.5);
    }
}
