/*
 * Checks the screen reader: which elements it offers and in what order, what it says for them, and
 * how swipes and taps move the focus or press. Elements are built on a canvas,
 * ScreenReader.IsActive is switched on, and the tests then look at the spoken texts, the focus or
 * the list called read, where presses, focus changes and speech are noted in turn. The reader, the
 * speech and the fingers are reached through static members, so subscriptions are made on shared
 * objects rather than on something a test creates.
 */
using System.Numerics;

namespace Lumavo.Engine.Tests.Ui;

public sealed class ScreenReaderTests : UiTest
{
    private readonly List<string> read = [];

    /// <summary>
    /// Builds a button 400 wide and 100 high at the left edge whose press is noted in the list, so
    /// a test can tell being focused ("first") from being pressed ("first pressed").
    /// </summary>
    private ReaderElement Element(Node parent, string text, float y)
    {
        var node = Surface(parent, text, 0, y, 400, 100);
        node.Add(new Button()).Click += () => read.Add(text + " pressed");
        return node.Add(new ReaderElement { Text = text });
    }

    [Fact]
    public void Swipes_walk_through_the_elements_and_a_double_tap_presses_one()
    {
        var first = Element(CanvasNode, "first", 800);
        var panel = CanvasNode.Child("panel");
        panel.Rect.Fill();
        var group = panel.Add(new ReaderGroup());
        Element(panel, "second", 600);
        Element(CanvasNode, "third", 400);
        ScreenReader.FocusChanged += element => read.Add(element!.Text);
        // With the reader off, selecting raises no focus change and a single tap presses the
        // button directly, which is why only the press is noted.
        first.Select();
        Tap(50, 850);
        Assert.Equal(["first pressed"], read);
        read.Clear();

        ScreenReader.IsActive = true;
        Tap(50, 850);
        // The pause keeps the tap that sets the focus from joining with a later touch into a
        // double tap.
        Host.Run(0.5);
        Drag(new(100, 100), new(300, 100), 0.1f);
        // Switching the group off takes "second" out of the walk: the swipe back reaches "first",
        // and the next one forward goes straight to "third".
        group.Enabled = false;
        Drag(new(300, 100), new(100, 100), 0.1f);
        Drag(new(100, 100), new(300, 100), 0.1f);
        Host.Run(0.5);
        // The two taps land beside the elements. A double tap presses whatever has the focus,
        // wherever the finger is.
        Tap(900, 100);
        Tap(900, 100);
        Assert.Equal(["first", "second", "first", "third", "third pressed"], read);
    }

    [Fact]
    public void It_reads_what_a_finger_could_reach_and_a_question_locks_out_all_behind_it()
    {
        Element(CanvasNode, "seen", 800);
        Element(CanvasNode, "off", 600).Node.Get<Button>()!.Interactable = false;
        Element(CanvasNode, "hidden", 400).Node.Active = false;
        ScreenReader.IsActive = true;
        Assert.Equal(["seen, button"], Spoken());

        var question = CanvasNode.Child("Question");
        question.Rect.Fill();
        // This surface fills the canvas and covers "seen", so nothing behind the question can be
        // reached until it is destroyed.
        question.Add(new TouchSurface());
        Element(question, "answer", 200);
        Assert.Equal(["answer, button"], Spoken());
        question.DestroyNow();
        Assert.Equal(["seen, button"], Spoken());
    }

    /// <summary>
    /// The label isn't listed by itself; its text opens what the named control says, followed by
    /// the kind of control and its state.
    /// </summary>
    [Fact]
    public void A_label_is_read_once_with_what_it_names()
    {
        Control[] named = [new TextField(), new Slider(), new Toggle(), new Dropdown { Options = { "June" } }];
        for (int i = 0; i < named.Length; i++)
        {
            var label = Surface(CanvasNode, "label", 0, 800 - 200 * i, 400, 80).Add(new Label { Text = $"Name {i}" });
            Surface(CanvasNode, "field", 0, 700 - 200 * i, 400, 80).Add(named[i]);
            named[i].Node.Add(new ReaderElement { NamedBy = label });
        }
        ScreenReader.IsActive = true;
        Assert.Equal(["Name 0, text field, empty", "Name 1, slider, 0 percent", "Name 2, switch, off", "Name 3, choice, June"], Spoken());
        // The point is on label 1, which covers 600 to 680, and not on the slider below it.
        // Touching a label must put the focus on the control it names.
        Tap(50, 640);
        Host.Run(0.5);
        Assert.Equal(named[1].Node, ScreenReader.Focused!.Node);
    }

    [Fact]
    public void After_its_name_an_element_says_what_it_stands_at()
    {
        var element = Element(CanvasNode, "Name of the place", 800);
        element.Shows = element.Node.Child("Name").Add(new Label { Text = "The first ship" });
        ScreenReader.IsActive = true;
        Assert.Equal(["Name of the place, The first ship, button"], Spoken());
    }

