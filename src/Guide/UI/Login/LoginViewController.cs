namespace Lumavo.UI;

/// <summary>Lets guides and authors in. A login counts once the tour that belongs to it is there.</summary>
public sealed partial class LoginViewController : AbstractViewController
{
    private const float GuestModeButtonCooldownTime = 1, DatabasePatience = 15;

    private readonly HiddenTaps signTaps = new();

    private Node? _nextView;
    private double timeSinceLastGuestModeButtonClick = double.NegativeInfinity;

    private static Global Global => Global.Instance;

    protected override void Setup()
    {
        base.Setup();
        guestModeButton.Active = Global.settings.useMultipeerGuideSync;
        OnViewWillBecomeVisible += Prepare;
        OnViewDidBecomeVisible += TakeKeyboard;
        OnViewDidBecomeInvisible += () => _nextView = null;
    }

    protected override void OnEnabled()
    {
        Device.KeyboardHeightChanged += OnKeyboardHeightChanged;
        form.Anchored = default;
    }

    protected override void OnDisabled() => Device.KeyboardHeightChanged -= OnKeyboardHeightChanged;

    /// <summary>The way back is there only for whoever came from somewhere.</summary>
    public void Show(bool show, bool showBackButton)
    {
        ClosesOnBack = showBackButton;
        Show(show, () => backButton.Active = show && showBackButton);
    }

    public void ShowLoginViewWithBackButton() => Show(true, showBackButton: true);

    /// <summary>For the maker's sign in the settings: the third of three quick taps opens the view in their place.</summary>
    public void ShowLoginViewFromLumavoButton()
    {
        if (!signTaps.Count()) return;
        OnViewDidBecomeVisible += TakePlaceOfSettings;
        Show(true, showBackButton: true);
    }

    /// <summary>Opens a view, after a login where the edition asks for one.</summary>
    public void LoginAndShowView(Node view)
    {
        _nextView = view;
        if (Global.settings.requireLogin && !Global.userManager.isLoggedIn)
        {
            Show(true, showBackButton: true);
            return;
        }
        ShowNextView();
        Show(false, showBackButton: true);
    }

    /// <summary>Once; a later login leads nowhere.</summary>
    public void ShowNextView()
    {
        var view = _nextView.OrNull();
        _nextView = null;
        if (view?.Get<TimebaseManager>() is { } editor) editor.Show(true);
        else if (view?.Get<CanvasGroup>() is { } group) SceneNodeHelpers.SetCanvasGroupVisibleInteractable(group, true, fade: false);
    }

    public async void OnLoginButton()
    {
        string userName = usernameInputField.Text.ToLowerInvariant().Trim(), password = passwordInputField.Text;
        if (userName.Length == 0 || password.Length == 0)
        {
            foreach (var field in (RichTextField[])[usernameInputField, passwordInputField])
                field.Node.Get<LoginInputFieldController>()!.InputFieldValueChanged(field.Text);
            (userName.Length == 0 ? usernameInputField : passwordInputField).PointOut("Login.Missing");
            return;
        }
        SetInteractable(false);
        await TakeTurn(userName, password);
        if (this.Exists()) SetInteractable(true);
    }

    public void OnPasswordFieldDone(string text, EditEnd reason)
    {
        if (reason == EditEnd.Done) OnLoginButton();
    }

    /// <summary>Hands the device to a guest of a group tour, who needs no server, unless somebody is logging in.</summary>
    public void OnGuestModeButton()
    {
        if (!loginButton.Interactable || Clock.Time <= timeSinceLastGuestModeButtonClick + GuestModeButtonCooldownTime) return;
        timeSinceLastGuestModeButtonClick = Clock.Time;
        UserManager.CurrentPersona = new Guest();
        Logout();
        Show(false, showBackButton: true);
    }

