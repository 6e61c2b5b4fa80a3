using System.Collections;
using System.Numerics;
using Lumavo.Helpers;

namespace Lumavo.UI.Panels.POIPanel.Core;

public sealed partial class PoiPanelLayoutController
{
    private const float HandleHeight = 60, Margin = 150, HeadMargin = 36, SideWidth = 1112;
    private const int SidePadding = 72, ContentPadding = 60;

    public DeviceLayout phoneLayout = new()
    {
        _portrait = new(LayoutPreference.Type.portrait) { scrollableScreenArea = 0.74f },
        _landscape = new(LayoutPreference.Type.landscape) { scrollableScreenArea = 0.88f, stretchToWidth = false, maxWidth = 1080, align = LayoutPreference.alignment.left },
    };

    public DeviceLayout tabletLayout = new()
    {
        _portrait = new(LayoutPreference.Type.portrait) { scrollableScreenArea = 0.6f, maxWidth = 1300 },
        _landscape = new(LayoutPreference.Type.landscape)
        {
            scrollableScreenArea = 0.9f, stretchToWidth = false, maxWidth = SideWidth, align = LayoutPreference.alignment.right, paddingLeft = SidePadding,
        },
    };

    /// <summary>The pair in use; the introduction lends the sheet more of the screen.</summary>
    public LayoutPreference _portrait, _landscape;

    private LayoutPreference _currentLayout;
    private CanvasGroup group = null!, listGroup = null!, headGroup = null!;
    private Node scrollNode = null!;

    public required Node navBarContent { get; init; }

    public Node scrollContent { get; private set; } = null!;

    public PoiScrollRect scrollRect { get; private set; } = null!;

    private DeviceLayout OfDevice => MobileDeviceInfo.GetDeviceType() == MobileDeviceInfo.MobileDeviceType.Phone ? phoneLayout : tabletLayout;

    private UiRect Canvas => Node.Parent!.Rect;

    private float NavBarHeight => navBarContent.Rect.Height;

