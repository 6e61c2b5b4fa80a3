namespace Lumavo.UI;

/// <summary>
/// Pictures by the address of their asset. What it lets go is only no longer remembered: whoever shows the picture keeps it.
/// </summary>
internal sealed class PictureCache(int size = int.MaxValue)
{
    private readonly Dictionary<string, (Texture Picture, double Time)> pictures = [];

    public Texture? Get(string address) => pictures.TryGetValue(address, out var known) ? known.Picture.OrNull() : null;

    /// <summary>The oldest one makes room.</summary>
    public void Add(string address, Texture picture)
    {
        pictures[address] = (picture, Clock.RealTime);
        if (pictures.Count > size) pictures.Remove(pictures.MinBy(entry => entry.Value.Time).Key);
    }

    public void Remove(string address) => pictures.Remove(address);

    public void Clear() => pictures.Clear();
}
