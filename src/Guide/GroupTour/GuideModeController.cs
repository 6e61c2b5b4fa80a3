/*
 * Turns the device's persona and its calibration into what the tour offers. FollowPersona runs
 * once at the start and again at each persona change: a guide gets guide mode, a guest is left as
 * is, and the others get creator mode alone. OnCalibrationSucceeded then either offers the start
 * button or starts the tour at once. What the class decides ends up in isTourStarted, and its
 * setter tells the listeners.
 */
namespace Lumavo.UI.GuideMode;

/// <summary>Whether the tour runs at the current station, and what makes this device a guide's, a creator's or a guest's.</summary>
public sealed partial class GuideModeController : Component
{
    /// <summary>
    /// Asks again and again whether the start button may be pressed. EnableGuideMode aborts it
    /// before it starts another, so two never run side by side.
    /// </summary>
    private Timer? connectionCountLabelSetter;
    /// <summary>
    /// Holds the planes' template while they are hidden, and stays null until they are first
    /// hidden.
    /// </summary>
    private Template? hiddenPlaneTemplate;
    private bool _isTourStarted, wasGuest;

    public bool isGuideModeEnabled;

    /// <summary>Raised by every set of <see cref="isTourStarted"/>.</summary>
    public event Action? OnTourStateChanged;

    public bool isTourStarted
    {
        // The setter stores the value before it raises the event, so a listener that reads the
        // property gets the new state.
        get => _isTourStarted;
        set
        {
            _isTourStarted = value;
            OnTourStateChanged.Raise();
        }
    }

    private static Global Global => Lumavo.General.Global.Instance;

    private static MultipeerManager Bus => MultipeerManager.Instance!;

    private static bool IsAREnabled => Global.arCalibrationManager.IsAREnabled;

    protected override void OnStarted()
    {
        LoadChime().Forget();
        // Applies the persona that already holds; the subscription on the next line takes care of
        // changes.
        FollowPersona(UserManager.CurrentPersona);
        UserManager.OnPersonaChanged += FollowPersona;
        Global.arCalibrationManager.OnARChanged += ShowDebuggingVisuals;
        Global.contentManager.OnStationsVisitedChanged += () => lastSeen = Now;
    }

    protected override void OnDestroyed()
    {
        UserManager.OnPersonaChanged -= FollowPersona;
        // A timer may never have been started, hence the null check.
        foreach (var timer in (Timer?[])[connectionCountLabelSetter, signOfLife, question]) timer?.Abort();
    }

    /// <summary>A guide starts the tour when all guests are ready; the button tells.</summary>
    public void EnableGuideMode(bool enable)
    {
        // Stops the old timer for true as well as for false, so calling twice with true leaves one
        // timer.
        connectionCountLabelSetter?.Abort();
        isGuideModeEnabled = enable;
        if (!enable) return;
        EnableCreatorMode();
        Global.closeARButton.Active = Lumavo.General.Global.OffersWayOut;
        // Covers a guide whose board was found before guide mode came on. When calibration comes
        // later, OnCalibrationSucceeded shows the button instead.
        if (UserManager.CurrentPersona.Can(Access.Multipeer) && IsAREnabled && Global.arCalibrationManager.IsCalibrated() && !isTourStarted)
            startTourButton.Active = true;
        // With 5 guests connected and 4 calibrated the button is barred; with none connected, 0 >=
        // 0 allows it.
        connectionCountLabelSetter = Timers.Every(0, 1, () => StartButton.Allow(Bus.GetCalibratedPeerCount() >= Bus.GetConnectedPeerCount()));
        if (Global.idleScreen.IsVisible()) SyncedSetCurrentStation(Global.contentManager.currentStation?.stationID ?? "");
    }

