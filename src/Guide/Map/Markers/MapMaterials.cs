namespace Lumavo.Map;

/// <summary>What markers are made of, shared by all of them.</summary>
internal static class MapMaterials
{
    /// <summary>Behind everything see-through that stands higher.</summary>
    private const int Queue = 3000;

    static MapMaterials() => Host.OnReset(() =>
    {
        marker = text = haloedText = null;
        Flats.Clear();
    });

    private static readonly Dictionary<Colour, Material> Flats = [];
    private static Material? marker, text, haloedText;

    public static Material Marker => marker ??= new("MapMarker") { Name = "Marker", Queue = Queue };

    public static Material Text => text ??= new("Text") { Name = "Map text" };

    /// <summary>Lies on the ground, below all markers and their texts.</summary>
    public static Material Way(Colour colour) => new("Unlit") { Name = "Map way", MainColour = colour, Queue = Queue - 1 };

    /// <summary>Readable above streets and houses.</summary>
    public static Material HaloedText
    {
        get
        {
            if (haloedText is not null) return haloedText;
            haloedText = new("Text") { Name = "Map text with halo" };
            haloedText.Set("_OutlineColor", Colour.White);
            return haloedText;
        }
    }

    public static Material Flat(Colour colour)
    {
        if (Flats.TryGetValue(colour, out var material)) return material;
        return Flats[colour] = new("Unlit") { Name = "Map shape", MainColour = colour, Queue = Queue };
    }

    /// <summary>Only the map's camera sees what lies on its layer.</summary>
    public static void PutOnMap(Node root)
    {
        root.Layer = Layers.ByName(General.MapRoom.LayerName);
        foreach (var child in root.Children) PutOnMap(child);
    }
}
