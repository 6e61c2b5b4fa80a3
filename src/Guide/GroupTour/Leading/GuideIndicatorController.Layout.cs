/*
 * Builds the guide's display and keeps its looks in step with the polled numbers. Build makes the
 * pill and the card, and Open shows one of them in place of the other. At each poll the class's
 * other half sets the sentence and colour, which ShowMark carries over to icon and card, and then
 * has ShowGuests fill the open card. Corner places both and limits their width, again whenever the
 * words, the view's size or the free corner change.
 */
using System.Globalization;
using System.Numerics;

namespace Lumavo.UI;

// A pill with one sentence. It opens to a card with a circle for each guest, the group's number, and how many are expected.
public sealed partial class GuideIndicatorController
{
    private const float Margin = 48, Gap = 36, CardWidth = 950, Mark = 84, Inset = 48;
    /// <summary>
    /// The slider ends at MostGuests, so no more guests than that can be expected. KnobReach is
    /// taken from the card's padding and given back further in, so its uses must change together.
    /// </summary>
    private const int MostGuests = 30, KnobReach = 36;

    private readonly GuestCircles circles = new();

    /// <summary>
    /// Build fills these fields, so a controller made with the constructor alone can't be used.
    /// </summary>
    private Node view = null!, pill = null!, card = null!;
    private RoundedImage indicatorButton = null!, indicatorHeader = null!;
    private RichLabel buttonText = null!, headerText = null!, cardText = null!, sliderKnobText = null!, number = null!, place = null!;
    private IconImage mark = null!;
    private Slider guestSlider = null!;
    private Corner corner = null!;

    public static GuideIndicatorController Build(Node root, MultipeerManager bus)
    {
        var made = new GuideIndicatorController(bus);
        var canvas = root.Screen("Group Canvas", CanvasOrder.Panel);
        made.view = canvas.Safe();
        // Stays hidden until FollowPersona finds a guide and the setting for group tours.
        made.view.Active = false;
        made.BuildPill();
        made.BuildCard();
        // Corner is given the pill, its words and the card, so it can be made only after both have
        // been built.
        made.corner = made.view.Add(new Corner(made.pill, made.headerText, made.card));
        // The controller sits on the canvas and not in the view, so it isn't hidden along with the
        // view that it switches. It is added last, when its fields are filled.
        return canvas.Add(made);
    }

    /// <summary>
    /// False also when the card is unfolded but the view as a whole is hidden.
    /// </summary>
    public bool IsOpen => card.ActiveInTree;

    /// <summary>Unfolds the pill, and folds it again.</summary>
    public void Open(bool open)
    {
        pill.Active = !open;
        card.Active = open;
        var shown = (open ? card : pill).Get<CanvasGroup>()!;
        // The fade has to begin at 0, as the group may still be at 1 from the last time it was
        // shown.
        shown.Alpha = 0;
        shown.FadeTo(1, 0.25f);
    }

