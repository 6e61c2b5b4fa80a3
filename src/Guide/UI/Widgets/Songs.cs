using System.Globalization;

namespace Lumavo.UI;

/// <summary>A song in a list; its node is called after it. Nothing here creates it.</summary>
public sealed class SongData : Component
{
    public string title = "", artist = "";
    public AudioClip? songClip;

    protected override void OnEnabled() => Node.Name = $"{artist} - {title}";
}

/// <summary>Puts nodes in the order of their names, whatever their capitals. Nothing here creates it.</summary>
public sealed class OrderSongs : IComparer<Node>
{
    public int Compare(Node? x, Node? y) => string.Compare(x?.Name, y?.Name, ignoreCase: true, CultureInfo.CurrentCulture);
}
