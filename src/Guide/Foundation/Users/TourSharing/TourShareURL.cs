/*
 * Shows a card with the link to the current tour, which may be the author's own or somebody
 * else's. Build lays the card out hidden. Opening the settings, a login or a changed database
 * leads to Look, which asks the server for the code and fills the card; a logout only hides it.
 * Looks pass through a turnstile, and once one has found a link, later ones end at once until
 * ForgetLink clears the flag.
 */
namespace Lumavo.Users.TourSharing;

/// <summary>Offers the address under which others get the tour that is walked or written here.</summary>
public sealed class TourShareURL : Component
{
    /// <summary>One at a time: a new code takes the place of the one before.</summary>
    private readonly Turnstile looks = new();

    private const float LeastButton = 330, Gap = 30;

    private TextGraphic title = null!, text = null!, tourShareURLField = null!;
    private Node card = null!, link = null!, copy = null!;
    /// <summary>
    /// True while the card holds a link that fits the present login and tour.
    /// </summary>
    private bool successfullyRetrievedShareCode;

    private static Global Global => Global.Instance;

    /// <summary>The card stays away until there is a link, or an author knows what it takes.</summary>
    public static void Build(Node column)
    {
        var share = column.Child("Share").Add(new TourShareURL());
        share.Node.Add(new VerticalLayout { ExpandsWidth = true });
        share.card = share.Node.RowCard("Card");
        share.card.Active = false;
        var inside = share.card.Column("Inside", 30, new Padding(Rows.Inset, Rows.Inset, 42, Rows.Inset));
        var words = inside.Column("Words", 6);
        share.title = words.Say("Title", "Share.Title.Own");
        share.text = words.Say("Label", "", "ThirdInkColor");
        share.text.Weight = 400;

        var row = share.link = inside.Row("Link", Gap);
        row.Get<HorizontalLayout>()!.Wraps = true;
        var ground = row.Child("Ground");
        ground.Add(new RoundedImage { Colour = Theme.Colour("QuietFillColor"), Radii = new(Pieces.ButtonRadius) });
        ground.Add(new Mask { Radii = new(Pieces.ButtonRadius) });
        ground.Add(new LayoutElement { MinimumWidth = 0, PreferredWidth = 0, FlexibleWidth = 1, PreferredHeight = Pieces.ButtonHeight });
        share.tourShareURLField = ground.Write("Body");
        (share.tourShareURLField.Wraps, share.tourShareURLField.Shortens) = (false, true);
        share.tourShareURLField.Node.Rect.InReadingOrder().Fill(Rows.Inset, Rows.Inset / 2, 0, 0);
        share.copy = row.PrimaryButton("Button.Copy", share.CopyURL, "copy").Node;
        share.copy.Find<TextGraphic>()!.Wraps = false;
        // The arrangement depends on the width of the row and on the measured text, so both
        // watches get ArrangeLink, and Look calls it after setting a new address.
        row.Add(new SizeWatch(share.ArrangeLink));
        row.Add(new LetterWatch(_ => share.ArrangeLink()));
    }

    /// <summary>The button stands beside the link, or below it where the link needs the whole width.</summary>
    private void ArrangeLink()
    {
        // The 1.5 insets are the space that Fill leaves at the two ends of the text.
        float width = link.Rect.Width, wanted = tourShareURLField.Measure(tourShareURLField.Text).X + 1.5f * Rows.Inset;
        // In a row 800 wide, 440 remain for the link (800 - 30 - 330): one that wants 440 stays
        // beside the button, one that wants 441 gets its own line.
        bool isBeside = wanted + Gap + LeastButton <= width;
        // Beside the button the link asks for nothing and grows into what is left; at full width
        // it makes the wrapping row put the button below.
        tourShareURLField.Node.Parent!.Get<LayoutElement>()!.PreferredWidth = isBeside ? 0 : width;
        var button = copy.Get<LayoutElement>()!;
        button.MinimumWidth = button.PreferredWidth = isBeside ? LeastButton : width;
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
        if (Global.firebaseHandler.isFirebaseLoggedIn) looks.Run(Look).Forget();
    }

    private void LookAgain()
    {
        // Has to come first: with the flag still set, Look would return without asking.
        ForgetLink();
        OnViewWillBecomeVisible();
    }

    private void ForgetLink()
    {
        // The known code outlives a mere change of tour, because FindOwn falls back on it when the
        // server fails. It goes only when nobody is logged in.
        if (UserManager.CurrentLogin is null) UserCodeShareHandler.ForgetCode();
        successfullyRetrievedShareCode = card.Active = false;
    }

    private async Task Look()
    {
        if (successfullyRetrievedShareCode || !this.Exists() || SharedTour.Portal is not { } portal) return;
        // Owner and login are noted before the first await, so that an answer which arrives after
        // either has changed can be dropped.
        string owner = Global.databaseManager.LastLogin;
        string? login = UserManager.CurrentAuthor;
        // A tour without an owner counts as the author's own. With neither author nor owner the
        // result is NotFound, and the card stays hidden.
        bool isOwn = login is not null && (owner.Length == 0 || owner == login);
        // Only one's own tour is looked for; for another's, Success simply lets the search for the
        // code go ahead.
        var tour = isOwn ? await Global.firebaseHandler.LookForTour(login) : Results.Success;
        var found = tour != Results.Success ? new(tour)
            : isOwn ? await FindOwn()
            : owner.Length > 0 ? await UserCodeShareHandler.GetUserCodeForLogin(owner)
            : new(Results.NotFound);
        // Whoever has come meanwhile, and whatever tour, has a look of its own.
        if (!this.Exists() || login != UserManager.CurrentAuthor || owner != Global.databaseManager.LastLogin) return;

        successfullyRetrievedShareCode = link.Active = found.results == Results.Success;
        // An author whose tour isn't on the server sees the card without the link row, with the
        // text to send it first. After other failures the card stays hidden.
        card.Active = successfullyRetrievedShareCode || tour == Results.NotFound;
        title.SetTerm(isOwn ? "Share.Title.Own" : "Share.Title.Other");
        text.SetTerm(successfullyRetrievedShareCode ? "Share.Text" : "Share.SendFirst");
        // SharedTour.Read accepts this form, since what stands before the question mark equals the
        // portal.
        tourShareURLField.Text = $"{portal}?{found.code}";
        ArrangeLink();
    }

    /// <summary>Made when it is needed first; without an answer the last one known will do.</summary>
    private static async Task<UserCode> FindOwn()
    {
        var found = await UserCodeShareHandler.GetUserCodeForCurrentUser();
        if (found.results == Results.NotFound) return await UserCodeShareHandler.GenerateNewUserCode();
        // Only a failure falls back on the known code; NotFound has already led to a new one
        // above.
        return found.results == Results.Failure && UserCodeShareHandler.CurrentUserCode is { } known ? new(Results.Success, known) : found;
    }
}
