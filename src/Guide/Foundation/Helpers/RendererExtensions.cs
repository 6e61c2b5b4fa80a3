/*
 * Asks the camera about the renderer's world bounds, not its exact shape.
 */
namespace Lumavo.Helpers;

public static class RendererExtensions
{
    public static bool IsVisibleFrom(this Renderer renderer, Camera camera) => camera.Sees(renderer.WorldBounds);
}
