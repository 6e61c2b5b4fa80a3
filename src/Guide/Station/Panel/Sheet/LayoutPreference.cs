namespace Lumavo.UI.Panels.POIPanel.Core;

/// <summary>How the sheet stands on a screen held one way.</summary>
public record struct LayoutPreference(LayoutPreference.Type type)
{
    public enum Type { portrait = 0, landscape = 1 }

    /// <summary>The side at which its inner edge lies: "right" hugs the screen's left edge.</summary>
#pragma warning disable CS8981 // The name is fixed.
    public enum alignment { left = 0, right = 1, center = 2 }
#pragma warning restore CS8981

    public bool stretchToWidth = true;

    /// <summary>0 is without limit.</summary>
    public float maxWidth = 0;

    public alignment align = alignment.center;

    /// <summary>Between the sheet and the screen's edge that it hugs.</summary>
    public int paddingLeft = 0, paddingRight = 0;

    public float lowerBoundOffset = 0, upperBoundOffset = 0;

    /// <summary>The share of the screen's height that the sheet covers at most.</summary>
    public float scrollableScreenArea = 0.55f;
}

/// <summary>Both ways of holding a device.</summary>
public sealed class DeviceLayout
{
    public LayoutPreference _portrait = new(LayoutPreference.Type.portrait), _landscape = new(LayoutPreference.Type.landscape);
}
