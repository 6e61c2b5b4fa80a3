/*
 * Checks the edition whose map is a web page in a browser: which links reach it, what happens
 * without a browser or an answer, and how it follows screen reader and language. Most tests enter
 * the "webmap" edition and wait in HasPage, since the browser loads by its own clock. They
 * therefore need a browser that can be found on the machine.
 */
using System.Net;
using System.Net.Sockets;

namespace Lumavo.Tests.UI;

public sealed class WebMapTests : GuideTest
{
    /// <summary>
    /// The numbers are read and written anew, so 1e1 becomes 10, and they keep the link's order
    /// even when latitude comes first. Script between them, NaN or a missing second number gives
    /// null.
    /// </summary>
    [Theory]
    [InlineData("geocoordinates:{longitude:10.95,latitude:54.61}", "10.95,54.61")]
    [InlineData("https://tour.example/#geocoordinates:{latitude:-54.61,longitude:10.95}", "-54.61,10.95")]
    [InlineData("geocoordinates:1e1,2", "10,2")]
    [InlineData("geocoordinates:{longitude:1]);alert(1);([1,latitude:2}", null)]
    [InlineData("geocoordinates:{longitude:1,latitude:NaN}", null)]
    [InlineData("geocoordinates:{longitude:1}", null)]
    [InlineData("geocoordinates", null)]
    public void Only_two_numbers_of_a_link_reach_the_page(string link, string? place) => Assert.Equal(place, WebUIMananger.PlaceIn(link));

    [Fact]
    public void Without_a_browser_the_guides_own_map_is_there_and_says_so()
    {
        string? path = Environment.GetEnvironmentVariable("PATH");
        try
        {
            // An empty PATH keeps the browser from being found. It belongs to the whole process,
            // so the finally block restores it even when entering fails; the second try below and
            // later tests depend on it.
            Environment.SetEnvironmentVariable("PATH", "");
            Enter(Edition.Load("webmap"));
        }
        finally
        {
            Environment.SetEnvironmentVariable("PATH", path);
        }
        var map = Global.Instance.webUIMananger!;
        Assert.Equal(PageFault.NoBrowser, map.webView!.Fault);
        Assert.False(map.webView.Node.ActiveInTree);
        Assert.True(Global.Instance.genericNotification.currentlyActive);
        Assert.False(map.OpenCoordinates("https://example.org"));

        Touch(Localisation.Translate("Button.TryAgain"));
        Assert.True(HasPage(map), $"{map.webView.Fault}");
    }

    [Fact]
    public void The_splash_waits_for_the_page_but_not_for_ever()
    {
        // Port 0 lets the system pick a free one. The listener takes connections but never
        // answers, so the page stays on its way.
        using var silent = new TcpListener(IPAddress.Loopback, 0);
        silent.Start();
        var edition = Edition.Load("webmap");
        edition.Configuration.webMapAddress = $"http://{silent.LocalEndpoint}";
        MainScene.Define(edition);
        Scenes.Load(0);
        Assert.True(Host.RunUntil(() => Global.isInstantiated));
        Host.Run(5);
        // After 5 seconds the curtain is still opaque and after 11 it is gone, so the limit lies
        // between.
        Assert.Equal(1, Scenes.Find<OpeningCurtain>()?.Node.Get<CanvasGroup>()?.Alpha);
        Host.Run(6);
        Assert.Null(Scenes.Find<OpeningCurtain>());
    }

    [Fact]
    public void Whoever_hears_the_screen_gets_the_map_that_can_be_read()
    {
        Enter(Edition.Load("webmap"));
        var map = Global.Instance.webUIMananger!;
        Assert.True(HasPage(map), $"{map.webView!.Fault}");
        // Both are switched on, but switching off the system's reader alone must bring the page
        // back.
        ScreenReader.IsEnabled = ScreenReader.IsSystemReaderOn = true;
        Host.Run(0.1);
        Assert.False(map.webView.Node.ActiveInTree);
        ScreenReader.IsSystemReaderOn = false;
        Host.Run(0.1);
        Assert.True(map.webView.Node.ActiveInTree);
    }

    [Fact]
    public void The_page_speaks_the_language_that_is_chosen_in_the_settings()
    {
        Enter(Edition.Load("webmap"));
        var map = Global.Instance.webUIMananger!;
        Assert.True(HasPage(map), $"{map.webView!.Fault}");
        string spoken = "";
        map.webView.Received += (name, values) => spoken = values.GetValueOrDefault("language", "");
        Localisation.CurrentLanguage = "ar";
        // Asks the page itself for its language and direction, joined without a gap: "ar" and
        // "rtl" make "arrtl".
        map.webView.Run("Lumavo.send('tell', {language: document.documentElement.lang + document.documentElement.dir})");
        Host.Run(1);
        Assert.Equal("arrtl", spoken);
    }

    /// <summary>
    /// Loaded is not enough, the page must be on show as well. After a minute in vain this is
    /// false, and the callers then print the fault.
    /// </summary>
    private static bool HasPage(WebUIMananger map) => Until(() => map.webView!.IsLoaded) && map.webView!.Node.ActiveInTree;
}
