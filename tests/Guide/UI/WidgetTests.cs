using System.Numerics;
using Lumavo.Engine;
using Lumavo.General;
using Lumavo.UI;
using Lumavo.Scripts.UI.Widgets;
using Lumavo.UI.Theming;
using Lumavo.UI.Widgets;

namespace Lumavo.Tests.UI;

public sealed class WidgetTests : GuideTest
{
    private readonly Node canvas;
    private readonly List<string> diary = [];

    public WidgetTests()
    {
        Enter("self-guided");
        canvas = new Node("Canvas");
        canvas.Add(new Canvas { SortOrder = 200 });
    }

    [Theory]
    [InlineData("31", 1, "1742", false)] // 31 February
    [InlineData("29", 1, "1742", false)]
    [InlineData("29", 1, "1744", true)]
    [InlineData("first", 4, "1742", false)]
    [InlineData("14", 4, "", false)]
    [InlineData(" 14 ", 4, "1742", true)]
    public void A_day_that_never_was_keeps_the_question_open(string day, int monthIndex, string year, bool isTaken)
    {
        DateOnly? answer = null;
        Global.Instance!.CreatePopup("When?", "", new PromptButton("Button.OK", (DateOnly date) => answer = date));
        Host.Run(0.5);
        var picker = Global.Instance.genericPopup!.Node.Find<DatePicker>()!;
        var fields = picker.Node.FindAll<TextField>();
        fields[0].SetQuietly(day);
        fields[1].SetQuietly(year);
        picker.Node.Find<Dropdown>()!.SetQuietly(monthIndex);
        Touch("OK");
        Assert.Equal(isTaken, answer is not null);
        Assert.Equal(isTaken, !Global.Instance.genericPopup!.currentlyActive);
    }

    [Theory]
    [InlineData("keeper@light.house", true)]
    [InlineData("  keeper@light.house ", true)]
    [InlineData("keeper@light.house.", false)]
    [InlineData("The keeper <keeper@light.house>", false)]
    [InlineData("keeper", false)]
    public void Only_a_bare_address_counts(string text, bool isValid) => Assert.Equal(isValid, EmailFieldController.IsValid(text));

    [Fact]
    public void A_button_with_faces_goes_through_them_rests_and_begins_again()
    {
        var node = canvas.Child("Button");
        var faces = node.Add(new MultiButton { startActive = true, deactivateAfterLastFace = true });
        foreach (var name in (string[])["slow", "fast"]) faces.buttonFaces.Add(new(null, name, isShown => diary.Add($"{name} {isShown}")));
        faces.SetActive(true);
        diary.Clear();
        Host.Run(0.1);
        for (int i = 0; i < 3; i++) Pointer.Click(node);
        Assert.Equal(["slow False", "fast True", "fast False", "fast False", "slow True"], diary);
    }

    [Fact]
    public void Entries_that_do_not_fit_begin_a_row_and_an_empty_list_hides_until_it_is_marked()
    {
        var node = canvas.Child("Grid");
        node.Rect.Pin(0, 1, 500, 10);
        var grid = node.Add(new FlexibleGridLayoutGroup { padding = new Padding(10), spacing = 20 });
        foreach (int width in (int[])[200, 200, 300]) node.Child("Entry(Clone)").Rect.SetSize(new Vector2(width, 60));
        Host.Run(0.2);
        Assert.Equal([new(10, -10), new(230, -10), new(10, -90)], node.Children.Select(entry => entry.Rect.Anchored));
        Assert.Equal(160, node.Rect.Height);

        foreach (var entry in node.Children) entry.Active = false;
        grid.SetDirty();
        Host.Run(0.2);
        Assert.False(node.Active);
        node.Children[1].Active = true;
        grid.SetDirty();
        Host.Run(0.2);
        Assert.True(node.Active);
    }

    [Fact]
    public void A_screen_turned_and_turned_back_is_told_of_twice()
    {
        DetectDeviceOrientationChange.Listen(() => diary.Add(Screen.Width > Screen.Height ? "lying" : "upright"));
        Screen.Hold(ScreenOrientation.Portrait);
        Host.Run(0.12);
        Screen.Hold(ScreenOrientation.LandscapeLeft);
        Host.Run(1);
        Assert.Equal("lying", diary[^1]);
        Assert.Equal(2, diary.Count);
    }

    [Theory]
    [InlineData(MobileDeviceClassByScreen.iPhoneXXS13, false, 1)]
    [InlineData(MobileDeviceClassByScreen.iPhoneXXS13, true, 0.8f)]
    [InlineData(MobileDeviceClassByScreen.iPhone6sToXR, false, 1.5f)] // not listed: the fallback's
    public void An_exact_scale_comes_before_the_fallback(MobileDeviceClassByScreen device, bool isLying, float scale)
    {
        var preset = new OrientationScalerPreset { scaleDefinitions = [new(MobileDeviceClassByScreen.iPadPro, 1.2f, 1.2f), new(MobileDeviceClassByScreen.iPhoneXXS13, 1, 0.8f), new(MobileDeviceClassByScreen.iPadPro, 1.5f, 1.5f)] };
        Assert.Equal(scale, preset.ScaleFor(device, isLying));
        Assert.Equal(0.9f, new OrientationScalerPreset().ScaleFor(device, isLying));
    }

    [Fact]
    public void A_theme_dresses_by_name_and_an_unknown_name_changes_nothing()
    {
        var node = canvas.Child("Text");
        var label = node.Add(new RichLabel { Colour = Colour.White.WithAlpha(0.5f) });
        var colour = node.Add(new ApplyColorTheming { colorName = "AccentColor", dontSetAlphaValue = true });
        var text = node.Add(new ApplyTextTheming { textClassName = "Display" });
        Assert.Equal(Colour.Hex("#C8431F").WithAlpha(0.5f), label.Colour);
        Assert.Equal(84, label.Size);
        (colour.colorName, text.textClassName) = ("NoSuchColour", "NoSuchClass");
        colour.ApplyTheme(false);
        text.ApplyTheme(false);
        Assert.Equal(Colour.Hex("#C8431F").WithAlpha(0.5f), label.Colour);
        Assert.Equal(84, label.Size);
    }

    [Fact]
    public void A_hint_that_was_taken_back_while_it_waited_never_shows()
    {
        var node = canvas.Child("Nudge");
        var icon = node.Child("Icon").Add(new Image());
        var nudge = node.Add(new NudgeHelper { icon = icon });
        nudge.ScheduleNudge(canvas, isScreenSpace: true, waitTimeInSeconds: 1);
        Host.Run(0.5);
        AppStatus.Instance!.arState = AppStatus.ARState.calibrated;
        Host.Run(3);
        Assert.False(node.Active);

        nudge.ScheduleNudge(canvas, isScreenSpace: true, waitTimeInSeconds: 0);
        Host.Run(1);
        Assert.Equal(1, icon.Colour.A);
    }

    [Theory]
    [InlineData(90, 450, true)]
    [InlineData(110, 500, false)]
    [InlineData(90, 380, false)]
    public void A_swipe_from_the_left_edge_goes_back(int from, int to, bool goesBack)
    {
        var first = canvas.Child("First");
        var stack = first.Add(new StackedView { isVisible = true });
        var second = stack.PushView(Template.Of("Second", static _ => { }), deferAnimation: false);
        Host.Run(0.5);
        InputFeed.Press(0, new(from, 600));
        Host.Run(0.05);
        InputFeed.Move(0, new(to, 600));
        Host.Run(0.05);
        InputFeed.Release(0);
        Host.Run(0.6);
        Assert.Equal(goesBack, !second.Exists());
    }
}
