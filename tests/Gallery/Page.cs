/*
 * The gallery's table of contents: sixteen pages in a fixed order, pairing a title and an icon
 * name with the method that builds the content. The methods are stored as delegates, so listing a
 * page builds nothing until a caller invokes Build with a node and a look.
 */
using Lumavo.Engine;
using Lumavo.Gallery.Pages;

namespace Lumavo.Gallery;

/// <summary>One family of things. Its content stands in a column that can be scrolled.</summary>
public sealed record Page(string Title, string Icon, Action<Node, Look> Build)
{
    /// <summary>
    /// A new page needs a method that fits Action&lt;Node, Look&gt;; the compiler can't check the
    /// icon's name.
    /// </summary>
    public static readonly IReadOnlyList<Page> All =
    [
        new("Text", "type", TextPage.Build),
        new("Scripts", "languages", ScriptsPage.Build),
        new("Shapes", "shapes", ShapesPage.Build),
        new("Controls", "toggle-right", ControlsPage.Build),
        new("Lists", "list", ListsPage.Build),
        new("Pages", "gallery-horizontal", PagersPage.Build),
        new("Scene", "sailboat", ScenePage.Build),
        new("Materials", "palette", MaterialsPage.Build),
        new("Film and sound", "clapperboard", MediaPage.Build),
        new("Icons", "sparkles", IconsPage.Build),
        new("Place", "map-pin", PlacePage.Build),
        new("Device", "smartphone", DevicePage.Build),
        new("Prompts", "message-square", PromptsPage.Build),
        new("Views", "layers", ViewsPage.Build),
        new("Pieces", "puzzle", PiecesPage.Build),
        new("Memorial", "flame", MemorialPage.Build),
    ];
}
