using System.Collections;

namespace Lumavo.General;

/// <summary>Plays the film of its node's player in the picture beside it; until it runs, a still picture stands there.</summary>
public sealed class MemorivaIntroVideo : Component, IUiComponent
{
    private const float SecondsBetweenLooks = 0.25f;

    public Texture? placeholder;

    private RawImage? picture;
    private Routine? playback;

    protected override void OnEnabled() => playback = StartRoutine(Play());

    protected override void OnDisabled()
    {
        playback?.Stop();
        if (picture is not null) picture.Texture = placeholder;
    }

    private IEnumerator Play()
    {
        picture = Node.Get<RawImage>();
        if (picture is null || Node.Get<VideoPlayer>() is not { } player) yield break;
        picture.Texture = placeholder;
        player.Prepared -= ShowBeginning;
        player.Prepared += ShowBeginning;
        player.Prepare();
        while (player.Texture is null) yield return Wait.Seconds(SecondsBetweenLooks);
        picture.Texture = player.Texture;
        player.Play();
    }

    /// <summary>A player that rests has no picture before somebody asks for a place in the film.</summary>
    private static void ShowBeginning(VideoPlayer player) => player.Time = 0;
}
