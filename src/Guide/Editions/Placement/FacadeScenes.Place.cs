/*
 * Builds the scene in which the façade is placed: the camera session, the house with its façade,
 * and the screens laid over the camera picture. BuildPlace makes the house first, because the
 * session's parts and the controls are handed its Facade; the canvas, the question on leaving, the
 * ButtonManager and the reading of the stone's file follow. Much of it starts inactive, hidden or
 * disabled and waits to be switched on while the scene runs. Many buttons go to
 * ButtonManager.main, others leave through a ChangeScene. AtFoot, AddCross, Question and DeadEnd
 * give the screens their common forms.
 */
using System.Numerics;

namespace Lumavo.General;

// The place: the street through the camera, what leads to the façade, and the façade. The names bind the scripts together.
public static partial class FacadeScenes
{
    /// <summary>
    /// AboveButtons is the height at which things clear a button at the foot: the 84 below it, the
    /// button itself and 54 of air.
    /// </summary>
    private const float Foot = 84, AboveButtons = Foot + Pieces.ButtonHeight + 54, FootWidth = 960, CardWidth = 936;

    private static void BuildPlace(Scene scene)
    {
        // Has to be in the scene before BuildCamera, which asks PlaceParts.PatternIn for it. Only
        // its renderer is invisible; the nodes themselves stay active.
        var pattern = scene.Root("Placement Indicator").Child("steinmuster").Child("steinmuster");
        pattern.Add(new MeshRenderer { Mesh = FloorPattern.Shape(), SharedMaterial = new Material("Picture") { Queue = 2950 }, CastsShadow = false, Visible = false });

        var house = scene.Root("ObjectToPlace");
        // The whole house sleeps, façade included, until something activates this node;
        // PrecisePosition has to be enabled separately as well.
        house.Active = false;
        var facade = Facade.Build(house);
        house.Add(new PrecisePosition { Indicator = house, Enabled = false });

        BuildCamera(scene, facade);
        BuildCanvas(scene, facade);
        BuildQuestion(scene);
        scene.Root("Button Manager").Add(new ButtonManager { ObjectToPlace = house });
        var reading = scene.Root("Trigger Camera Permission");
        // The inner Add runs first, so the reader is already on the node when the permission
        // trigger receives it.
        reading.Add(new TriggerCameraPermission(reading.Add(new ParseLocalJsons())));
    }

    private static void BuildCamera(Scene scene, Facade facade)
    {
        var components = scene.Root(PlaceParts.Components);
        // A plain camera outside the session, so the scene has one while the session is inactive.
        components.Child("SceneCamera").Add(new Camera { Background = Theme.Colour(ColorName.OnboardingBackgroundColor) });

        var session = components.Child(PlaceParts.Session);
        // Put to sleep before its parts are added, so they all join an inactive node. Those with
        // Enabled = false need a second switch of their own: waking the session alone starts
        // neither the search for planes nor any way of placing the façade.
        session.Active = false;
        var eye = ArRig.BuildPlain(session, PlaceParts.Camera);
        session.Add(new ArPlanes { Enabled = false, Template = DottedFloor.Template });
        session.Add(new ArRaycasts());
        session.Add(new ArAnchors());
        session.Add(new ArServices());
        // Must sit on the session node itself, because the button of "rescanscreen" looks for it
        // there.
        session.Add(new AutoPlacement { Enabled = false, spawnedObject = facade });
        session.Add(new placementIndicator { Enabled = false, Indicator = PlaceParts.PatternIn(scene) });
        session.Add(new TransformAnchoredObject { Enabled = false, ARCam = eye });
        session.Add(new SearchSpatialAnchorManager { Enabled = false, Facade = facade });
    }

