/*
 * Keeps one name's colour and its chosen state for the screen reader in step with the carousel, by
 * comparing the selected index with its own. A press only asks the carousel to scroll; the look
 * changes when the carousel reports its new selection through Changed.
 */
namespace Lumavo.UI;

/// <summary>One name in a carousel: bright while it is the chosen one.</summary>
public sealed class VedirCarouselItem(Carousel snappingCarousel, TextGraphic image, int index) : Component, IUiComponent
{
    private const float Seconds = 0.3f;

    public Colour Chosen { get; init; } = Colour.White;
    public Colour Others { get; init; } = Colour.White.WithAlpha(0.25f);

    private ReaderElement spoken = null!;

    protected override void OnStarted()
    {
        snappingCarousel.Changed += Follow;
        // Set at once, without a fade, because Changed tells only of later selections.
        image.Colour = snappingCarousel.Selected == index ? Chosen : Others;
        spoken = Node.GetOrAdd<ReaderElement>();
        spoken.IsChosen = snappingCarousel.Selected == index;
    }

    public void OnSelect() => snappingCarousel.ScrollTo(index);

    private void Follow(int selected)
    {
        spoken.IsChosen = selected == index;
        var colour = selected == index ? Chosen : Others;
        // Items that already have the right colour start no new fade.
        if (image.Colour != colour) image.ColourTo(colour, Seconds).Eased(Ease.OutCubic);
    }
}
