/*
 * Takes pictures and films through the real view and checks what reaches the album, what the
 * visitor is told and how the view is left behind. Open switches the camera on, counts the view's
 * start and finish events in two fields and shows the view; Press, Choose and Touch then act as
 * the visitor. Permissions are set beforehand where a test isn't about being asked for them.
 * Writing goes on after the press, so tests wait for Kept, which reads the album afresh each time.
 */
namespace Lumavo.Tests.AR;

/// <summary>Pictures and films from the press to the album, on a device that sees nothing.</summary>
public sealed class CaptureTests : ArTest
{
    /// <summary>
    /// Counted only after the helper Open has subscribed; tests that call View.Open themselves
    /// leave both at 0.
    /// </summary>
    private int started, finished;

    private static VedirViewController View => Global.vedirViewController;

    private static string[] Kept => [.. Album.Entries.Select(path => Path.GetFileName(path)!)];

    [Fact]
    public void A_photo_waits_for_the_right_to_be_kept_and_follows_when_it_comes()
    {
        Open();
        Press();
        Touch("Don’t allow");
        // The capture itself has run from start to finish; only the keeping was refused.
        Assert.Equal((1, 1, 0), (started, finished, Kept.Length));
        Touch("Not now");
        View.GoBack();
        // One step back must not close the view.
        Host.Run(0.5);
        Assert.True(View.isVisible);

        // No second press follows: the picture already taken must go into the album once the right
        // is granted.
        Permissions.Set(DevicePermission.AlbumWrite, PermissionState.Granted);
        Assert.True(Host.RunUntil(() => Kept.Length == 1, 5));
        Assert.Matches(@"^Vedir_\d{12}\.jpg$", Kept[0]);
        Assert.Equal(Screen.Width, Texture.Inspect(Album.Entries[0])?.Width);
    }

    [Fact]
    public void Who_keeps_no_pictures_on_the_device_can_still_take_one_along_as_a_code()
    {
        ShareWithPhones();
        Open();
        Press();
        Touch("Don’t allow");
        Touch("Not now");
        Assert.True(View.Node.FindNode("VedirUI.GetCode")!.ActiveInTree);
    }

    [Fact]
    public void A_picture_that_was_thrown_out_of_the_album_meanwhile_isnt_sent_for_ever()
    {
        ShareWithPhones();
        Permissions.Set(DevicePermission.AlbumWrite, PermissionState.Granted);
        Open();
        Press();
        Assert.True(Host.RunUntil(() => Kept.Length == 1, 5));
        // The picture's file is gone when sharing begins. Sharing must still come to an end and
        // offer the code.
        File.Delete(Album.Entries[0]);
        InFrame(View.Share);
        Assert.True(Host.RunUntil(() => View.Node.FindNode("VedirUI.GetCode")!.ActiveInTree, 5));
    }

    [Fact]
    public void Who_closes_during_the_countdown_is_not_photographed_and_the_button_works_again()
    {
        Global.settings.useVedirCountdownBeforeCapture = true;
        Permissions.Set(DevicePermission.AlbumWrite, PermissionState.Granted);
        Open();
        Press();
        // The view closes 4.5 s after the press, counting the half second in Press. The 8 s that
        // follow reach 12.5 s, by which time an uninterrupted countdown has taken its picture, as
        // the second round shows.
        Host.Run(4);
        View.GoBack();
        Host.Run(8);
        Assert.Empty(Kept);
        Assert.Equal(0, started);

        // View.Open rather than the helper, which would subscribe the counters a second time and
        // count each event twice.
        View.Open();
        Host.Run(0.5);
        Press();
        // At 9.5 s after the press there is no picture and at 12.5 s there is exactly one. A
        // leftover of the first countdown would have fired early or twice.
        Host.Run(9);
        Assert.Empty(Kept);
        Host.Run(3);
        Assert.Single(Kept);
        // The broken-off countdown finishes without having started, so two finishes stand against
        // one start.
        Assert.Equal((1, 2), (started, finished));
    }

    /// <summary>The next press must find a button that works, and a screen that turns.</summary>
    [Theory]
    [InlineData(VedirViewController.VedirMode.Photo), InlineData(VedirViewController.VedirMode.Video)]
    public void Where_nothing_can_be_written_the_visitor_hears_so_and_may_try_again(VedirViewController.VedirMode mode)
    {
        Permissions.Set(DevicePermission.AlbumWrite, PermissionState.Granted);
        Permissions.Set(DevicePermission.Microphone, PermissionState.Granted);
        string folder = Path.Combine(Files.DataFolder, "captures");
        // A plain file that bears the folder's name keeps the folder from being made, so every
        // write into it fails.
        File.WriteAllText(folder, "in the way");
        var held = Screen.Orientation;
        Open();
        View.SetMode((int)mode);
        Press();
        // The failed attempt must still raise its finish event and give the screen its former
        // orientation back.
        Assert.Equal((1, 1, held), (started, finished, Screen.Orientation));
        Assert.Contains(Global.infoOverlay.Toasts, toast => toast.currentTerm?.StartsWith("VedirUI.N") == true);

        File.Delete(folder);
        Host.Run(2);
        Press();
        Assert.Equal(2, started);
        View.SetMode((int)VedirViewController.VedirMode.Photo);
    }

