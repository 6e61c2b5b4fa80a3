/*
 * Cycles the voice through three speeds with one button. A tap goes to the player, which asks
 * whether it may be pressed, sets the audio's speed and calls back into Show; only there do the
 * stored mode, the text and the colours change. Leaving or changing AR puts the first speed back.
 */
namespace Lumavo.General;

/// <summary>How fast the voice speaks; each tap takes the next speed.</summary>
public sealed class PlaybackSpeed(TextGraphic _playbackSpeedText, Image face, PoiAudioComponent _poiAudioComponent) : Component
{
    private static readonly string[] _playbackSpeeds = ["1x", "1.5x", "2x"];

    /// <summary>The darker the button, the faster the voice.</summary>
    private static readonly (string Fill, string Ink)[] Looks =
    [
        ("QuietFillColor", "SecondInkColor"), ("ThirdInkColor", "SurfaceColor"), (nameof(ColorName.ViewForegroundColor), "SurfaceColor"),
    ];

    /// <summary>
    /// Index into both arrays above, which therefore need the same length and order.
    /// </summary>
    private int mode;

    private static Global Global => Global.Instance;

    public static PlaybackSpeed Build(Node under, PoiAudioComponent player)
    {
        // Declared first because the pill wants its click handler before the component exists; the
        // lambda reads the variable only at the tap.
        PlaybackSpeed speed = null!;
        var node = under.Pill(_playbackSpeeds[0], () => speed.TakeNext());
        node.Name = "Button.Speed";
        speed = new(node.Find<RichLabel>()!, node.Get<RoundedImage>()!, player);
        return node.Add(speed);
    }

    /// <summary>Speeds that it doesn't know change nothing.</summary>
    public void Show(int next)
    {
        if (next < 0 || next >= _playbackSpeeds.Length) return;
        mode = next;
        _playbackSpeedText.Text = _playbackSpeeds[next].Replace('x', '×');
        (face.Colour, _playbackSpeedText.Colour) = (Theme.Colour(Looks[next].Fill), Theme.Colour(Looks[next].Ink));
    }

    /// <summary>
    /// Goes past the player's question whether one may press, so it works for followers too and
    /// sends nothing to the group.
    /// </summary>
    public void Reset() => _poiAudioComponent.TakeSpeed(0);

    protected override void OnCreated()
    {
        Global.arCalibrationManager.OnARChanged += Reset;
        Global.stationVisit.OnCloseAR += Reset;
    }

    protected override void OnStarted() => Reset();

    protected override void OnDestroyed()
    {
        Global.arCalibrationManager.OnARChanged -= Reset;
        Global.stationVisit.OnCloseAR -= Reset;
    }

    /// <summary>
    /// After the last speed comes the first again: (2 + 1) % 3 = 0.
    /// </summary>
    private void TakeNext() => _poiAudioComponent.OnPlayspeedDropdownChanged((mode + 1) % _playbackSpeeds.Length);
}