    /// <summary>Takes the login's tour off the device and goes on without a name.</summary>
    public async void Logout()
    {
        // At once: this view may already be on its way, and would offer the old password to whoever comes next.
        UserManager.ForgetLogin();
        bool isLast = await Global.firebaseHandler.KeepsTurn(Global.databaseManager.DeleteCurrentDatabase(reload: true));
        // Where nobody enters without a login, there is no tour for everybody.
        if (Global.settings.requireLogin) Global.databaseAsset = null;
        if (!isLast) return;
        Global.userManager.Logout(signInAgainAnonymously: false).Forget();
        // As at the start: some editions have a login that all visitors share.
        await Global.firebaseHandler.SignIn(tryWithSavedCredentials: false);
    }

    /// <summary>Lifts the form until its button stands above the keyboard.</summary>
    public void OnKeyboardHeightChanged(float keyboardHeight) => form.LiftAbove(keyboardHeight, loginButton.Node);

    private void Prepare()
    {
        // An author types their own name where all visitors share a login.
        bool isOwn = !UserManager.IsVisitors(UserManager.SavedName);
        usernameInputField.SetQuietly(isOwn ? UserManager.SavedName.ToLowerInvariant() : "");
        passwordInputField.SetQuietly(isOwn ? UserManager.GetAndDecryptPassword() : "");
        SetInteractable(true);
    }

    /// <summary>Letters steer the device until a field takes them. Whoever listens to the screen chooses a field by ear.</summary>
    private void TakeKeyboard()
    {
        if (!ScreenReader.IsActive) usernameInputField.BeginEdit();
    }

    /// <summary>Whoever doesn't want to wait goes back, and the next one may come before the answer. Then it is for nobody.</summary>
    private async Task TakeTurn(string userName, string password)
    {
        Global.userManager.Logout(signInAgainAnonymously: false).Forget();
        var entering = LogIn(userName, password);
        if (!await Global.firebaseHandler.KeepsTurn(entering) || !this.Exists()) return;
        if (await entering is { } problem) Refuse(problem);
        else Enter();
        if (!Global.userManager.isLoggedIn) await LetInAgain();
    }

    /// <summary>Answers what went wrong, or nothing once the login's own tour has come.</summary>
    private static async Task<string?> LogIn(string userName, string password)
    {
        var database = Global.databaseManager;
        var arrival = new TaskCompletionSource();
        database.OnDatabaseChanged += Look;
        try
        {
            var answer = await Global.userManager.LoginWithUserAndPassword(userName, password);
            if (!answer.IsSuccess) return $"login failed ({answer.Message})";
            Look();
            await Task.WhenAny(arrival.Task, Clock.Delay(DatabasePatience));
            return arrival.Task.IsCompleted ? null : "login failed";
        }
        finally
        {
            database.OnDatabaseChanged -= Look;
        }

        void Look()
        {
            if (database.BelongsToLogin(userName)) arrival.TrySetResult();
        }
    }

    /// <summary>Whoever was here before the attempt: an author with the saved login, or else a visitor, whom the server may keep waiting.</summary>
    private static async Task LetInAgain()
    {
        if (UserManager.GetAndDecryptPassword() != "") await Global.firebaseHandler.SignIn(tryWithSavedCredentials: true);
        else Global.firebaseHandler.LetVisitorInAgain().Forget();
    }

    private void Enter()
    {
        ShowNextView();
        Show(false, showBackButton: true);
        if (Global.arCalibrationManager.IsAREnabled) Messages.Get<CloseARMsg>().Send();
    }

    private static void Refuse(string problem)
    {
        Logger.LogToUI(Logger.LogType.Logic, problem);
        Global.CreatePopup("Popup.LoginFailed.Title", "Popup.LoginFailed.Message", new PromptButton("Button.Okay"), Icon.Warning);
    }

    private void TakePlaceOfSettings()
    {
        OnViewDidBecomeVisible -= TakePlaceOfSettings;
        OnViewWillBecomeInvisible += GivePlaceBack;
        Global.settingsViewController.Hide();
    }

    private void GivePlaceBack()
    {
        OnViewWillBecomeInvisible -= GivePlaceBack;
        Global.settingsViewController.Show();
    }

    private void SetInteractable(bool interactable) =>
        loginButton.Interactable = usernameInputField.Interactable = passwordInputField.Interactable = interactable;
}
