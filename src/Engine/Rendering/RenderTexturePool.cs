/*
 * Lends out render targets by exact size and takes them back for reuse. Return notes the frame,
 * Rent takes a match out of the list or makes a new target, and Step destroys those left unused. A
 * rented target may still show its last picture.
 */
namespace Lumavo.Engine.Rendering;

/// <summary>Keeps targets that passes need for a moment, so that a frame makes none.</summary>
internal static class RenderTexturePool
{
    /// <summary>Frames after which an unused target is given up.</summary>
    private const int Patience = 120;

    private static readonly List<(RenderTexture Texture, long Since)> Free = [];

    static RenderTexturePool() => Host.OnReset(() =>
    {
        foreach (var (texture, _) in Free) texture.DestroyNow();
        Free.Clear();
    });

    public static RenderTexture Rent(int width, int height)
    {
        for (int i = 0; i < Free.Count; i++)
        {
            var texture = Free[i].Texture;
            if (texture.IsDestroyed || texture.Width != width || texture.Height != height) continue;
            Free.RemoveAt(i);
            return texture;
        }
        return new RenderTexture(width, height);
    }

    public static void Return(RenderTexture texture)
    {
        // A second return is ignored, or two renters could get the same target.
        if (texture.IsDestroyed || Free.Exists(entry => entry.Texture == texture)) return;
        // Rent compares only sizes, so targets with several samples or mipmaps must not enter the
        // list.
        if (texture.Samples > 1 || texture.HasMipmaps) texture.DestroyNow();
        else Free.Add((texture, Clock.Frame));
    }

    public static void Step()
    {
        for (int i = Free.Count - 1; i >= 0; i--)
        {
            // Returned in frame 100, a target survives frame 219 and goes in 220. Walking
            // backwards keeps removals from shifting entries still to be checked.
            if (Clock.Frame - Free[i].Since < Patience) continue;
            Free[i].Texture.DestroyNow();
            Free.RemoveAt(i);
        }
    }
}
