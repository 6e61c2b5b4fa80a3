using System.Numerics;
using Lumavo.UI.Widgets;

namespace Lumavo.UI.GuideMode.Timebase;

// A head with the way back, the pages and what adds to them; below it the page. An upright phone has the pages in a line of their own.
public sealed partial class TimebaseManager
{
    private const int Margin = 60;
    private const float HeadHeight = Pieces.RoundButtonSize, Gap = 42, TabWidth = 360;

    private Node pages = null!;
    private Node head = null!, addContentButton = null!;
    private PageSwitch pageSwitch = null!;

    public HorizontalScrollMenu pageSelectorScrollMenu => pageSwitch.Menu;

    /// <summary>Tablets have room for a list and what was chosen from it; phones show one after the other.</summary>
    private static bool HasRoomBeside => MobileDeviceInfo.GetDeviceType() != MobileDeviceInfo.MobileDeviceType.Phone;

    public static TimebaseManager Build(Node ui, Global global)
    {
        var view = ui.Screen("Editor Canvas", CanvasOrder.Views).Child("Timebase");
        view.Rect.Fill();
        view.Add(new Image { Colour = Theme.Colour(ColorName.ViewBackgroundColor) });
        var safe = view.Safe();
        var editor = new TimebaseManager();
        editor.BuildHead(safe);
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

    private void BuildHead(Node safe)
    {
        head = safe.Row("Head", Gap);
        head.RoundButton("arrow-left", GoBack).Node.Add(new TurnsWithReading());
        var title = head.Say("Title", "Editor.Title");
        title.Wraps = false;
        LanguageChip.Build(head);
        head.Sized("Gap", 0, 1).Get<LayoutElement>()!.FlexibleWidth = 1;
        addContentButton = head.InkCapsule("Button.AddContent", "plus", () => Page?.AddNew()).Node;
        pageSwitch = PageSwitch.Build(safe, OnPageTurned);
    }

    /// <summary>What the head offers on this page; an empty one has a button of its own.</summary>
    private void ShowHead()
    {
        string? adding = Page?.AddTerm;
        addContentButton.Active = adding != null && Page is { IsEmpty: false };
        addContentButton.Find<RichLabel>(includeInactive: true)!.SetTerm(adding);
    }

    private void Arrange()
    {
        bool isBeside = HasRoomBeside, isUpright = !isBeside && Screen.Width < Screen.Height;
        float width = head.Parent!.Rect.Width;
        float line = isBeside ? Margin : 36;
        head.Rect.Anchor(Vector2.UnitY, Vector2.One);
        head.Rect.Pivot = new(0.5f, 1);
        (head.Rect.SizeDelta, head.Rect.Anchored) = (new(-2 * Margin, HeadHeight), new(0, -line));
        var title = head.Find<RichLabel>()!;
        title.Apply(Theme.Text(isUpright ? "Body" : "Title").Style);
        title.Weight = Math.Max(600, title.Weight);
        head.Get<HorizontalLayout>()!.Spacing = isUpright ? 24 : Gap;
        addContentButton.Find<RichLabel>(includeInactive: true)!.Node.Active = isBeside;

        float below = line + HeadHeight + Gap;
        pageSwitch.Node.Rect.Pin(0.5f, 1, isUpright ? width - 2 * Margin : TabWidth * screens.Count, PageSwitch.Height, 0, isUpright ? -below : -line);
        if (isUpright) below += PageSwitch.Height + Gap;
        pages.Rect.Fill(Margin, Margin, below, 0);
        foreach (var screen in screens) screen.organizer.Arrange(isBeside);
    }
}
