/*
 * Keeps the town's colours as Rgb values, parsed once from hex text by static initialisers. The
 * arrays offer alternatives to be taken by index, while the single values are named for one
 * surface or material. Since Rgb.Parse throws on a malformed text, one bad entry makes the whole
 * class fail to initialise, not just the surface that wanted it.
 */
namespace Lumavo.Simulation.Town;

/// <summary>The few matte colours of which the town is made.</summary>
public static class Palette
{
    /// <summary>
    /// Order matters for the first entry: Rooms paints outer walls with it when a room names no
    /// roof colour.
    /// </summary>
    public static readonly Rgb[] Walls = Colours("#E9DCC6", "#DDB892", "#C9D3C0", "#E6C7B0", "#CBD5DB", "#F0E6D6", "#D9C3A5", "#B9C6CC");
    public static readonly Rgb[] Doors = Colours("#7A342B", "#2F5A57", "#33475B", "#8A5A2E", "#4B5F3C", "#B5532F");
    public static readonly Rgb[] Awnings = Colours("#C8431F", "#0E6F73", "#D9A441", "#3F5D7A", "#A64B3C");
    public static readonly Rgb[] Coats = Colours("#B5532F", "#2F5A57", "#D9A441", "#33475B", "#8F9E8B", "#7A342B", "#E9DCC6", "#5B6873");
    public static readonly Rgb[] Crowns = Colours("#7E9A63", "#8BA56C", "#6F8F5F", "#97A96B", "#769A72");

    public static readonly Rgb RedTiles = Rgb.Parse("#A65B41");
    public static readonly Rgb Slate = Rgb.Parse("#6E7B84");
    public static readonly Rgb Frame = Rgb.Parse("#F6F1E7");
    public static readonly Rgb Pane = Rgb.Parse("#5C7280");
    public static readonly Rgb Stone = Rgb.Parse("#CFC7B8");
    public static readonly Rgb DarkStone = Rgb.Parse("#A9A193");
    public static readonly Rgb Tiles = Rgb.Parse("#C3CFCF");
    public static readonly Rgb Street = Rgb.Parse("#DAD2C5");
    public static readonly Rgb Pavement = Rgb.Parse("#CDC5B7");
    public static readonly Rgb Kerb = Rgb.Parse("#E6DFD2");
    public static readonly Rgb Square = Rgb.Parse("#DDD0BA");
    public static readonly Rgb Quay = Rgb.Parse("#D6CCBA");
    public static readonly Rgb Gravel = Rgb.Parse("#DCCFB4");
    public static readonly Rgb Yard = Rgb.Parse("#C9C2A2");
    public static readonly Rgb Grass = Rgb.Parse("#9DAF7E");
    public static readonly Rgb Meadow = Rgb.Parse("#A8B384");
    public static readonly Rgb Timber = Rgb.Parse("#B39A78");
    public static readonly Rgb DarkTimber = Rgb.Parse("#6E5B45");
    public static readonly Rgb Iron = Rgb.Parse("#36424B");
    public static readonly Rgb Water = Rgb.Parse("#7FA9B8");
    public static readonly Rgb Lamplight = Rgb.Parse("#FFE2A8");

    /// <summary>
    /// Keeps the order of the texts, so an index into the array is the position in the list above.
    /// "#E9DCC6" becomes R 233, G 220, B 198.
    /// </summary>
    private static Rgb[] Colours(params string[] hex) => [.. hex.Select(Rgb.Parse)];
}