    [Fact]
    public void A_film_is_kept_when_the_camera_goes_off_and_a_slip_of_the_finger_doesnt_end_it()
    {
        Permissions.Set(DevicePermission.AlbumWrite, PermissionState.Granted);
        Permissions.Set(DevicePermission.Microphone, PermissionState.Granted);
        Open();
        View.SetMode((int)VedirViewController.VedirMode.Video);
        Press();
        // This second press comes half a second after the first and must be ignored; the film is
        // still running two seconds later.
        Press();
        Host.Run(1.5);
        Assert.NotNull(Recorder.Current);
        // While filming, the screen is held in the orientation it is shown in; leaving sets it
        // back to Automatic.
        Assert.Equal(Screen.Shown, Screen.Orientation);

        InFrame(() => Global.stationVisit.Leave());
        Assert.Null(Recorder.Current);
        Assert.Equal(ScreenOrientation.Automatic, Screen.Orientation);
        // The recorder is gone at once, but the film may take up to a minute to arrive in the
        // album.
        Assert.True(Host.RunUntil(() => Kept.Length == 1, 60));
        Assert.Equal("Vedir.mp4", Kept[0]);
        Assert.Equal(1, finished);
    }

    [Fact]
    public void A_film_reaches_the_album_while_the_device_sleeps()
    {
        Permissions.Set(DevicePermission.AlbumWrite, PermissionState.Granted);
        Permissions.Set(DevicePermission.Microphone, PermissionState.Granted);
        Open();
        View.SetMode((int)VedirViewController.VedirMode.Video);
        Press();
        Host.Run(1.5);
        App.SetFocus(false);
        Host.Run(0.1);
        // Spins on the clock instead of running the host, so no frames pass. The film must be
        // completed without the help of the frame loop.
        Assert.True(SpinWait.SpinUntil(() => Kept.Length == 1, TimeSpan.FromMinutes(1)));
    }

    [Fact]
    public void What_a_killed_run_left_behind_comes_into_the_album()
    {
        // The album name keeps what stands before the underscore and drops the rest:
        // 201226093015_417.jpg becomes Vedir_201226093015.jpg. The view is never opened, so
        // running the program is enough to collect the picture.
        string left = Path.Combine(Files.DataFolder, "captures", "201226093015_417.jpg");
        Directory.CreateDirectory(Path.GetDirectoryName(left)!);
        File.WriteAllBytes(left, new Texture(4, 4).EncodeJpeg());
        Permissions.Set(DevicePermission.AlbumWrite, PermissionState.Granted);
        Assert.True(Host.RunUntil(() => Kept is ["Vedir_201226093015.jpg"], 5));
    }

    [Fact]
    public void The_view_is_clear_and_leaves_all_as_it_was()
    {
        SwitchOn();
        var canvas = Global.vedirButton.Above<Canvas>()!;
        var content = new PostProfile { Contrast = 5 };
        var camera = Global.arSetupManager!.arCamera;
        View.Open();
        Host.Run(0.5);
        Assert.False(canvas.Enabled);

        Choose("VedirUI.Ink");
        Assert.Equal(-100, camera.Effects?.Saturation);
        Choose("VedirUI.AsItIs");
        Assert.Null(camera.Effects);
        // The content sets effects of its own while the view is open. Closing must keep them and
        // not put back what was there on opening.
        camera.Effects = content;
        View.GoBack();
        Host.Run(0.5);
        Assert.Equal((true, content), (canvas.Enabled, camera.Effects));
    }

    [Fact]
    public void The_look_under_the_ring_is_the_one_that_the_picture_has()
    {
        Open();
        // Moves the strip first, then chooses, so that the chosen look has to end up under the
        // ring. After reopening, both the strip and the camera must be back at the plain look.
        InFrame(() => View.Node.Find<VedirMenuHorizontalDrag>()!.GlideTo(Look("VedirUI.Ink").Rect));
        Choose("VedirUI.Ink");
        Host.Run(0.5);
        Assert.Equal(0, FromRing("VedirUI.Ink"), 1f);
        View.GoBack();
        Host.Run(0.5);
        View.Open();
        Host.Run(0.5);
        Assert.Null(Global.arSetupManager!.arCamera.Effects);
        Assert.Equal(0, FromRing("VedirUI.AsItIs"), 1f);

        static Node Look(string name) => View.Node.FindNode(name)!;
        // Horizontal distance in screen units between a look and the capture button; 0 means that
        // the look sits right under the ring.
        static float FromRing(string look) => Look(look).Position.X - View.Node.FindNode("Button.Capture")!.Position.X;
    }

