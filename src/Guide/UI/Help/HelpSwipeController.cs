/*
 * Puts the content of a swiped help into pages that were built beforehand, and keeps the dots in
 * step with the pager. SetPages switches on as many pages as it has content for, lets each
 * HelpSwipePage fill itself, then rewinds. After that the pager's PageChanged event drives
 * OnSwipedPage.
 */
namespace Lumavo.UI.Widgets;

/// <summary>Fills the pages of a help and says which one is seen.</summary>
public sealed class HelpSwipeController(Pager swipePages, PageDots pagination) : Component, IUiComponent
{
    private List<HelpSwipePage> pages = [];

    protected override void OnCreated()
    {
        pages = Node.FindAll<HelpSwipePage>(includeInactive: true);
        swipePages.PageChanged += OnSwipedPage;
    }

    /// <summary>More pages than there is room for are left out.</summary>
    public void SetPages(HelpScreenPage[] infoPages)
    {
        for (int i = 0; i < pages.Count; i++)
        {
            pages[i].Node.Active = i < infoPages.Length;
            // Three infos on six pages fill 0 to 2, with the start button on page 2, and hide 3 to
            // 5.
            if (i < infoPages.Length) pages[i].Fill(infoPages[i], isLast: i == infoPages.Length - 1);
        }
        pagination.Count(infoPages.Length);
        Rewind();
        // Comes after Rewind has refreshed the pager, since it compares with the pager's page
        // count.
        OnSwipedPage(0);
    }

    /// <summary>
    /// Of three pages, 0 and 1 show the dots and 2 hides them; a single page shows none.
    /// </summary>
    public void OnSwipedPage(int index) => pagination.Show(index, visible: index + 1 != swipePages.Pages.Count);

    public void Rewind()
    {
        swipePages.Refresh();
        swipePages.GoTo(0, animated: false);
    }
}

/// <summary>One page of a help: picture, title, text, and the one thing to remember.</summary>
public sealed class HelpSwipePage : Component, IUiComponent
{
    public required TextGraphic titleText { get; init; }
    public required TextGraphic messageText { get; init; }
    public required TextGraphic bulletPoint { get; init; }
    public required RawImage infoImage { get; init; }
    public required Node startButton { get; init; }

    public void Fill(HelpScreenPage page, bool isLast)
    {
        titleText.SetTerm(page.pageTitle);
        messageText.SetTerm(page.pageSubtitle);
        bulletPoint.SetTerm(page.bulletPoint);
        infoImage.Texture = page.image;
        infoImage.Node.Active = page.image is not null;
        // The cast keeps the fraction: 1600 by 900 gives about 1.78.
        if (page.image is { } picture && infoImage.Node.Get<AspectFitter>() is { } shape) shape.Ratio = (float)picture.Width / picture.Height;
        startButton.Active = isLast;
    }
}
