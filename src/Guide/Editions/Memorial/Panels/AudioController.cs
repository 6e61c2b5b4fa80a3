namespace Lumavo.General;

/// <summary>A player that shows where it is in minutes and seconds: 2 : 05.</summary>
public sealed class AudioController : Component
{
    [Setting] public AudioSource? AS;
    [Setting] public Image? FillImage;
    [Setting] public TextGraphic? CurrentTime, TotalTime;

    private int shownTime = -1, shownLength = -1;

    public AudioClip? clip => AS?.Clip.OrNull();

    /// <summary>Seconds.</summary>
    public float Clip_length => clip?.Length ?? 0;

    internal static string Minutes(int seconds) => $"{seconds / 60} : {seconds % 60:00}";

    protected override void OnEnabled() => Show();

    protected override void OnUpdate() => Show();

    private void Show()
    {
        if (AS is not { } source) return;
        float time = source.Time, length = Clip_length;
        if (FillImage is { } image) image.Fill = length > 0 ? time / length : 0;
        Show(CurrentTime, (int)time, ref shownTime);
        Show(TotalTime, (int)length, ref shownLength);
    }

    /// <summary>A text is made once a second, not with each picture.</summary>
    private static void Show(TextGraphic? label, int seconds, ref int shown)
    {
        if (label is null || seconds == shown) return;
        shown = seconds;
        label.Text = Minutes(seconds);
    }
}
