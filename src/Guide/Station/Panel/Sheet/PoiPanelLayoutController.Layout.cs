/*
 * Builds the sheet's nodes and works out its width, side, height and the place of its list. Build
 * sets up handle, head and list, then hangs watches on what can change size; these call
 * OnSizesChanged, which lays out at once and then brings the position back within bounds. Refresh
 * does the same after the pending layout pass, then reports through its completion and two events.
 * RefreshLayouting picks the portrait or landscape preference by the shape of the canvas. The
 * sheet hangs from its upper edge and reaches Margin further down than needed, which the list has
 * to leave out.
 */
using System.Collections;
using System.Numerics;

namespace Lumavo.UI.Panels.POIPanel.Core;

public sealed partial class PoiPanelLayoutController
{
    internal const int HeadMargin = 12;

    internal const float HandleHeight = 60;

    private const float HandleBar = 120, BarThickness = 12, HandleBend = 14;
    private const float Margin = 150, SideWidth = 1112, PieceSpacing = 24;
    private const int SidePadding = 72, ContentPadding = 60;

    /// <summary>What the buttons at the top of the camera view take.</summary>
    private const float TopButtons = 54 + Pieces.RoundButtonSize + 24;

    /// <summary>Room below the head where the screen has no rounded foot.</summary>
    private const float Foot = 24;

    /// <summary>
    /// Held upright, a phone has no maxWidth, so the sheet fills the width; held sideways, it is at
    /// most 1080 wide and hugs the right edge.
    /// </summary>
    public DeviceLayout _phoneLayout = new()
    {
        _portrait = new(LayoutPreference.Type.portrait) { upperBoundOffset = HandleHeight, scrollableScreenArea = 0.72f },
        _landscape = new(LayoutPreference.Type.landscape)
        {
            lowerBoundOffset = Foot, upperBoundOffset = HandleHeight + Foot, scrollableScreenArea = 0.83f, maxWidth = 1080, align = LayoutPreference.alignment.left,
        },
    };

    /// <summary>
    /// Held sideways, a tablet gets a side panel at the left edge, at most 1112 wide and 72 further
    /// in than the screen's inset.
    /// </summary>
    public DeviceLayout _tabletLayout = new()
    {
        _portrait = new(LayoutPreference.Type.portrait)
        {
            lowerBoundOffset = Foot, upperBoundOffset = HandleHeight + Foot, scrollableScreenArea = 0.58f, maxWidth = 1300,
        },
        _landscape = new(LayoutPreference.Type.landscape)
        {
            lowerBoundOffset = Foot, upperBoundOffset = HandleHeight + Foot, scrollableScreenArea = 0.87f,
            maxWidth = SideWidth, align = LayoutPreference.alignment.right, paddingLeft = SidePadding,
        },
    };

    /// <summary>The pair in use; the introduction lends the sheet more of the screen.</summary>
    public LayoutPreference _portrait, _landscape;

    /// <summary>
    /// The preference applied last. Records compare by value, so an unforced RefreshLayouting
    /// returns when all settings are equal.
    /// </summary>
    private LayoutPreference _currentLayout;

    /// <summary>What the screen's rounded foot takes, and what large letters below the head need more.</summary>
    private float safeBelow;

    private CanvasGroup group = null!, listGroup = null!, headGroup = null!;
    private ReaderGroup readers = null!;
    private Node scrollNode = null!;

    /// <summary>Its left and its right half.</summary>
    private Node[] dragHandleIcon = [];

    public required Node navBarContent { get; init; }

    public Node scrollContent { get; private set; } = null!;

    public PoiScrollRect scrollRect { get; private set; } = null!;

    private DeviceLayout OfDevice => MobileDeviceInfo.GetDeviceType() == MobileDeviceInfo.MobileDeviceType.Phone ? _phoneLayout : _tabletLayout;

    public UiRect panel => Node.Rect;

    public UiRect canvas => Node.Parent!.Rect;

    /// <summary>What a tap on the handle does: it opens and folds the sheet unless somebody takes that away.</summary>
    public Wired onDragHandleClickedEvent { get; private set; } = null!;

    /// <summary>What the head of the open sheet needs more than the closed one's.</summary>
    internal float HeadGrowth
    {
        get;
        set
        {
            // Clear sets 0 whenever it empties the head; an unchanged value costs no new layout.
            if (field == value) return;
            field = value;
            OnSizesChanged();
        }
    }

    private float NavBarHeight => navBarContent.Rect.Height;