    /// <summary>Beside the ring the looks make room for it.</summary>
    [Theory]
    [InlineData("VedirUI.Harbour", -0.4f)]
    [InlineData("VedirUI.Harbour", 0.4f)]
    [InlineData("VedirUI.Year1788", 0.4f)]
    public void A_look_is_framed_and_chosen_where_it_is_seen(string look, float part)
    {
        Open();
        var entry = View.Node.FindNode(look)!;
        var disc = entry.FindNode("Disc")!;
        // The middle of the entry's frame must coincide with the disc on the screen, even where
        // the looks move aside for the ring.
        Assert.Equal(disc.Position.X, Pointer.ScreenPoint(entry, entry.Rect.Local.Centre).X, 1f);

        // The introduction lies over the view here, so its strip is touched from code.
        var strip = View.Node.Find<VedirMenuHorizontalDrag>()!;
        // A part of 0.4 of the width lies just inside the disc's edge at 0.5, so the outer rim
        // must choose the look too. The handlers get null as event data, so the place of the touch
        // comes from this press.
        InputFeed.Press(0, Pointer.ScreenPoint(disc, new(disc.Rect.Width * part, 0)));
        InFrame(() => strip.OnPointerDown(null!));
        InFrame(() => strip.OnPointerUp(null!));
        Host.Run(0.5);
        Assert.Equal(View.Node.FindNode("Button.Capture")!.Position.X, disc.Position.X, 1f);
    }

    [Fact]
    public void Whoever_closes_the_view_with_the_shutter_finds_it_open_the_next_time()
    {
        Open();
        // One frame only, so the view is hidden while the shutter is still at work. On the next
        // opening it must be fully transparent again.
        InFrame(View.OnCaptureButton);
        View.Hide();
        Host.Run(1);
        View.Open();
        Host.Run(1);
        Assert.Equal(0, View.Node.FindNode("Shutter")!.Get<Image>()!.Colour.A);
    }

    [Fact]
    public void The_button_comes_with_the_place_and_stays_away_where_a_scene_wants_no_pictures()
    {
        SwitchOn();
        Assert.False(Global.vedirButton.Active);
        FindFloor();
        SeePrint(new(0, 0, 1), System.Numerics.Quaternion.Identity);
        Assert.True(Host.RunUntil(() => Global.vedirButton.Active, 10), "The place is found, but there is no button.");

        var scene = Global.contentManager.currentScene!;
        // Changing the record alone isn't enough for the test; the scene is set again so that the
        // button is judged anew.
        scene.useVedirMode = false;
        Global.contentManager.SetCurrentScene(scene, true);
        Assert.False(Global.vedirButton.Active);
    }

    /// <summary>
    /// The shape is kept, and both sides come out even. For 1170 × 2532 the short side becomes 1080
    /// and the long one 2532 × 1080 / 1170 ≈ 2337.2, which ends as 2336; 300 × 200 goes down to 270
    /// × 180.
    /// </summary>
    [Theory]
    [InlineData(2560, 1600, 1728, 1080)]
    [InlineData(1080, 2340, 1080, 2340)]
    [InlineData(1170, 2532, 1080, 2336)]
    [InlineData(300, 200, 270, 180)]
    public void Films_have_the_screens_shape_in_a_known_size(int width, int height, int filmWidth, int filmHeight) =>
        Assert.Equal((filmWidth, filmHeight), VedirViewController.VideoSize(width, height));

    private static void ShareWithPhones()
    {
        // Handler, token and a logged-in user are set up together, before the view is opened and a
        // picture taken.
        UploadDownloadManager.handlers.Add(new WebUploadDownloadHandler());
        Global.settings.vedirShareReadOnlyToken = "token";
        (Global.userManager.isLoggedIn, Global.userManager.currentUserPrefs) = (true, new() { userEmail = "ada" });
    }

    /// <summary>The introduction lies over the view here, so it is pressed from code.</summary>
    private static void Press()
    {
        // The half second afterwards lets the capture run and a question about permissions appear,
        // so callers can touch its buttons right away. Timings in the tests must count it in.
        InFrame(View.OnCaptureButton);
        Host.Run(0.5);
    }

    private static void Choose(string look)
    {
        Pointer.Click(View.Node.FindNode(look)!);
        Host.Run(0.1);
    }

    private void Open()
    {
        // Call this once in a test, as each call adds further handlers to the events.
        SwitchOn();
        View.OnCaptureStarted += () => started++;
        View.OnCaptureFinished += () => finished++;
        View.Open();
        Host.Run(0.5);
    }
}
