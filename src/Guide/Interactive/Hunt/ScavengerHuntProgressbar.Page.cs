using System.Numerics;

namespace Lumavo.UI.ScavengerHunt;

// A web page over the hunt. One without a browser, or that doesn't load, leaves words in its place.
public sealed partial class ScavengerHuntProgressbar
{
    /// <summary>Gives pages the way of speaking that they may know from other guides.</summary>
    private const string CallScript = "window.call = message => Lumavo.send('call', {message: String(message)});";

    private const string CallMessage = "call";

    /// <summary>Percent of the screen: left and right of its width, top and bottom of its height.</summary>
    public Vector4 webViewDisplayMargin = new(24, 9, 24, 9);

    private WebView? _webViewObject;

    /// <summary>Somebody reads, and isn't looking for pieces.</summary>
    public bool IsPageOpen => pageCanvas.Active;

    /// <summary>The way back closes the page first; the hunt itself stays.</summary>
    public override void GoBack() => CloseWebView();

    public void ShowWebView(string url)
    {
        CloseWebView();
        bool isTutorial = url == Global.GetTermTranslationOrEmpty(tutorialURLTerm);
        againRow.Active = isTutorial;
        closeText.SetTerm(isTutorial ? dontShowAgainCloseButtonTextTerm : "Button.Close");
        FitPage();
        pageCanvas.Active = ClosesOnBack = true;
        pageGroup.Alpha = 0;
        pageGroup.FadeTo(1, PageSeconds);
        Global.genericPopup.OnBecameVisible += CloseWebView;
        OpenWebView(url).Forget();
    }

    private async Task OpenWebView(string url)
    {
        missing.Active = result.Active = false;
        LetPageGo();
        var node = pagePlace.Child("WebViewObject");
        node.Rect.Fill();
        var page = _webViewObject = node.Add(new WebView());
        page.Received += OnMessage;
        page.Ended += ShowWords;
        bool isThere = await page.Load(url);
        if (page != _webViewObject) return;
        if (isThere) page.Run(CallScript);
        else ShowWords();
    }

    private void ShowWords()
    {
        LetPageGo();
        (_currentURL == winPage ? result : missing).Active = true;
    }

    private void LetPageGo()
    {
        _webViewObject?.Node.Destroy();
        _webViewObject = null;
    }

    private static void OnMessage(string name, IReadOnlyDictionary<string, string> values)
    {
        if (name == CallMessage) Logger.LogToConsole($"CallFromJS[{values.GetValueOrDefault("message")}]");
    }

    private void CloseWebView()
    {
        pageCanvas.Active = ClosesOnBack = false;
        LetPageGo();
        if (Global.isInstantiated) Global.genericPopup.OnBecameVisible -= CloseWebView;
    }

    private void FitPage()
    {
        var margin = MobileDeviceInfo.GetDeviceType() == MobileDeviceInfo.MobileDeviceType.Phone ? new Vector4(4, 7, 4, 5) : webViewDisplayMargin;
        page.Rect.Anchor(new(margin.X / 100, margin.W / 100), new(1 - margin.Z / 100, 1 - margin.Y / 100));
    }
}
