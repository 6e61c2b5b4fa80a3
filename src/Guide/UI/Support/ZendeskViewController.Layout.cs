/*
 * Builds the support screen: the poll, the view with its menu, and the contact form on the same
 * canvas. With a support address the menu offers articles and questions; without one the help
 * centre fills its place. Either topics or articles is set, never both, and the other half of the
 * class checks for null before filling them.
 */
namespace Lumavo.UI.ZendeskSettings;

public sealed partial class ZendeskViewController
{
    private const float BadgeSize = 114;

    private StackedView menu = null!;

    /// <summary>What the articles are about; only on the menu.</summary>
    private TextGraphic? topics;

    /// <summary>In the menu's place where there is nobody to ask.</summary>
    private HelpCentre? articles;

    public static ZendeskViewController Build(Node ui, ProjectConfiguration settings)
    {
        // Comes before the view, because the controller's OnStarted reads the node that this
        // creates.
        ui.Child("Support Poll").Add(new ZendeskNotificationController { zendesk = ZendeskNotificationController.Client });
        var canvas = ui.Screen("Support Canvas", CanvasOrder.Support);
        var view = canvas.Child("Support");
        view.Rect.Fill();
        var controller = new ZendeskViewController { ClosesOnBack = true };
        controller.menu = view.Child("Main").Add(new StackedView { isVisible = true });
        if (SupportClient.AddressOf(settings) is null) controller.articles = HelpCentre.Build(controller.menu.Node, controller.menu, controller.Hide, ask: null);
        else controller.BuildMenu();
        controller.formView = ZendeskContactFormView.Build(canvas);
        // Added once menu is set, since Setup hooks into it.
        return view.Add(controller);
    }

    private void BuildMenu()
    {
        var column = menu.Node.ListScreen("Support.Title", Hide);
        // The caption starts empty; FollowLanguage writes the topics into it each time the view is
        // about to appear.
        topics = Entry(column, "book-open", "Support.FindAnswer", "", OpenZendeskHelpCenter).FindNode("Text")!.Get<TextGraphic>()!;
        Entry(column, "message-circle", "Support.YourQuestions", "Support.YourQuestions.Text", OpenZendeskRequests).UnreadAnswers();
    }

    /// <summary>A row on a card of its own.</summary>
    private static Node Entry(Node column, string icon, string term, string text, Action open)
    {
        var entry = column.RowCard("Card").Row(term, 42, new Padding(Rows.Inset, 42));
        var face = entry.Add(new Image { Colour = Theme.Colour("SurfaceColor") });
        entry.Disc("Badge", BadgeSize, Theme.Colour("WayColor").WithAlpha(0.12f)).Picture(icon, 60, Theme.Colour("WayColor")).Node.Rect.Pin(0.5f, 0.5f, 60, 60);
        var words = entry.Column("Words", 6);
        // The words take the spare width, which keeps the arrow at the row's far end.
        words.Add(new LayoutElement { MinimumWidth = 0, FlexibleWidth = 1 });
        words.Say("Body", term).Weight = 600;
        // BuildMenu finds the caption by this name.
        words.Say("Caption", text).Node.Name = "Text";
        var arrow = entry.Picture("chevron-right", 54, Theme.Colour("ThirdInkColor")).Node;
        // UnreadAnswers looks for this name to move the arrow behind its badge.
        arrow.Name = "Arrow";
        entry.Add(new Button { Face = face }).Click += open;
        return entry;
    }
}
