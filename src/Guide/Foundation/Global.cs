using System.Globalization;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Lumavo.General;

/// <summary>
/// The one place where managers and views are found while the main scene lives. Each room declares its own fields
/// beside the code that fills them.
/// </summary>
public sealed partial class Global : Singleton<Global>
{
    /// <summary>When the program was built, and from which state of its sources.</summary>
    public sealed record BuildInfo(string buildDate, string buildHash)
    {
        private const int HashLength = 7;

        public static BuildInfo Read()
        {
            var program = typeof(BuildInfo).Assembly;
            string date = program.GetCustomAttributes<AssemblyMetadataAttribute>().First(entry => entry.Key == "BuildDate").Value!;
            string version = program.GetCustomAttribute<AssemblyInformationalVersionAttribute>()!.InformationalVersion;
            string hash = version[(version.IndexOf('+') + 1)..];
            return new BuildInfo(date, hash[..Math.Min(HashLength, hash.Length)]);
        }
    }

    /// <summary>The main scene's own, until the next main scene brings another. Scenes that may have none ask <see cref="Singleton{T}.isInstantiated"/> first.</summary>
    public static new Global Instance => Latest ?? throw new InvalidOperationException("There is no Global: no main scene has begun.");

    private const string MissingTranslation = "<!-Missing Translation";

    /// <summary>The edition's settings, free to change while the program runs.</summary>
    public ProjectConfiguration settings { get => Given(field); set; } = null!;

    public LumavoProjectManager projectManager { get => Given(field); set; } = null!;
    public UserManager userManager { get => Given(field); set; } = null!;
    public PermissionsManager permissionsManager { get => Given(field); set; } = null!;
    public MobileDeviceInfo mobileDeviceInfo = new();

    public Logger adminLogger { get => Given(field); set; } = null!;

    // Only with the developer switch.
    public Node? guideLog;
    public Node? performanceGraph;

    /// <summary>Raised by every set of <see cref="IsHost"/>.</summary>
    public Action? onHostChanged;

    private bool _isHost;

    /// <summary>Whether this device hosts the current group tour.</summary>
    public bool IsHost
    {
        get => _isHost;
        set
        {
            _isHost = value;
            onHostChanged.Raise();
        }
    }

    public string GetTermTranslationOrTerm(string term) => Translate(term) ?? term;

    public string GetTermTranslationOrEmpty(string term) => Translate(term) ?? "";

    public static CultureInfo GetCultureForCurrentLanguage() => Localisation.Culture;

    /// <summary>Shows the shared popup, or queues it behind the one that is up.</summary>
    public void CreatePopup(string title, string message, Action? onClickCallback = null, Icon icon = Icon.None, bool closeOnLostFocus = false) =>
        genericPopup.Show(title, message, onClickCallback, icon, closeOnLostFocus);

    public void CreatePopup(string title, string message, PromptButton button, Icon icon = Icon.None, bool closeOnLostFocus = false) =>
        genericPopup.Show(title, message, button, icon, closeOnLostFocus);

    public void CreatePopup(string title, string message, PromptButton[] buttons, Icon icon = Icon.None, bool closeOnLostFocus = false) =>
        genericPopup.Show(title, message, buttons, icon, closeOnLostFocus);

    /// <summary>Shows the shared banner; a tap dismisses it, and so does its time, counted from when it appears.</summary>
    public void CreateNotification(
        string title, string message, Colour bgColor, Action? onDismissCallback = null,
        Icon icon = Icon.None, bool closeOnLostFocus = false, float hideAfterSeconds = 0) =>
        genericNotification.Show(title, message, bgColor, true, onDismissCallback, icon, closeOnLostFocus, hideAfterSeconds);

    public void CreateNotification(string title, string message, PromptButton button, Colour bgColor, Icon icon = Icon.None, bool closeOnLostFocus = false) =>
        genericNotification.Show(title, message, button, bgColor, false, icon, closeOnLostFocus);

    public void CreateNotification(string title, string message, PromptButton[] buttons, Colour bgColor, Icon icon = Icon.None, bool closeOnLostFocus = false) =>
        genericNotification.Show(title, message, buttons, bgColor, false, icon, closeOnLostFocus);

    /// <summary>Whether the device has any network; if not, the callback learns why.</summary>
    public static bool TestNetworkConnectivity(Action<Exception>? onFailure = null)
    {
        if (Engine.Network.Connection != Connection.None) return true;
        const string reason = "Network is not reachable";
        if (onFailure is null) Log.Warning(reason);
        else onFailure(new IOException(reason));
        return false;
    }

    /// <summary>The simulated device's AR services need no token: always ready.</summary>
    public void GetAndSetAuthToken(Action<bool>? onTokenAdded) => onTokenAdded?.Invoke(true);

    public void EnableNode(Node? target) => SetActive(target, true);

    public void DisableNode(Node? target) => SetActive(target, false);

    /// <summary>The visitor turns the device as they like.</summary>
    public void SetAllowedScreenOrientations() { }

    /// <summary>For what every main scene has: a missing part fails by its name.</summary>
    private static T Given<T>(T? part, [CallerMemberName] string name = "") where T : class =>
        part ?? throw new InvalidOperationException($"The main scene has no {name}.");

    private static string? Translate(string term)
    {
        string text = Localisation.Translate(term);
        return string.IsNullOrEmpty(text) || text.StartsWith(MissingTranslation, StringComparison.Ordinal) ? null : text;
    }

    private static void SetActive(Node? target, bool active)
    {
        if (target.Exists()) target.Active = active;
        else Logger.LogToConsole($"There is no node to switch {(active ? "on" : "off")}.");
    }
}
