namespace Lumavo.UI.Panels.POIPanel.Components;

/// <summary>Plays and pauses the audio guide; turns while its voice is long in coming, and says when it can't come.</summary>
internal sealed class VoiceButton(IconImage icon, Button button) : Component, IUiComponent
{
    private const double Patience = 0.7, RoundSeconds = 1.2;

    private VoiceState shown = VoiceState.Loading;
    private double since = Clock.Time;

    public static Node Build(Node under, string name, float size)
    {
        var node = under.Round("play", size, "AccentColor", Colour.White, () => PlayerNear(under)?.OnPlayButton());
        node.Name = name;
        node.Called("Reader.voice");
        node.Add(new VoiceButton(node.Find<IconImage>()!, node.Get<Button>()!));
        return node;
    }

    /// <summary>The player that this button belongs to, or the one in the same sheet.</summary>
    private static PoiAudioComponent? PlayerNear(Node node) =>
        node.Above<PoiAudioComponent>() ?? node.Above<PoiPanelLayoutController>()?.Node.Find<PoiAudioComponent>();

    protected override void OnEnabled() => Show();

    protected override void OnUpdate() => Show();

    private void Show()
    {
        var audio = Global.Instance.audioManager;
        if (audio.State != shown) (shown, since) = (audio.State, Clock.Time);
        double waiting = shown == VoiceState.Loading ? Clock.Time - since - Patience : 0;
        icon.Name = shown switch { VoiceState.Playing => "pause", VoiceState.Missing => "volume-x", _ => waiting > 0 ? "loader-circle" : "play" };
        icon.IsFilled = icon.Name is "pause" or "play";
        icon.Node.LocalAngles = new(0, 0, waiting > 0 ? (float)(-360 * (waiting / RoundSeconds % 1)) : 0);
        button.Interactable = shown is VoiceState.Playing or VoiceState.Paused && !GroupRole.IsFollower;
    }
}
