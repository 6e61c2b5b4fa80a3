/*
 * Builds the node tree of the capture view in code and keeps the nodes that the rest of the class
 * later shows, hides or fills. Build makes the camera page, then the gallery page, then the front
 * layer, and attaches the view itself last, so that its fields are set by then. The camera page
 * holds the ring button with a row of looks behind it, the mode switch and the small pictures.
 * Clicks and carousel changes lead from here to methods such as OnCaptureButton, SetMode and
 * Share, while SizeWatch is given Arrange and ArrangeControls for changes of size.
 */
using System.Numerics;

namespace Lumavo.Vedir;

public sealed partial class VedirViewController
{
    /// <summary>
    /// These are names of theme colours, not colours: Say takes the name itself and Theme.Colour
    /// looks it up. With nameof, renaming a colour without changing this line stops the build
    /// instead of the lookup.
    /// </summary>
    private const string Light = nameof(ColorName.OnboardingForegroundColor), Dark = nameof(ColorName.OnboardingBackgroundColor);
    /// <summary>
    /// The sizes depend on each other. The progress ring is painted inside 252 with a line of 15,
    /// which leaves 222 within, so a chosen look of 204 keeps 9 free all round. A neighbour 200
    /// away moves another 84 aside, and its near edge then lies at 200 + 84 - 66 = 218, well
    /// outside the ring's 126.
    /// </summary>
    private const float Margin = 48, Foot = 90, Ring = 252, RingWidth = 15, LookSize = 132, LookGap = 200, ChosenLook = 204, PushedAside = 84;
    private const float SmallPicture = 162, ModeWidth = 216, ModeHeight = 126, ShadeHeight = 660;
    private const float BlinkSeconds = 0.09f, NoticeSeconds = 2.5f, NameSeconds = 2;

    /// <summary>
    /// The plain look must stay first, because BeginAnew rewinds the strip and marks looks[0]. Name
    /// serves as node name, as reader name and as the term that Choose displays, and Face colours
    /// the disc. A further entry needs no other change here, since the row and its ground are
    /// measured from this list.
    /// </summary>
    private static readonly (string Name, string Face, PostProfile? Profile)[] Looks =
    [
        ("VedirUI.AsItIs", "#FFFFFF", null),
        ("VedirUI.Harbour", "#3E9AA6", new() { Filter = new(0.8f, 0.97f, 1), Contrast = 8, Saturation = 4, Exposure = -0.04f }),
        ("VedirUI.Year1788", "#C9A25B",
            new() { Filter = new(1.12f, 0.98f, 0.74f), Contrast = -4, Saturation = -48, Exposure = 0.02f, Bloom = 0.15f, BloomThreshold = 0.8f }),
        ("VedirUI.Ink", "#7D858C", new() { Filter = new(0.98f, 1, 1.05f), Contrast = 34, Saturation = -100 }),
    ];

    /// <summary>
    /// Maps the entry that is touched to the disc drawn in it. BuildLooks fills it, and the row's
    /// frame callback goes through it to fit the discs.
    /// </summary>
    private readonly Dictionary<Node, Node> lookFaces = [];
    /// <summary>
    /// In the order of Looks. It is empty until BuildLooks has run, which suits the loops over it
    /// but not BeginAnew, which reads looks[0].
    /// </summary>
    private VedirFilter[] looks = [];
    /// <summary>
    /// The null! fields from here on are set by the Build methods, so a view has to come from Build
    /// and not from a bare constructor call.
    /// </summary>
    private UIGroup captureGroup = null!;
    private Gallery galleryGroup = null!;
    private PermissionPopupOverlayController overlay = null!;
    private CanvasGroup backButton = null!, idleControls = null!;
    private Carousel modes = null!;
    private VedirMenuHorizontalDrag strip = null!;
    private RawImage firstThumbnail = null!, secondThumbnail = null!, qrCodeImage = null!;
    private Image recordingProgressIndicator = null!, shutter = null!;
    private RichLabel videoLabel = null!, countdownText = null!, lookName = null!, sideTitle = null!, sideText = null!, noticeText = null!;
    private IconImage noticeIcon = null!;
    private Node captureButton = null!, stopSign = null!, filmTime = null!, playButton = null!, frame = null!, side = null!;
    private Node codeCard = null!, codeWaits = null!, shareButton = null!, anotherButton = null!;
    private Node notice = null!, modeSwitch = null!, wayBack = null!, smallPictures = null!;
    /// <summary>
    /// A new notice or look name aborts the timer of the one before; otherwise the old timer would
    /// hide the new text too early.
    /// </summary>
    private Timer? noticeEnd, nameEnd;
    private AudioClip? countdownSound, captureSound;

