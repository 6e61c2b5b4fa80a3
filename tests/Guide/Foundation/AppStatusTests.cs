/*
 * Checks AppStatus as a component on a node: when its state events are raised, which preferences
 * its start writes or removes, how a change of focus reaches its callbacks, and how its single
 * instance is found, made and lost. Start and focus take effect while the host runs, so those
 * tests move it on before they look.
 */
using static Lumavo.General.AppStatus;

namespace Lumavo.Tests.Foundation;

public class AppStatusTests : GuideTest
{
    [Fact]
    public void The_camera_state_tells_real_changes_and_the_ui_state_every_set()
    {
        var status = new Node("Status").Add(new AppStatus());
        var heard = new List<string>();
        status.OnARStateUpdated += (old, now) => heard.Add($"{old}>{now}");
        status.OnAppUIStateUpdated += (old, now) => heard.Add($"{old}>{now}");
        // Raises nothing, as the state is init already. The UI state differs: setting map a second
        // time is reported as "map>map".
        status.arState = ARState.init;
        status.arState = ARState.calibrated;
        status.appUIState = AppUIState.map;
        status.SetAppUIState(AppUIState.map);
        Assert.Equal(["init>calibrated", "init>map", "map>map"], heard);
    }

    [Fact]
    public void A_first_start_seeds_preferences_and_a_later_one_respects_them()
    {
        Preferences.Set(showStartOnboardingKey, 0);
        Preferences.Set(resetTourProgressKey, 1);
        Preferences.Set("stationsVisited", "{}");
        new Node("Global").Add(new Global { settings = new(), contentManager = new() });
        new Node("Status").Add(new AppStatus());
        Host.Step(0.1);
        Assert.Equal(1, Preferences.GetInt(firstStartKey));
        Assert.True(Preferences.Has(camOnboardingShownKey));
        // The default of 7 tells a stored 0 from a missing key. The onboarding choice of 0
        // survived the start, while the request to reset went from 1 to 0 and took the visited
        // stations with it.
        Assert.Equal(0, Preferences.GetInt(showStartOnboardingKey, 7));
        Assert.Equal(0, Preferences.GetInt(resetTourProgressKey, 7));
        Assert.False(Preferences.Has("stationsVisited"));
    }

    [Fact]
    public void Focus_goes_to_those_who_asked()
    {
        var heard = new List<string>();
        var status = new Node("Status").Add(new AppStatus());
        status.onFocus = () => heard.Add("gained");
        status.onUnfocus = () => heard.Add("lost");
        Host.Run(0.1);
        // Drops whatever the start itself reported, so that only the two changes below are
        // counted.
        heard.Clear();
        App.SetFocus(false);
        Host.Run(0.1);
        App.SetFocus(true);
        Host.Run(0.1);
        Assert.Equal(["lost", "gained"], heard);
    }

    [Fact]
    public void One_instance_is_found_or_made_and_after_its_end_only_a_scene_brings_the_next()
    {
        Assert.False(AppStatus.isInstantiated);
        // With none in the scene, asking makes one on a node of its own. Once that is destroyed,
        // asking gives null until a scene adds the next.
        var made = AppStatus.Instance!;
        Assert.Same(made, AppStatus.Instance);
        Assert.Equal("Lumavo.General.AppStatus (Singleton)", made.Node.Name);
        made.Node.DestroyNow();
        Assert.False(AppStatus.isInstantiated);
        Assert.Null(AppStatus.Instance);

        var next = new Node("Next scene").Add(new AppStatus());
        Assert.Same(next, AppStatus.Instance);
        Host.Quit();
        Assert.Null(AppStatus.Instance);
    }
}
