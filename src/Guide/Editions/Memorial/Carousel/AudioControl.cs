namespace Lumavo.General;

/// <summary>Shows how far a page's voice has come, and turns the page when it has ended.</summary>
public sealed class AudioControl : Component
{
    private const float NearlyAll = 0.99f;

    [Setting] public AudioSource? AS;
    [Setting] public Image? FillImage;
    [Setting] public SnapScrollCtrl? ScrollCtrl;

    private bool isFollowing;

    public AudioClip? AC => AS?.Clip.OrNull();

    /// <summary>From now on the end of the voice turns the page, however short it is.</summary>
    public void Follow() => isFollowing = true;

    public void ResetFillImage()
    {
        isFollowing = false;
        if (FillImage is { } image) image.Fill = 0;
    }

    protected override void OnEnabled()
    {
        AS ??= Node.Get<AudioSource>();
        if (Node.Parent?.Get<Image>() is { } image) image.Fill = 0;
    }

    protected override void OnUpdate()
    {
        if (!isFollowing || AS is not { } source || AC is not { } clip) return;
        if (source.IsPlaying)
        {
            float share = clip.Length > 0 ? Math.Clamp(source.Time / clip.Length, 0, 1) : 1;
            if (FillImage is { } image) image.Fill = share;
            if (share >= NearlyAll) TurnPage("Image Filled");
        }
        // A paused voice keeps its place; one that has ended is back at its start.
        else if (source.Time == 0) TurnPage(null);
    }

    private void TurnPage(string? reason)
    {
        if (reason is not null) Log.Info(reason);
        ScrollCtrl?.BtnNextItem();
    }
}
