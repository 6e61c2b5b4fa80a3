using Mapsui.Styles;

namespace Lumavo.Map.Ground;

/// <summary>A name written along its street, or in the middle of its area.</summary>
internal sealed class NameStyle(string name, Colour colour, Colour halo) : BaseStyle
{
    public string Name { get; } = name;
    public Colour Colour { get; } = colour;
    public Colour Halo { get; } = halo;
}
