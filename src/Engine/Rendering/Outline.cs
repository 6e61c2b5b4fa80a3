namespace Lumavo.Engine;

/// <summary>A line around what its node draws, also through things in front.</summary>
public sealed class Outline : Component
{
    private static readonly List<Outline> Outlines = [];

    static Outline() => Host.OnReset(Outlines.Clear);

    /// <summary>All enabled ones.</summary>
    internal static IReadOnlyList<Outline> All => Outlines;

    /// <summary>In pixels of the camera's picture.</summary>
    public float Width { get; set; } = 4;

    public Colour Colour { get; set; } = Colour.White;

    protected override void OnEnabled() => Outlines.Add(this);

    protected override void OnDisabled() => Outlines.Remove(this);
}
