/*
 * Drives the global context menu with simulated input and checks the order in which it reports
 * opening, closing and item taps. The constructor subscribes to the menu's two events, and each
 * item made by Show writes its own title into the same list. Done joins that list and empties it,
 * so an assertion sees what happened since the previous call.
 */
namespace Lumavo.Tests.Authoring;

/// <summary>What can be done with one thing, on a sheet from below.</summary>
public sealed class ContextMenuTests : GuideTest
{
    private readonly List<string> done = [];

    public ContextMenuTests()
    {
        Preferences.Set(AppStatus.showStartOnboardingKey, 0);
        Enter("self-guided");
        Menu.onContextMenuOpen.Add(() => done.Add("open"));
        Menu.onContextMenuClose.Add(() => done.Add("closed"));
    }

    private static ContextMenuBehaviour Menu => Global.Instance.contextMenu;

    private void Show(params string[] titles)
    {
        Timers.NextFrame(() => Menu.ShowContextMenu([.. titles.Select(title => new ContextMenuBehaviour.ContextItem(title, Icon.None, () => done.Add(title)))]));
        Host.Run(2);
    }

    private string Done()
    {
        string all = string.Join(" ", done);
        done.Clear();
        return all;
    }

    [Fact]
    public void Shown_again_it_has_the_new_items_and_a_tap_acts_before_it_closes()
    {
        Show("Rename", "Delete");
        // Even the first showing reports "closed" before "open": ShowContextMenu closes first,
        // whether or not anything was open.
        Assert.Equal("closed open", Done());
        Show("Share");
        Assert.Equal("closed open", Done());
        Assert.Equal(["Share"], Menu.Node.FindAll<TextGraphic>().Select(text => text.Text));
        Touch("Share");
        Host.Run(1);
        Assert.Equal("Share closed", Done());
        Assert.False(Menu.IsOpen);
    }

    [Theory]
    [InlineData("handle")]
    [InlineData("beside")]
    [InlineData("pull")]
    [InlineData("escape")]
    public void It_goes_whichever_way_a_person_sends_it_off(string way)
    {
        Show("Delete");
        // Throws away the "closed open" left by Show, so that the last assertion can expect a
        // single "closed".
        Done();
        var handle = Pointer.ScreenPoint(Menu.Node.FindNode("Handle")!);
        if (way == "escape") InputFeed.KeyDown(Key.Escape);
        else InputFeed.Press(0, way == "beside" ? new(20, Screen.Height - 20) : handle);
        // Runs for "pull" alone. Ten moves bring Y down to an eleventh: a handle at 440 goes to
        // 400 in step 1 and to 40 in step 10.
        for (int step = 1; way == "pull" && step <= 10; step++)
        {
            Host.Run(0.02);
            InputFeed.Move(0, handle with { Y = handle.Y * (1 - step / 11f) });
        }
        Host.Run(0.1);
        if (way == "escape") InputFeed.KeyUp(Key.Escape);
        else InputFeed.Release(0);
        Host.Run(2);
        Assert.Equal("closed", Done());
        Assert.False(Menu.IsOpen);
    }
}
