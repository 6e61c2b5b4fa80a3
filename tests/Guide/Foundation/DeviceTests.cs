/*
 * Checks how a screen is sorted into phone or tablet, and how InternetChecker watches the
 * connection and tells the visitor. The tests replace the ping, enter an edition and let the
 * host's time run. The findings show in AppStatus, in the checker's two events and in the toasts
 * of the overlay.
 */
using static Lumavo.General.MobileDeviceInfo;

namespace Lumavo.Tests.Foundation;

public class DeviceTests : GuideTest
{
    /// <summary>
    /// The first three measure about 10.1, 7.0 and 5.2 inches across the diagonal, so the limit
    /// lies between the last two. The fourth is 22 inches but twice as high as wide, which makes it
    /// a phone; a width of 0 does too.
    /// </summary>
    [Theory]
    [InlineData(1600, 2560, 299, MobileDeviceType.Tablet)]
    [InlineData(1080, 1920, 315, MobileDeviceType.Tablet)]
    [InlineData(1080, 1920, 420, MobileDeviceType.Phone)]
    [InlineData(2000, 4000, 200, MobileDeviceType.Phone)]
    [InlineData(0, 1920, 420, MobileDeviceType.Phone)]
    public void A_tablet_is_wide_and_larger_than_a_hand(int width, int height, float dpi, MobileDeviceType type) =>
        Assert.Equal(type, TypeOf(width, height, dpi));

    [Fact]
    public void The_internet_is_looked_for_at_the_start_and_every_five_seconds()
    {
        int pings = 0;
        Engine.Network.PingHandler = (_, _) =>
        {
            pings++;
            // Only the second ping fails, so the connection is there, lost and back again.
            return Task.FromResult(pings != 2);
        };
        var heard = new List<string>();
        Messages.Get<InternetAvailableMsg>().AddListener(() => heard.Add("message"));
        Enter("self-guided");
        InternetChecker.Instance!.OnInternetAvailable += () => heard.Add("available");
        InternetChecker.Instance.OnNoInternetAvailable += () => heard.Add("missing");
        AppStatus.Instance!.appUIState = AppStatus.AppUIState.map;

        // The stops at about 4, 7 and 13 seconds fall between the checks at the start, after five
        // and after ten seconds.
        Host.Run(4);
        Assert.True(AppStatus.Instance.internetAvailable);
        Host.Run(3);
        Assert.False(AppStatus.Instance.internetAvailable);
        Host.Run(6);
        Assert.True(AppStatus.Instance.internetAvailable);
        Assert.Equal(["message", "missing", "message", "available"], heard);
    }

    [Fact]
    public void A_ping_that_is_never_answered_counts_as_no_internet_and_is_not_started_over()
    {
        int pings = 0;
        Engine.Network.PingHandler = async (_, token) =>
        {
            pings++;
            // Lasts far longer than the nine seconds of the test, so the ping ends within it only
            // if the token cancels it.
            await Clock.Delay(1000, real: true, token);
            return true;
        };
        Enter("self-guided");
        int missing = 0;
        InternetChecker.Instance!.OnNoInternetAvailable += () => missing++;
        Host.Run(9);
        Assert.Equal(1, missing);
        Assert.InRange(pings, 1, 2);
    }

    /// <summary>
    /// Only a self-guided visitor with the camera on is left in peace; for that case both the toast
    /// and the event are held back.
    /// </summary>
    [Theory]
    [InlineData("self-guided", true, false)]
    [InlineData("self-guided", false, true)]
    [InlineData("guided", true, true)]
    public void Missing_internet_is_told_except_to_those_alone_with_the_camera(string edition, bool isAROn, bool isTold)
    {
        Enter(edition);
        var (checker, overlay) = (InternetChecker.Instance!, Global.Instance.infoOverlay);
        int missing = 0;
        checker.OnNoInternetAvailable += () => missing++;
        Global.Instance.arCalibrationManager.IsAREnabled = isAROn;
        Host.Run(0.5);
        checker.InternetIsNotAvailable();
        Assert.Equal((isTold ? 1 : 0, isTold ? 1 : 0), (overlay.Toasts.Count, missing));
        checker.InternetAvailable();
        Assert.Empty(overlay.Toasts);
    }

    [Fact]
    public void The_camera_clears_the_note_away_for_those_alone()
    {
        Enter("self-guided");
        InternetChecker.Instance!.InternetIsNotAvailable();
        Global.Instance.arCalibrationManager.IsAREnabled = true;
        // No new check is asked for: turning the camera on is enough to remove the toast.
        Host.Run(1);
        Assert.Empty(Global.Instance.infoOverlay.Toasts);
    }

    [Fact]
    public void Nothing_is_checked_during_the_onboarding()
    {
        int pings = 0;
        // Counts and answers yes in one step, as the number is above 0 after the first increment.
        Engine.Network.PingHandler = (_, _) => Task.FromResult(++pings > 0);
        Enter("self-guided");
        Host.Run(2);
        // Leaves out the pings from before the onboarding. In the 20 seconds that follow, checks
        // every five seconds would have raised the count.
        int before = pings;
        AppStatus.Instance!.appUIState = AppStatus.AppUIState.onboarding;
        Host.Run(20);
        Assert.Equal(before, pings);
    }

    [Fact]
    public void The_web_host_counts_only_when_it_answers()
    {
        Enter("self-guided");
        // Only HEAD succeeds, so the check must use that method. Going offline afterwards has to
        // win over this handler, which is still in place.
        Http.Handler = (call, _) => Task.FromResult(new HttpAnswer(call.Method == "HEAD" ? HttpOutcome.Success : HttpOutcome.HttpError, 200, [], null, null));
        Assert.True(Answer(InternetChecker.CheckInternetHTTP()));
        Engine.Network.IsOffline = true;
        Assert.False(Answer(InternetChecker.CheckInternetHTTP()));
    }

    private static bool Answer(Task<bool> question)
    {
        // The host must run until the task is done; reading Result earlier would block the thread
        // that moves the host on.
        Assert.True(Host.RunUntil(() => question.IsCompleted, 10));
        return question.Result;
    }
}
