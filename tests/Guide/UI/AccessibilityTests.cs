/*
 * Checks how texts, layouts and reader elements respond to the device's letter size, bold text and
 * screen reader. Simple tests build nodes on a bare canvas made by the constructor, while those
 * that need popups, sheets or the map enter the guide first. Tests then change the static state of
 * Device or ScreenReader and look at the nodes, some at once and some after Host.Run. Components
 * are added to nodes directly, so each is tried with only the surroundings it needs.
 */
namespace Lumavo.Tests;

/// <summary>Large letters, and the guide's part in reading the screen aloud.</summary>
public sealed class AccessibilityTests : GuideTest
{
    /// <summary>
    /// EnterGuide replaces this node, so a test that calls it must build its own nodes afterwards.
    /// </summary>
    private Node canvas;

    public AccessibilityTests() => canvas = Surface();

    private static Node Surface()
    {
        var node = new Node("Canvas");
        node.Add(new Canvas());
        return node;
    }

    /// <summary>The whole guide, and a surface of the test's own.</summary>
    private void EnterGuide()
    {
        Enter("self-guided");
        canvas = Surface();
    }

    /// <summary>
    /// Takes the way of a real device, where the system's reader and the guide's setting come
    /// together. Tests of a single component set ScreenReader.IsActive directly instead.
    /// </summary>
    private static void SwitchReaderOn()
    {
        Global.Instance.settings.allowAccessibilityMode = true;
        ScreenReader.IsSystemReaderOn = true;
    }

    /// <summary>
    /// Letters grow with the scale within limits. 50 at 0.85 would be 42.5 but stays 50, at 1.4 it
    /// becomes 70, and at 2.5 it stops at 90 instead of 125. A design of 20 is raised to 35 even at
    /// scale 1.
    /// </summary>
    [Theory]
    [InlineData(0.85f, false, 50, 50, 500)]
    [InlineData(1.4f, false, 50, 70, 500)]
    [InlineData(2.5f, true, 50, 90, 700)]
    [InlineData(1, true, 20, 35, 700)]
    public void Texts_follow_the_devices_letters_and_find_back_to_their_design(float scale, bool isBold, float designed, float shown, int weight)
    {
        // One unwrapped line whose line height equals its size, so the preferred height can be
        // compared with the letter size.
        var text = canvas.Child("Text").Add(new Label { Text = "Harbour", Size = designed, LineHeight = designed, Weight = 500, Wraps = false });
        text.Node.Add(new NativeFontSettings());
        (Device.FontScale, Device.BoldText) = (scale, isBold);
        Assert.Equal(shown, text.PreferredSize.Y, 1.5f);
        // Boldness may come from the text's own weight or from the least weight imposed on it; the
        // heavier one counts.
        Assert.Equal(weight, Math.Max(text.Weight, text.LeastWeight));

        (Device.FontScale, Device.BoldText) = (1, false);
        // Must start again from the design and not from the last size shown, or repeated changes
        // would add up. The lower limit of 35 still holds.
        Assert.Equal(MathF.Max(35, designed), text.PreferredSize.Y, 1.5f);
        Assert.Equal(500, Math.Max(text.Weight, text.LeastWeight));
    }

    /// <summary>However much of it a card with large letters covers.</summary>
    [Fact]
    public void Places_can_be_read_as_long_as_the_map_is_in_front_and_can_be_chosen()
    {
        TakeUp(DeviceProfile.SmallPhone);
        Enter("self-guided");
        Device.FontScale = 1.8f;
        SwitchReaderOn();
        Host.Run(1);
        Assert.True(ReadsPlaces());
        Global.Instance.settingsViewController.Show();
        Host.Run(1);
        Assert.False(ReadsPlaces());
        Global.Instance.settingsViewController.Hide();
        Host.Run(1);
        Assert.True(ReadsPlaces());
        // The flag alone is enough to silence the places, without a camera view being opened.
        Global.Instance.currentLocationManager.isCameraUIStarted = true;
        Host.Run(0.1);
        Assert.False(ReadsPlaces());

        // Compares only the beginning, because more may be spoken after the name.
        static bool ReadsPlaces() => ScreenReader.Elements.Exists(static element => element.Spoken.StartsWith("Place 1", StringComparison.Ordinal));
    }

    [Fact]
    public void A_list_for_the_reader_comes_and_goes_with_it()
    {
        var list = canvas.Child("List");
        // Adding the component switches the node off by itself while no reader is active, and
        // later changes reach it without a frame being run.
        list.Add(new UIAccessibilityOnly());
        Assert.False(list.Active);
        ScreenReader.IsActive = true;
        Assert.True(list.Active);
        ScreenReader.IsActive = false;
        Assert.False(list.Active);
    }

