using Lumavo.Scripts.UI.Zendesk;
using Lumavo.UI.Widgets;

namespace Lumavo.UI.ZendeskSettings;

public sealed partial class ZendeskViewController
{
    private const float BadgeSize = 114;

    private StackedView menu = null!;
    private TextGraphic topics = null!;
    private Node questions = null!;

    public static ZendeskViewController Build(Node ui)
    {
        ui.Child("Support Poll").Add(new ZendeskNotificationController { zendesk = ZendeskNotificationController.Client });
        var canvas = ui.Screen("Support Canvas", CanvasOrder.Support);
        var view = canvas.Child("Support");
        view.Rect.Fill();
        var controller = new ZendeskViewController { ClosesOnBack = true };
        controller.menu = view.Child("Main").Add(new StackedView { isVisible = true });
        var column = controller.menu.Node.ListScreen("Support.Title", controller.Hide);
        controller.topics = Entry(column, "book-open", "Support.FindAnswer", "", controller.OpenZendeskHelpCenter).FindNode("Text")!.Get<TextGraphic>()!;
        controller.questions = Entry(column, "message-circle", "Support.YourQuestions", "Support.YourQuestions.Text", controller.OpenZendeskRequests);
        controller.questions.Children[0].UnreadAnswers();
        controller.formView = ZendeskContactFormView.Build(canvas);
        return view.Add(controller);
    }

    /// <summary>A card of its own.</summary>
    private static Node Entry(Node column, string icon, string term, string text, Action open)
    {
        var card = column.RowCard("Card");
        var entry = card.Row(term, 42, new Padding(Rows.Inset, 42));
        var face = entry.Add(new Image { Colour = Theme.Colour("SurfaceColor") });
        var badge = entry.Sized("Badge", BadgeSize, BadgeSize);
        badge.Add(new RoundedImage { Colour = Theme.Colour("WayColor").WithAlpha(0.12f), Radii = new(BadgeSize / 2), TakesTouches = false });
        badge.Picture(icon, 60, Theme.Colour("WayColor")).Node.Rect.Pin(0.5f, 0.5f, 60, 60);
        var words = entry.Column("Words", 6);
        words.Add(new LayoutElement { MinimumWidth = 0, FlexibleWidth = 1 });
        words.Say("Body", term).Weight = 600;
        words.Say("Caption", text).Node.Name = "Text";
        var arrow = entry.Picture("chevron-right", 54, Theme.Colour("ThirdInkColor")).Node;
        arrow.Name = "Arrow";
        arrow.Add(new TurnsWithReading());
        entry.Add(new Button { Face = face }).Click += open;
        return card;
    }

    /// <summary>Without a server there is nobody to ask, but still something to read.</summary>
    private void ShowEntries()
    {
        SwitchLanguage(Localisation.CurrentLanguage);
        topics.Text = string.Join(" · ", HelpArticles.Load(zendeskMain.Locale).Select(static topic => topic.name));
        questions.Active = CanAsk;
    }
}
