namespace Lumavo.Users;

/// <summary>Knows who holds the device: their persona, and the account they are signed in to.</summary>
public sealed partial class UserManager : Component
{
    private const string PersonaKeyPrefix = "Persona-";

    private static Persona.Persona? _currentPersona;

    public bool isLoggedIn;
    public UserPreferences? currentUserPrefs;

    /// <summary>While set, nobody picks a station or scene from the database.</summary>
    public bool isResettingDatabase;

    public event Action? OnUserLogin;
    public event Action? OnUserLogout;

    /// <summary>The server no longer takes the login that was saved here.</summary>
    internal event Action? OnSavedLoginRefused;
    public static event Action<Persona.Persona>? OnPersonaChanged;

    static UserManager() => Host.OnReset(() =>
    {
        _currentPersona = null;
        OnPersonaChanged = null;
    });

    /// <summary>Begins as the edition's flow asks, without an event. Every other object set counts as a change.</summary>
    public static Persona.Persona CurrentPersona
    {
        get
        {
            if (_currentPersona is not null) return _currentPersona;
            if (!Global.isInstantiated) return new NullPersona();
            _currentPersona = Global.Instance.settings.IsSelfGuided ? new Traveller() : new Guest();
            Logger.LogToUI(Logger.LogType.Logic, $"Initialized as {StoredPersona.NameOf(_currentPersona)} persona");
            return _currentPersona;
        }
        set
        {
            if (value == _currentPersona) return;
            _currentPersona = value;
            Logger.LogToUI(Logger.LogType.Logic, $"Set Persona to {StoredPersona.NameOf(value)}");
            OnPersonaChanged.Raise(value);
        }
    }

    /// <summary>The e-mail address of the signed-in user; none while nobody is.</summary>
    public static string? CurrentLogin =>
        Global.isInstantiated && Global.Instance.userManager is { isLoggedIn: true, currentUserPrefs: { } preferences } ? preferences.userEmail : null;

    /// <summary>The same, unless it is the login that all visitors of the edition share: they have never heard of it.</summary>
    internal static string? CurrentAuthor => CurrentLogin is { } login && !IsVisitors(login) ? login : null;

    /// <summary>Whether the signed-in user may see this content path beside their own.</summary>
    public bool CurrentUserHasPermissionForPath(string assetPath) =>
        currentUserPrefs?.allowedContentPaths.Exists(path => assetPath.StartsWith(path, StringComparison.Ordinal)) ?? false;

    protected override void OnCreated() => OnPersonaChanged += RememberPersona;
    protected override void OnDestroyed() => OnPersonaChanged -= RememberPersona;

    private void RememberPersona(Persona.Persona persona)
    {
        if (!isLoggedIn || currentUserPrefs is null) return;
        Preferences.Set(PersonaKeyPrefix + currentUserPrefs.userEmail, StoredPersona.NameOf(persona));
        Preferences.Save();
    }
}
