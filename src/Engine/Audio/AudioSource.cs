using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Plays a clip. Setting a clip doesn't start it.</summary>
[Content("AudioSource")]
public sealed class AudioSource : Component
{
    private readonly List<(Take Take, float Volume)> once = [];
    private Take? take;
    private float resting;

    /// <summary>Clearing it silences the source.</summary>
    [Setting] public AudioClip? Clip
    {
        get;
        set
        {
            if (IsDestroyed || field == value) return;
            Stop();
            field = value;
        }
    }

    /// <summary>Seconds. Seeking a paused source keeps it paused.</summary>
    public float Time
    {
        get => take == null ? resting : take.Ended ? 0 : (float)(take.Position / take.Sound.Frequency);
        set
        {
            if (Clip.OrNull() == null || IsDestroyed) return;
            var wasPlaying = IsPlaying;
            Rest(float.IsFinite(value) ? Math.Clamp(value, 0, Clip!.Length) : 0);
            if (wasPlaying) Begin();
        }
    }

    [Setting] public float Volume { get; set; } = 1;
    [Setting] public bool Muted { get; set; }
    [Setting] public bool Loops { get; set; }

    /// <summary>Plays whenever the source becomes enabled.</summary>
    [Setting] public bool PlaysAtStart { get; set; }

    /// <summary>The playback rate; it raises and lowers the voice unless a mixer group restores it.</summary>
    [Setting] public float Pitch { get; set; } = 1;

    public MixerGroup? Group { get; set; }

    /// <summary>The device's own voice: the app can't silence it, and all else is quieter meanwhile.</summary>
    internal bool IsVoice { get; init; }

    /// <summary>0 sounds the same everywhere, 1 comes from the node's place.</summary>
    [Setting] public float Spatial { get; set; }

    /// <summary>False at the natural end.</summary>
    public bool IsPlaying => take is { Ended: false };

    /// <summary>Goes on after a pause; a source that plays begins again.</summary>
    [Operation]
    public void Play()
    {
        if (IsDestroyed || Clip.OrNull() == null) return;
        if (!IsActiveAndEnabled)
        {
            Log.Warning($"The sound source of \"{(IsAttached ? Node.Name : "")}\" is switched off and can't play.");
            return;
        }
        if (take != null) Rest(0);
        Begin();
    }

    [Operation]
    public void Pause()
    {
        if (IsPlaying) Rest(Time);
    }

    [Operation]
    public void Stop()
    {
        Rest(0);
        foreach (var (playing, _) in once) playing.Release();
        once.Clear();
    }

    /// <summary>Plays once beside whatever else this source plays.</summary>
    public void PlayOnce(AudioClip clip, float volume = 1, float pitch = 1)
    {
        if (IsDestroyed || !IsActiveAndEnabled || !clip.Exists()) return;
        var playing = new Take(clip.Sound!, 0);
        once.Add((playing, volume));
        Tune(playing, volume, pitch);
        Audio.Mixer.Add(playing);
    }

    protected override void OnEnabled()
    {
        Audio.Sources.Add(this);
        if (PlaysAtStart) Play();
    }

    protected override void OnDisabled()
    {
        Audio.Sources.Remove(this);
        Stop();
    }

    /// <summary>Each frame: passes on what was set since the last.</summary>
    internal void Refresh()
    {
        if (take is { Ended: true } || !Clip.Exists()) Rest(0);
        if (take != null)
        {
            take.Loop = Loops;
            Tune(take, 1, Pitch);
        }
        for (var i = once.Count - 1; i >= 0; i--)
        {
            var (playing, volume) = once[i];
            if (playing.Ended) once.RemoveAt(i);
            else Tune(playing, volume, playing.Rate);
        }
    }

    /// <summary>Lets another sound, such as a video's, come from here.</summary>
    internal void LendVolume(Take playing)
    {
        var (left, right) = Muted || !IsActiveAndEnabled ? default : Placed(Math.Clamp(Volume, 0, 4) * (Group?.Volume ?? 1));
        playing.SetVolume(left, right);
    }

    private void Begin()
    {
        take = new Take(Clip!.Sound!, resting * Clip.Frequency) { Loop = Loops };
        Tune(take, 1, Pitch);
        Audio.Mixer.Add(take);
    }

    private void Rest(float time)
    {
        take?.Release();
        take = null;
        resting = time;
    }

    private void Tune(Take playing, float volume, float rate)
    {
        playing.Rate = float.IsFinite(rate) ? Math.Clamp(rate, 0, 16) : 1;
        playing.Pitch = Group?.Pitch ?? 1;
        var (left, right) = Muted ? default : Placed(Math.Clamp(volume * Volume, 0, 4) * (Group?.Volume ?? 1));
        playing.SetVolume(left, right);
    }

    /// <summary>Fainter with the distance beyond a metre, and louder on the side where the source stands.</summary>
    private (float Left, float Right) Placed(float volume)
    {
        if (!IsVoice) volume *= Audio.AppVolume;
        if (Spatial <= 0 || AudioListener.Current is not { } ear) return (volume, volume);
        var way = Node.Position - ear.Node.Position;
        var distance = way.Length();
        var side = distance > 0.01f ? Vector3.Dot(way / distance, ear.Node.Right) : 0;
        var share = Math.Clamp(Spatial, 0, 1);
        var fading = 1 + (1 / MathF.Max(1, distance) - 1) * share;
        return (volume * fading * (1 - 0.7f * share * MathF.Max(0, side)), volume * fading * (1 + 0.7f * share * MathF.Min(0, side)));
    }
}
