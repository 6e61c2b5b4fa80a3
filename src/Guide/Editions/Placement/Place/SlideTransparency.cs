/// <summary>Lets a slider lead from the street of today to the old façade.</summary>
public sealed class SlideTransparency : Component
{
    private const float AtFirst = 0.68f;

    public required Slider mainSlider;
    public required Renderer FassadeImage;

    protected override void OnStarted()
    {
        mainSlider.Changed += Fade;
        mainSlider.Value = AtFirst;
    }

    private void Fade(float value)
    {
        var material = FassadeImage.Material!;
        material.MainColour = material.MainColour.WithAlpha(value);
    }
}