    public static VedirViewController Build(Node ui)
    {
        var canvas = ui.Screen("Capture Canvas", CanvasOrder.Views);
        var root = canvas.Child("Capture View");
        root.Rect.Fill();
        var view = new VedirViewController { overlay = PermissionPopupOverlayController.Build(ui) };
        view.BuildCapturePage(root.Child("Camera"));
        view.BuildGalleryPage(root.Child("Taken"));
        view.BuildFront(root);
        // Attached after the pages are built, because Setup reaches into galleryGroup and its
        // video player.
        root.Add(view);
        view.frame.Parent!.Add(new SizeWatch(view.Arrange));
        return view;
    }

    private void BuildCapturePage(Node page)
    {
        page.Rect.Fill();
        captureGroup = new UIGroup { uiElements = [page] };
        // Just enough for white on a bright sky: the picture itself comes first.
        var shade = page.Child("Shade");
        shade.Rect.Anchor(Vector2.Zero, Vector2.UnitX);
        // With the pivot at the foot the shade grows upwards from the screen's lower edge; a width
        // of 0 here means exactly as wide as the page.
        shade.Rect.Pivot = new(0.5f, 0);
        shade.Rect.SizeDelta = new(0, ShadeHeight);
        shade.Add(new Image { TakesTouches = false });
        shade.Add(new Gradient { From = Theme.Colour(Dark).WithAlpha(0), To = Theme.Colour(Dark).WithAlpha(0.5f) });
        var safe = page.Safe();

        captureButton = safe.Child("Button.Capture");
        // BuildLooks uses the same Foot and Ring for its area, so that the chosen look lies inside
        // this ring. Move or resize both together.
        captureButton.Rect.Pin(0.5f, 0, Ring, Ring, 0, Foot);
        captureButton.Add(new RoundedImage { Colour = Colour.Clear, Radii = new(Ring / 2), TakesTouches = false });
        captureButton.Add(new Border { Colour = Theme.Colour(Light), Width = RingWidth });
        captureButton.Add(new ButtonHitAreaExpander { hitBoxPixelIncrease = 0 });
        captureButton.Add(new UIPushAway());
        captureButton.Called("Reader.capture");
        captureButton.Add(new Button()).Click += OnCaptureButton;
        var progress = captureButton.Child("Progress");
        progress.Rect.Fill();
        // ShowFilmTime sets Fill to the share of LongestFilm that has passed, so a quarter of that
        // time gives 0.25. The ring-shaped sprite comes later, from LoadParts.
        recordingProgressIndicator = progress.Add(new Image { Colour = Theme.Colour("AccentColor"), FillKind = FillKind.Radial, Fill = 0, TakesTouches = false });
        stopSign = captureButton.Child("Stop");
        stopSign.Rect.Pin(0.5f, 0.5f, 96, 96);
        stopSign.Add(new RoundedImage { Colour = Theme.Colour("AccentColor"), Radii = new(21), TakesTouches = false });

        // What is hidden while filming lies under this one node, so ShowFilming can switch it off
        // while the capture button, its stop sign and the time stay.
        var idle = safe.Child("Idle");
        idle.Rect.Fill();
        idleControls = idle.Add(new CanvasGroup());
        BuildLooks(idle);
        BuildModes(idle);
        BuildSmallPictures(idle);
        // Idle is created after the capture button and would lie over it. As first sibling it goes
        // beneath, and the look under the ring shows through the button's clear face.
        idle.SiblingIndex = 0;
        idle.Add(new SizeWatch(ArrangeControls));

        filmTime = safe.Row("Time", 24, new Padding(42, 24), Alignment.MiddleCentre);
        filmTime.Rect.Pin(0.5f, 1, 270, 108, 0, -Margin - 18);
        filmTime.Add(new RoundedImage { Colour = Theme.Colour("AccentColor"), Radii = new(54), TakesTouches = false });
        filmTime.Sized("Dot", 24, 24).Add(new RoundedImage { Colour = Theme.Colour(Light), Radii = new(12), TakesTouches = false });
        videoLabel = filmTime.Say("Label", "00:00", Light).TellsLength();
        stopSign.Active = filmTime.Active = false;
    }

