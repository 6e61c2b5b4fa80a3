namespace Lumavo.Engine.Rendering;

/// <summary>All fixed-function settings of one draw.</summary>
internal readonly record struct DrawState
{
    public DrawState() { }

    public Blend Blend { get; init; } = Blend.None;
    public Cull Cull { get; init; } = Cull.Back;
    public Comparison Depth { get; init; } = Comparison.LessOrEqual;
    public bool DepthWrite { get; init; } = true;
    public bool ColourWrite { get; init; } = true;
    public float DepthOffset { get; init; }

    /// <summary>Counts as infinitely far, however near it is: clears the depth where it is drawn.</summary>
    public bool IsAtTheEnd { get; init; }
    public StencilState Stencil { get; init; } = new();

    /// <summary>For full-screen passes and flat layers: no depth, both sides.</summary>
    public static readonly DrawState Flat = new() { Cull = Cull.None, Depth = Comparison.Always, DepthWrite = false };
}

internal readonly record struct StencilState()
{
    public Comparison Compare { get; init; } = Comparison.Always;
    public byte Reference { get; init; } = 1;
    public StencilPass Pass { get; init; } = StencilPass.Keep;
}

internal enum Blend { None, Alpha, Premultiplied, Additive, Multiply }

internal enum Cull { None, Back, Front }

internal enum StencilPass { Keep, Replace }

/// <summary>In the order and with the numbers that materials store.</summary>
internal enum Comparison { Never = 1, Less, Equal, LessOrEqual, Greater, NotEqual, GreaterOrEqual, Always }
