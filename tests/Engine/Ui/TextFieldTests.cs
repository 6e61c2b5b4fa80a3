/*
 * Types, taps and drags on text fields and a dropdown and checks text, caret, events and
 * scrolling. Field builds a field with its label and writes its events into diary, which a test
 * reads and empties through Diary. Type and Strike feed input and step one frame, so their effect
 * can be read at once; input fed straight to InputFeed needs a step or run of its own.
 * WriteThirtyLines puts a long field into a list, for the tests on following the caret.
 */
using System.Numerics;

namespace Lumavo.Engine.Tests.Ui;

public sealed class TextFieldTests : UiTest
{
    private readonly List<string> diary = [];

    private T Field<T>(T field, float y = 0) where T : TextField
    {
        var node = Surface(CanvasNode, "field", 0, y, 600, 156);
        var label = node.Child("text");
        label.Rect.Fill(30, 30, 20, 20);
        // The label takes no touches, so a tap on the text reaches the field's node. It is in
        // place before the field is added.
        label.Add(new Label { TakesTouches = false, Wraps = field.Kind == InputKind.Multiline });
        node.Add(field);
        field.EditBegan += () => diary.Add("began");
        field.ValueChanged += text => diary.Add(text);
        field.EditEnded += end => diary.Add("ended " + end.Reason);
        return field;
    }

    private static void Type(string text)
    {
        InputFeed.Type(text);
        Host.Step(Frame);
    }

    private static void Strike(params Key[] keys)
    {
        // All keys go down before the first goes up, so that Shift and Tab overlap, and all of it
        // falls into one frame. A key to be held over several strikes is pressed through
        // InputFeed.KeyDown instead.
        foreach (var key in keys) InputFeed.KeyDown(key);
        foreach (var key in keys) InputFeed.KeyUp(key);
        Host.Step(Frame);
    }

    private string Diary
    {
        // Reading empties the diary, so each check sees only what came after the last one, and a
        // second read in the same check would give an empty text.
        get
        {
            var text = string.Join(", ", diary);
            diary.Clear();
            return text;
        }
    }

    [Fact]
    public void A_tap_begins_typing_changes_and_enter_ends()
    {
        var field = Field(new TextField { Placeholder = "Name" });
        Type("lost");
        Assert.Equal(("", "Name"), (field.Text, field.Label!.Text));
        Tap(100, 80);
        Type("Ada");
        // W stays down to the end of the test: it doesn't count as held while the field is edited,
        // but does again once Enter has ended that.
        InputFeed.KeyDown(Key.W);
        Host.Step(Frame);
        Assert.False(Keys.IsHeld(Key.W));
        Strike(Key.Backspace);
        Strike(Key.Enter);
        Assert.Equal(("Ad", "Ad"), (field.Text, field.Label.Text));
        Assert.Equal("began, Ada, Ad, ended Done", Diary);
        Assert.True(Keys.IsHeld(Key.W));
    }

    [Theory]
    [InlineData(15, true)]
    [InlineData(200, false)]
    public void A_tap_may_slip_but_a_sideways_swipe_does_not_begin_to_edit(float way, bool edits)
    {
        var field = Field(new TextField());
        Drag(new(100, 80), new(100 + way, 80), 0.2f);
        Assert.Equal(edits, field.IsEditing);
    }

    [Fact]
    public void A_key_does_only_one_thing()
    {
        Strike(Key.Escape);
        Assert.Equal((true, false), (Keys.Use(Key.Escape), Keys.Use(Key.Escape)));
    }

    [Fact]
    public void Each_way_to_end_has_its_reason()
    {
        var first = Field(new TextField { Text = "one" });
        var second = Field(new TextField(), y: 200);
        _ = Diary;
        first.BeginEdit();
        Type("!");
        // Escape puts back the text from before the edit, which is itself a change, so "one" is
        // told ahead of the end. The field has then used up the key.
        Strike(Key.Escape);
        Assert.Equal(("began, one!, one, ended Cancelled", "one"), (Diary, first.Text));
        Assert.False(Keys.Use(Key.Escape));
        first.BeginEdit();
        Strike(Key.Tab);
        Assert.Equal(("began, ended Next, began", true), (Diary, second.IsEditing));
        Tap(800, 800);
        Assert.Equal("ended Deselected", Diary);
        first.BeginEdit();
        second.BeginEdit();
        second.EndEdit();
        Assert.Equal("began, ended Deselected, began, ended ByCode", Diary);
        first.BeginEdit();
        first.Node.Active = false;
        Assert.Equal("began, ended Deselected", Diary);
    }

