using System.Globalization;
using System.Text.RegularExpressions;

namespace Lumavo.UI;

/// <summary>
/// A client's web page in the map's place. Visitors choose places on it; the camera view is the guide's own. Where the page can't
/// be shown or read, the guide's own map is there instead.
/// </summary>
public sealed partial class WebUIMananger : Component
{
    private const string ShownBefore = "HasShownAppOnboarding", HomeModeShownBefore = "HasShownHomeModeOnboarding";

    /// <summary>Stations up to this number have a twin at home, whose number is so much higher.</summary>
    private const int LastStation = 17;

    public string baseURL = "", project = "", projectURLFormat = "{0}/{1}/{2}", flyToMapFormat = "Lumavo.FlyMapTo([{0}]);";
    public string testStationID = "001";

    private Action? whenContentIsThere;

    /// <summary>In which the page speaks, as far as the guide knows.</summary>
    private string pageLanguage = "";

    /// <summary>None once the page has closed itself.</summary>
    public WebView? webView { get; private set; }

    private static Global Global => Global.Instance;

    private static ARCalibrationManager Calibration => Global.arCalibrationManager;

    private static StationRecord? Station => Global.contentManager.currentStation;

    /// <summary>There is nothing to see yet.</summary>
    public bool IsPageAwaited => cover.Active && IsPageWanted;

    /// <summary>The reader can't read pages.</summary>
    private bool IsPageWanted => webView is { Fault: PageFault.None } && !Calibration.IsAREnabled && !ScreenReader.IsActive;

    public void ManualStationChange() => ChangeStation(testStationID).Forget();

    /// <summary>Opens the camera view at a station. The page hears when its content is there.</summary>
    public async Task ChangeStation(string stationId)
    {
        ForgetContent();
        whenContentIsThere = OnContentIsThere;
        Global.arSceneManager.OnARScenesInitialized += whenContentIsThere;
        if (!await Global.stationVisit.ChangeStation(stationId)) ForgetContent();
    }

    /// <summary>On to the twin of this station, which can be put down anywhere.</summary>
    public void EnterHomeMode()
    {
        if (Station is not { stationIDInt: <= LastStation } station) return;
        if (Global.databaseManager.stations.Find(other => other.stationIDInt == station.stationIDInt + LastStation) is { } twin) ChangeStation(twin.stationID).Forget();
    }

    /// <summary>Shows on the page's map what a link names, such as "geocoordinates:{longitude:10.95,latitude:54.61}". False for other links.</summary>
    public bool OpenCoordinates(string gpsURL)
    {
        if (webView is null || !gpsURL.Contains("geocoordinates", StringComparison.Ordinal)) return false;
        if (PlaceIn(gpsURL) is not { } place)
        {
            Log.Warning("A link to a place on the map has no two numbers.");
            return true;
        }
        Logger.LogToConsole(place);
        ShowMap();
        webView?.Run(string.Format(CultureInfo.InvariantCulture, flyToMapFormat, place));
        return true;
    }

    public void ShowMap()
    {
        if (Calibration.IsAREnabled) Global.stationVisit.Leave();
        ShowWhatIsWanted();
    }

    protected override void OnStarted()
    {
        Calibration.OnARChanged += ShowWhatIsWanted;
        Calibration.OnCalibrationSuccess += HideHomeModeButton;
        Global.stationVisit.HasLeft += OnLeft;
        ScreenReader.StateChanged += ShowWhatIsWanted;
        Localisation.Localised += TellLanguage;
        LoadPage().Forget();
    }

    protected override void OnDestroyed()
    {
        ScreenReader.StateChanged -= ShowWhatIsWanted;
        Localisation.Localised -= TellLanguage;
        ForgetContent();
    }

    /// <summary>Its two numbers in their order, and nothing else of the link: they become part of a script.</summary>
    internal static string? PlaceIn(string link) =>
        Coordinates().Match(link) is { Success: true } found && TryRead(found.Groups[1].Value, out double first) && TryRead(found.Groups[2].Value, out double second)
            ? FormattableString.Invariant($"{first},{second}")
            : null;

