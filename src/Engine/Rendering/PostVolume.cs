namespace Lumavo.Engine;

/// <summary>Gives the whole picture its colours and glow while it is enabled. Only volumes on the layer "Default" count, and the last one holds.</summary>
[Content("PostVolume")]
public sealed class PostVolume : Component
{
    private static readonly List<PostVolume> Volumes = [];

    static PostVolume() => Host.OnReset(Volumes.Clear);

    /// <summary>In stops; 1 is twice as bright.</summary>
    [Setting] public float Exposure { get; set => Change(ref field, value); }

    [Setting] public Colour Filter { get; set => Change(ref field, value); } = Colour.White;

    /// <summary>-100 to 100.</summary>
    [Setting] public float Contrast { get; set => Change(ref field, value); }

    [Setting] public float Saturation { get; set => Change(ref field, value); }
    [Setting] public float Bloom { get; set => Change(ref field, value); }
    [Setting] public float BloomThreshold { get; set => Change(ref field, value); } = 0.9f;

    /// <summary>What applies where a camera has nothing of its own.</summary>
    internal static PostProfile? Current
    {
        get
        {
            for (int i = Volumes.Count - 1; i >= 0; i--)
                if (Volumes[i].Node.Layer == 0) return Volumes[i].profile ??= Volumes[i].ToProfile();
            return null;
        }
    }

    private PostProfile? profile;

    protected override void OnEnabled() => Volumes.Add(this);

    protected override void OnDisabled() => Volumes.Remove(this);

    private void Change<T>(ref T field, T value)
    {
        field = value;
        profile = null;
    }

    private PostProfile ToProfile() => new()
    {
        Exposure = Exposure, Filter = Filter, Contrast = Contrast, Saturation = Saturation, Bloom = Bloom, BloomThreshold = BloomThreshold,
    };
}
