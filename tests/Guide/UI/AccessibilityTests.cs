using _Lumavo.Scripts.General.NativeFontSettings;
using Lumavo.Engine;
using Lumavo.General;

namespace Lumavo.Tests;

/// <summary>Large letters, and the guide's part in reading the screen aloud.</summary>
public sealed class AccessibilityTests : GuideTest
{
    private readonly Node canvas;

    public AccessibilityTests()
    {
        canvas = new("Canvas");
        canvas.Add(new Canvas());
    }

    [Theory]
    [InlineData(0.85f, false, 50, 50, 500)]
    [InlineData(1.4f, false, 50, 70, 500)]
    [InlineData(2.5f, true, 50, 90, 700)]
    [InlineData(1, true, 20, 35, 700)]
    public void Texts_follow_the_devices_letters_and_find_back_to_their_design(float scale, bool isBold, float designed, float shown, int weight)
    {
        var text = canvas.Child("Text").Add(new Label { Text = "Harbour", Size = designed, LineHeight = designed, Weight = 500, Wraps = false });
        text.Node.Add(new NativeFontSettings());
        (Device.FontScale, Device.BoldText) = (scale, isBold);
        Assert.Equal(shown, text.PreferredSize.Y, 1.5f);
        Assert.Equal(weight, Math.Max(text.Weight, text.LeastWeight));

        (Device.FontScale, Device.BoldText) = (1, false);
        Assert.Equal(MathF.Max(35, designed), text.PreferredSize.Y, 1.5f);
        Assert.Equal(500, Math.Max(text.Weight, text.LeastWeight));
    }

    [Fact]
    public void A_list_for_the_reader_comes_and_goes_with_it()
    {
        var list = canvas.Child("List");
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
        foreach (var chip in chips) chip.Add(new LayoutElement { PreferredWidth = 200, PreferredHeight = 60 });
        Host.Run(0.1);
        Assert.Equal(140, row.Rect.Height, 0.5f);
        Assert.Equal(chips[0].Position.X, chips[2].Position.X, 0.5f);
    }
}
