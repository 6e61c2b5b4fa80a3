/*
 * Checks how the settings are reached, how they change language and close, and how the choice of
 * what hides content is stored. Each case starts in the self-guided tour, and one enters another
 * tour in its place. Stored values are read through the settings view, also after a change of
 * device.
 */
namespace Lumavo.Tests.UI;

public sealed class SettingsTests : GuideTest
{
    private static SettingsViewController Settings => Global.Instance.settingsViewController;

    public SettingsTests() => Enter("self-guided");

    /// <summary>
    /// There is one tap more than there are pauses. Two taps are too few and pauses of 0.8 seconds
    /// too long; after 1.6 seconds the early tap no longer counts, but the three that follow do.
    /// </summary>
    [Theory]
    [InlineData(false, 0.4)]
    [InlineData(true, 0.4, 0.4)]
    [InlineData(false, 0.8, 0.8)]
    [InlineData(true, 1.6, 0.2, 0.2)]
    public void Three_quick_taps_on_the_makers_sign_open_the_settings(bool opens, params double[] pauses)
    {
        Settings.ShowSettingsViewFromLumavoButton();
        foreach (double pause in pauses)
        {
            Host.Run(pause);
            Settings.ShowSettingsViewFromLumavoButton();
        }
        Host.Run(0.5);
        Assert.Equal(opens, Settings.isVisible);
    }

    [Fact]
    public void They_open_from_the_picture_that_stands_for_a_map()
    {
        TakeUp(DeviceProfile.Phone);
        Begin("without-map");
        Host.Run(8.5);
        Touch("Button.settings");
        Assert.True(Settings.isVisible);
    }

    [Fact]
    public void Another_language_rewords_the_view_and_the_way_back_leads_out_step_by_step()
    {
        Settings.Show();
        Touch("Language");
        Touch("Deutsch");
        Assert.Contains(Settings.Node.FindAll<TextGraphic>(), label => label.Text == "Einführung noch einmal zeigen");

        // The first Escape leaves the choice of language, the second the settings.
        Strike(Key.Escape);
        Assert.True(Settings.isVisible);
        Strike(Key.Escape);
        Assert.False(Settings.isVisible);
    }

    [Fact]
    public void The_choice_what_hides_content_is_kept_and_nonsense_leaves_the_usual()
    {
        Assert.Equal(new OcclusionSettings(), Settings.GetOcclusionSettings(force: true));
        Settings.SaveOcclusionSettings(new() { humanSegmentationEnabled = false, environmentOcclusionEnabled = true });
        Assert.Equal("""{"humanSegmentationEnabled":false,"environmentOcclusionEnabled":true}""", Preferences.GetText("OcclusionSettings"));

        // Text that cannot be parsed must give the usual values and no exception, even after
        // another device is taken up.
        Preferences.Set("OcclusionSettings", "{nonsense");
        Preferences.Save();
        TakeUp(DeviceProfile.Tablet);
        Enter("self-guided");
        Assert.Equal(new OcclusionSettings(), Settings.GetOcclusionSettings(force: true));
    }

    /// <summary>
    /// Holds the key for a tenth of a second before letting go, then leaves time for the view to
    /// move.
    /// </summary>
    private static void Strike(Key key)
    {
        InputFeed.KeyDown(key);
        Host.Run(0.1);
        InputFeed.KeyUp(key);
        Host.Run(0.6);
    }
}
