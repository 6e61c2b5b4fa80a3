/*
 * Lays out the lobby of a shared tour and switches between its two views: the first offers to
 * open, join or go alone, the second shows who is here, with one text for the guide and another
 * for guests. Build creates everything, ties the buttons to the lobby's methods and registers a
 * MultiUserViewController, through which FlutterManager shows and closes the lobby. ShowGroup then
 * decides what is visible.
 */
namespace Lumavo.General;

public sealed partial class VarduMultiUser
{
    private const string Ink = nameof(ColorName.OnboardingForegroundColor);
    private const float Width = 984, Margin = 60;

    /// <summary>
    /// Filled in by Build, so nothing may use them before it has run.
    /// </summary>
    private CanvasGroup root = null!;
    private Node primaryView = null!, secondaryView = null!, secondaryHostSubView = null!, secondaryGuestSubView = null!;
    private LobbySeats guestCount = null!;
    private TextGraphic guests = null!;

    public static void Build(Node ui, Global global)
    {
        var canvas = ui.Screen("Lobby Canvas", CanvasOrder.Views);
        var view = canvas.Child("Lobby");
        view.Rect.Fill();
        var dark = Theme.Colour(ColorName.OnboardingBackgroundColor);
        view.Add(new Image());
        view.Add(new Gradient { From = dark.WithAlpha(0.1f), Between = [dark.WithAlpha(0.45f), dark.WithAlpha(0.9f)], To = dark.WithAlpha(0.97f) });

        var safe = view.Safe();
        // Sends a message rather than calling the lobby, so closing here concerns the camera view
        // as a whole.
        var close = safe.RoundButton("x", Messages.Get<CloseARMsg>().Send);
        close.Node.Rect.InReadingOrder().Pin(0, 1, Pieces.RoundButtonSize, Pieces.RoundButtonSize, Margin, -Margin);

        var foot = safe.Column("Foot", 0);
        foot.Rect.Pin(0.5f, 0, Width, 100, 0, Margin);
        foot.Add(new SizeFitter { Vertical = Fit.Preferred });
        foot.Add(new UIPushAway());
        // Created before the buttons, since they take its methods as their actions.
        var lobby = ui.Add(new VarduMultiUser { root = foot.Add(new CanvasGroup()) });

        var first = lobby.primaryView = foot.Column("Primary", 30);
        first.Words("Display", "Vardu.Together");
        first.Words("Body", "Vardu.Together.Text");
        first.Gap();
        var host = first.PrimaryButton("Vardu.OpenTour", lobby.CreateLobby, "users");
        first.SecondaryButton("Vardu.Join", lobby.JoinTour);
        first.QuietButton("Vardu.Alone", lobby.JoinTourOffline, Ink);

        var second = lobby.secondaryView = foot.Column("Secondary", 30);
        lobby.guestCount = LobbySeats.Build(second);
        lobby.guests = second.Words("Title", "Vardu.PeopleHere");
        var leading = lobby.secondaryHostSubView = second.Column("Host", 30);
        leading.Words("Body", "Vardu.BeforeStart");
        leading.Gap();
        leading.PrimaryButton("Vardu.Start", lobby.StartTour, "play");
        var joining = lobby.secondaryGuestSubView = second.Column("Guest", 30);
        joining.Words("Body", "Vardu.WaitForGuide");

        // Comes last because it needs the host button and the connecting panel. Until it is set,
        // IsShared is false and visitors go to stations alone. It sits on the view, whose active
        // state is what HoldsEntry reports.
        global.multiUserViewController = view.Add(new MultiUserViewController(host.Node, BuildConnecting(canvas, lobby.JoinTourOffline), lobby.LeaveGroup));
    }

    /// <summary>Lies on the plain ground that is there until the camera is open.</summary>
    private static Node BuildConnecting(Node canvas, Action goAlone)
    {
        // Hangs on the canvas beside the lobby view, not inside it, so it can be seen while that
        // view is still inactive.
        var panel = canvas.Child("Connecting");
        panel.Rect.Fill();
        panel.Add(new Image { Colour = Theme.Colour(ColorName.OnboardingBackgroundColor) });
        var words = panel.Safe().Column("Words", 36, alignment: Alignment.MiddleCentre);
        words.Rect.Pin(0.5f, 0.5f, Width, 100);
        words.Add(new SizeFitter { Vertical = Fit.Preferred });
        words.Picture("users", 132, Theme.Colour(Ink));
        words.Words("Title", "Vardu.Connecting").SaidByItself();
        // The same way out as in the first view, so nobody has to wait for the connection.
        words.QuietButton("Vardu.Alone", goAlone, Ink);
        // Hidden until ShowConnecting turns it on.
        panel.Active = false;
        return panel;
    }

    private void ShowFirst() => ShowGroup(false);

    private void ShowGroup() => ShowGroup(true);

    private void ShowGroup(bool show)
    {
        // Either view starts with the visitor not yet set out.
        hasSetOut = false;
        (primaryView.Active, secondaryView.Active) = (!show, show);
        (secondaryHostSubView.Active, secondaryGuestSubView.Active) = (show && Global.IsHost, show && !Global.IsHost);
        // Refreshes the count with each switch, which also replaces the term given in Build.
        CountGuests();
    }

    private void CountGuests()
    {
        guestCount.Show(Guests);
        // One person gets the singular term; zero, two or more get the plural.
        guests.SetTerm(Guests == 1 ? "Vardu.PersonHere" : "Vardu.PeopleHere");
    }
}