    /// <summary>
    /// The buttons' actions read ButtonManager.main only when pressed. That is why the canvas can
    /// be built before BuildPlace adds the manager, which must exist by the first press.
    /// </summary>
    private static void BuildCanvas(Scene scene, Facade facade)
    {
        var canvas = scene.Screen(PlaceParts.Canvas, CanvasOrder.Panel);
        canvas.ShadeFoot("fadebg").Active = false;
        AddScanning(canvas);
        AddGuide(canvas);
        AddFacadeControls(canvas, facade);

        var controls = canvas.Filling(PlaceParts.Controls);
        // This button and the next take the same place at the foot, so whoever switches them must
        // show one at a time.
        controls.AtFoot("btn_manuellplatzieren").SecondaryButton("vonHand", static () => ButtonManager.main!.OnManuellPlatzierenSelected()).FromTable();
        controls.AtFoot("btn_MPBestatigen").PrimaryButton("bestaetigen", static () => ButtonManager.main!.OnManualPlacementConfirmed(), "check").FromTable();
        AddGestures(controls);
        AddSuccess(canvas);

        var back = canvas.Filling("btn_back", visible: false);
        back.AddCross(static () => ButtonManager.main!.OnBackBtnClicked());

        // Question answers the row of buttons and not the screen, so "lost" is where the buttons
        // go, while the window is shown and hidden under the name "keineanchorscreen".
        var lost = controls.Question("keineanchorscreen", "scan-search", "nichtGefunden");
        lost.SecondaryButton("nichtGefundenHand", static () => ButtonManager.main!.OnManuellPlatzierenSelected()).FromTable();
        lost.PrimaryButton("nichtGefundenWeiter", static () => ButtonManager.main!.OnContinueScanASAClicked()).FromTable();
        // Escape does the same as the button for scanning on, so closing the window never changes
        // the way of placing.
        lost.Add(new ClosesByEscape(static () => ButtonManager.main!.OnContinueScanASAClicked()));
        var noFloor = canvas.Question("rescanscreen", "scan-search", "keinBoden");
        // The path is followed at the press and not while building; it depends on AutoPlacement
        // staying on the session node under the components.
        noFloor.PrimaryButton("keinBodenNochmal",
            static () => PlaceParts.Find(PlaceParts.Components).Part(PlaceParts.Session).Part<AutoPlacement>().Rescan()).FromTable();

        // Unlike the questions and dead ends, this ground and the loading screen are not hidden
        // when built, so the place opens on them while the session still sleeps.
        canvas.Filling("bg").Add(new Image { Colour = Theme.Colour(ColorName.OnboardingBackgroundColor) });
        AddLoading(canvas);
        AddRefusal(canvas);
    }

    private static void BuildQuestion(Scene scene)
    {
        var canvas = scene.Screen(PlaceParts.BackCanvas, CanvasOrder.Popups);
        // Back empties the active anchor id before it loads the other scene, so a visit that was
        // broken off leaves no anchor chosen.
        var leave = canvas.Add(new ChangeScene());
        var answers = canvas.Question("backscreen", "house", "zurueck");
        answers.SecondaryButton("zurueckNein", static () => ButtonManager.main!.OnStayClicked()).FromTable();
        answers.Add(new ClosesByEscape(static () => ButtonManager.main!.OnStayClicked()));
        answers.PrimaryButton("zurueckJa", leave.Back).FromTable();
    }

    private static void AddGuide(Node canvas)
    {
        var text = canvas.Tell("Body", "bodenScannen", Ink);
        // Tell is given "Body" as its first argument, so the name by which the text can be found
        // is set afterwards.
        text.Node.Name = "GuidedText";
        text.Node.Active = false;
        text.Align = TextAlign.Centre;
        text.Place = TextPlace.Bottom;
        text.SaidByItself();
        // The box is 300 high and the text sits at its bottom, so longer wording grows upwards,
        // away from the buttons.
        text.Node.Rect.Pin(0.5f, 0, FootWidth, 300, 0, AboveButtons);
    }

    /// <summary>A phone that swings over the floor, as a hand would lead it.</summary>
    private static void AddScanning(Node canvas)
    {
        var place = canvas.Child("anim_scanning");
        place.Active = false;
        // The guiding text takes 300 above AboveButtons, so 320 leaves 20 between it and the
        // phone.
        place.Rect.Pin(0.5f, 0, 600, 240, 0, AboveButtons + 320);
        place.Add(new SwingingPhone(place.Picture("smartphone", 150, Theme.Colour(Ink)).Node));
    }

