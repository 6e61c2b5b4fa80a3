/*
 * Remembers the designed heights on creation and works out the current ones from them on enabling
 * and at each change of the device's text settings.
 */
namespace Lumavo.General;

/// <summary>Makes a button or a row as much taller as its letters are larger, always from the designed height.</summary>
public sealed class HeightWithFontSize : Component, IUiComponent
{
    public enum HeightType
    {
        RectTransform = 0,
        ElementLayout = 1,
    }

    /// <summary>
    /// Never overwritten by Grow, so changes don't add up: with an offset of 1, a layout height of
    /// 100 becomes 150 at scale 1.5, then 120 at 1.2, not 180.
    /// </summary>
    private float designed, leastDesigned;

    public float scaleOffset = 1;
    public HeightType heightElementType = HeightType.ElementLayout;

    protected override void OnCreated()
    {
        // The height type must be set before this runs, as it decides which height is remembered.
        designed = heightElementType == HeightType.RectTransform ? Node.Rect.SizeDelta.Y : Node.Get<LayoutElement>()?.PreferredHeight ?? float.NaN;
        leastDesigned = Node.Get<LayoutElement>()?.MinimumHeight ?? float.NaN;
    }

    protected override void OnEnabled()
    {
        Device.TextChanged += Grow;
        Grow();
    }

    protected override void OnDisabled() => Device.TextChanged -= Grow;

    private void Grow()
    {
        float scale = NativeFontSettings.GetFontScale();
        if (heightElementType == HeightType.RectTransform) Node.Rect.SizeDelta = Node.Rect.SizeDelta with { Y = designed * (scale + scaleOffset) };
        else if (Node.Get<LayoutElement>() is { } room)
            (room.PreferredHeight, room.MinimumHeight) = (designed * scale * scaleOffset, leastDesigned * scale * scaleOffset);
    }
}
