namespace Lumavo.Users.TourSharing;

/// <summary>Offers the address under which others get the tour that is walked or written here.</summary>
public sealed class TourShareURL : Component
{
    private TextGraphic title = null!, tourShareURLField = null!;
    private Node card = null!;
    private bool successfullyRetrievedShareCode;
    private int looks;

    private static Global Global => Global.Instance;

    /// <summary>Codes lead nowhere but to the server that gave them.</summary>
    private static string? Portal => ContentServer.AccountsOrigin is null ? null : SettingAddress.Resolve(Global.settings.tourShareURL);

    /// <summary>The card stays away until there is a link.</summary>
    public static void Build(Node column)
    {
        var share = column.Child("Share").Add(new TourShareURL());
        share.Node.Add(new VerticalLayout { ExpandsWidth = true });
        share.card = share.Node.RowCard("Card");
        share.card.Active = false;
        var inside = share.card.Column("Inside", 30, new Padding(Rows.Inset, Rows.Inset, 42, Rows.Inset));
        var words = inside.Column("Words", 6);
        share.title = words.Say("Title", "Share.Title.Own");
        words.Say("Label", "Share.Text", "ThirdInkColor").Weight = 400;

        var row = inside.Row("Link", 30);
        var ground = row.Child("Ground");
        ground.Add(new RoundedImage { Colour = Theme.Colour("QuietFillColor"), Radii = new(Pieces.ButtonRadius) });
        ground.Add(new Mask { Radii = new(Pieces.ButtonRadius) });
        ground.Add(new LayoutElement { MinimumWidth = 0, PreferredWidth = 0, FlexibleWidth = 1, PreferredHeight = Pieces.ButtonHeight });
        share.tourShareURLField = ground.Write("Body");
        share.tourShareURLField.Wraps = false;
        share.tourShareURLField.Node.Rect.InReadingOrder().Fill(Rows.Inset, Rows.Inset / 2, 0, 0);
        var copy = row.PrimaryButton("Button.Copy", share.CopyURL, "copy").Node;
        copy.Get<LayoutElement>()!.MinimumWidth = 330;
        copy.Find<TextGraphic>()!.Wraps = false;
    }

    public void CopyURL()
    {
        Clipboard.Text = tourShareURLField.Text;
        Global.infoOverlay.ShowTerm("Toast.LinkCopied", Icon.Checkmark);
    }

    protected override void OnStarted()
    {
        Global.settingsViewController.OnViewWillBecomeVisible += OnViewWillBecomeVisible;
        Global.userManager.OnUserLogin += LookAgain;
        Global.userManager.OnUserLogout += ForgetLink;
        Global.databaseManager.OnDatabaseChanged += LookAgain;
    }

    private void OnViewWillBecomeVisible()
    {
        if (!successfullyRetrievedShareCode && Global.firebaseHandler.isFirebaseLoggedIn) Look().Forget();
    }

    private void LookAgain()
    {
        ForgetLink();
        OnViewWillBecomeVisible();
    }

    private void ForgetLink()
    {
        if (UserManager.CurrentLogin is null) UserCodeShareHandler.ForgetCode();
        successfullyRetrievedShareCode = card.Active = false;
    }

    private async Task Look()
    {
        if (Portal is not { } portal) return;
        int look = ++looks;
        string owner = Global.databaseManager.LastLogin;
        bool isOwn = UserManager.CurrentLogin is { } login && (owner.Length == 0 || owner == login);
        var found = isOwn ? await FindOwn() : owner.Length > 0 ? await UserCodeShareHandler.GetUserCodeForLogin(owner) : new(Results.NotFound);
        if (!this.Exists() || look != looks || found.results != Results.Success) return;
        title.SetTerm(isOwn ? "Share.Title.Own" : "Share.Title.Other");
        tourShareURLField.Text = $"{portal}?{found.code}";
        successfullyRetrievedShareCode = card.Active = true;
    }

    /// <summary>Made when it is needed first; without an answer the last one known will do.</summary>
    private static async Task<UserCode> FindOwn()
    {
        var found = await UserCodeShareHandler.GetUserCodeForCurrentUser();
        if (found.results == Results.NotFound) return await UserCodeShareHandler.GenerateNewUserCode();
        return found.results == Results.Failure && UserCodeShareHandler.CurrentUserCode is { } known ? new(Results.Success, known) : found;
    }
}