    /// <summary>The looks lie in a row; the one under the ring fills it.</summary>
    private void BuildLooks(Node idle)
    {
        var area = idle.Child("Looks");
        area.Rect.Anchor(Vector2.Zero, Vector2.UnitX);
        area.Rect.Pivot = new(0.5f, 0);
        area.Rect.SizeDelta = new(0, Ring);
        area.Rect.Anchored = new(0, Foot);
        var ground = area.Child("Ground");
        // Any look can come under the ring, so the touch ground must reach equally far both ways.
        // Four looks give 2 * 3.7 * 200 = 1480, or 740 to each side, and the farthest look rests
        // 600 from the middle.
        ground.Rect.Pin(0.5f, 0.5f, 2 * (Looks.Length - 0.3f) * LookGap, Ring);
        ground.Add(new TouchSurface());
        var row = ground.Child("Row");
        // The row has no size of its own: entries count their offsets from its middle, at 0, 200,
        // 400 and 600, so the first look starts under the ring.
        row.Rect.InReadingOrder().Pin(0.5f, 0.5f, 0, 0);
        var entries = new List<UiRect>();
        var filters = new List<VedirFilter>();
        foreach (var (index, (name, face, profile)) in Looks.Index())
        {
            var entry = row.Child(name);
            entry.Rect.InReadingOrder().Pin(0.5f, 0.5f, LookSize, LookSize, index * LookGap);
            var disc = entry.Child("Disc");
            disc.Rect.Pin(0.5f, 0.5f, LookSize, LookSize);
            disc.Add(new RoundedImage { Colour = Colour.Hex(face), Radii = new(LookSize / 2), TakesTouches = false });
            disc.Add(new Border { Colour = Theme.Colour(Light), Width = 6 });
            lookFaces[entry] = disc;
            var filter = entry.Add(new VedirFilter { filterName = name, profile = profile });
            entry.Called(name);
            entry.Add(new Button()).Click += () =>
            {
                // Fingers draw the row there themselves.
                if (ScreenReader.IsActive) strip.GlideTo(entry.Rect);
                Choose(filter);
            };
            entries.Add(entry.Rect);
            filters.Add(filter);
        }
        looks = [.. filters];
        strip = ground.Add(new VedirMenuHorizontalDrag { menu = row.Rect, menuElements = [.. entries], captureButton = captureButton });
        // Runs in the late update, to follow where the row has got to in this frame. Positions are
        // divided by the canvas scale to get layout units: at scale 2, a distance of 400 becomes
        // 200, which is one LookGap.
        area.Add(new EachFrame(() =>
        {
            float scale = area.Above<Canvas>()!.ScaleFactor;
            foreach (var (entry, disc) in lookFaces) FitLook(entry.Rect, disc, (entry.Position.X - area.Position.X) / scale);
        }));

        var sign = idle.Row("Look", 0, new Padding(42, 21), Alignment.MiddleCentre);
        sign.Rect.Pin(0.5f, 0, 100, 96, 0, Foot + Ring + 36);
        // The width of 100 above is only a start; the plate takes the width of its text, which
        // therefore must not wrap. Choose finds this plate as the parent of lookName, so the label
        // has to stay its direct child.
        sign.Add(new SizeFitter { Horizontal = Fit.Preferred });
        sign.Add(new RoundedImage { Colour = Theme.Colour(Dark).WithAlpha(0.72f), Radii = new(48), TakesTouches = false });
        lookName = sign.Say("Label", "", Light);
        lookName.Wraps = false;
        sign.Active = false;
    }

