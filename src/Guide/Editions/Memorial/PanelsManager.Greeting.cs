/*
 * Puts the host's picture on the stone and runs the thanks after a candle is set down. PlaceCandle
 * and SetDown both ask for the picture, which is loaded only when its address differs from
 * shownAddress. SetDown also starts ActivateBackPanel, a routine that ends by giving the screen
 * back to the button.
 */
using System.Collections;
using System.Globalization;

namespace Lumavo.General;

// What is said to whoever has lit a candle, and the picture on the stone.
public sealed partial class PanelsManager
{
    private const float BeforeGreeting = 1.67f, GreetingSeconds = 4.67f;
    private const int MostCounted = 998;

    private Texture? stonePicture;
    private string shownAddress = "";

    /// <summary>Shows the picture that the host has named, as soon as it is there.</summary>
    public void UpdateMemorivaImage()
    {
        string address = FlutterManager.CurrentMemorivaImageURL;
        if (address.Length == 0) return;
        Logger.LogToConsole("UpdateStoneImageURL command: " + address);
        if (address != shownAddress) UpdateMemorivaImageAsync(address).Forget();
    }

    /// <summary>How many have lit one before; the host's number, as it was on entry.</summary>
    internal static string CandlesLine(int count)
    {
        if (count == 0) return Global.GetTermTranslationOrTerm("Memoriva.FirstCondolences");
        // One is a word of its own, 2 to 998 are digits, and from 999 on it reads "999+"; the
        // result replaces the dots in the term.
        string number = count == 1 ? Global.GetTermTranslationOrTerm("Popup.Greetings.One")
            : count > MostCounted ? "999+" : count.ToString(CultureInfo.InvariantCulture);
        return Global.GetTermTranslationOrTerm("Popup.Greetings.CandlesValue").Replace("...", number, StringComparison.Ordinal);
    }

    private async Task UpdateMemorivaImageAsync(string address)
    {
        // Claimed before the wait, so that a second call for the same address starts no second
        // load.
        shownAddress = address;
        var picture = await StoneMedia.LoadPicture(address, Alive);
        // A newer address may have been claimed during the wait: this picture is then dropped. A
        // failed load clears the address, so the next call tries again.
        if (shownAddress != address) picture?.Destroy();
        else if (picture is null) shownAddress = "";
        else
        {
            stonePicture?.Destroy();
            MemorivaImg.Texture = stonePicture = picture;
            MemorivaImg.Node.Get<AspectFitter>()!.Ratio = (float)picture.Width / picture.Height;
            brass.Node.Active = false;
        }
    }

    private IEnumerator ActivateBackPanel()
    {
        yield return Wait.Seconds(BeforeGreeting);
        greeting.Active = true;
        var fade = greeting.Get<CanvasAppear>()!;
        fade.MakeAppear();
        greetingsText.SetTerm("Popup.Greetings.Greetings");
        candlesAmountText.Text = CandlesLine(FlutterManager.CurrentMemorivaCondolencesCounter);
        yield return Wait.Seconds(GreetingSeconds);
        fade.Disappear();
        // The greeting lies inside KerzeCanvas; hiding that any earlier would cut the fade short.
        yield return Wait.While(() => greeting.Active);
        KerzeCanvas.Active = false;
        KerzeUI.Parent!.Active = true;
    }
}
