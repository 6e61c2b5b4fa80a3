using System.Collections;
using System.Numerics;

namespace Lumavo.General;

// Makes the items, and tells by dots, arrows, voice or caption which one is in the middle.
public partial class SnapScrollCtrl
{
    private const float DotWidth = 0.215f, ShortestBar = 0.75f, BarHeight = 0.26f;

    private static readonly Colour OtherDot = new(0.5471698f, 0.5471698f, 0.5471698f), CentredDot = Colour.White;

    /// <summary>As many items as asked for, after the first one.</summary>
    public List<SnapScrollItem>? CreateItems(int count)
    {
        Pagination_Content = Pagination?.Children[0].Children[0].Children[0];
        if (count > 2 && Pagination is { } bar) bar.Rect.SizeDelta = new((count - 2) * DotWidth + ShortestBar, BarHeight);
        if (count < 1 || item01 is null)
        {
            Log.Warning("There is nothing to fill the carousel with.");
            return null;
        }
        items.Add(item01);
        for (int i = 1; i < count; i++) items.Add(item01.Clone(isChangeLayer: true, isTemplateSize: true));
        foreach (var item in items) item.LoginButtonEvent(OnClickItem);
        LineUp();
        for (int i = 0; i < count && i < Pagination_Content?.Children.Count; i++)
        {
            var dot = Pagination_Content.Children[i];
            dot.SetActiveSafe(true);
            if (dot.Get<Image>() is { } image) PaginationImages.Add(image);
        }
        LoadCurrentItem();
        items[0].SetScale(CentredScale);
        Total_Images = count;
        return items;
    }

    /// <summary>Takes what lies in the list already.</summary>
    public List<SnapScrollItem>? LoadItems()
    {
        if (scrollRect?.Content is not { } content) return null;
        items.Clear();
        foreach (var child in content.Node.Children)
        {
            var item = child.Get<SnapScrollItem>() ?? child.Add(new SnapScrollItem());
            item.LoginButtonEvent(OnClickItem);
            items.Add(item);
        }
        if (items.Count > 0 && items[0] is MediaCarouselItem first) first.PlayAudio();
        LoadCurrentItem();
        return items;
    }

    /// <summary>Silences all items, then lets one speak.</summary>
    public void SwipeAudioPlay(SnapScrollItem? item)
    {
        foreach (var other in items) (other as MediaCarouselItem)?.StopAudio();
        (item as MediaCarouselItem)?.PlayAudio();
    }

    /// <summary>Lets the story go on where it was left.</summary>
    public void EnablePlay()
    {
        if (Panel is { my_Paneltype: MediaCarouselPanel.PanelType.Swipe } && IsActiveAndEnabled) StartRoutine(PlayLater());
    }

    /// <summary>Shows the caption of one item only.</summary>
    public void BasaleTextActivation(SnapScrollItem? item)
    {
        foreach (var other in items) (other as MediaCarouselItem)?.BasaleTextStatus(other == item);
    }

    /// <summary>Shows which item is in the middle, and lets it speak.</summary>
    public void ButtonsEnable(int index)
    {
        for (int i = 0; i < PaginationImages.Count; i++) PaginationImages[i].Colour = i == index ? CentredDot : OtherDot;
        PrevBtn?.SetActiveSafe(index != 0);
        NextBtn?.SetActiveSafe(index == 0 || index != items.Count - 1);
        if (index == SelectedPanel || index < 0) return;
        SelectedPanel = index;
        if (Panel is not { } panel) return;
        if (panel.my_Paneltype == MediaCarouselPanel.PanelType.Swipe) SwipeAudioPlay(items[index]);
        else if (panel.my_Paneltype == MediaCarouselPanel.PanelType.Basale) BasaleTextActivation(items[index]);
    }

    private IEnumerator PlayLater()
    {
        yield return null;
        if (SelectedPanel < items.Count) SwipeAudioPlay(items[SelectedPanel]);
    }

    /// <summary>Side by side (or below each other), with so much room at both ends that each can come to the middle.</summary>
    internal void LineUp()
    {
        if (scrollRect is not { Content: { } content } scroll || items.Count == 0) return;
        var along = IsHorizontal ? Vector2.UnitX : -Vector2.UnitY;
        var start = IsHorizontal ? new Vector2(0, 0.5f) : new Vector2(0.5f, 1);
        var view = (scroll.Viewport ?? scroll.Node.Rect).Size;
        float place = Along(view) / 2;
        for (int i = 0; i < items.Count; i++)
        {
            var item = items[i].Node.Rect;
            if (i > 0) place += (Along(items[i - 1].Node.Rect.Size) + Along(item.Size)) / 2 + Spacing;
            item.Anchor(start, start);
            item.Anchored = along * place;
        }
        content.Anchor(start, start);
        content.Pivot = start;
        content.SizeDelta = view + Vector2.Abs(along) * (place - Along(view) / 2);
        content.Anchored = Vector2.Zero;

        float Along(Vector2 size) => IsHorizontal ? size.X : size.Y;
    }
}
