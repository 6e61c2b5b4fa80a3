namespace Lumavo.UI;

/// <summary>Where every tour belongs to a login, the map has nothing to show without one: so it asks for it. Guests wait for their guide instead.</summary>
public sealed class LoginFirst(LoginViewController login) : Component
{
    private static Global Global => Global.Instance;

    /// <summary>A saved login may still be on its way in.</summary>
    private static bool IsKnown => Global.hasAskedBackend || UserManager.SavedName == "";

    private static bool IsNeeded =>
        AppStatus.Instance?.appUIState == AppStatus.AppUIState.map && !Global.userManager.isLoggedIn && UserManager.CurrentPersona is not Guest && Global.databaseManager.isBlank
        && !Users.TourSharing.DeepLinkManager.IsLinkWaiting && IsKnown;

    protected override void OnUpdate()
    {
        if (!login.isVisible && IsNeeded) login.Show(true, showBackButton: false);
    }
}
