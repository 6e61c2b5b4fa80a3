/*
 * Lists the questions of whoever holds the device, with their latest words, and opens the one that
 * is tapped. OnEnabled follows the Changed event, asks the desk for news and shows what is already
 * known; each change then makes the whole list anew through Show and Add. The order and the unread
 * counts come from SupportRequests.
 */
namespace Lumavo.UI;

/// <summary>All questions that were asked here, the liveliest first.</summary>
internal sealed class QuestionList(SupportRequests requests, Node list, Action<SupportQuestion> open) : Component
{
    public static Template Page(SupportRequests requests, Action ask, Action<SupportQuestion> open) => Template.Of("Questions", root =>
    {
        var column = root.ListScreen("Support.YourQuestions", root.Add(new StackedView()).PopView);
        var list = column.Column("List");
        column.PrimaryButton("Support.Ask", ask, "message-circle");
        root.Add(new QuestionList(requests, list, open));
    });

    protected override void OnEnabled()
    {
        // Comes before Refresh, which may raise Changed before it first waits, when another
        // login's questions are forgotten.
        requests.Changed += Show;
        requests.Refresh().Forget();
        Show();
    }

    protected override void OnDisabled() => requests.Changed -= Show;

    private void Show()
    {
        foreach (var part in list.Children.ToArray()) part.Destroy();
        if (requests.Questions.Count == 0)
        {
            // Without stored ids there is nothing to wait for; with them, the list says it waits
            // until the desk has answered once.
            list.Say("Body", requests.IsKnown || SupportQuestions.Ids.Length == 0 ? "Support.NoQuestions" : "Support.Waiting", "SecondInkColor");
            return;
        }
        var rows = list.RowCard("Rows");
        foreach (var question in requests.Questions) Add(rows, question);
    }

    private void Add(Node rows, SupportQuestion question)
    {
        // A question is made from a group of messages, so there is at least one, and the last is
        // the newest.
        var last = question.Messages[^1];
        var row = rows.Row("Question", 36, new Padding(Rows.Inset, 36));
        var face = row.Add(new Image { Colour = Theme.Colour("SurfaceColor") });
        var words = row.Column("Words", 6);
        words.Add(new LayoutElement { MinimumWidth = 0, FlexibleWidth = 1 });
        var title = words.Write("Body", question.Title);
        var latest = words.Write("Caption", $"{WrittenWhen.Say(last.moment)} · {last.text.ReplaceLineEndings(" ")}");
        (title.Weight, title.Wraps, title.Shortens, latest.Wraps, latest.Shortens) = (question.Unread > 0 ? 700 : 500, false, true, false, true);
        if (question.Unread > 0)
        {
            var dot = row.Sized("New", 30, 30);
            dot.Add(new RoundedImage { Colour = Theme.Colour("AccentColor"), Radii = new(15), TakesTouches = false });
            dot.Called("Support.New");
        }
        row.Picture("chevron-right", 54, Theme.Colour("ThirdInkColor"));
        row.Add(new Button { Face = face }).Click += () => open(question);
    }
}
