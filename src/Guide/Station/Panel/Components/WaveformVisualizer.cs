using SkiaSharp;

namespace Lumavo.General;

/// <summary>A clip's loudness as a row of bars, filled up to where it plays; a finger on it seeks.</summary>
public sealed class WaveformVisualizer : Component, IUiComponent
{
    private const float BarEvery = 15, BarWidth = 8, Quietest = 0.08f;

    private float[] levels = [];
    private AudioClip? audioClip;
    private Painting painting = null!;
    private SKColor played, coming;

    public Slider Slider { get; private init; } = null!;

    /// <summary>0 to 1.</summary>
    public float ProgressAmount { get; private set; }

    /// <summary>The finger has moved to this share of the clip.</summary>
    public event Action<float>? Sought;

    public event Action? LetGo;

    public static WaveformVisualizer Build(Node under, float height)
    {
        var node = under.Sized("Waveform", float.NaN, height);
        node.Add(new TouchSurface());
        var bars = node.Child("Bars");
        bars.Rect.Fill();
        var view = new WaveformVisualizer
        {
            painting = bars.Add(new Painting { TakesTouches = false }), Slider = node.Add(new Slider { PressedTint = Colour.White }),
            played = Ink("AccentColor"), coming = Ink(nameof(ColorName.SlidingToggleDisabledBackgroundColor)),
        };
        view.painting.Painter = view.Paint;
        node.Called("Reader.waveform");
        view.Slider.Changed += share => view.Sought.Raise(share);
        view.Slider.Released += _ => view.LetGo.Raise();
        return node.Add(view);
    }

    /// <summary>Reads the whole clip, away from the main thread.</summary>
    public void SetAudio(AudioClip? clip) => Read(clip).Forget();

    private async Task Read(AudioClip? clip)
    {
        audioClip = clip;
        int bars = (int)(Node.Rect.Width / BarEvery);
        if (clip is null || bars == levels.Length) return;
        var found = await Work.Run(() => Measure(clip, bars));
        if (!this.Exists() || clip != audioClip) return;
        levels = found;
        painting.Repaint();
    }

    /// <summary>A wider row has more bars.</summary>
    protected override void OnRectChanged() => SetAudio(audioClip);

    public void SetProgressAmount(float amount)
    {
        amount = Math.Clamp(amount, 0, 1);
        if (Slider.IsPressed) amount = Slider.Value;
        else Slider.SetQuietly(amount);
        // Nothing changes on the screen before half a bar more has played.
        float step = levels.Length * 2;
        bool isSeen = MathF.Floor(amount * step) != MathF.Floor(ProgressAmount * step);
        ProgressAmount = amount;
        if (isSeen) painting.Repaint();
    }

    /// <summary>The mean loudness of equal stretches; the loudest is 1.</summary>
    public static float[] Measure(AudioClip clip, int bars)
    {
        int channels = clip.Channels;
        long count = (long)clip.Samples * channels;
        if (bars <= 0 || count < bars) return [];
        var levels = new float[bars];
        var part = new float[count / bars / Math.Max(1, channels) * channels];
        for (int bar = 0; bar < bars; bar++)
        {
            int read = clip.Read(part, bar * (part.Length / channels)) is var frames && frames > 0 ? part.Length : 0;
            float sum = 0;
            for (int i = 0; i < read; i++) sum += MathF.Abs(part[i]);
            levels[bar] = read > 0 ? sum / read : 0;
        }
        float loudest = levels.Max();
        return loudest > 0 ? [.. levels.Select(level => level / loudest)] : levels;
    }

    private void Paint(SKCanvas canvas, System.Numerics.Vector2 size)
    {
        // Until the voice has come, a row of dots keeps its place.
        int bars = levels.Length > 0 ? levels.Length : (int)(size.X / BarEvery);
        using var paint = new SKPaint { IsAntialias = true };
        float every = size.X / bars;
        for (int i = 0; i < bars; i++)
        {
            paint.Color = levels.Length > 0 && (i + 0.5f) / bars <= ProgressAmount ? played : coming;
            float height = size.Y * MathF.Max(Quietest, levels.ElementAtOrDefault(i));
            canvas.DrawRoundRect(i * every, (size.Y - height) / 2, BarWidth, height, BarWidth / 2, BarWidth / 2, paint);
        }
    }

    private static SKColor Ink(string name) => SKColor.Parse(Theme.Colour(name).ToHex()[..7]);
}
