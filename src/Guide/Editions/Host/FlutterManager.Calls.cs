/*
 * Turns a request from the host, a name and one text, into a method call. The constructor fills a
 * table from operation to handler, OnCreated publishes its keys on HostChannel and subscribes
 * Obey, and Obey looks the name up and passes the text on. Handlers that open a station end in
 * ChangeStation, which first undoes any older way; others store a value in static fields that
 * outlive a single call, or drive the views directly.
 */
using System.Globalization;

namespace Lumavo.General;

// What the host may ask for, by name and with one text.
public sealed partial class FlutterManager
{
    private const string AddressBegin = "ar://", Memorial = "031";

    /// <summary>
    /// Must be filled before OnCreated, which hands its keys to the host; the constructor sees to
    /// that.
    /// </summary>
    private readonly Dictionary<HostOperation, Action<string>> operations;

    /// <summary>
    /// Empty as long as the host has chosen no language; KeepLanguage then leaves the guide's own
    /// choice alone.
    /// </summary>
    private static string currentLanguageCode = "";

    // What the three operations for tests on the device take.
    public string memorivaImageURLTest = "", testStation = "012";
    public bool simulateTalkBack;

    /// <summary>
    /// The names come from nameof, so renaming a handler also changes the name the host must call.
    /// Handlers without a parameter drop the text.
    /// </summary>
    public FlutterManager() => operations = new()
    {
        [new(nameof(LoadStation), "ar://012", TakesScreen: true)] = LoadStation,
        [new(nameof(LoadScene), "", TakesScreen: true)] = LoadScene,
        [new(nameof(SelectDefaultStation), TakesScreen: true)] = _ => SelectDefaultStation().Forget(),
        [new(nameof(SelectMemorialFunctionStation), TakesScreen: true)] = _ => SelectMemorialFunctionStation(),
        [new(nameof(SetLanguageCode), "en")] = SetLanguageCode,
        [new(nameof(SetCondolencesCount), "45")] = SetCondolencesCount,
        [new(nameof(UpdateStoneImageURL), "")] = UpdateStoneImageURL,
        [new(nameof(FinishOnboarding))] = _ => FinishOnboarding(),
        [new(nameof(HideViews))] = _ => HideViews(),
        [new(nameof(CloseAR))] = _ => CloseAR(),
        [new(nameof(SelectTestStation), TakesScreen: true)] = _ => SelectTestStation(),
        [new(nameof(TestMemorivaImageURL))] = _ => TestMemorivaImageURL(),
        [new(nameof(TestTalkBack))] = _ => TestTalkBack(),
    };

    public void LoadStation(string address)
    {
        Log.Info("LoadStation command: " + address);
        ChangeStation(WithoutScheme(address), dontShowMultiUserUI: false);
    }

    /// <summary>There is one memorial; its stone is the one whose files the host has written.</summary>
    public void LoadScene(string stone)
    {
        Log.Info("LoadScene command: " + stone);
        ChangeStation(Memorial, dontShowMultiUserUI: false);
    }

    public void SelectMemorialFunctionStation()
    {
        // Set before the station is opened, so that whoever reads the count on the way in finds 3.
        CurrentMemorivaCondolencesCounter = 3;
        ChangeStation(Memorial, dontShowMultiUserUI: false);
    }

    /// <summary>From now on nothing else changes the language.</summary>
    public void SetLanguageCode(string code)
    {
        Log.Info("SetLanguageCode command: " + code);
        // Stored before the language changes, because that change can raise Localised, where
        // KeepLanguage would otherwise put the previous code back.
        currentLanguageCode = code;
        Localisation.CurrentLanguage = code;
    }

    public void SetCondolencesCount(string text)
    {
        Log.Info("FlutterManager SetCondolencesCount to " + text);
        // Read the same under every device language. "45" gives 45, while "", "4.5" or a number
        // too large for an int keeps the old count and raises nothing.
        if (!int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out int count))
        {
            Log.Warning($"\"{text}\" is no number of candles.");
            return;
        }
        CurrentMemorivaCondolencesCounter = count;
        OnCondolencesCountChanged.Raise();
    }

    public void UpdateStoneImageURL(string address)
    {
        Log.Info("FlutterManager UpdateStoneImageURL to " + address);
        // Only stored here; OnUpdate compares it with the last address and raises the event, so
        // sending the same one again has no effect.
        CurrentMemorivaImageURL = address;
    }

    public void FinishOnboarding()
    {
        if (Global.onboardingController is { isVisible: true } introduction) introduction.FinishedOnboarding();
    }

    /// <summary>Whatever would stand between the visitor and the camera.</summary>
    public void HideViews()
    {
        Global.loginViewController.Hide();
        Global.idleScreen.ShowIdleScreen(false, dontFade: false, null);
        Global.settingsViewController.Hide();
        FinishOnboarding();
    }

    /// <summary>
    /// HandBack follows through HasLeft once the visitor has left; MayLeave can delay that until
    /// the device's reader is on.
    /// </summary>
    public void CloseAR() => Visit.Leave();

    public void SelectTestStation() => ChangeStation(testStation, dontShowMultiUserUI: false);

    public void TestMemorivaImageURL() => UpdateStoneImageURL(memorivaImageURLTest);

    public void TestTalkBack() => ScreenReader.IsSystemReaderOn = simulateTalkBack;

    private void Obey(string operation, string text)
    {
        // The host sends just the name, not the whole key, hence the search. Without a match
        // FirstOrDefault yields an empty pair whose Value is null, and the request is merely
        // logged. Case matters.
        if (operations.FirstOrDefault(known => known.Key.Name == operation).Value is { } carryOut) carryOut(text);
        else Log.Warning($"The host asks for \"{operation}\", which doesn't exist.");
    }

    /// <summary>The texts are told anew after every change of the language; one that they lack changes nothing.</summary>
    private static void KeepLanguage()
    {
        if (currentLanguageCode.Length > 0) Localisation.CurrentLanguage = currentLanguageCode;
    }

    private static string WithoutScheme(string address) => address.Replace(AddressBegin, "", StringComparison.Ordinal);
}
