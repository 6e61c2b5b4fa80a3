/*
 * Runs the interface of the place and picks one of three ways to put up the façade: by hand, by
 * the stone's anchor, or on the first floor found. DisableLoadingScreen starts the camera and
 * makes the choice; the search or the placing then reports back through
 * OnManualPlacementConfirmed, OnCloudAnchorFindDisableUI or Praise. The ways share one canvas,
 * whose parts are shown and hidden by name, and the routines of this component. Switching to
 * another way therefore stops the routines before anything new is started.
 */
using System.Collections;

/// <summary>Leads the visitor from the first look at the street to the façade that stands there.</summary>
public sealed class ButtonManager : Component
{
    private const float SecondsOfScanning = 10, SecondsOfPraise = 1, SecondsToOfferHand = 1, SecondsBeforeSpawning = 3;

    private Node canvas = null!, ARNotAllowedScreen = null!, loadingscreen = null!, session = null!;
    private ArPlanes arPlaneManager = null!;
    private Routine? countingScanTimeASA;

    static ButtonManager() => Host.OnReset(static () => main = null);

    /// <summary>The latest; none outside of the place.</summary>
    public static ButtonManager? main { get => field.OrNull(); private set; }

    /// <summary>The façade.</summary>
    public required Node ObjectToPlace;

    /// <summary>Whether the camera is on.</summary>
    public bool IsOpen => session.Active;

    private static bool IsByHand => AnchorToLook.Instance is { ID: AnchorToLook.ByHand };

    protected override void OnCreated()
    {
        main = this;
        canvas = PlaceParts.Find(PlaceParts.Canvas);
        ARNotAllowedScreen = canvas.Part("ARNotAllowedscreen");
        loadingscreen = canvas.Part("loadingscreen");
        session = PlaceParts.Find(PlaceParts.Components).Part(PlaceParts.Session);
        Device.SleepTimeout = 0;
    }

    public void EnableLoadingScreen() => loadingscreen.Active = true;

    /// <summary>All is read and allowed: the camera opens, and the way to the façade begins.</summary>
    public void DisableLoadingScreen()
    {
        loadingscreen.Active = ARNotAllowedScreen.Active = false;
        Log.Info("loading screen set to false");
        PlaceParts.Find(PlaceParts.Components).Part("SceneCamera").Active = false;
        Show("bg", false);
        Show("fadebg");
        Log.Info("set scene camera disabled");
        session.Active = true;
        Log.Info("set ar session enabled");
        Show("anim_scanning");
        Show("btn_back");
        // Taken only now, so SetAllPlanesActive and whatever else touches the planes must wait
        // until this method has run.
        arPlaneManager = session.Part<ArPlanes>();

        // The visitor's wish to place by hand goes first. Otherwise only an id that is exactly
        // empty leads to AutoPlacement; with an id the anchor is searched for, and the button for
        // placing by hand is offered alongside.
        if (IsByHand)
        {
            // The other two ways switch the planes on in their routines, which don't run here.
            arPlaneManager.Enabled = true;
            OnManuellPlatzierenSelectedImmediately();
        }
        else if (DataConfig.main?.myfassadeImage.spatialanchorid != "")
        {
            ChangeGuidedText("vorOrtScannen");
            Show("ASAaddedUI/btn_manuellplatzieren");
            StartRoutine(SearchAnchor());
        }
        else
        {
            Show("GuidedText");
            StartRoutine(SpawnByItself());
        }
    }

    public void OnARNotAllowedClicked() => ARNotAllowedScreen.Active = true;

    /// <summary>Without it there is nothing to put up.</summary>
    public void OnPictureMissing() => Show("keinbildscreen");

    /// <summary>The visitor goes on where the camera was taken away.</summary>
    public void OnARAllowedAgain() => ARNotAllowedScreen.Active = false;

    public void OnBackBtnClicked() => AskBeforeLeaving(true);

    /// <summary>The visitor has thought better of it.</summary>
    public void OnStayClicked() => AskBeforeLeaving(false);

    public void OnContinueScanASAClicked()
    {
        Show("ASAaddedUI/keineanchorscreen", false);
        Show("anim_scanning");
        Show("GuidedText");
        // Brings back what the last count hid and grants another ten seconds.
        CountScanTime();
    }

    public void OnManuellPlatzierenSelected()
    {
        Show("ASAaddedUI/keineanchorscreen", false);
        OnManuellPlatzierenSelectedImmediately();
    }

    public void OnManuellPlatzierenSelectedImmediately()
    {
        // Ends the running count and the pending offer of the button. Otherwise the screen that
        // reports no anchor could still appear in the middle of placing by hand.
        StopAllRoutines();
        session.Part<SearchSpatialAnchorManager>().Enabled = false;
        ChangeGuidedText("MPTippen");
        Show("ASAaddedUI/btn_manuellplatzieren", false);
        session.Part<placementIndicator>().Enabled = true;
        Show("anim_scanning", false);
        Log.Info("enabled manuell placement");
    }