    [Fact]
    public void What_goes_when_it_is_pressed_is_not_read_again()
    {
        var answer = Surface(CanvasNode, "answer", 0, 800, 400, 100);
        // There is no ReaderElement here, so the button takes its spoken name from the label
        // beneath it.
        answer.Child("Words").Add(new Label { Text = "Done" });
        answer.Add(new Button()).Click += () => answer.Active = false;
        ScreenReader.IsActive = true;
        Speech.Began += read.Add;
        ScreenReader.Elements[0].Select();
        ScreenReader.Press();
        // One entry only: the press makes the button inactive, and its text mustn't be spoken a
        // second time.
        Assert.Equal(["Done, button"], read);
    }

    [Fact]
    public void The_reader_goes_along_into_the_next_field()
    {
        for (int i = 0; i < 2; i++)
        {
            var field = Surface(CanvasNode, $"field {i}", 0, 800 - 200 * i, 400, 100).Add(new TextField { EnterGoesOn = true });
            field.Node.Add(new ReaderElement { Text = $"Field {i}" });
        }
        ScreenReader.IsActive = true;
        ScreenReader.Elements[0].Select();
        // Pressing starts the editing of the first field, so that Enter has a field to go on from;
        // the step then lets the key take effect.
        ScreenReader.Press();
        InputFeed.KeyDown(Key.Enter);
        Host.Step(1 / 60.0);
        Assert.Equal("Field 1, text field, empty", ScreenReader.Focused!.Spoken);
    }

    [Fact]
    public void A_list_goes_on_beyond_its_edge_and_the_focus_brings_its_entries_into_view()
    {
        var list = Surface(CanvasNode, "list", 0, 400, 400, 300);
        list.Add(new Mask());
        var content = list.Child("Content");
        content.Rect.Pin(0, 1, 400, 1000);
        // Entry 9 lies at the bottom of the content, 1000 high in a view of 300, so it starts 700
        // below the view and is clipped by the mask. It must be listed all the same.
        for (int i = 0; i < 10; i++) Element(content, $"entry {i}", 900 - 100 * i);
        list.Add(new ScrollView { Content = content.Rect });
        Host.Run(0.1);
        ScreenReader.IsActive = true;
        var last = ScreenReader.Elements[^1];
        Assert.Equal("entry 9, button", last.Spoken);
        last.Select();
        Host.Run(2);
        // Off the list the mask lets no touch through and no other surface exists, so a hit at the
        // entry's point shows that the focus has scrolled it into view.
        Assert.NotNull(Pointer.HitTest(Pointer.ScreenPoint(last.Node)));
    }

    [Fact]
    public void What_no_longer_holds_when_its_turn_comes_stays_unsaid()
    {
        var said = new List<string>();
        Speech.Began += said.Add;
        ScreenReader.IsActive = true;
        bool holds = true;
        ScreenReader.Announce("6 m");
        // The condition is asked when the announcement's turn comes, not when it is queued. The
        // lambda reads the variable itself, so the later change to false drops this text and the
        // queue goes on.
        ScreenReader.Announce("Now look at the board", () => holds);
        ScreenReader.Announce("Your picture is saved");
        holds = false;
        Host.Run(5);
        Assert.Equal(["6 metres", "Your picture is saved"], said);
    }

    /// <summary>
    /// As a length, 0:24 loses its zero minutes and 2:00 its zero seconds, and the stroke becomes a
    /// comma. Without the flag, 18:30 stays as it is written.
    /// </summary>
    [Theory]
    [InlineData("0:24 / 1:05", true, "24 seconds, 1 minute 5 seconds")]
    [InlineData("2:00", true, "2 minutes")]
    [InlineData("Open until 18:30", false, "Open until 18:30")]
    public void Figures_of_a_film_are_a_length_and_others_the_time_of_day(string shown, bool isLength, string spoken) =>
        Assert.Equal(spoken, CanvasNode.Child("Time").Add(new ReaderElement { Text = shown, TellsLength = isLength }).Spoken);

    /// <summary>
    /// The swipe runs over a button, yet neither the button nor the finger events may hear of it
    /// while the reader is active.
    /// </summary>
    [Fact]
    public void Its_touches_do_nothing_else()
    {
        Element(CanvasNode, "button", 800);
        Fingers.Down += _ => read.Add("finger");
        Fingers.Swiped += _ => read.Add("swipe");
        ScreenReader.IsActive = true;
        Drag(new(100, 850), new(300, 850), 0.1f);
        Assert.Empty(read);
    }

    /// <summary>
    /// A unit counts only as a whole word after a number, so the m in "12 masts" stays. One takes
    /// the singular, and the point of "Min." goes while the one ending the sentence remains.
    /// </summary>
    [Theory]
    [InlineData("30 m · 1 min", "30 metres, 1 minute")]
    [InlineData("2 Min. more, then 30 m.", "2 minutes more, then 30 metres.")]
    [InlineData("1 km", "1 kilometre")]
    [InlineData("Scene 3 of 12 masts", "Scene 3 of 12 masts")]
    public void Signs_and_units_are_words(string written, string spoken)
    {
        var text = CanvasNode.Child("text");
        text.Rect.Pin(0, 0, 400, 100);
        text.Add(new Label { Text = written });
        ScreenReader.IsActive = true;
        Assert.Equal([spoken], Spoken());
    }

    /// <summary>
    /// Reads the element list afresh on each call, so a test can change the canvas and compare
    /// again; the order is the reader's own.
    /// </summary>
    private static List<string> Spoken() => ScreenReader.Elements.ConvertAll(element => element.Spoken);
}
