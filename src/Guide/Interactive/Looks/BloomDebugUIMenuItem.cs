namespace Lumavo.General;

/// <summary>One slider with its name.</summary>
[Content("BloomDebugUIMenuItem")]
public sealed class BloomDebugUIMenuItem : Component
{
    [Setting] public TextGraphic? label;
    [Setting] public Slider? slider;
}