    [Fact]
    public void A_row_without_room_goes_on_in_the_next_line()
    {
        var row = canvas.Child("Row");
        row.Rect.Pin(0, 1, 500, 100);
        row.Add(new HorizontalLayout { Wraps = true, Spacing = 20 });
        row.Add(new SizeFitter { Vertical = Fit.Preferred });
        var chips = Enumerable.Range(0, 3).Select(_ => row.Child("Chip")).ToArray();
        // Two chips take 200 + 20 + 200 = 420 of the 500 units; a third would need 640 and so
        // begins a new line. The height becomes 60 + 20 + 60 = 140, and the third chip stands
        // under the first.
        foreach (var chip in chips) chip.Add(new LayoutElement { PreferredWidth = 200, PreferredHeight = 60 });
        Host.Run(0.1);
        Assert.Equal(140, row.Rect.Height, 0.5f);
        Assert.Equal(chips[0].Position.X, chips[2].Position.X, 0.5f);
    }

    [Fact]
    public void A_device_that_does_not_tell_leaves_texts_as_designed()
    {
        Device.FontScale = 1.8f;
        // With this source the device's 1.8 must not get through: the scale is 1 and bold is off.
        NativeFontSettingsManager.Source = new NativeFontSettingsiOS();
        Assert.Equal(1, NativeFontSettings.GetFontScale());
        Assert.False(NativeFontSettingsManager.GetIsBoldEnabled());
    }

    [Fact]
    public void The_reader_begins_with_a_popups_first_words_and_cannot_leave_it_for_the_hosts_controls()
    {
        EnterGuide();
        var host = canvas.Add(new ReaderGroup());
        // Shares the canvas with the host's group, which it has to disable while the popup is up
        // and enable again as soon as it is hidden.
        canvas.Add(new FlutterManager());
        SwitchReaderOn();
        Global.Instance.CreatePopup("Shall we?", "Only a few steps.");
        Host.Run(0.3);
        Assert.Equal("Shall we?", ScreenReader.Focused?.Spoken);
        Assert.False(host.Enabled);
        Global.Instance.genericPopup.HidePromptUI();
        Assert.True(host.Enabled);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Switches_go_only_where_a_scene_begins_with_the_reader_on(bool isRead)
    {
        var row = canvas.Child("Row");
        // The row is off, so the toggle must be found beneath an inactive parent. What is checked
        // afterwards is the toggle's own state.
        row.Active = false;
        var toggle = row.Child("Toggle");
        toggle.Add(new Toggle());
        // Set before the component is added, since the decision falls when the scene begins.
        ScreenReader.IsActive = isRead;
        canvas.Add(new ToggleDisabler());
        Host.Run(0.1);
        Assert.Equal(!isRead, toggle.Active);
    }

    [Theory, InlineData(-60, true), InlineData(-140, false)]
    public void What_has_mostly_left_the_sheets_head_is_not_read(float offset, bool isRead)
    {
        EnterGuide();
        var head = canvas.Child("Head");
        head.Rect.Pin(0, 0, 600, 200, 300, 300);
        head.Add(new PoiSelectorComponent());
        var name = head.Child("Name");
        // The name stands 100 units high on the lower edge of the head. Moved by -60 it keeps 40
        // units inside and is still read; moved by -140 it has none left.
        name.Rect.Pin(0, 0, 400, 100);
        var element = name.Add(new ReaderElement { Text = "The first ship" });
        name.Add(new AccessibilityDisabledWhileMasked());
        Host.Run(0.1);
        Assert.True(element.Enabled);

        name.Rect.Anchored += new System.Numerics.Vector2(0, offset);
        SwitchReaderOn();
        // Moves the reader to another element, so that the name is judged while it isn't the one
        // being read.
        canvas.Child("Other").Add(new ReaderElement { Text = "Other" }).Select();
        Assert.Equal(isRead, element.Enabled);
    }

    /// <summary>Heights of what stands at the foot, and where the button then has its lower edge.</summary>
    [Theory]
    [InlineData(new float[0], 48)]
    [InlineData(new float[] { 40 }, 48)]
    [InlineData(new float[] { 300, 500, 200 }, 550)]
    public void A_floating_button_rises_above_what_stands_in_its_way_and_sinks_again(float[] heights, float expected)
    {
        EnterGuide();
        var button = canvas.Child("Button");
        // The button rests 48 above the edge. A shelf of 40 doesn't reach it, so it stays. Of 300,
        // 500 and 200 the tallest counts, not their sum, and with a gap of 50 the button rises to
        // 550.
        button.Rect.Pin(1, 0, 300, 144, -48, 48);
        button.Add(new UIPushAwayTarget());
        var shelves = new Node("Shelves");
        shelves.Add(new Canvas { SortOrder = 1000 });
        foreach (float height in heights)
        {
            var shelf = shelves.Child("Shelf");
            shelf.Rect.Pin(1, 0, 600, height);
            shelf.Add(new UIPushAway());
        }
        // Taller than all the shelves but at the opposite side, so it must not lift the button.
        var aside = shelves.Child("Aside");
        aside.Rect.Pin(0, 0, 200, 900);
        aside.Add(new UIPushAway());
        Host.Run(0.1);
        Assert.Equal(expected, button.Rect.Anchored.Y, 0.5f);
        shelves.DestroyNow();
        Host.Run(0.1);
        Assert.Equal(48, button.Rect.Anchored.Y, 0.5f);
    }
}