    [Fact]
    public void Tab_leads_through_the_fields_of_a_window_and_never_out_of_it()
    {
        var fields = new[] { Field(new TextField()), Field(new TextField(), y: 200), Field(new TextField { EnterGoesOn = true }, y: 400), Field(new TextField(), y: 600) };
        var window = CanvasNode.Child("window");
        window.Add(new Canvas { SortOrder = 1 });
        // Only fields 1 and 2 move into the window. At its ends Tab finds no further field and the
        // same one stays in edit: a goes to 1, b and c to 2, d and e back to 1.
        foreach (var field in fields[1..3]) field.Node.SetParent(window, keepWorldPose: true);
        fields[1].BeginEdit();
        Type("a");
        Strike(Key.Tab);
        Type("b");
        Strike(Key.Tab);
        Type("c");
        Strike(Key.Shift, Key.Tab);
        Type("d");
        Strike(Key.Shift, Key.Tab);
        Type("e");
        Assert.Equal(["", "ade", "bc", ""], fields.Select(field => field.Text));
        fields[2].BeginEdit();
        Strike(Key.Enter);
        Assert.DoesNotContain(fields, field => field.IsEditing);
    }

    [Fact]
    public void Tab_leads_behind_the_keyboard_and_never_under_a_page()
    {
        Engine.Device.ShowsKeyboard = true;
        var (covered, hidden) = (Field(new TextField(), y: 600), Field(new TextField(), y: 10));
        // The page spans 500 to 900 and is built after the covered field but before the last one,
        // so it hides only the field at 600. The field at 10 is merely behind the keyboard and can
        // still be reached.
        Surface(CanvasNode, "page", 0, 500, 800, 400);
        var field = Field(new TextField(), y: 700);
        field.BeginEdit();
        Host.Run(1);
        Strike(Key.Shift, Key.Tab);
        Assert.True(hidden.IsEditing);
        Strike(Key.Shift, Key.Tab);
        Assert.Equal((true, false), (hidden.IsEditing, covered.IsEditing));
    }

    /// <summary>
    /// In the third case the emoji takes four UTF-16 units and doesn't fit after ab in a limit of
    /// 3. It is dropped whole, and c, which would fit, isn't taken in its place.
    /// </summary>
    [Theory]
    [InlineData(InputKind.Number, 0, "+1a2,5x", "12,5")]
    [InlineData(InputKind.Email, 0, "a b@c.d\n", "ab@c.d")]
    [InlineData(InputKind.Plain, 3, "ab👍🏽cd", "ab")]
    [InlineData(InputKind.Multiline, 0, "a\nb", "a\nb")]
    public void Kinds_and_limits_decide_what_is_taken(InputKind kind, int limit, string typed, string expected)
    {
        var field = Field(new TextField { Kind = kind, MaximumLength = limit });
        field.BeginEdit();
        Type(typed);
        Assert.Equal(expected, field.Text);
    }

    [Fact]
    public void Caret_selection_and_clipboard_work_on_whole_characters()
    {
        var field = Field(new TextField { Text = "see 👨‍👩‍👧 there" });
        field.BeginEdit();
        InputFeed.KeyDown(Key.Control);
        // Control+Left goes back over the last word, the plain Left over the space before it, so
        // Backspace meets the family: several code points that must go as one character.
        Strike(Key.Left);
        InputFeed.KeyUp(Key.Control);
        Strike(Key.Left);
        Strike(Key.Backspace);
        Assert.Equal("see  there", field.Text);
        InputFeed.KeyDown(Key.Control);
        Strike(Key.A);
        Strike(Key.X);
        Strike(Key.V);
        Strike(Key.V);
        Assert.Equal("see  theresee  there", field.Text);
        // Control is still held. Two undos take back the two pastes and leave the empty text after
        // the cut; Shift makes the next one a redo.
        Strike(Key.Z);
        Strike(Key.Z);
        Assert.Equal("", field.Text);
        InputFeed.KeyDown(Key.Shift);
        Strike(Key.Z);
        Assert.Equal("see  there", field.Text);
    }