    /// <summary>
    /// Near the ring a look grows to fill it, and its neighbours make room. The whole entry steps aside, for fingers and the
    /// screen reader go by it; its pivot stays in the row.
    /// </summary>
    private static void FitLook(UiRect entry, Node disc, float distance)
    {
        float away = Math.Clamp(MathF.Abs(distance) / LookGap, 0, 1);
        // Smooths the change so that it starts and ends gently: 0.25 becomes about 0.16, 0.5 stays
        // 0.5, and 0 and 1 stay as they are.
        away = away * away * (3 - 2 * away);
        // Under the ring the scale is 204 / 132, about 1.55, and from one LookGap away it is 1.
        // Only the disc is scaled; the entry keeps its size.
        disc.LocalScale = new Vector3(float.Lerp(ChosenLook / LookSize, 1, away));
        // A pivot is a fraction of the entry's width, hence the division. One gap to the right
        // gives 84 / 132 = 0.64, so the pivot goes to -0.14 and the entry is drawn 84 further
        // right. Looks farther out move by the same 84 and keep their spacing, and at distance 0
        // the sign is 0, so nothing moves.
        float aside = MathF.Sign(distance) * PushedAside * away / LookSize;
        entry.Pivot = new(0.5f + (entry.IsMirrored ? aside : -aside), 0.5f);
    }

    private void BuildModes(Node idle)
    {
        modeSwitch = idle.Child("Modes");
        modeSwitch.Add(new RoundedImage { Colour = Theme.Colour(Dark).WithAlpha(0.55f), Radii = new(ModeHeight / 2), TakesTouches = false });
        var slide = modeSwitch.Child("Slide");
        slide.Rect.InReadingOrder().Pin(0.5f, 0.5f, ModeWidth, ModeHeight);
        slide.Add(new TouchSurface());
        var chosen = slide.Child("Chosen");
        chosen.Add(new RoundedImage { Colour = Theme.Colour(Light), Radii = new(ModeHeight / 2 - 12), TakesTouches = false });
        chosen.Rect.Fill(12);
        var names = slide.Child("Names");
        names.Rect.Fill();
        // Progress 0 puts the slide at -108 and Progress 1 at 108, so the light ground travels one
        // ModeWidth between the two names.
        modes = slide.Add(new Carousel { Content = names.Rect });
        // The names stand still, and the chosen one's ground moves.
        slide.Add(new EachFrame(() => slide.Rect.Anchored = new(ModeWidth * (modes.Progress - 0.5f), 0)));
        // The order must match the values of VedirMode, because SetMode casts the carousel's index
        // to it and BeginAnew scrolls to the value of Photo.
        foreach (var (index, name) in new[] { "VedirUI.Photo", "VedirUI.Video" }.Index())
        {
            var entry = names.Child(name);
            entry.Rect.Pin(0.5f, 0.5f, ModeWidth, ModeHeight);
            var label = entry.Say("Label", name, Light);
            (label.Align, label.Wraps) = (TextAlign.Centre, false);
            label.Node.Rect.Fill(24, 24, 0, 0);
            entry.Add(new TouchSurface());
            entry.Add(new Button()).Click += entry.Add(new VedirCarouselItem(modes, label, index) { Chosen = Theme.Colour(Dark), Others = Theme.Colour(Light) }).OnSelect;
        }
        modes.Changed += SetMode;
    }

    private void BuildSmallPictures(Node idle)
    {
        // The latest picture is made first and so comes first in the row. Both stay hidden until
        // there is something to show.
        smallPictures = idle.Row("Small Pictures", 24);
        (firstThumbnail, secondThumbnail) = (Small("Latest"), Small("Older"));

        RawImage Small(string name)
        {
            var node = smallPictures.Sized(name, SmallPicture, SmallPicture);
            node.Add(new Border { Colour = Theme.Colour(Light), Width = 6 });
            var image = node.Add(new RawImage { Radii = new(Pieces.PictureRadius) });
            node.Add(new Button { Face = image }).Click += OpenGallery;
            node.Called("Reader.album");
            node.Active = false;
            return image;
        }
    }

