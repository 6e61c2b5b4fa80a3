namespace Lumavo.Engine.Rendering;

/// <summary>A soft copy of what the screen holds so far; made only while somebody shows it, and once a picture.</summary>
internal sealed class BlurredScreen : Texture
{
    private const int Shrink = 4, Rounds = 1;

    private static BlurredScreen? shared;

    private RenderTexture? soft;
    private int madeFor = -1;

    static BlurredScreen() => Host.OnReset(() => shared = null);

    private BlurredScreen() : base(1, 1) => IsReadable = false;

    public static Texture Texture => shared ??= new BlurredScreen();

    internal override GpuTexture OnGpu(Gpu gpu)
    {
        if (Shader.GetGlobalFloat("_BlurDisabled") != 0) return gpu.Clear;
        if (madeFor != Drawing.Pictures || soft is null)
        {
            madeFor = Drawing.Pictures;
            soft?.Release();
            soft = Drawing.SoftScreen(Shrink, Rounds);
        }
        return soft?.OnGpu(gpu) ?? gpu.Clear;
    }
}