    private static bool TryRead(string text, out double number) =>
        double.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out number) && double.IsFinite(number);

    [GeneratedRegex(@"geocoordinates:\s*\{?\s*(?:longitude:|latitude:)?\s*([^,{}]+),\s*(?:longitude:|latitude:)?\s*([^,{}]+)\}?\s*$")]
    private static partial Regex Coordinates();

    private async Task LoadPage()
    {
        webView ??= AddPage();
        pageLanguage = Localisation.CurrentCode;
        string address = string.Format(CultureInfo.InvariantCulture, projectURLFormat, baseURL, pageLanguage, project);
        Logger.LogToConsole("Loading url: " + address);
        var loading = webView.Load(address);
        ShowWhatIsWanted();
        bool isLoaded = await loading;
        // The page may have closed itself by now, and a browser that has ended tells so itself.
        if (webView is not { Fault: not PageFault.Ended } page) return;
        if (!isLoaded) TellMissing();
        else
        {
            TellLanguage();
            await page.Drawn();
            cover.Active = false;
        }
        ShowWhatIsWanted();
    }

    /// <summary>Changed in the settings; what the page has chosen itself it knows.</summary>
    private void TellLanguage()
    {
        if (webView is not { IsLoaded: true } page || pageLanguage == Localisation.CurrentCode) return;
        pageLanguage = Localisation.CurrentCode;
        page.Run($"Lumavo.SetLocale?.('{pageLanguage}');");
    }

    private void TellMissing()
    {
        if (webView is not { Fault: not PageFault.None }) return;
        ShowWhatIsWanted();
        Ask("location").Forget();
        Global.CreateNotification(
            "WebMap.Missing.Title", "WebMap.Missing.Text", [new("Button.TryAgain", () => LoadPage().Forget()), new("Button.Okay")],
            Theme.Colour(ColorName.NotificationDarkColor), Icon.NoInternet);
    }

    private void ShowWhatIsWanted()
    {
        bool isPageShown = IsPageWanted;
        pageCanvas.Active = webViewBackground.Active = isPageShown;
        if (!Calibration.IsAREnabled) HideHomeModeButton();
    }

    private void OnLeft()
    {
        ForgetContent();
        ShowWhatIsWanted();
    }

    private void ForgetContent()
    {
        if (whenContentIsThere is not null && Global.isInstantiated) Global.arSceneManager.OnARScenesInitialized -= whenContentIsThere;
        whenContentIsThere = null;
    }

    private void OnContentIsThere()
    {
        ForgetContent();
        webView?.Run("Lumavo.ContentIsLoaded();");
        Preferences.Set(ShownBefore, 1);
        markerCanvasHomemodeButton.Active = Station is { stationIDInt: <= LastStation } && !Calibration.IsCalibrated();
        if (Station is not { isHomeStation: true } || Preferences.GetInt(HomeModeShownBefore) != 0) return;
        Preferences.Set(HomeModeShownBefore, 1);
        Messages.Get<ShowHomeModeOnboarding>().Send();
    }

    private void HideHomeModeButton() => markerCanvasHomemodeButton.Active = false;

    /// <summary>What the message needs is asked for first.</summary>
    private async void OnMessage(string path, IReadOnlyDictionary<string, string> values)
    {
        if (values.GetValueOrDefault("allow") is { } wanted) await Ask(wanted);
        if (webView is not { } page) return;
        switch (path)
        {
            case "load-station":
                if (values.TryGetValue("id", out string? id)) ChangeStation(id).Forget();
                break;
            case "open-url":
                if (values.TryGetValue("url", out string? url)) Links.Open(url);
                break;
            case "toggle-clickthrough":
                if (values.TryGetValue("value", out string? value)) page.LetsTouchesThrough = value == "true";
                break;
            case "request-app-state":
                if (Preferences.GetInt(ShownBefore) != 1) break;
                Logger.LogToConsole("Sending: Hide Onboarding");
                page.Run("Lumavo.SetAppState({showOnboarding: false});");
                break;
            case "set-locale":
                if (!values.TryGetValue("locale", out string? locale)) break;
                Logger.LogToConsole(locale);
                pageLanguage = locale;
                Localisation.CurrentLanguage = locale;
                break;
            case "close":
                page.Node.Destroy();
                webView = null;
                ShowWhatIsWanted();
                break;
            default:
                Logger.LogToConsole(path);
                break;
        }
    }

    private static Task Ask(string wanted) => Global.permissionsManager.RequestPermission(wanted switch
    {
        "location" => PermissionsManager.Permission.FineLocation,
        "camera" => PermissionsManager.Permission.Camera,
        "microphone" => PermissionsManager.Permission.Microphone,
        "gallery" => PermissionsManager.Permission.Album,
        _ => PermissionsManager.Permission.Null,
    });
}
