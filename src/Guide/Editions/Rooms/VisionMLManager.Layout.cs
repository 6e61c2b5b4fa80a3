/*
 * Builds the room card, the small plan and their buttons, and decides which of them are seen.
 * Build makes the plan and the manager once, and the manager's views before it is added to the
 * root. From then on ShowMode sets everything anew when the mode changes, while ShowRoom and Offer
 * alter the card in between. Both end in ShowCard, which works out from the mode, the room found
 * and the offer whether the card is visible at all.
 */
using System.Numerics;

// A card at the foot says where one is and offers the story; above it a small plan of the house.
public sealed partial class VisionMLManager
{
    private const float Margin = 48, PictureSize = 138, ButtonHeight = 138, WidestName = 738;

    /// <summary>Seen while the camera recognises something.</summary>
    public Node[] mlPreview = [];

    /// <summary>The code of the room.</summary>
    public TextGraphic? roomIndicator;

    public RawImage? roomPreview;

    private TextGraphic heading = null!, roomName = null!;
    /// <summary>
    /// Empty until BuildView, BuildPlan and BuildStartAgain have run; the methods below use these
    /// without asking whether they exist.
    /// </summary>
    private Node view = null!, card = null!, place = null!, searching = null!, listenHere = null!, toCamera = null!, toPlan = null!, startAgain = null!;
    private Button cardButton = null!;
    private SmallPlan smallPlan = null!;
    private bool isPhone;

    public static void Build(Node root)
    {
        // Without a house file nothing is built and no manager comes into being.
        if (HouseFile.Read() is not { } house) return;
        var plan = RoomTrackingBehaviour.Build(root.Child("Floor plan"), house);
        var above = root.Child("Above the visitor");
        root.Add(new RoomTrackingCameraBehaviour(above));
        var canvas = root.Screen("Rooms Canvas", CanvasOrder.Camera);
        var manager = new VisionMLManager { RoomTracking = plan, stations = house.rooms };
        // Has to come before the manager is added: OnStarted calls ShowMode, which writes to the
        // heading, the card and the small plan.
        manager.BuildView(canvas, house, above);
        root.Add(manager);
        // On a canvas of its own, because the other view is active only while AR is enabled, and
        // this button belongs to the map state.
        manager.BuildStartAgain(root.Screen("Start Canvas", CanvasOrder.Map).Safe());
        DeveloperCard.Build(manager.view, manager);
    }