    /// <summary>The façade takes the pattern's place: upright, and facing as the fingers have turned it.</summary>
    public void OnManualPlacementConfirmed()
    {
        Show("ASAaddedUI/btn_MPBestatigen", false);
        Show("ASAaddedUI/icons_transformmuster", false);
        // The façade is shown only after SecondsOfPraise, so the steps below can still move it
        // unseen. Its OnEnabled passes its pose on to AnchorManager, so the pose has to be final
        // by then.
        Praise(ObjectToPlace);
        session.Part<TransformAnchoredObject>().Enabled = false;

        var pattern = PlaceParts.Find(PlaceParts.Pattern);
        // Only the turn about the upright axis is kept: a pattern turned by 30 degrees and tilted
        // by 5 gives a façade turned by 30 that stands straight.
        float heading = Angles.From(pattern.Rotation).Y;
        // The anchor belongs to the pattern; the façade follows it as its child.
        FixInPlace(pattern);
        ObjectToPlace.SetParent(pattern, keepWorldPose: false);
        ObjectToPlace.LocalPosition = default;
        ObjectToPlace.Rotation = Angles.ToRotation(0, heading, 0);
        // Only the renderer is switched off. Deactivating the pattern's node would take the
        // façade, now its child, out of sight too.
        pattern.Part<MeshRenderer>().Visible = false;
        canvas.FindNode("btn_ortBehalten")!.Active = true;
        EndScanning();
    }

    /// <summary>For whoever has found the stone's anchor and put the façade there.</summary>
    public void OnCloudAnchorFindDisableUI()
    {
        DisablePopup();
        // Must come before Praise, whose routine runs on this component and would be stopped with
        // the others.
        StopAllRoutines();
        Show("ASAaddedUI/btn_manuellplatzieren", false);
        Show("anim_scanning", false);
        Praise(ObjectToPlace);
        EndScanning();
    }

    public void DisablePopup() => Show("ASAaddedUI/keineanchorscreen", false);

    public void ChangeGuidedText(string keyword)
    {
        var text = canvas.Part("GuidedText");
        var label = text.Part<LocalizeVardu>();
        label.localizationKey = keyword;
        // Writes the new text at once if the label has been enabled before. A label that never was
        // has not looked up its text component yet; it gets its text from OnEnabled when the node
        // is activated below.
        label.UpdateLocale();
        text.Active = true;
    }

    public void SetAllPlanesActive(bool value)
    {
        foreach (var plane in arPlaneManager.Planes)
            if (plane.Exists()) plane.Node.Active = value;
    }

    /// <summary>A moment of joy, and then the thing is seen.</summary>
    internal void Praise(Node thing) => StartRoutine(PraiseThenShow(thing));

    /// <summary>Keeps a thing where it is, whatever the camera learns about the place later.</summary>
    internal static void FixInPlace(Node thing)
    {
        // A node keeps the anchor it has, so repeated calls don't add a second one.
        bool isFixed = thing.Get<ArAnchor>() is not null;
        if (!isFixed) thing.Add(new ArAnchor());
        Log.Info(isFixed ? "AR anchor existed already" : "AR anchor has been added");
    }

    private IEnumerator SearchAnchor()
    {
        arPlaneManager.Enabled = true;
        session.Part<SearchSpatialAnchorManager>().Enabled = true;
        // The count runs from the start of the search, not from the offer: the button comes after
        // one second, the screen that reports no anchor after ten.
        CountScanTime();
        yield return Wait.Seconds(SecondsToOfferHand);
        Show("ASAaddedUI/btn_manuellplatzieren");
    }

    private IEnumerator SpawnByItself()
    {
        yield return Wait.Seconds(SecondsBeforeSpawning);
        arPlaneManager.Enabled = true;
        // AutoPlacement begins its own ten seconds here, so its offer to rescan comes about
        // thirteen seconds after the camera opened.
        session.Part<AutoPlacement>().Enabled = true;
    }

    private void CountScanTime()
    {
        // Only one count runs at a time; an older one would cut the new ten seconds short.
        countingScanTimeASA?.Stop();
        countingScanTimeASA = StartRoutine(Count());

        IEnumerator Count()
        {
            yield return Wait.Seconds(SecondsOfScanning);
            Show("ASAaddedUI/keineanchorscreen");
            Show("anim_scanning", false);
            Show("GuidedText", false);
        }
    }

    private IEnumerator PraiseThenShow(Node thing)
    {
        Show("T_Super");
        yield return Wait.Seconds(SecondsOfPraise);
        Show("T_Super", false);
        // Activating the façade runs its OnEnabled, which builds the meshes from the loaded
        // picture; the picture has to be there by now.
        thing.Active = true;
        Show("Facade Controls");
    }

    /// <summary>From now on the floor isn't drawn any more, however much of it is still found.</summary>
    private void EndScanning()
    {
        SetAllPlanesActive(false);
        // The call above hides the planes known so far, this handler those that are found or
        // changed later.
        arPlaneManager.Changed += _ => SetAllPlanesActive(false);
        Show("GuidedText", false);
        Show("fadebg", false);
    }

    private void AskBeforeLeaving(bool asks)
    {
        // The question stands on a canvas of its own, so it stays visible while the whole main
        // canvas is hidden.
        canvas.Active = !asks;
        PlaceParts.Find(PlaceParts.BackCanvas).Part("backscreen").Active = asks;
    }

    private void Show(string part, bool visible = true) => canvas.Part(part).Active = visible;
}
