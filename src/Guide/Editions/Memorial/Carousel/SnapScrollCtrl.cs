using System.Collections;
using System.Numerics;

namespace Lumavo.General;

/// <summary>Things in a row under a finger: one of them comes to rest in the middle and grows there.</summary>
public partial class SnapScrollCtrl : Component, IUiComponent
{
    /// <summary>How large the thing in the middle is beside the others.</summary>
    public const float CentredScale = 1.35f;

    private const float CentredWithin = 0.05f, WheelSensitivity = 5, Friction = 4;

    public ScrollView? scrollRect;

    /// <summary>The first item, after which all others are made.</summary>
    public SnapScrollItem? item01;

    /// <summary>Where items snap to; none takes the middle of the view.</summary>
    public Node? transCenter;

    public bool loadOnStart, recordCurrentItem, isStickCurrentOnEnable = true;
    public string recordKey = "Last_Choosed_Index";

    /// <summary>Between two items in units.</summary>
    public float Spacing;

    public float scaleRange = 200;
    public bool isCenterScaleEffect = true;
    public Node? PrevBtn, NextBtn, Pagination;

    private readonly List<SnapScrollItem> items = [];
    private SnapScroll? mScroll;
    private SnapScrollItem? mSelectItem, mCurrentItem;

    public event Action<SnapScrollItem>? onSelectItemChange, onCurrentItemChange;

    public Node? Pagination_Content { get; private set; }

    public List<Image> PaginationImages { get; } = [];

    public int Total_Images { get; private set; }

    /// <summary>The item whose sound or caption was asked for last.</summary>
    public int SelectedPanel { get; private set; }

    /// <summary>The item in the middle.</summary>
    public SnapScrollItem? curShowItem
    {
        get => mSelectItem;
        set
        {
            if (mSelectItem == value) return;
            mSelectItem?.SetToUnselect();
            mSelectItem = value;
            value?.SetToSelect();
            if (value is not null) onSelectItemChange?.Invoke(value);
        }
    }

    /// <summary>The item that was chosen.</summary>
    public SnapScrollItem? currentItem
    {
        get => mCurrentItem;
        set
        {
            if (mCurrentItem == value) return;
            mCurrentItem?.SetToNonCurrent();
            mCurrentItem = value;
            value?.SetToCurrent();
            if (value is null) return;
            if (recordCurrentItem) IndexOfLast = items.IndexOf(value);
            onCurrentItemChange?.Invoke(value);
        }
    }

    public int IndexOfLast
    {
        get => Preferences.GetInt(recordKey);
        set => Preferences.Set(recordKey, value);
    }

    public bool IsHorizontal => scrollRect is { Horizontal: true };

    public bool IsVertical => scrollRect is { Vertical: true };

    public bool IsChosenWithSelectItem => mCurrentItem == mSelectItem;

    private MediaCarouselPanel? Panel => Node.Parent?.Get<MediaCarouselPanel>();

    private Node Content
    {
        get
        {
            if (scrollRect?.Content is { } content) return content.Node;
            Log.Warning("scroll is null");
            return Node;
        }
    }

    public List<SnapScrollItem> GetItems() => items;

    public void SetCurrentItemToSelectItem() => currentItem = mSelectItem;

    public void SetSelectItemToCurrentItem()
    {
        if (mCurrentItem is not null) currentItem = mSelectItem;
    }

    /// <summary>A tap brings an item to the middle, and there another one chooses it.</summary>
    public void OnClickItem(SnapScrollItem item)
    {
        if (item == mSelectItem && !isSticking) Panel?.OnClickSelect();
        SetAndStickItem(item);
    }

    public void BtnNextItem() => Step(1);

    public void BtnPrevItem() => Step(-1);

    /// <summary>Centres the item that was chosen the last time.</summary>
    public void LoadCurrentItem()
    {
        if (!recordCurrentItem || IndexOfLast < 0 || IndexOfLast >= items.Count) return;
        mCurrentItem = items[SelectedPanel];
        SetAndStickItem(mCurrentItem);
    }

    public IEnumerator DoLoadCurrentItem()
    {
        yield return null;
        if (mCurrentItem is { } item) SetAndStickItem(item);
    }

    protected override void OnEnabled()
    {
        if (isStickCurrentOnEnable) LoadCurrentItem();
        if (items.Count == 0) return;
        ShowSelected();
        if (Panel is { my_Paneltype: not MediaCarouselPanel.PanelType.Swipe }) StartRoutine(SilenceLater());
    }

    protected override void OnStarted()
    {
        if (scrollRect is { } scroll)
        {
            (scroll.WheelSensitivity, scroll.Friction) = (WheelSensitivity, Friction);
            mScroll = scroll.Node.GetOrAdd<SnapScroll>();
            mScroll.ctrl = this;
            scroll.Scrolled += OnScroll;
        }
        if (loadOnStart) LoadItems();
        if (items.Count > 0 && mSelectItem is null) SetAndStickItem(items[0]);
    }

    protected override void OnUpdate() => StickWhereStopped();

    protected override void OnDisabled() => GiveWay();

    private void Step(int by)
    {
        int next = mSelectItem is null ? -1 : items.IndexOf(mSelectItem) + by;
        if (next >= 0 && next < items.Count) SetAndStickItem(items[next]);
    }

    /// <summary>After a break the row stands where it was left, also when it was left on its way.</summary>
    private void ShowSelected()
    {
        int selected = Math.Min(SelectedPanel, items.Count - 1);
        for (int i = 0; i < items.Count; i++) items[i].SetScale(i == selected ? CentredScale : 1);
        Jump(items[selected]);
    }

    private IEnumerator SilenceLater()
    {
        yield return null;
        SwipeAudioPlay(null);
    }
}
