/*
 * Tries the hiding back button and the sliding menu of the capture view with simulated touches.
 * The constructor enters the guide and lays a canvas of its own over it, on which each test builds
 * its nodes. Touches go through InputFeed in pixels while nodes are laid out in canvas units, so
 * positions are converted with Scale. Host.Run between press, move and release gives the widgets
 * the time by which they tell a tap from a hold.
 */
using System.Numerics;

namespace Lumavo.Tests.UI;

/// <summary>What only the capture view is made of, under a finger.</summary>
public sealed class CaptureWidgetTests : GuideTest
{
    /// <summary>
    /// Pixels per canvas unit: entries 200 units apart lie 100 pixels apart on the screen.
    /// </summary>
    private const float Scale = 0.5f;

    private readonly Node canvas;

    public CaptureWidgetTests()
    {
        Enter("self-guided");
        canvas = new Node("Canvas");
        canvas.Add(new Canvas { SortOrder = 200, ScaleFactor = Scale });
    }

    [Fact]
    public void Held_a_button_wobbles_tapped_it_goes_and_held_again_it_is_back()
    {
        Global.Instance.settings.allowHidingVedirBackButton = true;
        var node = canvas.Child("Back");
        node.Rect.Pin(0.5f, 0.5f, 200, 200);
        node.Add(new TouchSurface());
        int clicks = 0;
        var button = node.Add(new Button());
        button.Click += () => clicks++;
        var squiggly = node.Add(new SquigglyUIShowHide(button));
        var place = node.LocalRotation;

        // Too long for a tap and too short for the wobble, so nothing happens. The wobble begins
        // somewhere between 0.8 and 1.1 seconds.
        Hold(0.8);
        Assert.Equal((false, 0), (squiggly.IsSquiggly, clicks));
        Hold(0.1);
        Hold(0.1);
        // The two taps after the broken-off hold bring one click between them.
        Assert.Equal(1, clicks);

        Hold(1.1);
        Assert.True(squiggly.IsSquiggly);
        Assert.NotEqual(place, node.LocalRotation);
        // A tap on the wobbling button hides it and must not count as a click; its rotation
        // returns to where it was.
        Hold(0.1);
        Host.Run(1);
        Assert.Equal((false, false, place), (squiggly.IsVisible(), squiggly.IsSquiggly, node.LocalRotation));
        // Hidden, the button still takes touches, but a tap does nothing. Only the long hold below
        // brings it back.
        Hold(0.1);
        Assert.Equal(1, clicks);

        Hold(1.1);
        Host.Run(1);
        Hold(0.1);
        Assert.Equal((true, 2), (squiggly.IsVisible(), clicks));

        Hold(1.1);
        // Left alone, the wobble ends by itself and the button stays fully visible.
        Host.Run(11);
        Assert.Equal((true, false, 1f), (squiggly.IsVisible(), squiggly.IsSquiggly, node.Get<CanvasGroup>()!.Alpha));

        // As the screen reader does, without a finger.
        Pointer.Click(node);
        Assert.Equal(3, clicks);

        // Presses the middle of the screen, where the button is pinned, and runs a little longer
        // after the release so that the widget can react to it.
        void Hold(double seconds)
        {
            InputFeed.Press(0, Screen.Size / 2);
            Host.Run(seconds);
            InputFeed.Release(0);
            Host.Run(0.1);
        }
    }

    /// <summary>Entries stand 200 units apart; the finger moves in pixels.</summary>
    [Theory]
    [InlineData(200, 0, "1", 0)]
    [InlineData(200, 0, "1")]
    [InlineData(200, -5, "1")]
    [InlineData(0, -200, "1")]
    [InlineData(0, -390, "2")]
    [InlineData(0, -2000, "2")]
    [InlineData(0, 300, "0")]
    public void What_is_tapped_or_drawn_under_the_button_is_chosen_and_stays_there(float at, float way, string chosen, float above = 60)
    {
        // Entry 0 begins under the shutter. A drag of -200 brings entry 1 there, -390 is nearest
        // to entry 2 at 400, and -2000 or 300 stop at the last or the first. A shift of -5 still
        // counts as a tap. With above at 60 the finger misses the entry, which reaches only 50 up,
        // and the strip must choose by horizontal place.
        string clicked = "";
        var area = canvas.Child("Area");
        area.Rect.Pin(0.5f, 0.5f, 4000, 200);
        area.Add(new TouchSurface());
        var row = area.Child("Row");
        row.Rect.Pin(0.5f, 0.5f, 0, 0);
        var entries = Enumerable.Range(0, 3).Select(i =>
        {
            var entry = row.Child($"{i}");
            entry.Rect.Pin(0.5f, 0.5f, 100, 100, i * 200);
            // Names are joined, so an entry clicked twice would give "11" and fail the comparison.
            entry.Add(new Button()).Click += () => clicked += entry.Name;
            return entry.Rect;
        }).ToArray();
        var shutter = canvas.Child("Shutter");
        shutter.Rect.Pin(0.5f, 0.5f, 10, 10);
        shutter.Add(new ButtonHitAreaExpander { hitBoxPixelIncrease = 0 });
        var strip = area.Add(new VedirMenuHorizontalDrag { menu = row.Rect, menuElements = entries, captureButton = shutter });

        // A finger that leaves without having pressed must choose nothing.
        strip.OnPointerExit(null!);
        Assert.Equal("", clicked);
        var from = Screen.Size / 2 + new Vector2(at * Scale, above * Scale);
        InputFeed.Press(0, from);
        Host.Run(0.1);
        InputFeed.Move(0, from + new Vector2(way * Scale, 0));
        Host.Run(0.1);
        InputFeed.Release(0);
        // Time for the row to slide until the chosen entry stands exactly under the shutter.
        Host.Run(0.5);
        Assert.Equal(chosen, clicked);
        Assert.Equal(shutter.Position.X, entries[int.Parse(chosen)].Node.Position.X, 0.5f);
    }
}
