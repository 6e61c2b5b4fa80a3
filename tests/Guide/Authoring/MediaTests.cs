/*
 * Drives the media page of the app against a real content server started for each test, with a
 * breakable connection between them. The constructor fills the server with one picture each for
 * Ann and Joann, logs Ann in and waits until both are listed, so every test starts from two media.
 * Tests then act through touches and popups, mostly by way of Send and Answer, and look at both
 * sides: Page.Shown for what the author sees and Kept for what the server holds. Work for the app
 * is queued for the next frame, and nothing happens until a helper runs the host.
 */
using Lumavo.ContentServer;
using Edition = Lumavo.General.Edition;

namespace Lumavo.Tests.Authoring;

/// <summary>An author at the page of media, with a real server behind it.</summary>
public sealed class MediaTests : GuideTest
{
    private const string Ann = "ann@x.org", Joann = "joann@x.org";

    /// <summary>
    /// Each ü takes two bytes in UTF-8, so the name is 220 bytes long before its extension.
    /// </summary>
    private static readonly string LongName = new('ü', 110);

    private readonly string folder = Directory.CreateTempSubdirectory("lumavo-media-").FullName;
    private readonly Server server;
    private readonly FragileWire wire;

    public MediaTests()
    {
        // Port 0 lets the system pick a free port, so the address is known only after the start.
        // Task.Run keeps the asynchronous start off this thread, which blocks on Result.
        server = Task.Run(() => Server.Start(new() { Port = 0, Data = Path.Combine(folder, "server"), IsEmpty = true })).Result;
        server.Accounts.Add(Ann, "secret");
        server.Accounts.Add(Joann, "secret");
        string project = server.Library.GetOrAddFolder("demo", null).id;
        foreach (string name in new[] { Ann, Joann }) Add($"{name[..^6]}.png", server.Library.GetOrAddFolder(name, project).id);
        wire = new(server.Address);
        // The app is given the address of the wire and not that of the server, or else cutting the
        // wire would have no effect on it.
        Network.ContentServer.TryUse($"{wire.Address}#{server.Tokens.Author}");
        Preferences.Set(AppStatus.showStartOnboardingKey, 0);
        Enter(Edition.Load("demo"));
        // The login comes before the page is opened, as the tests rely on the list knowing which
        // media are Ann's own.
        Assert.True(Await(Global.userManager.LoginWithUserAndPassword(Ann, "secret")).IsSuccess);
        Timers.NextFrame(Editor.GoToObjectsScreen);
        WaitForList(2);
    }

    private static Global Global => Global.Instance;

    private static TimebaseManager Editor => Global.timebaseManager;

    private static ObjectOrganizer Page => Global.objectOrganizer;

    /// <summary>
    /// Sorted by ordinal value, so that tests can compare whole arrays whatever order the server
    /// answers in.
    /// </summary>
    private string[] Kept => [.. server.Library.GetFiles().Select(file => file.filename_download).Order(StringComparer.Ordinal)];