    private void BuildView(Node canvas, HouseFile house, Node above)
    {
        isPhone = MobileDeviceInfo.GetDeviceType() == MobileDeviceInfo.MobileDeviceType.Phone;
        view = canvas.Child("Rooms");
        view.Rect.Fill();
        // FollowAR switches it on and off with AR.
        view.Active = false;
        var safe = view.Safe();
        // Comes before the card, since RoomCardDock is handed the small plan and both of its
        // buttons.
        BuildPlan(safe, house, above);

        card = safe.Child("Room card");
        card.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(Pieces.CardRadius) });
        card.Add(new Shadow());
        if (isPhone) card.Add(new VerticalLayout { Padding = new(36), Spacing = 36, ExpandsWidth = true });
        else card.Add(new HorizontalLayout { Padding = new(30, 36, 30, 30), Spacing = 48, Alignment = Alignment.MiddleLeft });
        card.Add(new SizeFitter { Horizontal = isPhone ? Fit.Unchanged : Fit.Preferred, Vertical = Fit.Preferred });
        card.Rect.Pin(0.5f, 0, 0, 0, 0, Margin);
        card.Add(new RoomCardDock(isPhone, card.Add(new CanvasGroup()), card.Add(new UIPushAway()), [smallPlan.Node, toCamera, toPlan]));
        // The card and the pill inside it both lead to SelectStation, which chooses by mode.
        // ShowMode enables this button for the camera only; in the other modes the pill is what
        // can be pressed.
        cardButton = card.Add(new Button { Face = card.Get<RoundedImage>() });
        cardButton.Click += SelectStation;

        place = card.Row("Place", 36);
        var picture = place.Sized("Picture", PictureSize, PictureSize);
        roomPreview = picture.Add(new RawImage { Radii = new(Pieces.PictureRadius), TakesTouches = false });
        var words = place.Column("Words", 6);
        heading = words.Say("Caption", "Room.YouAreIn", "WayColor");
        heading.Weight = 600;
        roomName = words.Say("Body", "");
        roomName.Weight = 700;
        roomName.Node.Add(new FewLines(lines: 2, WidestName));
        roomIndicator = words.Say("Caption", "", "ThirdInkColor");
        searching = card.Say("Body", "Room.Searching", "SecondInkColor").Node;

        var offer = AccentPill(card, "LoadNewSceneButton", "ML.FindContent");
        LoadNewSceneButton = offer;
        LoadNewSceneButtonLabel = offer.Find<TextGraphic>();
        offer.Add(new Button { Face = offer.Get<RoundedImage>() }).Click += SelectStation;
        // Only looks like a button: the whole card is one while the camera decides.
        listenHere = AccentPill(card, "Listen here", "ML.ListenHere");
        // ShowPreview switches these two together, and "searching" the opposite way.
        mlPreview = [place, listenHere];
    }

    /// <summary>Before the camera is opened: for the next visitor, who may speak another language.</summary>
    private void BuildStartAgain(Node safe)
    {
        startAgain = safe.PillButton("ML.StartAgain", "rotate-ccw", Reset).Node;
        startAgain.Rect.InReadingOrder().Pin(1, 1, 0, Pieces.RoundButtonSize, -Margin, -Margin);
        startAgain.Active = false;
    }

    /// <summary>
    /// Runs on every set of the UI state, even to the same value. An edition with a map never shows
    /// the button.
    /// </summary>
    private void FollowUIState(AppStatus.AppUIState old, AppStatus.AppUIState now) => startAgain.Active = now == AppStatus.AppUIState.map && !Global.settings.HasMap;

    private void BuildPlan(Node safe, HouseFile house, Node above)
    {
        var plan = safe.Child("Small plan");
        plan.Rect.InReadingOrder().Pin(1, 1, SmallPlan.Width, SmallPlan.Height);
        smallPlan = plan.Add(new SmallPlan(RoomTracking, house, above));
        smallPlan.Build();
        toCamera = safe.PillButton("ML.WhereAmI", "scan-search", () => UpdateMode(Mode.MachineLearning)).Node;
        toPlan = safe.PillButton("ML.BackToPlan", "map", LieOnHouse).Node;
        foreach (var button in (Node[])[toCamera, toPlan]) button.Rect.InReadingOrder().Pin(1, 1, 0, Pieces.RoundButtonSize);
        safe.Add(new LowScreen(PlacePlan));
    }

    /// <summary>Beside the camera's button; below it where the screen is as high as a phone that is held upright.</summary>
    private void PlacePlan(bool isLow)
    {
        const float gap = 24, past = Margin + Pieces.RoundButtonSize + gap;
        // Measured from the upper right corner. On an upright phone the plan keeps the margin of
        // 48 at the side and lies 72 plus the button's size down; otherwise the two distances
        // change places.
        var corner = isPhone && !isLow ? new Vector2(-Margin, -past) : new(-past, -Margin);
        smallPlan.Node.Rect.Anchored = corner;
        // Both buttons share one spot, 24 below the plan. That works because ShowPlan activates at
        // most one of them, each for a different mode.
        toCamera.Rect.Anchored = toPlan.Rect.Anchored = corner - new Vector2(0, SmallPlan.Height + gap);
    }

    private static Node AccentPill(Node under, string name, string term)
    {
        var pill = under.Row(name, 27, new Padding(45, 48, 0, 0), Alignment.MiddleCentre);
        pill.Add(new LayoutElement { MinimumHeight = ButtonHeight, PreferredHeight = ButtonHeight });
        pill.Add(new RoundedImage { Colour = Theme.Colour(ColorName.PrimaryButtonBackgroundColor), Radii = new(Pieces.ButtonRadius) });
        var ink = Theme.Colour(ColorName.PrimaryButtonForegroundColor);
        pill.Picture("headphones", 57, ink);
        var label = pill.Say("Body", term);
        (label.Colour, label.Weight) = (ink, 600);
        label.Node.Add(new FewLines(lines: 1, WidestName));
        return pill;
    }

    /// <summary>Small pictures, so that each is there at once.</summary>
    private async Task LoadPictures()
    {
        // Loads one picture after another. The list must not gain or lose entries meanwhile, or
        // the loop throws when it goes on after an await.
        foreach (var entry in stations)
        {
            if (string.IsNullOrEmpty(entry.picture)) continue;
            entry.preview = await Resources.LoadLater<Texture>(entry.picture, token: Alive);
            if (entry.preview is null) Log.Warning($"The room {entry.key} has no picture \"{entry.picture}\".");
        }
    }

    /// <summary>The camera's card shows itself with the first result.</summary>
    private void ShowMode()
    {
        // UpdateMode sets the mode before it calls this, and calls it on a real change only;
        // OnStarted calls it once for the first state.
        bool isCamera = mode == Mode.MachineLearning;
        heading.SetTerm(isCamera ? "Room.LooksLike" : "Room.YouAreIn");
        cardButton.Enabled = isCamera;
        ShowPlan();
        if (isCamera) ShowPreview(false);
        else
        {
            (place.Active, listenHere.Active, searching.Active) = (mode == Mode.RoomTracking, false, false);
            // FindRoom fills the card only when the room changes. Who returns from the camera to
            // the plan in the same room gets the card filled again here.
            ShowRoom(roomTrackingCandidateID);
        }
        // Stays behind ShowRoom, which marks a room on the small plan.
        if (mode == Mode.None) smallPlan.Forget();
        // Needed for the camera too, whose branch above never reaches ShowCard.
        ShowCard();
    }

    /// <summary>There is one for a room, for what the camera looks for, and for what is offered.</summary>
    private void ShowCard()
    {
        // A room without a story still has its card: with "K13" found and nothing offered it
        // shows, with "" and nothing offered it hides.
        bool isInRoom = mode == Mode.RoomTracking && roomTrackingCandidateID.Length > 0;
        card.SetActiveSafe(isInRoom || mode == Mode.MachineLearning || LoadNewSceneButton is { Active: true });
    }

    /// <summary>On a phone, who looks for a board has the screen for that.</summary>
    private void ShowPlan()
    {
        // A phone that isn't calibrated shows none of the three. Otherwise tracking has the plan
        // and the way to the camera, the camera has the plan and the way back, and no mode has
        // nothing.
        bool hasRoom = !isPhone || Calibration.IsCalibrated();
        (toCamera.Active, toPlan.Active, smallPlan.Node.Active) =
            (hasRoom && mode == Mode.RoomTracking, hasRoom && mode == Mode.MachineLearning, hasRoom && mode != Mode.None);
    }

    /// <summary>
    /// Calibration can change while the mode stays the same, so ShowMode alone would not bring the
    /// plan back on a phone.
    /// </summary>
    private void FollowARState(AppStatus.ARState old, AppStatus.ARState now) => ShowPlan();

    private void ShowPreview(bool isMatch)
    {
        // Keeps a result from bringing back parts that ShowMode has hidden for another mode.
        if (mode != Mode.MachineLearning) return;
        // Inside the loop "view" is the entry of the list, not the field that holds the whole
        // view.
        foreach (var view in mlPreview) view.Active = isMatch;
        searching.Active = !isMatch;
    }

    /// <summary>
    /// A code without an entry, such as the empty one, gives no picture.
    /// </summary>
    private void ShowRoom(string code) => ShowRoom(code, stations.Find(entry => entry.key == code)?.preview);

    private void ShowRoom(string code, Texture? picture)
    {
        if (roomIndicator is null || roomPreview is null) return;
        roomIndicator.Text = code;
        // For "K13" the term "Room.K13" is used if it has a translation that isn't empty;
        // otherwise the code itself stands as the name.
        roomName.SetTerm(Global.GetTermTranslationOrEmpty("Room." + code) is { Length: > 0 } ? "Room." + code : code);
        roomPreview.Texture = picture;
        // Without a picture its node is switched off, not left as an empty square.
        roomPreview.Node.Active = picture.Exists();
        smallPlan.Mark(code);
        // Reads the room found last, so FindRoom stores that before it calls ShowRoom.
        ShowCard();
    }

    private void Offer(bool isOffering)
    {
        // OnUpdate calls this each time it runs; only a change goes further.
        if (!LoadNewSceneButton.Exists() || LoadNewSceneButton.Active == isOffering) return;
        LoadNewSceneButton.Active = isOffering;
        // Comes after the switch, because ShowCard asks whether the button is active.
        ShowCard();
    }
}