    public static PoiPanelLayoutController Build(Node screen)
    {
        var sheet = screen.Child("Sheet");
        sheet.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(Pieces.CardRadius, Pieces.CardRadius, 0, 0) });
        sheet.Add(new Shadow { Offset = new(0, 12) });
        var group = sheet.Add(new CanvasGroup { Alpha = 0, Interactable = false, BlocksInput = false });
        sheet.Rect.Anchor(new(0.5f, 0), new(0.5f, 0));
        sheet.Rect.Pivot = new(0.5f, 1);
        // The pivot is the upper edge, so the sheet starts wholly out of sight, its top 150 below
        // the screen's foot.
        sheet.Rect.Anchored = new(0, -Margin);

        sheet.Add(new UIPushAway());

        var head = sheet.Column("Navigation Bar", PieceSpacing, new Padding(ContentPadding, ContentPadding, 0, HeadMargin));
        StretchBelow(head, HandleHeight);
        head.Add(new SizeFitter { Vertical = Fit.Preferred });

        var controller = new PoiPanelLayoutController
        {
            navBarContent = head, group = group, headGroup = head.Add(new CanvasGroup()),
            readers = sheet.Add(new ReaderGroup { Enabled = false }),
        };
        (controller._portrait, controller._landscape) = (controller.OfDevice._portrait, controller.OfDevice._landscape);
        // Handle and list come before the controller is added and the watches are hung, since a
        // layout run writes to scrollNode.
        controller.BuildHandle(sheet);
        controller.BuildList(sheet);
        sheet.Add(controller);
        screen.Add(new SizeWatch(controller.OnSizesChanged));
        head.Add(new SizeWatch(controller.OnSizesChanged));
        head.Add(new LetterWatch(_ => controller.OnSizesChanged()));
        controller.scrollContent.Add(new SizeWatch(controller.OnSizesChanged));
        return controller;
    }

    public void SetLayout(DeviceLayout layout) => SetLayout(layout._portrait, layout._landscape);

    public void SetLayout(LayoutPreference portrait, LayoutPreference landscape)
    {
        (_portrait, _landscape) = (portrait, landscape);
        // The new pair is applied only after the next layout pass, so sizes read right after this
        // call may still be the old ones.
        Refresh(null);
    }

    /// <summary>Once nothing is left to lay out, brings the sheet in line with its content.</summary>
    public void Refresh(Action? onComplete) => Timers.Run(RefreshWhenLaidOut(onComplete));

    public void RefreshLayouting(bool force)
    {
        // A square canvas counts as portrait. Callers force the run where sizes have changed
        // though the preference has not.
        var preference = canvas.Width > canvas.Height ? _landscape : _portrait;
        if (preference == _currentLayout && !force) return;
        var (safe, scale) = (Screen.SafeArea, Node.Above<Canvas>()!.ScaleFactor);
        _currentLayout = preference;
        // Screen pixels become canvas units: a foot of 100 at a scale of 2 takes 50. A font scale
        // of 1.5 adds half of Height, a scale of 1 nothing.
        safeBelow = safe.Y / scale + PoiDetailsInfoComponent.Height * (NativeFontSettings.GetFontScale() - 1);
        // The alignment names the inner edge, so left gives 1: anchor and pivot both lie at the
        // right, and the width grows inwards from there.
        float side = preference.align switch { LayoutPreference.alignment.left => 1, LayoutPreference.alignment.right => 0, _ => 0.5f };
        panel.InReadingOrder().Anchor(new(side, 0), new(side, 0));
        panel.Pivot = new(side, 1);
        var (before, after) = (safe.X / scale, (Screen.Width - safe.Right) / scale);
        if (panel.IsMirrored) (before, after) = (after, before);
        // Only a sheet at a side keeps clear of the inset there. An inset of 20 at the left and a
        // left padding of 72 make X 92; at the right, 20 without padding makes it -20.
        float inset = side switch { 0 => before, 1 => -after, _ => 0 };
        panel.Anchored = panel.Anchored with { X = inset + preference.paddingLeft - preference.paddingRight };
        // Its lower edge stays out of sight, also while the sheet still sinks to less content.
        panel.SizeDelta = new(WidthOf(preference), MathF.Max(Position, GetUpperBound()) + Margin);
        // Takes the extra length off again, so that the list's end isn't lost below the screen
        // when the sheet is fully open.
        scrollNode.Rect.OffsetMin = new(0, Margin);
        PlaceList();
    }

    /// <summary>
    /// The growth counts only as far as the sheet is open: a head of 200 with a growth of 40 at an
    /// openness of 0.5 puts the list 280 below the sheet's top.
    /// </summary>
    private void PlaceList() => scrollNode.Rect.OffsetMax = new(0, -HandleHeight - NavBarHeight - HeadGrowth * Openness);

    /// <summary>As wide as the screen, or as it is, within what is allowed.</summary>
    private float WidthOf(LayoutPreference preference)
    {
        bool isLimited = preference.maxWidth > 0 || !preference.stretchToWidth;
        // With a maxWidth of 1112, a canvas of 1000 gives 1000 and one of 1600 gives 1112.
        if (!isLimited || canvas.Width <= preference.maxWidth) return canvas.Width;
        return preference.stretchToWidth ? MathF.Floor(preference.maxWidth) : Math.Clamp(panel.Width, 0, preference.maxWidth);
    }

    protected override void OnEnabled()
    {
        // There is nothing to lay out before BuildList has run or while the canvas has no width.
        if (scrollRect is null || canvas.Width <= 0) return;
        DropWaitingHides();
        ApplyLayout();
    }

    /// <summary>
    /// Goes back to the device's own pair, so a layout lent through SetLayout ends when the sheet
    /// is enabled again.
    /// </summary>
    private void ApplyLayout() => SetLayout(OfDevice);

    private IEnumerator RefreshWhenLaidOut(Action? onComplete)
    {
        yield return SceneNodeHelpers.WaitForLayoutComplete;
        // The sheet may have been destroyed during the wait; then neither the completion nor the
        // events run.
        if (!this.Exists()) yield break;
        RefreshLayouting(force: true);
        EnsureWithinBounds();
        onComplete?.Invoke();
        OnPoiContentRefreshed.Raise();
        // PoiBehaviourBase listens to this and forgets that a map pan had shrunk the sheet.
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
        var ground = handle.Add(new TouchSurface());
        dragHandleIcon = [Half(0), Half(1)];
        onDragHandleClickedEvent = handle.Add(new Button { Face = ground }).Click;
        onDragHandleClickedEvent += Toggle;
        handle.Called("Reader.sheet");

        Node Half(int end)
        {
            var half = handle.Child("Bar");
            // Each half is 66 long and reaches 6 past the middle, so the two overlap by the bar's
            // thickness and make 120 together. The pivot at the inner end lets them bend there
            // without a gap.
            half.Rect.Pin(0.5f, 0.5f, HandleBar / 2 + BarThickness / 2, BarThickness, end == 0 ? BarThickness / 2 : -BarThickness / 2);
            half.Rect.Pivot = new(1 - end, 0.5f);
            half.Add(new RoundedImage { Colour = Theme.Colour(ColorName.SlidingToggleDisabledBackgroundColor), Radii = new(BarThickness / 2), TakesTouches = false });
            return half;
        }
    }

    /// <summary>The handle's bar points down while the sheet is open.</summary>
    private void BendHandle(float share)
    {
        // Opposite angles lift the outer ends: a share of 0 leaves the bar straight, 0.5 turns
        // each half by 7.
        dragHandleIcon[0].LocalAngles = new(0, 0, -HandleBend * share);
        dragHandleIcon[1].LocalAngles = new(0, 0, HandleBend * share);
    }

    private void BuildList(Node sheet)
    {
        scrollNode = sheet.Child("Scroll List");
        scrollNode.Rect.Fill(0, 0, HandleHeight, Margin);
        scrollNode.Add(new TouchSurface());
        scrollNode.Add(new Mask());
        listGroup = scrollNode.Add(new CanvasGroup { Alpha = 0, Interactable = false, BlocksInput = false });
        scrollContent = scrollNode.Column("Content", 36, new Padding(ContentPadding, ContentPadding, 0, 24));
        StretchBelow(scrollContent, 0);
        scrollContent.Add(new SizeFitter { Vertical = Fit.Preferred });
        scrollRect = scrollNode.Add(new PoiScrollRect(this) { Content = scrollContent.Rect, Viewport = scrollNode.Rect });
        // A child of the list's frame, not of its content, so Clear doesn't remove it. It stays
        // off until OnPanelDrag measures a speed of at least Quick.
        ScrollCollider = scrollNode.Child("Scroll Collider");
        ScrollCollider.Rect.Fill();
        ScrollCollider.Add(new TouchSurface());
        ScrollCollider.Active = false;
    }

    /// <summary>A tap on the handle opens the sheet, or takes it back to its head.</summary>
    private void Toggle()
    {
        // A sheet that stands anywhere below fully open, even halfway, opens first.
        if (IsBelowTop) Open();
        else Lower();
    }

    private static void StretchBelow(Node node, float top, float height = 0)
    {
        // Anchored to both upper corners, the node takes its parent's width and grows downwards. A
        // height of 0 is for nodes whose SizeFitter sets it.
        node.Rect.Anchor(Vector2.UnitY, Vector2.One);
        node.Rect.Pivot = new(0.5f, 1);
        node.Rect.SizeDelta = new(0, height);
        node.Rect.Anchored = new(0, -top);
    }
}
