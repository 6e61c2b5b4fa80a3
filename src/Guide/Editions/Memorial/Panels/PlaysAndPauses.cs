namespace Lumavo.General;

/// <summary>A button that plays a voice or holds it, and shows which of both it would do.</summary>
public sealed class PlaysAndPauses : Component
{
    [Setting] public AudioSource? source;
    [Setting] public IconImage? icon;

    protected override void OnCreated()
    {
        if (Node.Get<Button>() is { } button) button.Click += Turn;
    }

    protected override void OnUpdate() => icon?.Name = source is { IsPlaying: true } ? "pause" : "play";

    private void Turn()
    {
        if (source is not { } voice) return;
        if (voice.IsPlaying) voice.Pause();
        else voice.Play();
    }
}
