namespace Lumavo.Engine;

public enum ArDepthMode { Disabled, Fastest, Medium, Best }

public enum ArOcclusionPreference { Environment, People, None }

/// <summary>Depth pictures for the material that draws the camera's picture.</summary>
public readonly record struct ArDepthFrame()
{
    public (int Property, Texture Texture)[] Textures { get; init; } = [];
    public string[] KeywordsOn { get; init; } = [];
    public string[] KeywordsOff { get; init; } = [];
}

/// <summary>Asks for the depth of walls and people, so that they can hide content.</summary>
public sealed class ArOcclusion : Component
{
    static ArOcclusion() => Host.OnReset(() =>
    {
        Current = null;
        FrameReady = null;
    });

    public static ArOcclusion? Current { get; private set; }

    public static bool SupportsEnvironment => ArDevice.Current is { SeesDepth: true };

    public static bool SupportsPeople => ArDevice.Current is { SeesPeople: true };

    /// <summary>Wanted depth of walls, floors and things.</summary>
    public ArDepthMode EnvironmentDepth { get; set; }

    /// <summary>Wanted depth of people.</summary>
    public ArDepthMode People { get; set; }

    public ArOcclusionPreference Preference { get; set; }

    public event Action<ArDepthFrame>? Frame;

    /// <summary>The same notice for whoever has no rig at hand.</summary>
    internal static event Action<ArDepthFrame>? FrameReady;

    internal void Tell(ArDepthFrame frame)
    {
        Frame.Raise(frame);
        FrameReady.Raise(frame);
    }

    protected override void OnEnabled() => Current = this;

    protected override void OnDisabled()
    {
        if (Current == this) Current = null;
    }
}
