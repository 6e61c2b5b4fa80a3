/*
 * Builds the tree of a support conversation and draws its messages. Page lays out the background,
 * the head and the scrolling list; BuildHead and BuildContent fill the fields that the other half
 * of the class uses in Show, Send and Say, so the component is added to the root after both have
 * run. ShowMessages throws the old bubbles away and makes new ones whenever Show hands it
 * messages, and StaysAtEnd moves the list along when the content grows. The writing field lies
 * inside the scrolled content, below the messages.
 */
using System.Numerics;

namespace Lumavo.UI;

// What was said runs down to the field at the foot; long conversations scroll below their title.
internal sealed partial class Conversation
{
    private const int MostLetters = 4000, Margin = 48;
    /// <summary>
    /// HeadHeight is both the head's height and the list's inset at the top, so the two meet.
    /// </summary>
    private const float HeadHeight = 168, WidestColumn = 1400, FreeBesideBubble = 180;

    private static readonly TimeSpan SameBreath = TimeSpan.FromMinutes(5);

    private TextGraphic title = null!;
    private Node invitation = null!, messages = null!, notice = null!;
    private RichTextField field = null!;
    private Button send = null!;

    public static Template Page(SupportRequests requests, SupportQuestion? question) => Template.Of("Conversation", root =>
    {
        var view = new Conversation(requests) { question = question?.Id };
        root.Rect.Fill();
        root.Add(new Image { Colour = Theme.Colour(ColorName.ViewBackgroundColor) });
        var safe = root.Safe();
        view.BuildHead(safe, root.Add(new StackedView()).PopView);
        var list = safe.Child("List");
        list.Rect.Fill(0, 0, HeadHeight, 0);
        list.Add(new TouchSurface());
        list.Add(new Mask());

        var content = list.Column("Content", 0, new Padding(Margin, Margin, 36, Margin), Alignment.UpperCentre);
        // Spans the top edge, from (0, 1) to (1, 1), with the pivot on it, so that the content
        // grows downwards as its height changes.
        content.Rect.Anchor(Vector2.UnitY, Vector2.One);
        content.Rect.Pivot = new(0.5f, 1);
        content.Rect.OffsetMin = content.Rect.OffsetMax = Vector2.Zero;
        content.Add(new LayoutElement { MinimumHeight = 0 });
        content.Add(new SizeFitter { Vertical = Fit.Preferred });
        var column = content.Column("Column", 30);
        var room = column.Add(new LayoutElement { MinimumWidth = 0, PreferredWidth = WidestColumn, FlexibleWidth = 0 });
        view.BuildContent(column);
        var scroll = list.Add(new ScrollView { Content = content.Rect });
        content.Add(new StaysAtEnd(scroll));
        // Keeps the column at least as tall as the view less the padding of 36 and 48: a list 1000
        // high gives 916. Short conversations then fill the view exactly, and the field stands at
        // the foot.
        list.Add(new SizeWatch(() => room.MinimumHeight = list.Rect.Height - 36 - Margin));
        root.Add(view);
    });

    private void BuildHead(Node safe, Action back)
    {
        var head = safe.Row("Head", 0, new Padding(Margin, Margin, 24, 0), Alignment.UpperCentre);
        head.Rect.Anchor(Vector2.UnitY, Vector2.One);
        (head.Rect.Left, head.Rect.Right, head.Rect.Top, head.Rect.Bottom) = (0, 0, 0, -HeadHeight);
        var row = head.Row("Line");
        row.Add(new LayoutElement { MinimumWidth = 0, PreferredWidth = WidestColumn, FlexibleWidth = 0 });
        row.BackButton(back);
        title = row.Write("Label");
        (title.Wraps, title.Shortens) = (false, true);
        title.Node.Add(new LayoutElement { MinimumWidth = 0, FlexibleWidth = 1 });
    }

