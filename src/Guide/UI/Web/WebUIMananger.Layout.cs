/*
 * Builds the nodes the web page needs and makes the page itself on demand. Build lays out a
 * background that takes touches, a canvas with a cover for the page, and the home mode button, and
 * hands back the manager. LoadPage calls AddPage later, when there is no page yet.
 */
namespace Lumavo.UI;

public sealed partial class WebUIMananger
{
    private const float Margin = 48;

    private Node pageCanvas = null!, cover = null!;

    /// <summary>Lies below the map's buttons, so that nobody moves the guide's own map through a hole in the page.</summary>
    private Node webViewBackground = null!;

    private Node markerCanvasHomemodeButton = null!;

    /// <summary>
    /// The manager joins its node last, when the nodes that ShowWhatIsWanted and LoadPage use are
    /// already set.
    /// </summary>
    public static WebUIMananger Build(Node ui, ProjectConfiguration settings)
    {
        var manager = new WebUIMananger { baseURL = settings.webMapAddress, project = settings.webMapProject };
        manager.webViewBackground = ui.Screen("Web Map Background", CanvasOrder.BelowMap);
        manager.webViewBackground.Child("Touches").Rect.Fill();
        manager.webViewBackground.Children[0].Add(new TouchSurface());

        manager.pageCanvas = ui.Screen("Web Map Canvas", CanvasOrder.WebMap);
        manager.cover = manager.pageCanvas.Child("Cover");
        manager.cover.Rect.Fill();
        manager.cover.Add(new Image { Colour = Theme.Colour(ColorName.ViewBackgroundColor) });

        var place = ui.Screen("Home Mode Button Canvas", CanvasOrder.WebMap).Safe();
        var button = place.PillButton("WebMap.AtHome", "house", manager.EnterHomeMode).Node;
        button.Rect.InReadingOrder().Pin(1, 0, 0, Pieces.RoundButtonSize, -Margin, Margin);
        button.Add(new UIPushAwayTarget());
        manager.markerCanvasHomemodeButton = button;
        // Hidden until OnContentIsThere finds a station with a twin that isn't calibrated yet.
        button.Active = false;
        return ui.Child("Web Map").Add(manager);
    }

    /// <summary>
    /// Both handlers are attached before LoadPage starts loading, so an early end of the browser is
    /// heard too.
    /// </summary>
    private WebView AddPage()
    {
        var node = pageCanvas.Child("Page");
        node.Rect.Fill();
        var page = node.Add(new WebView { TellsPlace = true });
        page.Received += OnMessage;
        page.Ended += TellMissing;
        return page;
    }
}
