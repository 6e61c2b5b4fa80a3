/*
 * Shows icons in two cards: a shelf of named samples, then one shelf that varies size, stroke and
 * filling in turn. Nothing reacts to touch, and the look supplies the colours.
 */
using Lumavo.Engine;

namespace Lumavo.Gallery.Pages;

/// <summary>A choice from the set, in its sizes and strokes.</summary>
public static class IconsPage
{
    /// <summary>
    /// These strings serve both as the icon to draw and as the caption of its sample.
    /// </summary>
    private static readonly string[] Names =
    [
        "settings", "locate-fixed", "x", "camera", "rotate-ccw", "rotate-cw", "chevron-right", "arrow-left",
        "globe", "eye", "user", "info", "log-out", "footprints", "map", "map-pin",
        "headphones", "volume-2", "captions", "search", "heart", "star", "share-2", "download",
        "wifi-off", "lock", "users", "qr-code", "message-circle", "pencil", "trash-2", "plus",
    ];

    public static void Build(Node page, Look look)
    {
        var names = page.Card(look, "Names").Shelf(30);
        foreach (var name in Names) names.Sample(look, name, 300, 96).Add(new IconImage { Name = name, Colour = look.Ink });

        var sizes = page.Card(look, "Sizes and strokes").Shelf();
        foreach (var size in new[] { 36, 48, 66, 96, 144 }) sizes.Field($"{size}", size, size).Add(new IconImage { Name = "camera", Colour = look.Ink });
        // Size stays at 96 while the stroke changes, so the four differ in stroke alone.
        foreach (var stroke in new[] { 1, 1.5f, 2, 2.75f }) sizes.Field($"{stroke}", 96, 96).Add(new IconImage { Name = "compass", Stroke = stroke, Colour = look.Way });
        foreach (var name in new[] { "play", "pause", "heart", "star" })
            sizes.Field(name, 96, 96).Add(new IconImage { Name = name, IsFilled = true, Colour = look.Accent });
    }
}
