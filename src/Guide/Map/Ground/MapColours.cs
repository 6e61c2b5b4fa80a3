using MapColour = Mapsui.Styles.Color;

namespace Lumavo.Map.Ground;

/// <summary>What the ground of the map is painted with; a theme may name any of these colours.</summary>
internal sealed class MapColours(ThemeConfiguration? theme)
{
    public Colour Ground { get; } = Of(theme, "MapGroundColor", "#F3EFE7");
    public MapColour Block { get; } = Plain(theme, "MapBlockColor", "#ECE6DA");
    public MapColour Building { get; } = Plain(theme, "MapBuildingColor", "#DED3C1");
    public MapColour BuildingLine { get; } = Plain(theme, "MapBuildingLineColor", "#CFC2AC");
    public MapColour Street { get; } = Plain(theme, "MapStreetColor", "#FFFFFF");
    public MapColour Square { get; } = Plain(theme, "MapSquareColor", "#EADFCB");
    public MapColour Green { get; } = Plain(theme, "MapGreenColor", "#CFE0C3");
    public MapColour Tree { get; } = Plain(theme, "MapTreeColor", "#B3CDA3");
    public MapColour Water { get; } = Plain(theme, "MapWaterColor", "#BFD9E2");
    public MapColour Quay { get; } = Plain(theme, "MapQuayColor", "#E7DCC6");
    public Colour Name { get; } = Of(theme, "MapNameColor", "#5B6873");
    public Colour GreenName { get; } = Of(theme, "MapGreenNameColor", "#4F6B47");
    public Colour WaterName { get; } = Of(theme, "MapWaterNameColor", "#4E7C8C");
    public Colour Halo { get; } = Of(theme, "MapHaloColor", "#FFFFFF");

    private static MapColour Plain(ThemeConfiguration? theme, string name, string usual)
    {
        var colour = Of(theme, name, usual);
        return MapColour.FromArgb(Byte(colour.A), Byte(colour.R), Byte(colour.G), Byte(colour.B));
    }

    private static Colour Of(ThemeConfiguration? theme, string name, string usual) =>
        theme?.GetColor(name) is { A: > 0 } own ? own : Colour.Hex(usual);

    private static int Byte(float part) => (int)MathF.Round(part * 255);
}
