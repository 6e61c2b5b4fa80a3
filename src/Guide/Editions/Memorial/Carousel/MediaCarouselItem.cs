namespace Lumavo.General;

/// <summary>A picture in a carousel, with a voice or a caption.</summary>
public sealed class MediaCarouselItem : SnapScrollItem
{
    private const float GrowingShare = 0.2f;

    [Setting] public Image? imgIcon;

    /// <summary>Stands in for a picture that didn't come.</summary>
    [Setting] public Node? Missing;

    /// <summary>Its parent is the item's player, its first child shows whether it plays.</summary>
    [Setting] public AudioSource? AudioStory;

    /// <summary>Grows in the item's place.</summary>
    [Setting] public Node? mScaleTarget;

    /// <summary>Its first child lies with it.</summary>
    [Setting] public TextGraphic? BasaleText;

    /// <summary>The icon shown while it plays.</summary>
    [Setting] public string Pause = "pause";

    private float size = 1;

    private Node? Player => AudioStory?.Node.Parent;

    /// <summary>It grows and shrinks softly while it is seen.</summary>
    public override void SetScale(float to)
    {
        size = to;
        if (!IsActiveAndEnabled) Grow(to);
    }

    public void Refresh(Sprite? sprite, AudioClip? clip, string? caption)
    {
        if (imgIcon is { } picture)
        {
            picture.Sprite = sprite;
            picture.SetActive(sprite is not null);
            if (sprite is not null && picture.Node.Get<AspectFitter>() is { } shape) shape.Ratio = (float)sprite.Texture.Width / sprite.Texture.Height;
        }
        Missing?.SetActiveSafe(sprite is null);
        if (AudioStory is { } story) story.Clip = clip;
        Player?.SetActiveSafe(clip is not null);
        if (BasaleText is not { } text) return;
        text.Text = caption ?? "";
        BasaleTextStatus(true);
        text.Node.Children[0].SetActiveSafe(text.Text.Length > 0);
    }

    public void PlayAudio()
    {
        if (AudioStory is not { } story || !story.Clip.Exists()) return;
        Player?.SetActiveSafe(true);
        story.Play();
        story.Node.Get<AudioControl>()?.Follow();
        story.Node.Children[0].Get<IconImage>()?.Name = Pause;
    }

    public void StopAudio()
    {
        if (AudioStory is not { } story) return;
        story.Stop();
        story.Node.Get<AudioControl>()?.ResetFillImage();
        DisableAudio();
    }

    public void DisableAudio() => Player?.SetActiveSafe(false);

    public void BasaleTextStatus(bool on) => BasaleText?.SetActive(on && BasaleText.Text.Length > 0);

    protected override void OnUpdate()
    {
        float now = (mScaleTarget ?? Node).LocalScale.X;
        if (now == size) return;
        float next = now + (size - now) * Sixtieths.Share(GrowingShare);
        Grow(MathF.Abs(size - next) < 1e-3f ? size : next);
    }

    private void Grow(float to) => (mScaleTarget ?? Node).LocalScale = new(to);
}
