/*
 * Writes every camera and depth frame into one material and gives that material to the camera
 * beside it as its background pass. While enabled it listens to the neighbouring ArCamera and to
 * the static depth notice of ArOcclusion. Depth is dropped unless the latest camera frame had a
 * picture. Disabling unsubscribes and clears the pass.
 */
namespace Lumavo.Engine;

/// <summary>Draws the camera's picture behind everything else that the camera beside it sees.</summary>
public sealed class ArBackground : Component
{
    private Material? own;
    private Camera? camera;
    private ArCamera? source;

    public bool UseCustomMaterial { get; set; }

    public Material? CustomMaterial { get; set; }

    public Material Material => UseCustomMaterial && CustomMaterial.Exists() ? CustomMaterial : own ??= new Material("CameraImage");

    /// <summary>On from the first frame with a picture, off with the first one without.</summary>
    public bool IsDrawing { get; private set; }

    protected override void OnEnabled()
    {
        camera = Node.Find<Camera>();
        source = Node.Find<ArCamera>();
        if (source != null) source.Frame += Take;
        ArOcclusion.FrameReady += TakeDepth;
    }

    protected override void OnDisabled()
    {
        if (source != null) source.Frame -= Take;
        // The event is static, so a handler left on it would keep this component reachable and
        // called after disabling.
        ArOcclusion.FrameReady -= TakeDepth;
        Draw(false);
    }

    private void Take(ArFrame frame)
    {
        Draw(frame.Textures.Length > 0);
        // M22 is the cotangent of half the vertical angle, so 1 gives 2 * atan(1) = 90 degrees.
        // This comes before the check below, so a frame without a picture can still set the angle.
        if (frame.Projection is { } projection && camera != null)
            camera.FieldOfView = 2 * MathF.Atan(1 / projection.M22) * 180 / MathF.PI;
        if (!IsDrawing) return;
        var material = Material;
        foreach (var (property, texture) in frame.Textures) material.Set(property, texture);
        if (frame.Display is { } display) material.Set("_DisplayTransform", display);
        foreach (var keyword in frame.KeywordsOn) material.SetKeyword(keyword);
        foreach (var keyword in frame.KeywordsOff) material.SetKeyword(keyword, false);
    }

    private void TakeDepth(ArDepthFrame frame)
    {
        if (!IsDrawing) return;
        var material = Material;
        foreach (var (property, texture) in frame.Textures) material.Set(property, texture);
        foreach (var keyword in frame.KeywordsOn) material.SetKeyword(keyword);
        foreach (var keyword in frame.KeywordsOff) material.SetKeyword(keyword, false);
    }

    private void Draw(bool on)
    {
        IsDrawing = on;
        if (camera != null) camera.BackgroundPass = on ? Material : null;
    }
}