    public static PoiPanelLayoutController Build(Node canvas)
    {
        var sheet = canvas.Child("Sheet");
        sheet.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(Pieces.CardRadius, Pieces.CardRadius, 0, 0) });
        sheet.Add(new Shadow { Offset = new(0, 12) });
        var group = sheet.Add(new CanvasGroup { Alpha = 0, Interactable = false, BlocksInput = false });
        sheet.Rect.Anchor(new(0.5f, 0), new(0.5f, 0));
        sheet.Rect.Pivot = new(0.5f, 1);
        sheet.Rect.Anchored = new(0, -Margin);

        sheet.Add(new KeepsToastsAbove());

        var head = sheet.Column("Navigation Bar", 24, new Padding(ContentPadding, 0));
        StretchBelow(head, HandleHeight);
        head.Add(new SizeFitter { Vertical = Fit.Preferred });

        var controller = new PoiPanelLayoutController { navBarContent = head, group = group, headGroup = head.Add(new CanvasGroup()) };
        (controller._portrait, controller._landscape) = (controller.OfDevice._portrait, controller.OfDevice._landscape);
        controller.BuildHandle(sheet);
        controller.BuildList(sheet);
        sheet.Add(controller);
        canvas.Add(new SizeWatch(controller.OnSizesChanged));
        head.Add(new SizeWatch(controller.OnSizesChanged));
        controller.scrollContent.Add(new SizeWatch(controller.OnSizesChanged));
        return controller;
    }

    public void SetLayout(DeviceLayout layout) => SetLayout(layout._portrait, layout._landscape);

    public void SetLayout(LayoutPreference portrait, LayoutPreference landscape)
    {
        (_portrait, _landscape) = (portrait, landscape);
        Refresh(null);
    }

    /// <summary>Once nothing is left to lay out, brings the sheet in line with its content.</summary>
    public void Refresh(Action? onComplete) => Timers.Run(RefreshWhenLaidOut(onComplete));

    public void RefreshLayouting(bool force)
    {
        var preference = Canvas.Width > Canvas.Height ? _landscape : _portrait;
        if (preference == _currentLayout && !force) return;
        var (safe, scale) = (Screen.SafeArea, Node.Above<Canvas>()!.ScaleFactor);
        _currentLayout = preference with { lowerBoundOffset = preference.lowerBoundOffset + safe.Y / scale };
        float side = preference.align switch { LayoutPreference.alignment.left => 1, LayoutPreference.alignment.right => 0, _ => 0.5f };
        float width = preference.maxWidth > 0 ? MathF.Min(Canvas.Width, preference.maxWidth) : Canvas.Width;
        var rect = Node.Rect;
        rect.Anchor(new(side, 0), new(side, 0));
        rect.Pivot = new(side, 1);
        float inset = side switch { 0 => safe.X / scale, 1 => (safe.Right - Screen.Width) / scale, _ => 0 };
        rect.Anchored = rect.Anchored with { X = inset + preference.paddingLeft - preference.paddingRight };
        rect.SizeDelta = new(width, GetUpperBound() + Margin);
        scrollNode.Rect.OffsetMax = new(0, -HandleHeight - NavBarHeight - HeadMargin);
        scrollNode.Rect.OffsetMin = new(0, Margin);
    }

    protected override void OnEnabled()
    {
        if (scrollRect is not null && Canvas.Width > 0) ApplyLayout();
    }

    private void ApplyLayout() => SetLayout(OfDevice);

    private IEnumerator RefreshWhenLaidOut(Action? onComplete)
    {
        yield return SceneNodeHelpers.WaitForLayoutComplete;
        if (!this.Exists()) yield break;
        RefreshLayouting(force: true);
        EnsureWithinBounds();
        onComplete?.Invoke();
        OnPoiContentRefreshed.Raise();
        OnPanelMoved.Raise();
    }

    private void OnSizesChanged()
    {
        if (!IsAttached) return;
        RefreshLayouting(force: true);
        EnsureWithinBounds();
    }

    private void BuildHandle(Node sheet)
    {
        var handle = sheet.Child("Handle");
        StretchBelow(handle, 0, HandleHeight);
        handle.Add(new TouchSurface());
        var bar = handle.Child("Bar");
        bar.Rect.Pin(0.5f, 0.5f, 120, 12);
        bar.Add(new RoundedImage { Colour = Theme.Colour("ThirdInkColor").WithAlpha(0.35f), Radii = new(6), TakesTouches = false });
        handle.Add(new Button { Face = bar.Get<RoundedImage>() }).Click += Toggle;
    }

    private void BuildList(Node sheet)
    {
        scrollNode = sheet.Child("Scroll List");
        scrollNode.Rect.Fill(0, 0, HandleHeight, Margin);
        scrollNode.Add(new TouchSurface());
        scrollNode.Add(new Mask());
        listGroup = scrollNode.Add(new CanvasGroup { Alpha = 0 });
        scrollContent = scrollNode.Column("Content", 36, new Padding(ContentPadding, ContentPadding, 0, 72));
        StretchBelow(scrollContent, 0);
        scrollContent.Add(new SizeFitter { Vertical = Fit.Preferred });
        scrollRect = scrollNode.Add(new PoiScrollRect(this) { Content = scrollContent.Rect, Viewport = scrollNode.Rect });
    }

    /// <summary>A tap on the handle opens the sheet, or takes it back to its head.</summary>
    private void Toggle()
    {
        if (IsBelowTop) Open();
        else Show(true, false, 0);
    }

    private static void StretchBelow(Node node, float top, float height = 0)
    {
        node.Rect.Anchor(Vector2.UnitY, Vector2.One);
        node.Rect.Pivot = new(0.5f, 1);
        node.Rect.SizeDelta = new(0, height);
        node.Rect.Anchored = new(0, -top);
    }

    private sealed class SizeWatch(Action changed) : Component, IUiComponent
    {
        protected override void OnRectChanged() => changed();
    }
}