    private void BuildPill()
    {
        // Corner.Around adds up the same 18, 42 and 24 and the Mark to 168. If one changes here,
        // it must change there, or long sentences get the wrong width.
        pill = view.Row("Guests", 24, new Padding(18, 42, 18, 18), Alignment.MiddleCentre);
        pill.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(Pieces.RoundButtonSize / 2) });
        pill.Add(new Shadow { Softness = 42, Offset = new(0, -12), Colour = Theme.Colour(ColorName.ViewForegroundColor).WithAlpha(0.14f) });
        pill.Add(new SizeFitter { Horizontal = Fit.Preferred, Vertical = Fit.Preferred });
        pill.Add(new CanvasGroup());
        pill.Add(new StaysInView());
        pill.Add(new Button { Face = pill.Get<RoundedImage>() }).Click += () => Open(true);

        var disc = pill.Sized("Mark", Mark, Mark);
        indicatorButton = disc.Add(new RoundedImage { Radii = new(Mark / 2), TakesTouches = false });
        mark = disc.Picture("users", 48, Colour.White);
        mark.Node.Rect.Pin(0.5f, 0.5f, 48, 48);
        // The label fills the same disc as the icon, so just one of them may be seen: the icon
        // gives way whenever the label has text.
        buttonText = disc.Say("Label", "");
        buttonText.Node.Rect.Fill();
        (buttonText.Align, buttonText.Weight, buttonText.Wraps) = (TextAlign.Centre, 700, false);
        headerText = pill.Say("Label", "");
        headerText.Weight = 600;
    }

    private void BuildCard()
    {
        var room = view.Child("Room");
        room.Rect.Fill();
        card = room.Card("Your group", Gap, (int)Inset);
        // The slider's knob reaches over the ends of its line, and what scrolls is cut off at its edge.
        var edge = card.Get<VerticalLayout>()!;
        // Head and Content each add KnobReach again inside. The words keep their distance from the
        // card's edge, while the edge that cuts off the scrolled content lies 36 further out on
        // either side.
        edge.Padding = edge.Padding with { Left = edge.Padding.Left - KnobReach, Right = edge.Padding.Right - KnobReach };
        card.Add(new CanvasGroup());
        card.Add(new SizeFitter { Vertical = Fit.Preferred });
        card.Active = false;

        var head = card.Row("Head", 24, new Padding(KnobReach, 0));
        var names = head.Column("Names", 6);
        // Takes the width that is left over, which pushes the fold button to the end of the row.
        names.Add(new LayoutElement { FlexibleWidth = 1 });
        number = names.Say("Title", "");
        place = names.Say("Label", "", "ThirdInkColor");
        head.RoundButton("chevron-up", () => Open(false)).Node.Name = "Button.Fold";

        var content = card.ScrollingBelow(head, "Content", 2 * Inset + Gap);
        content.Get<VerticalLayout>()!.Padding = new(KnobReach, 0);
        BuildStatus(content);
        BuildExpected(content);
        content.Child("Guests").Add(circles);
        content.Line();
        BuildStreaming(content);
    }

    private void BuildStatus(Node under)
    {
        var status = under.Row("Status", 24);
        var dot = status.Sized("Dot", 30, 30);
        // Say gives this dot the same colour as the disc on the pill.
        indicatorHeader = dot.Add(new RoundedImage { Radii = new(15), TakesTouches = false });
        cardText = status.Say("Label", "");
        cardText.Node.Add(new LayoutElement { FlexibleWidth = 1 });
    }

    private void BuildExpected(Node under)
    {
        var expected = under.Row("Expected", 24);
        var expectedGuests = expected.Say("Body", "GuideUI.ExpectedGuests");
        expectedGuests.Node.Add(new LayoutElement { FlexibleWidth = 1 });
        sliderKnobText = expected.Say("Body", "0");
        (sliderKnobText.Weight, sliderKnobText.Wraps) = (700, false);
        // The slider's value is itself the number of expected guests. Moving it opens or closes
        // nothing at once; the next poll reads it and acts.
        guestSlider = under.FineBar();
        guestSlider.Node.Name = "ExpectedGuests";
        expectedGuests.Names(guestSlider);
        (guestSlider.WholeNumbers, guestSlider.Maximum) = (true, MostGuests);
        guestSlider.Changed += _ => UpdateSliderKnobText();
        // Set quietly, since the label was already built with the matching 0.
        guestSlider.SetQuietly(0);
    }

    private static void BuildStreaming(Node under)
    {
        var streaming = under.Row("Streaming", 24);
        var name = streaming.Say("Body", "GuideUI.Streaming");
        name.Node.Add(new LayoutElement { FlexibleWidth = 1 });
        // The command goes to the other devices and doesn't run on this one, so the guide's own
        // screen stays as it is.
        var toggle = streaming.Switch(isOn: false, LivestreamModeController.SyncedSetLiveStreamMode);
        toggle.Node.Name = "Switch.Streaming";
        name.Names(toggle);
    }

    /// <summary>Light colours bear dark signs.</summary>
    private void ShowMark(Colour ground)
    {
        // Weighs the channels by how bright they look. Pure red gives 0.299 and so white signs;
        // the green of a ready group gives about 0.52 and so black ones.
        mark.Colour = buttonText.Colour = 0.299f * ground.R + 0.587f * ground.G + 0.114f * ground.B > 0.35f ? lumavoBlack : Colour.White;
        mark.Node.Active = buttonText.Text == "";
        // Copies the pill's sentence, so callers must set headerText before they call this.
        cardText.Text = headerText.Text;
        // New words may need another width, which no change of the view's size would announce.
        corner.Arrange();
    }

    private void ShowGuests()
    {
        // Decided once more, because UpdateGuestCounter writes the number of missing guests only
        // after ShowMark has run. Without this the icon would stay over the number.
        mark.Node.Active = buttonText.Text == "";
        // A folded card isn't kept up to date; once opened, it is filled at the next poll.
        if (!card.Active) return;
        var global = Global.Instance;
        number.Text = global.GetTermTranslationOrTerm("GuideUI.GroupNumber")
            .Replace("{number}", GroupName.OfThisDevice().Number.ToString(CultureInfo.InvariantCulture), StringComparison.Ordinal);
        place.SetTerm(global.contentManager.currentStation?.GetTitleOrTerm());
        circles.Show(multipeerManager.connectedPeers, global.contentManager.currentStation?.stationID ?? "", GetExpectedGuests());
    }

    /// <summary>Keeps to the upper right corner, beside or below what stands there.</summary>
    private sealed class Corner(Node pill, RichLabel words, Node card) : Component, IUiComponent
    {
        /// <summary>What the pill needs beside its words.</summary>
        private const float Around = 18 + Mark + 24 + 42;

        /// <summary>
        /// Gives the words a preferred width, so that a long sentence can't push the pill out of
        /// the view.
        /// </summary>
        private readonly LayoutElement room = words.Node.Add(new LayoutElement());
        /// <summary>
        /// The free corner as of the last Arrange, against which OnLateUpdate compares.
        /// </summary>
        private Vector2 place;

        /// <summary>On the map its buttons stand there, and how far the tour has come.</summary>
        private static Vector2 Free => AppStatus.IsInCamera
            ? new(Margin, Margin + Pieces.RoundButtonSize + Gap) : Global.Instance.mapUIController.FreeCorner;

        protected override void OnEnabled() => Arrange();

        protected override void OnRectChanged() => Arrange();

        protected override void OnLateUpdate()
        {
            // The corner moves without any change of size when the guest view goes from map to
            // camera, so it is compared in each frame. Arrange stores the new value, which ends
            // the repetition.
            if (place != Free) Arrange();
        }

        public void Arrange()
        {
            place = Free;
            // The width between the left margin and the corner. In a view 1080 wide with the
            // corner at 48 it is 984, which leaves 984 - 168 = 816 for the words.
            float width = Node.Rect.Width - Margin - place.X;
            room.PreferredWidth = MathF.Min(words.Measure(words.Text).X, width - Around);
            Place(pill, place);
            // On a phone the open card needs the whole width.
            Place(card, new(width < CardWidth ? Margin : place.X, 0));
            (card.Parent!.Rect.Top, card.Parent.Rect.Bottom) = (place.Y, Margin);
            // A view 1080 wide gets the full 950, as 984 would fit; one 900 wide gets 900 - 96 =
            // 804.
            card.Rect.SetSize(Axis.Horizontal, MathF.Min(CardWidth, Node.Rect.Width - 2 * Margin));
        }

        private static void Place(Node part, Vector2 fromCorner)
        {
            // Anchor and pivot both lie at the upper right, so the negated distance moves the part
            // left and down from there.
            part.Rect.InReadingOrder().Anchor(Vector2.One, Vector2.One);
            part.Rect.Pivot = Vector2.One;
            part.Rect.Anchored = -fromCorner;
        }
    }
}
