namespace Lumavo.UI;

/// <summary>
/// Where every tour belongs to a login, the map has nothing to show without one: so it asks for it. Guests wait for their guide instead.
/// Everywhere it asks an author again whose saved login no longer counts.
/// </summary>
public sealed class LoginFirst(LoginViewController login) : Component
{
    private bool wasRefused;

    private static Global Global => Global.Instance;

    private static bool IsOnMap => AppStatus.Instance?.appUIState == AppStatus.AppUIState.map
        && !Global.userManager.isLoggedIn && !Users.TourSharing.DeepLinkManager.IsLinkWaiting;

    private static bool IsNeeded => Global.settings.requireLogin && UserManager.CurrentPersona is not Guest && Global.databaseManager.isBlank && Global.KnowsVisitor;

    protected override void OnEnabled() => Global.userManager.OnSavedLoginRefused += Remember;
    protected override void OnDisabled() => Global.userManager.OnSavedLoginRefused -= Remember;

    protected override void OnUpdate()
    {
        // Who is in again needn't hear of it.
        wasRefused &= !Global.userManager.isLoggedIn;
        if (!IsOnMap) return;
        if (!login.isVisible && (IsNeeded || wasRefused)) login.Show(true, showBackButton: !IsNeeded);
        if (!wasRefused) return;
        wasRefused = false;
        // Whoever goes back instead of logging in is a visitor: what they made with an author's tools would be nobody's.
        if (UserManager.CurrentPersona is Creator or Guide) UserManager.CurrentPersona = new Traveller();
        Global.CreatePopup("Login.Again.Title", "Login.Again.Message", new PromptButton("Button.Okay"));
    }

    private void Remember() => wasRefused = true;
}
