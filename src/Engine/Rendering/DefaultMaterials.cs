/*
 * Makes the fallback materials on first use and shares each one between its callers, so a change
 * to one shows wherever it is used. A host reset drops them, and the next request makes new ones.
 */
namespace Lumavo.Engine.Rendering;

/// <summary>What things look like that nobody gave a material.</summary>
internal static class DefaultMaterials
{
    private static Material? grey, picture, plain, letters;

    static DefaultMaterials() => Host.OnReset(() => grey = picture = plain = letters = null);

    public static Material Grey => grey ??= new Material("Lit") { Name = "Default", MainColour = new(0.8f, 0.8f, 0.8f) };
    public static Material Picture => picture ??= Backsided(new Material("Picture") { Name = "Sprite" });
    /// <summary>
    /// Queues above 2500 are sorted from back to front by DrawList.
    /// </summary>
    public static Material Plain => plain ??= new Material("Unlit") { Name = "Line", Queue = 3000 };

    public static Material Letters => letters ??= new Material("Text") { Name = "Letters" };

    private static Material Backsided(Material material)
    {
        material.Set("_RenderBackside", 1f);
        return material;
    }
}