    [Fact]
    public void Undoing_never_leads_to_what_was_shown_before()
    {
        var field = Field(new TextField());
        field.SetQuietly("another story");
        field.SetQuietly("a story");
        field.BeginEdit();
        Type("!");
        InputFeed.KeyDown(Key.Control);
        // There is one step to undo, the exclamation mark. The two further strokes must not bring
        // back a text replaced by SetQuietly, whereas a change made through Text, as below, can be
        // undone.
        for (int i = 0; i < 3; i++) Strike(Key.Z);
        Assert.Equal("a story", field.Text);
        field.EndEdit();
        field.Text = "";
        field.BeginEdit();
        Strike(Key.Z);
        Assert.Equal("a story", field.Text);
    }

    [Fact]
    public void A_touch_places_the_caret_and_a_drag_selects()
    {
        var field = Field(new TextField { Text = "ABCDEF" });
        var label = field.Label!;
        Vector2 Place(int character) => Pointer.ScreenPoint(label.Node, label.CaretAt(character).Centre);
        Tap(Place(2).X, Place(2).Y);
        Type("-");
        Assert.Equal("AB-CDEF", field.Text);
        // With the hyphen in, the text has 7 characters: 3 is just behind it and 7 the end, so
        // CDEF is selected and replaced.
        Drag(Place(3), Place(7), 0.1f);
        Type("!");
        Assert.Equal("AB-!", field.Text);
    }

    [Theory]
    [InlineData(InputKind.Plain, "one two three four five six seven eight nine ten")]
    [InlineData(InputKind.Multiline, "one\ntwo\nthree\nfour\nfive")]
    public void The_caret_stays_in_view_however_long_the_text(InputKind kind, string text)
    {
        var field = Field(new TextField { Kind = kind });
        field.BeginEdit();
        Type(text);
        var label = field.Label!;
        Rectangle Caret(int place) => label.CaretAt(place);
        // Caret places and room are both in the label's own space, so Contains tells whether the
        // caret is in the visible part. The text must be longer than the room, or both ends would
        // be seen.
        var room = label.Node.Rect.Local;
        Assert.True(room.Contains(Caret(text.Length).Centre) && !room.Contains(Caret(0).Centre));
        Strike(Key.Home);
        Assert.True(room.Contains(Caret(0).Centre) && !room.Contains(Caret(text.Length).Centre));
    }

    [Fact]
    public void A_swipe_over_a_field_scrolls_the_list_and_doesnt_edit()
    {
        var field = Field(new TextField());
        var view = Surface(CanvasNode, "list", 0, 0, 600, 600);
        var content = view.Child("content");
        content.Rect.Pin(0, 1, 600, 2000);
        var scroll = view.Add(new ScrollView { Content = content.Rect });
        field.Node.SetParent(content, keepWorldPose: true);
        Drag(new(100, 80), new(100, 300), 0.2f);
        Assert.Equal((false, true), (field.IsEditing, scroll.Offset.Y > 200));
    }

    [Fact]
    public void A_list_follows_the_caret_and_else_stays_where_it_was_scrolled_to()
    {
        var (list, field) = WriteThirtyLines();
        Assert.True(IsCaretSeen(), "What is typed can't be seen.");
        Strike(Key.Home);
        Assert.True(IsCaretSeen() && list.Offset.Y < 100, "The way to the beginning can't be seen.");

        // A scroll must hold while nothing is typed, even with the caret out of sight; only the
        // next character brings the list back.
        list.Offset = new(0, 900);
        Assert.False(IsCaretSeen());
        Assert.Equal(900, list.Offset.Y);
        Type("0");
        Assert.True(IsCaretSeen(), "The list doesn't come back to who writes.");

        field.EndEdit();
        float before = list.Offset.Y;
        Tap(100, 30);
        Host.Run(1);
        Assert.Equal((true, before), (field.IsEditing, list.Offset.Y));

        bool IsCaretSeen()
        {
            // A second passes first, so that a scroll under way can end. The caret is then checked
            // against the list's 0 to 400 on the screen.
            Host.Run(1);
            return field.Caret is var caret && caret.Y >= 0 && caret.Top <= 400;
        }
    }

    [Fact]
    public void A_selection_begins_where_it_was_pressed_however_far_the_list_scrolls()
    {
        var (list, field) = WriteThirtyLines();
        Strike(Key.Home);
        Host.Run(1);
        var second = Pointer.ScreenPoint(field.Label!.Node, field.Label.CaretAt(2).Centre);
        // The finger goes 300 below the list and stays there while the list scrolls. The move by 1
        // brings a fresh movement after that. Index 2 is the start of the second line, so what is
        // typed has to follow 1 and its line break.
        Drag(second, second with { Y = -300 }, 0.5f, lift: false);
        Host.Run(1);
        Move(second.X, -301);
        Release();
        Assert.True(list.Offset.Y > 100);
        Type("!");
        Assert.StartsWith("1\n!", field.Text);
    }