    /// <summary>
    /// Takes things down from the outside in: the app first, then the wire it talks through, then
    /// the server. The folder goes last because the server keeps its data in there.
    /// </summary>
    public override void Dispose()
    {
        base.Dispose();
        wire.Dispose();
        Task.Run(() => server.DisposeAsync().AsTask()).Wait();
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// Puts a picture straight into the server's library, past the app and the wire. The app learns
    /// of it only when it next loads its list.
    /// </summary>
    private void Add(string name, string owner)
    {
        string copy = server.Library.NewPath();
        File.WriteAllBytes(copy, new Texture(60, 40).EncodePng());
        server.Library.Add(copy, name, server.Library.GetOrAddFolder("_Vista Images", owner).id);
    }

    /// <summary>
    /// Arguments are evaluated from left to right, so the count in the message is the one after the
    /// waiting, not before.
    /// </summary>
    private static void WaitForList(int count) =>
        Assert.True(Host.RunUntil(() => Page.Shown.Count() == count, 20), $"There are {Page.Shown.Count()} media, not {count}.");

    /// <summary>
    /// Throws when no item or more than one has the name, so a lookup also proves that a medium is
    /// listed once.
    /// </summary>
    private static ObjectItemData Find(string name) => Page.Shown.Single(item => item.FileName == name);

    /// <summary>Adds a file as a hand would; answers what the author is told.</summary>
    private string Send(string name, byte[] content)
    {
        string path = Path.Combine(folder, name);
        File.WriteAllBytes(path, content);
        // The choice is laid ready before the upload starts, because the picker is asked in the
        // frame that runs UploadObject.
        Picker.Choose(path);
        Timers.NextFrame(Editor.UploadObject);
        Touch(Global.GetTermTranslationOrTerm("CMS.Upload.Files"));
        string said = Answer();
        // Whatever is scaled or renamed for the server, the author's own file must stay as it was,
        // byte for byte.
        Assert.Equal(content, File.ReadAllBytes(path));
        return said;
    }

    /// <summary>Reads the next popup, and closes it.</summary>
    private static string Answer()
    {
        Assert.True(Host.RunUntil(() => Global.genericPopup.currentlyActive, 60), "Nobody says how it ended.");
        // The texts are read while the popup is still open. The second one is the message, and the
        // last one is the label of the button that closes it.
        string[] texts = [.. Global.genericPopup.Node.FindAll<TextGraphic>().Select(text => text.Text)];
        Touch(texts[^1]);
        // By the time the author has closed the message, the loading bar must be gone, after
        // failures as well.
        Assert.False(Editor.loadingBar.Node.Active);
        return texts[1];
    }

    private static string Words(string term) => Global.GetTermTranslationOrTerm(term);

    /// <summary>
    /// Only the format and the size matter, so no pixels are drawn. An alpha channel comes with
    /// isClear, which needs isPng as well to reach the file, since JPEG has none.
    /// </summary>
    private static byte[] Picture(int width, int height, bool isClear = false, bool isPng = false)
    {
        var texture = new Texture(width, height, isClear ? TextureFormat.Rgba32 : TextureFormat.Rgb24);
        return isPng ? texture.EncodePng() : texture.EncodeJpeg();
    }

    /// <summary>
    /// The longer side is limited to 2048 and the shape is kept: 4000 x 3000 shrinks by 0.512 to
    /// 2048 x 1536, while pictures below the limit keep their size. Underscores become hyphens, as
    /// in "wall_256x256.png" to "wall-256x256.png", so that an author's picture isn't taken for a
    /// thumbnail.
    /// </summary>
    [Fact]
    public void Pictures_arrive_no_larger_than_devices_show_and_under_their_names()
    {
        (string Name, byte[] File, string Kept, int Width, int Height)[] cases =
        [
            ("stairs.jpg", Picture(4000, 3000), "stairs.jpg", 2048, 1536),
            ("small.jpg", Picture(100, 80), "small.jpg", 100, 80),
            ("ghost.png", Picture(100, 80, isClear: true, isPng: true), "ghost.png", 100, 80),
            // The server's own names and those of small pictures are taken.
            ("old_hall_thumbnail.jpg", Picture(60, 80), "old-hall-thumbnail.jpg", 60, 80),
            ("wall_256x256.png", Picture(90, 80, isPng: true), "wall-256x256.png", 90, 80),
            (LongName + ".jpg", Picture(70, 80), Files.ToPlainName(LongName + ".jpg"), 70, 80),
        ];
        foreach (var (name, file, kept, width, height) in cases)
        {
            Assert.Equal(Words("CMS.Upload.Success.NoScene"), Send(name, file));
            // Single fails both when the name was changed in another way and when the file arrived
            // twice. The size is read from the stored file itself, not from what the server says
            // of it.
            string path = server.Library.PathOf(server.Library.GetFiles().Single(known => known.filename_download == kept));
            Assert.Equal((width, height), (Texture.Inspect(path)!.Value.Width, Texture.Inspect(path)!.Value.Height));
            Assert.True(Find(kept).IsOwn);
        }
        // Copies made on the way to the server must not pile up on the device.
        Assert.Empty(Directory.EnumerateFiles(Files.DataFolder, "*.jpg", SearchOption.AllDirectories));
    }

    /// <summary>However long the list is, and whatever was searched for.</summary>
    [Fact]
    public void What_was_just_sent_is_in_view()
    {
        // Numbers 10 to 59 make 50 pictures; with ann.png, joann.png and the one sent below that
        // is 53. GetOrAddFolder finds the folders from the constructor again.
        for (int number = 10; number < 60; number++) Add($"picture-{number}.png", server.Library.GetOrAddFolder(Ann, server.Library.GetOrAddFolder("demo", null).id).id);
        // This search doesn't match "zebra.jpg", so the new picture can be seen only if sending it
        // lifts the filter.
        Page.filterListInput.Text = "ann";
        Send("zebra.jpg", Picture(90, 60));
        Assert.Equal(53, Page.Shown.Count());
        // The count doesn't tell which items are drawn. A text with the name shows that the page
        // has come to the new one.
        Assert.Contains(Page.Node.FindAll<TextGraphic>(), text => text.Text == "zebra.jpg");
    }

    [Fact]
    public void What_no_device_could_show_is_refused_in_words()
    {
        // Cutting this file in half leaves its beginning intact, so a check of the first bytes
        // alone would take it for a good picture.
        byte[] whole = Picture(400, 300);
        (string Name, byte[] File, string Said)[] cases =
        [
            ("holiday.mov", [1], "Popup.Error.VideoNotMp4"),
            ("letter.jpg", "Dear Ann"u8.ToArray(), "CMS.Upload.Failure.Damaged"),
            ("half.jpg", whole[..(whole.Length / 2)], "CMS.Upload.Failure.Damaged"),
            ("nothing.png", [], "CMS.Upload.Failure.Damaged"),
            ("letter.mp4", "Dear Ann, this is a letter."u8.ToArray(), "CMS.Upload.Failure.Damaged"),
            ("letter.mp3", "Dear Ann"u8.ToArray(), "CMS.Upload.Failure.Damaged"),
            ("letter.txt", "Dear Ann"u8.ToArray(), "CMS.Upload.Failure.UnsupportedFile"),
        ];
        // The name is compared along with the message so that a failure tells which case it was.
        foreach (var (name, file, said) in cases) Assert.Equal((name, Words(said)), (name, Send(name, file)));
        // Still just the two pictures from the constructor: a refused file must leave nothing on
        // the server.
        Assert.Equal(2, Kept.Length);
    }

    [Fact]
    public void After_a_server_that_vanishes_halfway_the_next_try_works()
    {
        byte[] photo = File.ReadAllBytes(Path.Combine(Edition.Shared, "../demo/pictures/eleven.png"));
        // The connection gives out after half as many bytes as the photo has, so the request
        // begins but can't be completed.
        wire.RequestBytesLeft = photo.Length / 2;
        Assert.Equal(Words("CMS.Upload.Failure.Generic"), Send("eleven.png", photo));
        wire.Mend();
        Assert.Equal(Words("CMS.Upload.Success.NoScene"), Send("eleven.png", photo));
        // One eleven.png and no second one under another name: the broken try must leave neither a
        // fragment nor a taken name behind.
        Assert.Equal(["ann.png", "eleven.png", "joann.png"], Kept);
    }

    [Fact]
    public void A_server_that_stays_silent_can_be_asked_again()
    {
        // No byte of an answer gets through, though requests still do.
        wire.AnswerBytesLeft = 0;
        Timers.NextFrame(() => Page.Renew().Forget());
        // The list is empty while it loads, too, so both conditions are needed to know that the
        // attempt has ended.
        Assert.True(Host.RunUntil(() => Page.IsEmpty && !Page.isLoading, 60));
        wire.Mend();
        Touch(Words("Button.TryAgain"));
        WaitForList(2);
    }

    /// <summary>Else they would think that their own are gone.</summary>
    [Fact]
    public void Authors_read_that_the_server_is_silent_also_where_other_media_are_left()
    {
        // A second source beside the server, with one item that doesn't depend on the wire: 2 + 1
        // media while the server answers, 1 while it is silent.
        UploadDownloadManager.handlers.Add(new Shelf());
        Timers.NextFrame(() => Page.Renew().Forget());
        WaitForList(3);
        Assert.False(IsTold());
        wire.AnswerBytesLeft = 0;
        Timers.NextFrame(() => Page.Renew().Forget());
        WaitForList(1);
        // The list isn't empty here, so a notice tied to an empty page would not appear.
        Assert.True(IsTold());
        wire.Mend();
        Touch(Words("Button.TryAgain"));
        WaitForList(3);
        Assert.False(IsTold());

        static bool IsTold() => Page.Node.FindAll<TextGraphic>().Any(text => text.Text == Words("Editor.Media.NoAnswer"));
    }

    [Fact]
    public void Only_the_authors_own_media_can_be_deleted()
    {
        Assert.Equal([true, false], new[] { "ann.png", "joann.png" }.Select(name => Find(name).IsOwn));
        // Joann's picture is listed for Ann, but the attempt has to end in a failure message and
        // leave the file on the server.
        Delete("joann.png", "CMS.Deletion.Failure.Generic");
        Assert.Equal(["ann.png", "joann.png"], Kept);
        Delete("ann.png", "CMS.Deletion.Success.Message");
        Assert.Equal(["joann.png"], Kept);
        WaitForList(1);

        static void Delete(string name, string said)
        {
            // Find runs inside the frame, so it looks at the list as it is then.
            Timers.NextFrame(() => Editor.DeleteObject(Find(name).assetAddress));
            Assert.Equal(Words(said), Answer());
        }
    }

    /// <summary>Pictures, voices and films in any language, in the camera, on the map and at home.</summary>
    [Fact]
    public void What_an_author_deletes_leaves_every_place_that_showed_it()
    {
        // Taken now, because Find would throw for the deleted picture later on.
        string gone = Find("ann.png").assetAddress, kept = Find("joann.png").assetAddress;
        var database = Global.databaseManager;
        foreach (string address in (string[])[gone, kept])
        {
            var (scene, station) = (database.scenes[0], database.stations[0]);
            // Two neighbours with the same address: removing one while walking forward through the
            // list would skip the other.
            for (int i = 0; i < 2; i++) scene.objects.Add(new() { objectID = $"{address}-{i}", imagePath = address });
            // The languages differ for the two media, so the test notices both a removal that
            // looks at one language only and one that empties all of them.
            scene.audioFiles.SetAsset(address == gone ? "de" : "en", address);
            station.introVideoLocalized.SetAsset(address == gone ? "ar" : "en", address);
            station.noARObjects.Add(new() { objectID = address, videoPath = address });
        }
        (database.scenes[0].homeModeThumbnail, database.stations[0].thumbnailObject) = (gone, new() { imagePath = gone });
        // Loading the picture and its thumbnail puts copies on the device, without which the two
        // checks for leftover files below would prove nothing.
        Assert.True(Await(UploadDownloadManager.LoadAsset<Texture>(gone)).IsSuccess);
        Assert.NotNull(Await(Find("ann.png").sceneObject.GetThumbnail()));
        string before = Await(database.GetCurrentDatabaseAsJsonAsync());

        Timers.NextFrame(() => Editor.DeleteObject(gone));
        Assert.Equal(Words("CMS.Deletion.Success.Message"), Answer());
        string after = Await(database.GetCurrentDatabaseAsJsonAsync());
        Assert.DoesNotContain(gone, after);
        // Splitting gives one part more than there are occurrences, so equal lengths mean that no
        // mention of the other picture was lost.
        Assert.Equal(before.Split(kept).Length, after.Split(kept).Length);
        Assert.True(database.dataChanged);
        Assert.Empty(Directory.GetFiles(Files.DataFolder, gone + "*", SearchOption.AllDirectories));
        Assert.Empty(Directory.GetFiles(Cache.CachePath, "ann_*"));
    }

    [Fact]
    public void A_choice_that_was_given_up_reaches_nobody_and_leaves_all_media_in_the_list()
    {
        var chosen = new List<SceneObjectRecord>();
        Editor.GoToStationsScreen();
        Editor.isAssigningStationThumbnail = true;
        Page.OpenObjectOrganizerForSelection(chosen.Add);
        Touch("ann.png");
        // The callback receives the record at once, and its objectID is the file name without the
        // extension.
        Assert.Equal("ann", Assert.Single(chosen).objectID);

        Editor.isAssigningAudioFile = true;
        Page.OpenObjectOrganizerForSelection(chosen.Add);
        Host.Run(0.5);
        // Both media are pictures, so a choice of audio has nothing to offer. Leaving it must lift
        // this restriction again.
        Assert.Empty(Page.Shown);
        Editor.GoBack();
        Assert.Equal(TimebaseScreenType.Stations, Editor.currentlyActiveScreen!.type);
        Assert.False(Editor.isAssigningStationThumbnail);
        Editor.GoToObjectsScreen();
        Touch("joann.png");
        // The tap on joann.png must not reach the callback of the abandoned choice, so the list
        // still holds the one record from before. The tap is handled as an ordinary one instead,
        // which ends in the popup below.
        Assert.Single(chosen);
        Assert.Equal(Words("Popup.Error.UncalibratedARObjectStation"), Answer());
    }

    /// <summary>What ships with the edition.</summary>
    private sealed class Shelf : IUploadDownloadHandler
    {
        public IUploadDownloadHandler.SupportedFeatures GetSupportedFeatures() => default;

        /// <summary>
        /// Its item can be listed but not loaded; a test that opened it would get NotFound.
        /// </summary>
        public Task<Outcome<AssetDownloadResult>> DownloadAsset<T>(string path, Action<float>? onProgress) =>
            Task.FromResult(Outcome<AssetDownloadResult>.Failure(UploadDownloadHandlerStatus.NotFound, ""));

        public Task<Outcome> UploadAsset(string pathOnDisk, string? toSubDirectory, Action<float>? onProgress) => Task.FromResult(Outcome.Success);

        /// <summary>
        /// Answers without the wire, which is why this item stays in the list when the server is
        /// silent.
        /// </summary>
        public Task<Outcome<AssetListDownloadResult>> ListAllAssets() => Task.FromResult<Outcome<AssetListDownloadResult>>(new AssetListDownloadResult
        {
            assets = [new() { address = "_Vista Images/shipped", path = "_Vista Images/shipped", name = "shipped", extension = "jpg" }],
        });

        public Task ReloadFileList() => Task.CompletedTask;
    }
}
