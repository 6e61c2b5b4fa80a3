using Newtonsoft.Json;

/// <summary>
/// Knows in which room of the house the visitor is, by the floor plan or by what the camera recognises, and offers that
/// room's station.
/// </summary>
public sealed partial class VisionMLManager : Component
{
    public enum Mode
    {
        None = 0,
        MachineLearning = 1,
        RoomTracking = 2,
    }

    /// <summary>What belongs to the code of a room. Numbers left at −1 accept every result at once.</summary>
    public sealed class kvStationID
    {
        /// <summary>As the floor plan or the camera names the room.</summary>
        public string key = "";

        /// <summary>The station that tells its story.</summary>
        public string value = "";

        public float minimumConfidence = -1;
        public float secondsAboveConfidenceThreshold = -1;

        /// <summary>Kept for what the edition's makers note; nothing asks for it.</summary>
        public float secondsLastAboveConfidenceThreshold = -1;

        /// <summary>Codes with commas between: rooms that this one outdoes when the camera sees all of them.</summary>
        public string roomsToIgnore = "";

        [JsonIgnore] public Texture? preview;

        /// <summary>Where <see cref="preview"/> is read from.</summary>
        [JsonProperty("preview")] public string? picture;
    }

    private const string Entrance = "001", FirstHall = "002", HallRoom = "K13", HallEntry = "K13right";

    private static VisionMLManager? instance;

    public required RoomTrackingBehaviour RoomTracking;

    /// <summary>Offers to change the station.</summary>
    public Node? LoadNewSceneButton;

    public TextGraphic? LoadNewSceneButtonLabel;

    public List<kvStationID> stations = [];

    public float confidenceThreshold = 0.9f, secondsAboveThreshold, lastSeenThreshold = 10;

    /// <summary>Seconds in which a room's station has to be found before the room is offered again.</summary>
    public float waitingForCalibrationInterval = 20;

    public bool filterResults;

    private Mode mode = Mode.None;
    private string roomTrackingCandidateID = "", roomTrackingLoadedID = HallRoom;
    private double waitingForCalibrationUntil;

    /// <summary>The picture in the hall, since the device was handed over.</summary>
    private bool hasFoundHall;

    static VisionMLManager() => Host.OnReset(() => instance = null);

    private static Global Global => Global.Instance;

    private static ARCalibrationManager Calibration => Global.arCalibrationManager;

    private static StationRecord? Station => Global.contentManager.currentStation;

    /// <summary>None in editions without such a house.</summary>
    public static VisionMLManager? GetInstance() => instance.OrNull();

    protected override void OnCreated()
    {
        instance = this;
        Global.stationVisit.mayEnter = MayEnter;
    }

    protected override void OnStarted()
    {
        Calibration.OnCalibrationSuccess += OnCalibrationFinished;
        Calibration.OnARChanged += FollowAR;
        AppStatus.Instance!.OnAppUIStateUpdated += FollowUIState;
        AppStatus.Instance!.OnARStateUpdated += FollowARState;
        RoomTracking.TranslateSigns();
        ShowMode();
        LoadPictures().Forget();
    }

    protected override void OnDestroyed() => ImageClassifier.Classified -= ClassificationResult;

    protected override void OnUpdate()
    {
        bool isOffering = mode switch
        {
            Mode.RoomTracking => FindRoom(),
            Mode.MachineLearning => false,
            _ => true,
        };
        if (Station is { stationID: Entrance, calibrationMode: CalibrationMode.ImageMarker })
        {
            isOffering = Calibration.IsCalibrated();
            if (isOffering) UpdateMode(Mode.None);
        }
        // Without the plan the way leads to the hall; who is on it already has a board to look for.
        if (mode == Mode.None) isOffering &= Calibration.IsCalibrated() && Station?.stationID != FirstHall;
        Offer(isOffering && Station is not null);
    }

    public void UpdateMode(Mode to)
    {
        if (mode == to) return;
        mode = to;
        ImageClassifier.Classified -= ClassificationResult;
        if (mode == Mode.MachineLearning) ImageClassifier.Classified += ClassificationResult;
        ShowMode();
    }

    /// <summary>The plan has been laid on the house.</summary>
    internal void LieOnHouse()
    {
        hasFoundHall |= Station?.stationID == FirstHall;
        UpdateMode(Mode.RoomTracking);
        RoomTracking.ToggleSigns(true);
    }

    /// <summary>Who takes over the device begins at the entrance, with the introduction.</summary>
    public void Reset()
    {
        if (Global.settings.appFlow != AppFlow.SelfGuidedWithoutMap) return;
        if (Calibration.IsAREnabled && !Global.stationVisit.Leave()) return;
        Global.poiPanel.dontAllowShowing = true;
        Global.poiPanel.Hide(fully: true);
        if (Find(Entrance) is { } entrance) Global.contentManager.BeginAt(entrance);
        roomTrackingLoadedID = HallRoom;
        hasFoundHall = false;
        waitingForCalibrationUntil = -1;
        RoomTracking.ToggleSigns(false);
        MediaManager.Instance?.OnPauseTriggered.Raise(Id);
        Global.onboardingController.ShowAgain();
    }

    private void OnCalibrationFinished()
    {
        if (LoadNewSceneButtonLabel.Exists()) LoadNewSceneButtonLabel.SetTerm(Station?.stationID == Entrance ? "ML.FindNextMarker" : "ML.FindContent");
        if (mode != Mode.RoomTracking) return;
        RoomTracking.ToggleSigns(true);
        waitingForCalibrationUntil = -1;
    }

    /// <summary>The next time the camera is opened, the device begins to count its steps anew, and the plan would lie elsewhere.</summary>
    private void FollowAR()
    {
        view.Active = Calibration.IsAREnabled;
        if (Calibration.IsAREnabled) return;
        UpdateMode(Mode.None);
        RoomTracking.ToggleSigns(false);
        (roomTrackingCandidateID, hasStory, roomTrackingLoadedID, waitingForCalibrationUntil) = ("", false, "", -1);
    }
}
