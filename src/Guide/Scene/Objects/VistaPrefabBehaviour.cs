using System.Numerics;

namespace Lumavo.AR;

/// <summary>A picture that stands in the place, as high as its record says.</summary>
public sealed class VistaPrefabBehaviour(SpriteRenderer frontRenderer) : TimedSurfaceBehaviour
{
    private const float HeldOpacity = 0.75f;

    private static readonly int RenderBackside = Shader.PropertyId("_RenderBackside");

    /// <summary>How many objects show the picture of an address; the last one lets the image service forget it.</summary>
    private static readonly Dictionary<string, int> textureRefCount = [];

    private string? _countedAddress;

    static VistaPrefabBehaviour() => Host.OnReset(textureRefCount.Clear);

    protected internal override Renderer? Surface => frontRenderer;

    public override async Task<Results> DownloadContent(Action<float>? onProgress)
    {
        var record = ObjectRecord!;
        if (string.IsNullOrEmpty(record.imagePath))
        {
            onProgress?.Invoke(1);
            return Results.Success;
        }
        TakeTimes(record);
        frontRenderer.Material = new Material("Picture");
        TakeLook();
        TakeLight();

        var picture = await Global.Instance.imageManager.GetImageForObject(record, generateThumbnail: false, onProgress);
        if (!picture.Exists) return Results.Failure;
        await picture.sprite!.Texture.MakeMipmaps();
        if (IsDestroyed) return Results.Failure;

        frontRenderer.Sprite = picture.sprite;
        CountUse(record.imagePath);
        UpdateAspectRatio();
        return Results.Success;
    }

    internal override void TakeLook()
    {
        var material = frontRenderer.Material!;
        material.Shader = Shader.Find(ObjectRecord!.cutoutTransparency ? "PictureCutout" : "Picture")!;
        material.Set(RenderBackside, ObjectRecord.showBackside ? 1f : 0f);
    }

    public override void OnAddedToScene() => SetOpacity(1);

    /// <summary>While an author holds it, the place stays visible behind it.</summary>
    public void SetTransparent() => SetOpacity(HeldOpacity);

    public void SetOpaque() => SetOpacity(1);

    /// <summary>A tap on the picture brings it close, unless an author is at work on it.</summary>
    public void ShowFullscreen()
    {
        if (ObjectRecord is not { allowFullscreenPlayback: true } || !frontRenderer.Visible || EditToolbar.IsShown()) return;
        if (GetActiveImageTexture() is not { } picture) return;
        var viewer = Global.Instance.fullscreenMediaViewController;
        viewer.SetMedia(picture);
        viewer.Show();
    }

    public Texture? GetActiveImageTexture() => frontRenderer.OrNull()?.Sprite?.Texture.OrNull();

    /// <summary>The height stays as it is; the width follows the picture.</summary>
    public void UpdateAspectRatio()
    {
        if (GetActiveImageTexture() is not { Height: > 0 } texture) return;
        var surface = frontRenderer.Node;
        surface.LocalScale = new Vector3((float)texture.Width / texture.Height, surface.LocalScale.Y, surface.LocalScale.Z);
    }

    private void CountUse(string address)
    {
        if (_countedAddress != null) return;
        _countedAddress = address;
        textureRefCount[address] = textureRefCount.GetValueOrDefault(address) + 1;
        // A scene that was never shown is destroyed without a callback, but its token always ends.
        Alive.Register(() => EndUse(address));
    }

    /// <summary>Cards may go on showing the picture: it ends when nobody refers to it any more.</summary>
    private static void EndUse(string address)
    {
        if (!textureRefCount.TryGetValue(address, out int uses)) return;
        if (uses > 1)
        {
            textureRefCount[address] = uses - 1;
            return;
        }
        textureRefCount.Remove(address);
        Global.Instance.imageManager.RemoveImageFromCache(address);
    }
}
