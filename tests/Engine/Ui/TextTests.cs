/*
 * Measures labels on a bare canvas: preferred size, line count, caret places and the areas that
 * letters cover, for plain text, markup and mixed scripts. The constructor makes a canvas for each
 * test, and Put pins a text of a given size onto it. No frame is stepped, so sizes must be right
 * as soon as they are read after a change. Several expected heights come from a size of 45 and a
 * line of 1.21 times that, 54.45.
 */
using System.Numerics;

namespace Lumavo.Engine.Tests.Ui;

public sealed class TextTests : HostTest
{
    private readonly Node canvas;

    public TextTests()
    {
        canvas = new Node("Canvas");
        canvas.Add(new Canvas());
    }

    private T Put<T>(T text, float width, float height) where T : TextGraphic
    {
        var node = canvas.Child("Text");
        node.Rect.Pin(0, 1, width, height);
        return node.Add(text);
    }

    [Fact]
    public void A_text_asks_for_its_unbroken_width_and_for_the_height_at_its_own_width()
    {
        var label = Put(new Label { Text = "Seven places tell how a harbour became a town.", LineHeight = 69 }, 400, 100);
        // The preferred width is that of one line however narrow the label is, while the height
        // depends on the present width. So 400 gives three lines and the whole width one.
        float whole = label.PreferredSize.X;
        Assert.InRange(whole, 900, 1100);
        Assert.Equal(3, label.LineCount);
        Assert.Equal(3 * 69, label.PreferredSize.Y, 1);

        label.Node.Rect.SetSize(Axis.Horizontal, whole);
        Assert.Equal(69, label.PreferredSize.Y, 1);
        Assert.Equal(1, label.LineCount);

        // 20 on each side leaves the text 40 short of its width, so it breaks again: 2 lines of 69
        // plus 10 above and below.
        label.Margins = new(20, 10);
        Assert.Equal(whole + 40, label.PreferredSize.X, 1);
        Assert.Equal(2 * 69 + 20, label.PreferredSize.Y, 1);
    }

    [Theory]
    [InlineData("Lighthouse")]
    [InlineData("מגדלור 24")]
    [InlineData("المنارة القديمة")]
    [InlineData("Mixed שלום and مرحبا ✓ →")]
    public void Every_line_is_equally_high_whatever_its_script(string text)
    {
        var label = Put(new Label { Text = text, Wraps = false }, 100, 100);
        Assert.Equal(45 * 1.21f, label.PreferredSize.Y, 0.1f);
        Assert.True(label.PreferredSize.X > 100);
    }

    [Fact]
    public void Letters_shrink_a_little_before_a_line_loses_its_end_and_before_a_word_breaks()
    {
        var line = Put(new Label { Text = "Camera · 150 m", Wraps = false, Shortens = true }, 900, 69);
        float whole = line.PreferredSize.X;
        line.Node.Rect.SetSize(Axis.Horizontal, whole * 0.9f);
        // The last letter still has a width of its own, so it wasn't cut off; letters at about
        // nine tenths of their size fill the line.
        Assert.True(line.CaretAt(line.Text.Length).X > line.CaretAt(line.Text.Length - 1).X);
        Assert.InRange(line.CaretAt(line.Text.Length).X - line.CaretAt(0).X, whole * 0.85f, whole * 0.91f);

        var words = Put(new Label { Text = "Brightness of it all", Enlargement = 1.8f }, 240, 400);
        Assert.Equal(2, words.LineCount);
        // Without shrinking, two lines would be 2 * 45 * 1.21 * 1.8 = 196 high. Less than that
        // shows that the letters were made smaller to fit Brightness into 240.
        Assert.InRange(words.PreferredSize.Y, 2 * 45, 2 * 45 * 1.21f * 1.8f - 1);
    }

    [Fact]
    public void An_empty_text_takes_no_room_but_has_a_caret()
    {
        var label = Put(new Label(), 400, 69);
        Assert.Equal(Vector2.Zero, label.PreferredSize);
        Assert.Equal(0, label.LineCount);
        Assert.Equal(45 * 1.21f, label.CaretAt(0).Height, 0.1f);
    }

    [Fact]
    public void A_number_stands_left_of_the_right_to_left_word_before_it()
    {
        const string text = "to מגדלור 24 now";
        var label = Put(new Label { Text = text }, 900, 69);
        // A part may cover several areas, so their middles are averaged. On the screen the order
        // is to, 24, the Hebrew word, now.
        float Middle(string part) => label.Covered(text.IndexOf(part, StringComparison.Ordinal), part.Length).Average(area => area.Centre.X);
        Assert.True(Middle("to") < Middle("24"));
        Assert.True(Middle("24") < Middle("מגדלור"));
        Assert.True(Middle("מגדלור") < Middle("now"));
    }

    [Theory]
    [InlineData("-1"), InlineData("+3")]
    public void A_sign_stands_left_of_its_figure_in_Arabic_too(string text)
    {
        var terms = new TermSource("terms");
        terms.ImportCsv("Term,English [en],Arabic [ar]\n", replace: true);
        Engine.Localisation.Sources.Add(terms);
        Engine.Localisation.CurrentLanguage = "ar";
        var label = Put(new Label { Text = text }, 900, 69);
        Assert.True(label.Covered(0, 1)[0].Centre.X < label.Covered(1, 1)[0].Centre.X);
    }

