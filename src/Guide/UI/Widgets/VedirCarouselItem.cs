namespace Lumavo.UI;

/// <summary>One name in a carousel of filters: bright while it is the chosen one.</summary>
public sealed class VedirCarouselItem(Carousel snappingCarousel, TextGraphic image, int index) : Component, IUiComponent
{
    private const float Resting = 0.25f, Dimmed = 0.26f, Seconds = 0.3f;

    protected override void OnStarted()
    {
        snappingCarousel.Changed += Follow;
        if (snappingCarousel.Selected != index) image.Colour = Colour.White.WithAlpha(Resting);
    }

    public void OnSelect() => snappingCarousel.ScrollTo(index);

    private void Follow(int selected)
    {
        if (selected == index) image.ColourTo(Colour.White, Seconds).Eased(Ease.OutCubic);
        else if (image.Colour.A > Dimmed) image.ColourTo(Colour.White.WithAlpha(Resting), Seconds).Eased(Ease.OutCubic);
    }
}
