/*
 * Opens a popup with two choices, the first of which runs the caller's action while the second
 * sends CloseARMsg; its texts are looked up anew at every call.
 */
using Lumavo.UI.IconRepository;
using Lumavo.UI.Widgets;

namespace Lumavo.AR;

/// <summary>Tells that the place wasn't found and what helps.</summary>
public static class LostCard
{
    public static void Show(Action tryAgain)
    {
        var global = Global.Instance;
        global.CreatePopup(
            global.GetTermTranslationOrTerm("Popup.Lost.Title"), global.GetTermTranslationOrTerm("Popup.Lost.Message"),
            [
                new(global.GetTermTranslationOrTerm("Popup.Lost.TryAgain"), tryAgain),
                new(global.GetTermTranslationOrTerm("Popup.Lost.Map"), Messages.Get<CloseARMsg>().Send),
            ], Icon.NoLocation);
    }
}
