using Lumavo.Users.TourSharing;

namespace Lumavo.Tests.Content;

/// <summary>A server that has too much to do for a while.</summary>
public sealed class BusyServerTests : StationTest
{
    private bool isBusy = true;

    public BusyServerTests()
    {
        Http.Handler = (call, _) => Task.FromResult(isBusy ? new(HttpOutcome.HttpError, 503, [], "busy", null) : Answer(call));
        Network.ContentServer.TryUse("http://127.0.0.1:9#token");
    }

    [Fact]
    public void A_shared_tour_opens_by_itself_once_the_server_has_time_for_it()
    {
        Begin();
        DeepLinkManager.Instance!.OnDeepLinkActivated("lumavo://join?Ab-_09");
        Assert.True(Host.RunUntil(() => Global.genericPopup.currentlyActive, 40));
        Assert.Equal("lumavo://join?Ab-_09", Preferences.GetText("deeplinkURL"));

        isBusy = false;
        Assert.True(Host.RunUntil(() => Station("301") is not null, 40));
        Assert.True(Host.RunUntil(() => !Global.genericPopup.currentlyActive, 1));
    }

    /// <summary>The tour of the last link is fetched again at each start, which nobody has asked for.</summary>
    [Fact]
    public void A_tour_that_is_opened_once_more_waits_until_the_camera_is_closed()
    {
        Preferences.Set("deeplinkURL", "lumavo://join?Ab-_09");
        Preferences.Set(AppStatus.camOnboardingShownKey, 1);
        Permissions.Set(DevicePermission.Camera, PermissionState.Granted);
        Begin();
        Global.stationVisit.Enter(Station("101"));
        Assert.True(Host.RunUntil(() => Global.arCalibrationManager.IsAREnabled, 5));
        isBusy = false;
        Host.Run(30);
        Assert.Null(Station("301"));

        Global.stationVisit.Leave();
        Assert.True(Host.RunUntil(() => Station("301") is not null, 10));
    }

    private static HttpAnswer Answer(HttpCall call)
    {
        string text = call.Address switch
        {
            var address when address.Contains("/sign-in", StringComparison.Ordinal) => """{"token":"session","login":""}""",
            var address when address.Contains("/codes", StringComparison.Ordinal) => """{"code":"Ab-_09","login":"ada"}""",
            var address when address.Contains("/guides/ada/zozez", StringComparison.Ordinal) => """{"login":"ada","stations":[{"stationID":"301"}]}""",
            _ => "",
        };
        if (text == "") return new(HttpOutcome.HttpError, 404, [], "nothing", null);
        if (call.SaveTo is { } path) File.WriteAllText(path, text);
        return new(HttpOutcome.Success, 200, System.Text.Encoding.UTF8.GetBytes(text), null, null);
    }
}
