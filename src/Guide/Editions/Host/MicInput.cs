/// <summary>Lets the source of its node play what the microphone hears.</summary>
public sealed class MicInput : Component
{
    private const int Seconds = 100;

    private MicrophoneClip? microphone;

    public TextGraphic? text;

    protected override void OnStarted() => Open().Forget();

    protected override void OnUpdate()
    {
        if (microphone?.Follow() != true || Node.Get<AudioSource>() is not { IsPlaying: false } source) return;
        (source.Clip, source.Loops) = (microphone.Clip, true);
        source.Play();
        text?.SetTerm("HostTest.Hearing");
        Log.Info("Microphone activated");
    }

    protected override void OnDestroyed() => microphone?.Dispose();

    /// <summary>Without a real one the device would hear only itself, louder and louder.</summary>
    private async Task Open()
    {
        if (await Permissions.Ask(DevicePermission.Microphone) != PermissionState.Granted || !this.Exists()) return;
        microphone = new(Seconds, hearsRoom: true);
        if (microphone.HearsRoom) return;
        microphone.Dispose();
        microphone = null;
    }
}