    /// <summary>Everything in the place can be picked.</summary>
    public void EnableCreatorMode()
    {
        Global.poiPanel.Populate(Panels.POIPanel.Core.PoiBehaviourBase.Location.All);
        if (!EditToolbar.IsShown()) return;
        var origin = Global.objectsOrigin;
        // ToList ends the walk through the tree before AddAdminColliders changes the nodes that it
        // found.
        foreach (var item in origin.FindNodes(tag: ARSceneManager.ObjectTag, includeInactive: false).ToList()) SceneBuilder.AddAdminColliders(item);
        foreach (var target in origin.FindNodes(tag: ARSceneManager.NavigationTargetTag).ToList()) SceneBuilder.AddAdminColliders(target);
    }

    /// <summary>First to hear of every successful calibration. Whoever can't have guests begins at once.</summary>
    public void OnCalibrationSucceeded()
    {
        Device.Vibrate();
        var persona = UserManager.CurrentPersona;
        if (persona is Guide && !isTourStarted && IsAREnabled) startTourButton.Active = true;
        // A guide goes on with the button, and a guest's tour is not started here. Only personas
        // without multipeer access get past this line.
        if (persona.Can(Access.Multipeer)) return;
        if (GroupRole.Leads) SyncedStartTour();
        else isTourStarted = true;
    }

    /// <summary>The camera view closes. Guests hear from their guide when the tour is over.</summary>
    public void EndTour()
    {
        // A leader sends the stop to the group; anyone else but a guest just clears the own flag.
        if (GroupRole.Leads)
        {
            SyncedStopStation();
            HideDynamicButtons();
        }
        else if (UserManager.CurrentPersona is not Guest) isTourStarted = false;
    }

    public void HideDynamicButtons() => startTourButton.Active = false;

    public void ShowStartTourButton() => startTourButton.Active = true;

    public void TogglePromotionMode()
    {
        // Turns over the host flag and nothing else, so a second call undoes the first.
        Global.IsHost = !Global.IsHost;
    }

    /// <summary>Whether detected planes are drawn, now and later.</summary>
    public void ShowPlanes(bool show)
    {
        if (!IsAREnabled || ArPlanes.Current is not { } planes) return;
        // Planes that exist already are switched one by one; the template below decides about
        // those still to come.
        foreach (var plane in planes.Planes)
            if (plane.Node.Get<MeshRenderer>() is { } drawing) drawing.Enabled = show;
        // Hiding twice does no harm: the second time the template is null, so the stored one isn't
        // overwritten. Showing without having hidden keeps the present template.
        if (show) planes.Template = hiddenPlaneTemplate ?? planes.Template;
        else if (planes.Template is { } template) (hiddenPlaneTemplate, planes.Template) = (template, null);
    }

    public void ShowPointClouds() => SetPointClouds(true);

    public void HidePointClouds() => SetPointClouds(false);

    /// <summary>
    /// OnStarted doesn't wait for this, so until the clip has loaded the button keeps the sound it
    /// had.
    /// </summary>
    private async Task LoadChime() => StartButton.audioEffect = await Resources.LoadLater<AudioClip>("sounds/tour-started", token: Alive);

    private static void SetPointClouds(bool show)
    {
        if (IsAREnabled && ArPoints.Current is { } points) points.Enabled = show;
    }

    private void FollowPersona(Persona persona)
    {
        // The tour that a guest was on is its guide's.
        if (wasGuest && persona is not Guest) isTourStarted = false;
        // Set only after the check above, which needs the former persona. The tour must also be
        // cleared before the switch: when a guest becomes a guide, EnableGuideMode offers the
        // start button only if no tour runs.
        wasGuest = persona is Guest;
        switch (persona)
        {
            case Guide:
                EnableGuideMode(true);
                OfferToGoOn();
                break;
            case Guest:
                break;
            // EnableGuideMode(false) returns before it reaches creator mode, so that is called
            // here by itself.
            default:
                EnableGuideMode(false);
                EnableCreatorMode();
                break;
        }
    }

    /// <summary>
    /// Despite its name it hides planes and point clouds, each time AR changes and is then on.
    /// </summary>
    private void ShowDebuggingVisuals()
    {
        if (!IsAREnabled) return;
        ShowPlanes(false);
        HidePointClouds();
    }
}
