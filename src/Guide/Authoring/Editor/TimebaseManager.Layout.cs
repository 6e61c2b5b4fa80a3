namespace Lumavo.UI.GuideMode.Timebase;

// A head with the way back, the pages and what adds to them; below it the page. An upright phone has the pages in a line of their own.
public sealed partial class TimebaseManager
{
    private const int Margin = 60;
    private const float Gap = 42, TabWidth = 360, TabWidthOnPhone = 300;

    private Node pages = null!;
    private EditorHead head = null!;
    private PageSwitch pageSwitch = null!;

    public HorizontalScrollMenu pageSelectorScrollMenu => pageSwitch.Menu;

    public static TimebaseManager Build(Node ui, Global global)
    {
        var view = ui.Screen("Editor Canvas", CanvasOrder.Views).Child("Timebase");
        view.Rect.Fill();
        view.Add(new Image { Colour = Theme.Colour(ColorName.ViewBackgroundColor) });
        var safe = view.Safe();
        var editor = new TimebaseManager();
        editor.head = EditorHead.Build(safe, editor.GoBack, () => editor.Page?.AddNew());
        editor.pageSwitch = PageSwitch.Build(safe, editor.OnPageTurned);
        editor.pages = safe.Child("Pages");
        // Visitors never see them.
        editor.pages.Active = false;
        editor.screens = [.. EditorPages.All.Select(page => new TimebaseScreen(page.Type, page.Make(global).BuildPage(editor.pages, page.Type.ToString())))];
        editor.loadingBar = MediaProgress.Build(safe);
        foreach (var screen in editor.screens) screen.organizer.OnInitializedItemList += editor.ShowHead;
        safe.Add(new SizeWatch(editor.Arrange));
        editor.placement = PlacementView.Build(ui);
        return view.Add(editor);
    }

    /// <summary>What the head offers on this page; an empty one has a button of its own.</summary>
    private void ShowHead() => head.Offer(Page is { IsEmpty: false } page ? page.AddTerm : null);

    private void Arrange()
    {
        bool isPhone = DetailPieces.IsPhone, isUpright = Screen.Width < Screen.Height, hasOwnLine = isPhone && isUpright;
        float top = isPhone ? 36 : Margin, below = top + EditorHead.Height + Gap;
        float width = (isPhone ? TabWidthOnPhone : TabWidth) * screens.Count;
        float aside = head.Arrange(Margin, top, isPhone, hasOwnLine ? 0 : width);
        if (hasOwnLine) width = head.Node.Rect.Width;
        pageSwitch.Node.Rect.InReadingOrder().Pin(0.5f, 1, width, PageSwitch.Height, aside, hasOwnLine ? -below : -top);
        if (hasOwnLine) below += PageSwitch.Height + Gap;
        pages.Rect.Fill(Margin, Margin, below, 0);
        foreach (var screen in screens) screen.organizer.Arrange(hasRoomBeside: !isPhone && !isUpright);
    }
}
