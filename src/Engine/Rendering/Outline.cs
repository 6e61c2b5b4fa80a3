namespace Lumavo.Engine;

/// <summary>A line around what its node draws.</summary>
public sealed class Outline : Component
{
    /// <summary>In UI units.</summary>
    public float Width { get; set; } = 4;

    public Colour Colour { get; set; } = Colour.White;
}