    private static void AddGestures(Node controls)
    {
        var hints = controls.Row("icons_transformmuster", 60, alignment: Alignment.MiddleCentre);
        hints.Active = false;
        // Starts at the same height as the swinging phone, so the two would overlap if both were
        // shown.
        hints.Rect.Pin(0.5f, 0, FootWidth, 120, 0, AboveButtons + 320);
        // Each pair holds an icon and the key of its text: one finger moves, two fingers turn.
        foreach (var (icon, key) in new[] { ("move", "einFinger"), ("rotate-cw", "zweiFinger") })
        {
            var hint = hints.Row(icon, 24);
            hint.Picture(icon, 72, Theme.Colour(Ink));
            hint.Tell("Label", key, Ink).Wraps = false;
        }
    }

    private static void AddSuccess(Node canvas)
    {
        var praise = canvas.Row("T_Super", 30, new Padding(72, 48), Alignment.MiddleCentre);
        praise.Active = false;
        // Has no size of its own; the fitter below takes both width and height from the icon and
        // the word.
        praise.Rect.Pin(0.5f, 0.5f, 0, 0);
        praise.Add(new SizeFitter { Horizontal = Fit.Preferred, Vertical = Fit.Preferred });
        praise.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(Pieces.CardRadius), TakesTouches = false });
        praise.Add(new Shadow());
        praise.Picture("check", 78, Theme.Colour("WayColor"));
        var text = praise.Tell("Title", "super");
        text.Wraps = false;
        text.SaidByItself();
        // The group lets input through, as the background does, so the praise never stops a finger
        // meant for the place beneath it. The group is made first, since SoftEntrance needs it.
        praise.Add(new SoftEntrance(praise.Add(new CanvasGroup { BlocksInput = false })));
    }

    private static void AddFacadeControls(Node canvas, Facade facade)
    {
        // The gap of 36 parts the slider from the button on a phone, where both lie directly in
        // the card. Elsewhere the card holds a single line, which brings its own gap of 60.
        var card = canvas.Card("Facade Controls", IsPhone ? 36 : 0);
        card.Active = false;
        card.Rect.Pin(0.5f, 0, IsPhone ? 984 : 1650, 0, 0, Foot);
        card.Add(new SizeFitter { Vertical = Fit.Preferred });
        card.Add(new SoftEntrance(card.Add(new CanvasGroup())));
        var line = IsPhone ? card : card.Row("Line", 60);
        var fading = line.Column("Fading", 6);
        fading.Add(new LayoutElement { FlexibleWidth = 1 });
        var ends = fading.Row("Ends", 0);
        // Takes all the spare width and so pushes the second word to the far end of the bar.
        ends.Tell("Label", "heute").Node.Add(new LayoutElement { FlexibleWidth = 1 });
        var then = ends.Tell("Label", "damals");
        then.Align = TextAlign.End;
        var slider = fading.FineBar();
        then.Names(slider);
        fading.Add(new SlideTransparency { mainSlider = slider, FassadeImage = facade.Picture });
        var keep = line.PrimaryButton("ortBehalten", icon: "anchor").FromTable();
        // Hidden apart from the card, so the card can be shown for fading alone before there is a
        // place to keep.
        keep.Node.Active = false;
        keep.Node.Name = "btn_ortBehalten";
        // The updater goes on the card and not on the button, so it does not sleep along with the
        // hidden button.
        keep.Node.Add(new PlaceKeeper(keep, facade.Node, card.Add(new SQLDataUpdater())));
    }

    private static void AddLoading(Node canvas)
    {
        var loading = canvas.Filling("loadingscreen");
        loading.Add(new Image { Colour = Theme.Colour(ColorName.OnboardingBackgroundColor) });
        var column = loading.Column("Words", 36, alignment: Alignment.MiddleCentre);
        column.Rect.Pin(0.5f, 0.5f, FootWidth, 100);
        // Sets the real height from the content; the 100 given to Pin is only a start. The cards
        // and columns of the other screens work the same way.
        column.Add(new SizeFitter { Vertical = Fit.Preferred });
        column.Sized("Picture", 420, 420).Add(new RawImage { Texture = Resources.Load<Texture>("pictures/facades"), TakesTouches = false });
        var text = column.Tell("Body", "laden", Ink);
        text.Align = TextAlign.Centre;
        text.SaidByItself();
        // Nothing stands yet that one might want to keep, so nobody asks.
        loading.AddCross(loading.Add(new ChangeScene()).Back);
    }

    private static void AddCross(this Node screen, Action leave)
    {
        // Lies within the safe area, 48 in from the left and 48 down from the top. The cross and
        // Escape share one action, so they cannot drift apart.
        var cross = screen.Safe().RoundButton("x", leave).Node;
        cross.Rect.InReadingOrder().Pin(0, 1, Pieces.RoundButtonSize, Pieces.RoundButtonSize, 48, -48);
        cross.Add(new ClosesByEscape(leave));
    }

    private static void AddRefusal(Node canvas)
    {
        // Trying again loads this scene anew with the number chosen before, so it needs the
        // AnchorToLook that came along from the choice.
        canvas.DeadEnd("keinbildscreen", "image-off", "keinBild", "keinBildNochmal", static () => AnchorToLook.Instance!.TryAgain());
        canvas.DeadEnd("ARNotAllowedscreen", "camera-off", "keineKamera", "einstellungen", Permissions.OpenSettings);
    }

    /// <summary>Fills the screen with what is missing, what can be done about it, and the way back.</summary>
    private static void DeadEnd(this Node canvas, string name, string icon, string key, string button, Action mend)
    {
        var screen = canvas.Filling(name, visible: false);
        screen.Add(new Image { Colour = Theme.Colour(ColorName.OnboardingBackgroundColor) });
        var column = screen.Safe().Column("Words", 36, alignment: Alignment.MiddleCentre);
        column.Rect.Pin(0.5f, 0.5f, CardWidth, 100);
        column.Add(new SizeFitter { Vertical = Fit.Preferred });
        column.Picture(icon, 132, Theme.Colour(Ink));
        column.Tell("Title", key, Ink).Align = TextAlign.Centre;
        // One key serves for both texts: "keinBild" is the title and "keinBildText" the body. A
        // new dead end needs both in the table.
        column.Tell("Body", key + "Text", Ink).Align = TextAlign.Centre;
        column.Gap();
        // Without this width the button would keep to its own preferred size in the centred
        // column, instead of filling it.
        column.PrimaryButton(button, mend).FromTable().Node.Get<LayoutElement>()!.PreferredWidth = CardWidth;
        var way = screen.Add(new ChangeScene());
        column.QuietButton("zurueckJa", way.Back, Ink).FromTable();
        // Escape leaves the place and does not try the remedy, which may open the settings or load
        // the scene again.
        column.Add(new ClosesByEscape(way.Back));
    }

    /// <summary>A small window before the place, which stays to be seen; answers what holds its buttons.</summary>
    private static Node Question(this Node canvas, string name, string icon, string key)
    {
        // Hidden until something activates the node by this name; the caller gets only the row
        // inside it.
        var screen = canvas.Filling(name, visible: false);
        screen.Veil();
        var card = screen.Safe().Card("Question", 30, 60);
        card.Rect.Pin(0.5f, 0.5f, CardWidth, 100);
        card.Add(new SizeFitter { Vertical = Fit.Preferred });
        card.Row("Sign").Picture(icon, 90, Theme.Colour("AccentColor"));
        card.Tell("Title", key).SaidByItself();
        card.Tell("Body", key + "Text", "SecondInkColor");
        var answers = card.Row("Answers", 24, new Padding(0, 0, 24, 0));
        // The buttons share the full width of the card between them, whether there is one or two.
        answers.Get<HorizontalLayout>()!.ExpandsWidth = true;
        return answers;
    }

    private static Node AtFoot(this Node under, string name)
    {
        var place = under.Column(name, 0);
        // The wrapper is inactive, not the button that the caller puts inside, so this named node
        // is the one to activate.
        place.Active = false;
        place.Rect.Pin(0.5f, 0, FootWidth, Pieces.ButtonHeight, 0, Foot);
        return place;
    }
}
