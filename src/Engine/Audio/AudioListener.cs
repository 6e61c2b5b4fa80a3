namespace Lumavo.Engine;

/// <summary>The ear; exactly one is active, none means silence.</summary>
public sealed class AudioListener : Component
{
    private static readonly List<AudioListener> Ears = [];

    static AudioListener() => Host.OnReset(Ears.Clear);

    /// <summary>The one that hears: the last to be enabled.</summary>
    public static AudioListener? Current => Ears.Count > 0 ? Ears[^1] : null;

    protected override void OnEnabled() => Ears.Add(this);

    protected override void OnDisabled() => Ears.Remove(this);
}
