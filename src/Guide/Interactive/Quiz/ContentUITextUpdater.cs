/*
 * Turns texts, numbers and times into the text of one label, and sets or raises the value of a
 * slider. Each text goes through Write, which does nothing when the label is missing.
 */
using System.Globalization;

namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>Writes scores, times and the like, and moves a slider.</summary>
[Content("ContentUITextUpdater")]
public sealed class ContentUITextUpdater : Component
{
    [Setting] public TextGraphic? textcomponet;
    [Setting] public Slider? slider;

    /// <summary>"\n" begins a line, "\t" leaves a gap.</summary>
    [Operation]
    public void SetText(string text) => Write(text.Replace("\\n", "\n").Replace("\\t", "\t"));

    [Operation]
    public void SetNumberText(int number) => Write(number.ToString(Localisation.Culture));

    [Operation]
    public void SetNumberText(float number) => Write(number.ToString(Localisation.Culture));

    /// <summary>Minutes and seconds, such as "01:05".</summary>
    [Operation]
    public void SetTimeText(float seconds)
    {
        // NaN and infinity have no minutes or seconds, so the old text stays.
        if (!float.IsFinite(seconds)) return;
        // Fractions are cut off and hours stay in the minutes: 65.9 gives "01:05", 3725 gives
        // "62:05". The sign is taken from the input, so -5 gives "-00:05".
        long whole = (long)Math.Abs(seconds);
        Write(string.Create(CultureInfo.InvariantCulture, $"{(seconds < 0 ? "-" : "")}{whole / 60:00}:{whole % 60:00}"));
    }

    [Operation]
    public void SetSliderValue(float value)
    {
        if (slider.Exists()) slider.Value = value;
    }

    [Operation]
    public void IncreaseSliderValueBy(float value)
    {
        if (slider.Exists()) slider.Value += value;
    }

    public string GetText() => textcomponet.OrNull()?.Text ?? "";

    private void Write(string text)
    {
        if (textcomponet.Exists()) textcomponet.Text = text;
    }
}
