using System.Collections;

namespace Lumavo.General;

/// <summary>The one place through which the app that hosts the guide drives it, and through which the guide answers.</summary>
public sealed partial class FlutterManager : Component
{
    /// <summary>The host's own pages move this smoothly, and so does what it opens.</summary>
    private const int FrameRate = 144;

    private static string LastMemorivaImageURL = "";

    static FlutterManager() => Host.OnReset(() =>
    {
        Instance = null;
        CurrentMemorivaImageURL = LastMemorivaImageURL = currentLanguageCode = "";
        CurrentMemorivaCondolencesCounter = 0;
        OnMemorivaImageURLChanged = OnCondolencesCountChanged = null;
    });

    /// <summary>None outside of editions that another app hosts.</summary>
    public static FlutterManager? Instance { get => field.OrNull(); private set; }

    /// <summary>Where the picture on the stone lies; empty while nobody looks at one.</summary>
    public static string CurrentMemorivaImageURL = "";

    /// <summary>Raised one frame after <see cref="CurrentMemorivaImageURL"/> has changed.</summary>
    public static event Action? OnMemorivaImageURLChanged;

    /// <summary>How many candles the host has counted for the stone.</summary>
    public static int CurrentMemorivaCondolencesCounter;

    public static event Action? OnCondolencesCountChanged;

    private static Global Global => Global.Instance;

    private static StationVisit Visit => Global.stationVisit;

    private static ARCalibrationManager Calibration => Global.arCalibrationManager;

    /// <summary>Until the camera is open there is nothing to see but a plain ground.</summary>
    public static void Build(Node root, Global global)
    {
        var ground = root.Child("Ground");
        global.stationVisit.backgroundCamera = ground.Add(new Camera { LayerMask = 0, Background = Theme.Colour(ColorName.ViewBackgroundColor) });
        root.Add(new ReaderGroup());
        root.Add(new ParseLocalJsons());
        root.Add(new FlutterManager());
    }

    protected override void OnCreated()
    {
        if (Instance is not null)
        {
            Node.Destroy();
            return;
        }
        Instance = this;
        (Clock.TargetRate, Clock.VerticalSync) = (FrameRate, false);
        Localisation.Localised += KeepLanguage;
        HostChannel.Operations = [.. operations.Keys];
        HostChannel.Called += Obey;
    }

    protected override void OnStarted()
    {
        (Visit.mayEnter, Visit.mayLeave) = (MayEnter, MayLeave);
        Visit.HasLeft += HandBack;
        Calibration.OnARChanged += FindVisitor;
        StartRoutine(Begin());
    }

    protected override void OnDestroyed()
    {
        Localisation.Localised -= KeepLanguage;
        HostChannel.Called -= Obey;
    }

    protected override void OnUpdate()
    {
        if (CurrentMemorivaImageURL == LastMemorivaImageURL) return;
        LastMemorivaImageURL = CurrentMemorivaImageURL;
        OnMemorivaImageURLChanged.Raise();
    }

    /// <summary>The device asks for the location once it matters: at a place in town, not over the host.</summary>
    private static void FindVisitor()
    {
        if (Calibration.IsAREnabled && !Global.contentManager.isCurrentStationUsingFreePlacement) Global.mapLocationService.TryStart();
    }

    private IEnumerator Begin()
    {
        yield return Wait.EndOfFrame;
        UserManager.CurrentPersona = new Tarvine();
        DatabaseManager.DownloadTerms().Forget();
        FetchContent().Forget();
    }
}
