using Lumavo.UI;
using Lumavo.UI.Panels.POIPanel.Components;

namespace Lumavo.General;

/// <summary>How fast the voice speaks; each tap takes the next speed.</summary>
public sealed class PlaybackSpeed(TextGraphic text) : Component
{
    private static readonly string[] _playbackSpeeds = ["1x", "1.5x", "2x"];

    private int mode;

    private static Global Global => Global.Instance!;

    public static void Build(Node under)
    {
        Node node = null!;
        node = under.Pill(_playbackSpeeds[0], () => node.Get<PlaybackSpeed>()!.TakeNext());
        node.Name = "Button.Speed";
        node.Add(new PlaybackSpeed(node.Find<RichLabel>()!));
    }

    protected override void OnCreated()
    {
        Global.arCalibrationManager!.OnARChanged += Reset;
        Global.stationVisit!.OnCloseAR += Reset;
        Reset();
    }

    protected override void OnDestroyed()
    {
        if (Global.Instance is not { } global) return;
        if (global.arCalibrationManager.OrNull() is { } calibration) calibration.OnARChanged -= Reset;
        if (global.stationVisit.OrNull() is { } visit) visit.OnCloseAR -= Reset;
    }

    public void Reset() => Take(0);

    private void TakeNext() => Take((mode + 1) % _playbackSpeeds.Length);

    private void Take(int next)
    {
        mode = next;
        text.Text = _playbackSpeeds[next].Replace('x', '×');
        Global.audioManager?.SetPlaybackSpeed(next);
    }
}