    [Fact]
    public void A_list_keeps_the_caret_above_the_keyboard_on_the_screen()
    {
        Engine.Device.ShowsKeyboard = true;
        var (_, field) = WriteThirtyLines(height: 900);
        Strike(Key.Home);
        for (int line = 1; line < 15; line++) Strike(Key.Down);
        Host.Run(1);
        Assert.True(Engine.Device.KeyboardHeight > 400 && field.Caret.Y > Engine.Device.KeyboardHeight);
    }

    /// <summary>In a list that shows a few of them.</summary>
    private (ScrollView List, RichTextField Field) WriteThirtyLines(float height = 400)
    {
        var view = Surface(CanvasNode, "list", 0, 0, 600, height);
        var content = view.Child("content");
        content.Rect.Pin(0, 1, 600, 0);
        // The content starts with no height; layout and fitter give it that of the field, which
        // grows with its lines. Without them the list would have nothing to scroll.
        content.Add(new VerticalLayout { ExpandsWidth = true });
        content.Add(new SizeFitter { Vertical = Fit.Preferred });
        var list = view.Add(new ScrollView { Content = content.Rect });
        var field = Field(new RichTextField { Kind = InputKind.Multiline });
        field.Node.SetParent(content, keepWorldPose: false);
        field.BeginEdit();
        Type(string.Join('\n', Enumerable.Range(1, 30)));
        return (list, field);
    }

    [Fact]
    public void A_rich_field_grows_with_its_lines_and_tells_where_the_caret_is()
    {
        var field = Field(new RichTextField { Kind = InputKind.Multiline, MinimumHeight = 150 });
        var sizes = new List<Vector2>();
        field.SizeChanged += sizes.Add;
        field.BeginEdit();
        Host.Step(Frame);
        var before = field.Caret;
        Type("one\ntwo\nthree\nfour");
        Assert.InRange(field.Node.Rect.Height, 220, 320);
        Assert.Equal(field.Node.Rect.Size, sizes[^1]);
        Assert.True(field.Caret.X > before.X && field.Caret.Y < before.Y);
        field.Text = "";
        Host.Step(Frame);
        Assert.Equal(150, field.Node.Rect.Height);
    }

    [Theory, InlineData(Key.W, false), InlineData(Key.Left, false), InlineData(Key.F7, true)]
    public void While_a_field_is_edited_only_keys_that_type_nothing_do_something_else(Key key, bool isHeard)
    {
        Surface(CanvasNode, "field", 100, 1000, 500, 150).Add(new TextField { Label = CanvasNode.Child("text").Add(new Label()) }).BeginEdit();
        bool heard = false;
        Timers.EveryFrame(() => heard |= Keys.IsPressed(key));
        InputFeed.KeyDown(key);
        Host.Run(0.1);
        Assert.Equal(isHeard, heard);
    }

    [Fact]
    public void A_dropdown_opens_over_everything_and_takes_a_choice()
    {
        var node = Surface(CanvasNode, "dropdown", 100, 1000, 500, 150);
        var dropdown = node.Add(new Dropdown { Caption = node.Child("caption").Add(new Label()) });
        dropdown.Options.AddRange(["One", "Two", "Three"]);
        int changed = -1;
        dropdown.Changed += index => changed = index;
        Tap(200, 1050);
        Assert.True(dropdown.IsOpen);
        // The list gets time to open before the place of a row is read. Rows are numbered from 0,
        // so Option 2 is Three.
        Host.Run(0.3);
        var row = CanvasNode.FindNode("Option 2")!;
        var place = Pointer.ScreenPoint(row);
        Tap(place.X, place.Y);
        Assert.Equal((false, 2, "Three"), (dropdown.IsOpen, changed, dropdown.Caption!.Text));
        Host.Run(0.3);
        Assert.Null(CanvasNode.FindNode("Options"));
        dropdown.Open();
        Tap(1500, 50);
        Assert.Equal((false, 2), (dropdown.IsOpen, dropdown.Value));
        dropdown.Open();
        // Escape closes the list and is used up by it, so nothing else acts on the same stroke.
        InputFeed.KeyDown(Key.Escape);
        Host.Step(Frame);
        Assert.Equal((false, false), (dropdown.IsOpen, Keys.Use(Key.Escape)));
    }
}
