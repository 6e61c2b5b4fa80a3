using System.Globalization;

namespace Lumavo.UI.Widgets;

/// <summary>Says at which whole number the slider above it stands. Nothing here creates it.</summary>
public sealed class SliderValueToText : Component
{
    private const float Least = 0.05f;

    private Slider? _slider;
    private float _lastSliderValue;

    protected override void OnCreated()
    {
        _slider = Node.Above<Slider>();
        if (_slider is null) return;
        _lastSliderValue = _slider.Value;
        _slider.Changed += _ => UpdateValue();
    }

    public void UpdateValue()
    {
        if (_slider is null || MathF.Abs(_slider.Value - _lastSliderValue) <= Least) return;
        _lastSliderValue = _slider.Value;
        SetFloat(_lastSliderValue);
    }

    public void SetFloat(float value)
    {
        if (Node.Get<TextGraphic>() is { } label) label.Text = MathF.Round(value).ToString("0", CultureInfo.InvariantCulture);
    }
}

/// <summary>Shows a number that a control hands on. Nothing here creates it.</summary>
public sealed class SetLabelText(TextGraphic textLabel) : Component
{
    public void SetLabelFromInt(int value) => textLabel.Text = value.ToString(CultureInfo.InvariantCulture);

    public void SetLabelFromFloat(float value) => textLabel.Text = value.ToString(CultureInfo.InvariantCulture);

    public void SetLabelFromFloatAsDistance(float metres) => textLabel.Text = CurrentLocationManager.FormatDistance(metres);
}
