namespace Lumavo.UI.GuideMode.EditTools;

/// <summary>Picks a colour by sliding along a line of them.</summary>
public sealed class ColorSlider(Slider slider, Gradient gradient, Graphic swatch) : Component, IUiComponent
{
    public Slider slider { get; } = slider;

    public Colour selectedColor => gradient.At(slider.Share);

    protected override void OnEnabled()
    {
        slider.Changed += Show;
        Show(slider.Value);
    }

    protected override void OnDisabled() => slider.Changed -= Show;

    public void SetQuietly(float value)
    {
        slider.SetQuietly(value);
        Show(value);
    }

    private void Show(float value) => swatch.Colour = selectedColor;
}
