/*
 * Takes the renderer's material each time it is enabled, and lets operations switch that
 * material's emission keyword and set its emission colour. Without a renderer they do nothing. A
 * new intensity leaves the keyword as it is.
 */
namespace Lumavo.AR;

/// <summary>Lets a thing glow in its own colour.</summary>
[Content("POIGlow")]
public sealed class POIGlow : Component
{
    private const string Keyword = "_EMISSION", GlowColour = "_EmissionColor";

    [Setting] public Renderer? _objectRenderer;

    private Material? _objectMaterial;

    [Operation]
    public void TurnOn() => _objectMaterial?.SetKeyword(Keyword);

    [Operation]
    public void TurnOff() => _objectMaterial?.SetKeyword(Keyword, false);

    [Operation]
    public void ChangeIntensity(float intensity)
    {
        if (_objectMaterial is not { MainColour: var colour } material) return;
        // Reckoned from the main colour, not from the last glow, so calls don't add up: 2 and then
        // 0.5 leaves half the main colour.
        material.Set(GlowColour, new Colour(colour.R * intensity, colour.G * intensity, colour.B * intensity, colour.A * intensity));
    }

    protected override void OnEnabled() => _objectMaterial = _objectRenderer.OrNull()?.Material;
}