    private void BuildGalleryPage(Node page)
    {
        page.Rect.Fill();
        page.Add(new Image { Colour = Theme.Colour(Dark) });
        var safe = page.Safe();
        frame = safe.Child("Picture");
        var image = frame.Add(new RawImage { Radii = new(Gap) });
        // White as pressed tint leaves the picture's colours alone while a finger is on it.
        frame.Add(new Button { Face = image, PressedTint = Colour.White }).Click += ToggleVideo;
        playButton = frame.Child("Play");
        playButton.Rect.Pin(0.5f, 0.5f, Ring, Ring);
        playButton.Add(new RoundedImage { Colour = Theme.Colour(Dark).WithAlpha(0.6f), Radii = new(Ring / 2), TakesTouches = false });
        playButton.Picture("play", 120, Theme.Colour(Light)).Node.Rect.Pin(0.5f, 0.5f, 120, 120, 9);

        notice = frame.Row("Notice", 30, new Padding(42, 36));
        notice.Add(new SizeFitter { Vertical = Fit.Preferred });
        notice.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(Pieces.ButtonRadius), TakesTouches = false });
        noticeIcon = notice.Picture("", 60, Theme.Colour("WayColor"));
        noticeText = notice.Say("Label", "");
        noticeText.Node.Add(new LayoutElement { FlexibleWidth = 1 });
        notice.Active = false;

        side = safe.Child("Code");
        codeCard = side.Child("Card");
        codeCard.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(Pieces.CardRadius) });
        var code = codeCard.Child("Image");
        // ShowCode destroys the texture it replaces here, so this image must be given textures of
        // its own, not shared ones.
        qrCodeImage = code.Add(new RawImage { TakesTouches = false });
        codeWaits = codeCard.Picture("qr-code", 180, Theme.Colour("LineColor")).Node;
        codeWaits.Rect.Pin(0.5f, 0.5f, 180, 180);
        var words = side.Column("Words", 18);
        sideTitle = words.Say("Title", "", Light);
        sideText = words.Say("Body", "", Light);
        sideText.Colour = sideText.Colour.WithAlpha(0.8f);
        // Beside the code there is no more room for larger letters.
        foreach (var text in (TextGraphic[])[sideTitle, sideText]) text.AutomaticSize = (text.Size / 2, text.Size);
        words.Gap();
        shareButton = words.SecondaryButton("VedirUI.GetCode", Share, "qr-code").Node;

        anotherButton = safe.PrimaryButton("VedirUI.Another", ShowCamera, "camera").Node;
        galleryGroup = new Gallery { uiElements = [page], previewImage = image, videoPlayer = frame.Add(new VideoPlayer()) };
    }

    /// <summary>What lies before both pages: the way back, the figures that count down, the shutter.</summary>
    private void BuildFront(Node root)
    {
        wayBack = root.Safe().Child("Back");
        var back = wayBack.RoundButton("arrow-left", OnBackButton);
        back.Node.Rect.Fill();
        back.Node.Called("Reader.back");
        backButton = back.Node.Add(new CanvasGroup());
        back.Node.Add(new SquigglyUIShowHide(back));

        countdownText = root.Say("Display", "", Light);
        countdownText.Node.Name = "Countdown";
        (countdownText.Size, countdownText.LineHeight, countdownText.Align) = (1080, 1080, TextAlign.Centre);
        // The box is wider than a phone; ShowCount scales the figure down to fit. With a parent
        // 1080 wide there is room for 984, so a text of 1200 starts at 0.82.
        countdownText.Node.Rect.Pin(0.5f, 0.5f, 2000, 1300);
        // ShowCount needs this group for its fade, and without BlocksInput = false the large box
        // would catch touches meant for the buttons beneath.
        countdownText.Node.Add(new CanvasGroup { BlocksInput = false });
        countdownText.Node.Active = false;

        // Made last to cover both pages and the controls. It fills the screen even while clear, so
        // it must not take touches. Blink darkens it in 0.09 seconds and clears it in twice that.
        var dark = root.Child("Shutter");
        dark.Rect.Fill();
        shutter = dark.Add(new Image { Colour = Theme.Colour(Dark).WithAlpha(0), TakesTouches = false });
    }
}
