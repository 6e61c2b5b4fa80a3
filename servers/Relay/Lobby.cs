namespace Lumavo.Relay;

/// <summary>Devices that hear each other. The first member is its host.</summary>
internal sealed class Lobby(string id, string name, string appId)
{
    public string Id => id;

    public string Name => name;

    public string AppId => appId;

    /// <summary>In the order in which they came.</summary>
    public List<Device> Members { get; } = [];

    public Device Host => Members[0];

    /// <summary>Whether lists show it; by its id it can be joined all the same.</summary>
    public bool IsVisible { get; set; } = true;

    /// <summary>Whether the oldest member becomes host when the host leaves.</summary>
    public bool PassesHostOn { get; set; } = true;
}