    private void BuildContent(Node column)
    {
        invitation = column.Column("Invitation", 18);
        invitation.Say("Display", "Support.Ask.Title");
        invitation.Say("Body", "Support.Ask.Text", "SecondInkColor");
        messages = column.Column("Messages", 12);
        column.Child("Room").Add(new LayoutElement { FlexibleHeight = 1 });

        var row = column.Row("Writing", 30, alignment: Alignment.LowerLeft);
        row.Add(new UIPushAway());
        field = row.Field();
        (field.MaximumLength, field.KeepsWhatIsTyped) = (MostLetters, true);
        field.Node.Get<RoundedImage>()!.Colour = Theme.Colour("SurfaceColor");
        field.Node.Add(new LayoutElement { MinimumWidth = 0, FlexibleWidth = 1 });
        field.Node.Add(new InputFieldKeyboardHelper { resizeVerticalInputField = field });
        field.ValueChanged += KeepDraft;
        // Leaving the field in another way sends nothing; the words stay as a draft.
        field.EditEnded += ended =>
        {
            if (ended.Reason == EditEnd.Done) Send();
        };
        send = row.RoundButton("arrow-up", Send);
        send.Face!.Colour = Theme.Colour(ColorName.PrimaryButtonBackgroundColor);
        send.Node.Find<IconImage>()!.Colour = Theme.Colour(ColorName.PrimaryButtonForegroundColor);
        notice = column.Say("Caption", "", nameof(ColorName.NotificationWarningColor)).SaidByItself().Node;
        notice.Active = false;
    }

    private void ShowMessages(IReadOnlyList<SupportMessage> all)
    {
        foreach (var part in messages.Children.ToArray()) part.Destroy();
        for (int i = 0; i < all.Count; i++)
        {
            Bubble(all[i]);
            // One time stands below a run from the same side. With messages at 10:00, 10:04 and
            // 10:09, the first goes on into the second, but a gap of exactly five minutes ends the
            // run, so the times stand below 10:04 and 10:09.
            bool goesOn = i + 1 < all.Count && all[i + 1].isAnswer == all[i].isAnswer && all[i + 1].moment - all[i].moment < SameBreath;
            if (goesOn) continue;
            var when = messages.Say("Caption", WrittenWhen.Say(all[i].moment));
            when.Align = all[i].isAnswer ? TextAlign.Start : TextAlign.End;
        }
    }

    /// <summary>The visitor's own words stand where a line ends.</summary>
    private void Bubble(SupportMessage message)
    {
        var row = messages.Row("Message", 0, alignment: message.isAnswer ? Alignment.UpperLeft : Alignment.UpperRight);
        // The free room comes before the visitor's words and after an answer, which pushes them to
        // opposite sides.
        if (!message.isAnswer) Free(row);
        var bubble = row.Column("Bubble", padding: new Padding(42, 30));
        bubble.Add(new LayoutElement { FlexibleWidth = 0 });
        bubble.Add(new RoundedImage
        {
            Colour = Theme.Colour(message.isAnswer ? "SurfaceColor" : nameof(ColorName.ViewForegroundColor)),
            Radii = new(Pieces.ButtonRadius), TakesTouches = false,
        });
        bubble.Write("Body", message.text, message.isAnswer ? null : nameof(ColorName.ViewBackgroundColor));
        if (!message.isAnswer) return;
        Free(row);
        // Who hears it doesn't see at which side it stands.
        bubble.Add(new ReaderElement { Text = Spoken(message) });
    }

    private static string Spoken(SupportMessage answer) => $"{Localisation.Translate("Support.Answer")}: {answer.text}";

    private static void Free(Node row) => row.Child("Free").Add(new LayoutElement { MinimumWidth = FreeBesideBubble, FlexibleWidth = 1 });

    /// <summary>Who reads the end goes on reading it when something is added.</summary>
    private sealed class StaysAtEnd(ScrollView list) : Component, IUiComponent
    {
        private const float Near = 60;

        /// <summary>
        /// Height of the content at the last change; 0 at first, so the list opens at its end.
        /// </summary>
        private float heightBefore;

        protected override void OnRectChanged()
        {
            float height = Node.Rect.Height;
            // Has to compare with the old height, since the content has already grown. In a view
            // of 1000 with content of 1500, an offset of 450 reaches 1450, which is past 1440, and
            // counts as the end; 400 doesn't. If the content then grows to 1700, the offset
            // becomes 700.
            bool wasAtEnd = list.Offset.Y + list.Node.Rect.Height > heightBefore - Near;
            heightBefore = height;
            if (wasAtEnd) list.Offset = new(0, MathF.Max(0, height - list.Node.Rect.Height));
        }
    }
}
