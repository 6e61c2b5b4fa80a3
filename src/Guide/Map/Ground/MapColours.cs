/*
 * Settles the colours of the painted map and turns them into those of SkiaSharp. MapColours asks
 * the theme for each name while it is constructed and keeps the answer, so a theme that changes
 * later needs a new instance. The painters call ToPaint where they set up a paint or a shader.
 */
using SkiaSharp;

namespace Lumavo.Map.Ground;

/// <summary>What the ground of the map is painted with; a theme may name any of these colours.</summary>
internal sealed class MapColours(ThemeConfiguration? theme)
{
    public Colour Ground { get; } = Of(theme, "MapGroundColor", "#F3EFE7");
    public Colour Block { get; } = Of(theme, "MapBlockColor", "#ECE6DA");
    public Colour Building { get; } = Of(theme, "MapBuildingColor", "#DED3C1");
    public Colour BuildingLine { get; } = Of(theme, "MapBuildingLineColor", "#CFC2AC");
    public Colour Room { get; } = Of(theme, "MapRoomColor", "#FBF8F1");
    public Colour RoomWall { get; } = Of(theme, "MapRoomWallColor", "#B5A58B");
    public Colour Street { get; } = Of(theme, "MapStreetColor", "#FFFFFF");
    public Colour Square { get; } = Of(theme, "MapSquareColor", "#EADFCB");
    public Colour Green { get; } = Of(theme, "MapGreenColor", "#CFE0C3");
    public Colour Tree { get; } = Of(theme, "MapTreeColor", "#B3CDA3");
    public Colour Water { get; } = Of(theme, "MapWaterColor", "#BFD9E2");
    public Colour Quay { get; } = Of(theme, "MapQuayColor", "#E7DCC6");
    public Colour Name { get; } = Of(theme, "MapNameColor", "#5B6873");
    public Colour GreenName { get; } = Of(theme, "MapGreenNameColor", "#4F6B47");
    public Colour WaterName { get; } = Of(theme, "MapWaterNameColor", "#4E7C8C");
    public Colour Halo { get; } = Of(theme, "MapHaloColor", "#FFFFFF");

    /// <summary>
    /// The usual colour is taken without a theme, when the theme has none of this name, and also
    /// when its alpha is 0, so a theme can't hide something by making it fully transparent.
    /// </summary>
    private static Colour Of(ThemeConfiguration? theme, string name, string usual) =>
        theme?.GetColor(name) is { A: > 0 } own ? own : Colour.Hex(usual);
}

internal static class PaintColours
{
    public static SKColor ToPaint(this Colour colour) => new(Byte(colour.R), Byte(colour.G), Byte(colour.B), Byte(colour.A));

    /// <summary>
    /// Clamped before the cast, for a part of 1.2 would come to 306, which no byte holds.
    /// </summary>
    private static byte Byte(float part) => (byte)MathF.Round(Math.Clamp(part, 0, 1) * 255);
}
