/*
 * Turns the stone's record into a filled carousel, with my_Paneltype choosing which of three lists
 * is read. In Fill, Collect copies that list into parallel ones, the carousel makes an item for
 * each picture, and Show fills the items one by one. Position i in Pictures, and in Clips,
 * BasaleTexts or descriptions where used, belongs to item i. Once filled, the carousel's selection
 * event runs OnTemplateItem, which keeps the texts in step.
 */
namespace Lumavo.General;

/// <summary>Fills a carousel with what is known of the stone.</summary>
public sealed partial class MediaCarouselPanel : Component, IUiComponent
{
    public enum PanelType { Swipe = 0, Gallery = 1, Basale = 2 }

    public readonly List<MediaCarouselItem> items = [];
    public SnapScrollCtrl? scrollCtrl;
    public Label? textState;
    public PanelType my_Paneltype;
    public readonly List<Texture?> Pictures = [];
    public readonly List<AudioClip?> Clips = [];
    public readonly List<string?> BasaleTexts = [];

    private readonly List<string?> descriptions = [];
    private Label? words, count;

    public MediaCarouselItem? curSelectItem { get; private set; }

    public void LoadPictures() => Fill().Forget();

    public void OnTemplateItem(SnapScrollItem item)
    {
        curSelectItem = item as MediaCarouselItem;
        RefreshStateText();
        // The event is raised before ButtonsEnable moves SelectedPanel, so the index is looked up
        // from the item itself.
        Describe(scrollCtrl!.GetItems().IndexOf(item));
    }

    public void RefreshStateText()
    {
        if (textState is { } state) state.Text = scrollCtrl is { IsChosenWithSelectItem: true } ? "Current" : "Choose";
    }

    public void OnClickSelect()
    {
        scrollCtrl?.SetSelectItemToCurrentItem();
        RefreshStateText();
    }

    /// <summary>The pictures come one a frame: together they would hold one up.</summary>
    internal async Task Fill()
    {
        Collect(DataConfig.main);
        if (scrollCtrl is not { } carousel) return;
        AddDots(Pictures.Count);
        if (carousel.CreateItems(Pictures.Count) is not { } places) return;
        foreach (var place in places.Skip(1)) place.Node.Active = false;
        // The middle item is scaled by CentredScale (1.35), so the width is divided by it first: a
        // CentredSize of 2.7 gives 2, which shows as 2.7 when centred.
        foreach (var (place, picture) in places.Zip(Pictures))
            if (picture.Exists()) place.Node.Rect.SizeDelta = place.Node.Rect.SizeDelta with { X = CentredSize(picture).X / SnapScrollCtrl.CentredScale };
        // CreateItems spaced the items by their former widths, so they are placed again.
        carousel.LineUp();
        for (int i = 0; i < places.Count; i++)
        {
            if (Pictures[i].OrNull() is { } picture) await picture.MakeMipmaps();
            await Task.Yield();
            // The panel may have been destroyed during the awaits.
            if (!this.Exists()) return;
            Show((MediaCarouselItem)places[i], i);
        }
        if (my_Paneltype == PanelType.Swipe) carousel.SwipeAudioPlay(null);
        // Subscribed only after filling; the Describe below catches up with whatever was selected
        // meanwhile.
        carousel.onSelectItemChange += OnTemplateItem;
        Describe(carousel.SelectedPanel);
    }

    /// <summary>
    /// Without a stone the lists stay empty, and Fill ends at CreateItems, which returns null for a
    /// count of 0.
    /// </summary>
    private void Collect(DataConfig? stone)
    {
        switch (my_Paneltype)
        {
            case PanelType.Swipe:
                words?.Text = stone?.contenttitles.swipestoryTitle ?? "";
                foreach (var page in stone?.arraySwipeStory ?? [])
                {
                    Pictures.Add(page.swipestoryImage);
                    Clips.Add(page.swipestoryAudio);
                }
                break;
            case PanelType.Gallery:
                foreach (var picture in stone?.arrayBildGallery ?? [])
                {
                    Pictures.Add(picture.bildGalleryImage);
                    descriptions.Add(picture.descriptionText);
                }
                if (Pictures.Count == 1) Node.At("Next/Next Image")?.SetActiveSafe(false);
                break;
            case PanelType.Basale:
                foreach (var picture in stone?.arrayBasaleInfo ?? [])
                {
                    Pictures.Add(picture.basaleImage);
                    BasaleTexts.Add(picture.basaletext);
                }
                break;
        }
    }

    private void Describe(int index)
    {
        if (my_Paneltype == PanelType.Gallery) words?.Text = descriptions.ElementAtOrDefault(index) ?? "";
        // The index counts from 0: index 2 of 40 reads "3 / 40", provided 40 exceeds MostDots.
        if (Pictures.Count > MostDots) count?.Text = $"{index + 1} / {Pictures.Count}";
    }

    private void Show(MediaCarouselItem item, int index)
    {
        var picture = Pictures[index].OrNull();
        // Lists that this panel type doesn't fill are empty, and ElementAtOrDefault then gives
        // null instead of failing.
        item.Refresh(picture is null ? null : new Sprite(picture), Clips.ElementAtOrDefault(index), BasaleTexts.ElementAtOrDefault(index));
        item.BasaleTextStatus(index == scrollCtrl!.SelectedPanel);
        if (index != scrollCtrl.SelectedPanel) item.DisableAudio();
        item.Node.Active = true;
        items.Add(item);
    }
}
