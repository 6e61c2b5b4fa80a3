using System.Numerics;

namespace Lumavo.UI;

/// <summary>Keeps a small, soft copy of a playing video in a material, for what lies behind the video.</summary>
public sealed class Blur : Component
{
    private const int FramesToSkip = 1;

    private readonly Material smear = new("Blur"), shrink = new("ResizeBilinear");
    private RenderTexture? soft;
    private long shownFrame = -1;
    private int framesToSkip;

    public VideoPlayer? video;

    /// <summary>Receives the copy as its texture "_Blur".</summary>
    public Material? outputImageMaterial;

    /// <summary>Size of the copy beside the video's own.</summary>
    public float upsampleScale = 0.25f;

    /// <summary>How far colours run, in pixels of the copy.</summary>
    public float blurScale = 6;

    /// <summary>The right half of the video holds its transparency and is no part of the picture.</summary>
    public bool isAlphaPacked;

    protected override void OnEnabled() => video?.Prepare();

    protected override void OnUpdate()
    {
        if (video is not { IsPrepared: true, Texture: { } picture } || video.Frame == shownFrame) return;
        shownFrame = video.Frame;
        if (framesToSkip-- > 0) return;
        framesToSkip = FramesToSkip;
        Soften(picture);
    }

    protected override void OnDestroyed() => soft?.Destroy();

    private void Soften(Texture picture)
    {
        float seenPart = isAlphaPacked ? 0.5f : 1;
        soft ??= new RenderTexture(Math.Max(1, (int)(picture.Width * seenPart * upsampleScale)), Math.Max(1, (int)(picture.Height * upsampleScale)));
        outputImageMaterial?.Set("_Blur", soft);
        var half = RenderTexture.Rent(soft.Width, soft.Height);
        shrink.Set("_MainTex_ST", new Vector4(seenPart, 1, 0, 0));
        Graphics.Blit(picture, soft, shrink);

        // Growing steps: a single wide one would leave ghosts of every edge.
        for (int step = 1; step <= blurScale / 2; step++)
        {
            smear.Set("_Direction", new Vector4(step, 0, 0, 0));
            Graphics.Blit(soft, half, smear);
            smear.Set("_Direction", new Vector4(0, step, 0, 0));
            Graphics.Blit(half, soft, smear);
        }
        half.Release();
    }
}