    [Fact]
    public void Caret_and_point_find_each_other_in_every_line()
    {
        const string text = "one two three\nמגדלור four\n";
        var label = Put(new Label { Text = text, Place = TextPlace.Top }, 900, 300);
        Assert.Equal(3, label.LineCount);
        // 13 is the end of the first line, 17 lies within the Hebrew word, and the length is on
        // the empty line that the last break opens.
        foreach (int index in new[] { 0, 4, 8, 13, 17, text.Length })
        {
            var caret = label.CaretAt(index);
            Assert.Equal(index, label.CharacterNear(caret.Centre + new Vector2(0.01f, 0)));
        }
        Assert.True(label.CaretAt(text.Length).Top < label.CaretAt(0).Y);
    }

    [Fact]
    public void Automatic_size_takes_the_largest_that_fits_without_breaking_words()
    {
        var label = Put(new Label { Text = "Lighthouse keeper", AutomaticSize = (20, 200) }, 300, 400);
        // One word to a line. A height of 55 to 85 means a size of about 45 to 70, well inside the
        // limits, while Ox is stopped by the upper one: 200 * 1.21 = 242.
        Assert.Equal(2, label.LineCount);
        Assert.InRange(label.CaretAt(0).Height, 55, 85);
        label.Text = "Ox";
        Assert.Equal(200 * 1.21f, label.CaretAt(0).Height, 1f);
    }

    /// <summary>
    /// Unknown or unfinished tags stay as text. A known tag is taken out even if it is never
    /// closed, like the i, or closes nothing, like the second end tag in the last case.
    /// </summary>
    [Theory]
    [InlineData("a <b>bold</b> word", "a bold word")]
    [InlineData("a < b > c, <>, </>, <b", "a < b > c, <>, </>, <b")]
    [InlineData("<size=120%>1 < 2</size> and <nope> & <i>x", "1 < 2 and <nope> & x")]
    [InlineData("<color=#C8431F>red</color></b> <font=\"Inter Display\">x</font>", "red x")]
    public void Markup_is_taken_out_and_all_else_is_text(string markup, string plain) =>
        Assert.Equal(plain, Put(new RichLabel { Text = markup }, 900, 69).PlainText);

    [Theory]
    [InlineData("half a \uD83D character")]
    [InlineData("\uDE00\0\t\r\n\u2028\u2029")]
    [InlineData("a\u0301\u0301\u0301\u0301 \u202E turned \u2067 never closed")]
    [InlineData("👩‍👩‍👧‍👦 🇵🇱 ﷽ 漢字")]
    public void Strange_text_is_shown_as_far_as_possible(string text)
    {
        var label = Put(new Label { Text = text, Shortens = true, Align = TextAlign.Justified }, 60, 120);
        Assert.True(label.PreferredSize.Y > 0);
        // Each index is asked, also those within a surrogate pair or a joined emoji. Painting then
        // takes the same text through drawing, where an exception would fail the test.
        for (int i = 0; i <= text.Length; i++) Assert.True(label.CaretAt(i).Height > 0);
        CanvasPainter.Picture(0.2f).Dispose();
    }

    [Fact]
    public void Styles_and_sizes_of_markup_are_measured()
    {
        var styles = new StyleSheet { Styles = { ["title"] = new() { Weight = 700, Size = 90 } } };
        var plain = Put(new RichLabel { Text = "Harbour" }, 900, 69);
        var titled = Put(new RichLabel { Text = "<style=\"title\">Harbour</style>", Styles = styles }, 900, 69);
        var doubled = Put(new RichLabel { Text = "<size=200%>Harbour</size>" }, 900, 69);
        // The style's 90 is twice the plain 45, hence twice the height. Its weight makes the
        // letters wider, so it goes beyond the merely doubled text.
        Assert.Equal(plain.PreferredSize.Y * 2, titled.PreferredSize.Y, 1);
        Assert.Equal(plain.PreferredSize.X * 2, doubled.PreferredSize.X, 0.5f);
        Assert.True(titled.PreferredSize.X > doubled.PreferredSize.X);
    }

    [Fact]
    public void A_link_is_found_under_the_finger_and_nowhere_else()
    {
        var label = Put(new RichLabel { Text = "the <link=\"ring\">iron ring</link> is here" }, 900, 69);
        string? opened = null;
        label.LinkClicked += id => opened = id;
        // Covered counts in the text without markup: "iron ring" starts at 4 and has 9 characters.
        var area = label.Covered(4, 9)[0];
        var onLink = label.Node.ToWorld(new(area.Centre, 0));
        var beside = label.Node.ToWorld(new(area.Right + 60, area.Centre.Y, 0));
        Assert.Equal("ring", label.LinkAt(new(onLink.X, onLink.Y)));
        Assert.Null(label.LinkAt(new(beside.X, beside.Y)));
        ((IPointerClick)label).OnPointerClick(new() { Finger = 0, Position = new(onLink.X, onLink.Y) });
        Assert.Equal("ring", opened);
    }
}
