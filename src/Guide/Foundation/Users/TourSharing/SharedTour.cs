namespace Lumavo.Users.TourSharing;

/// <summary>What a link of the form SCHEME://join?CODE#STATION stands for.</summary>
/// <param name="Station">Empty when the link leads to the tour as a whole.</param>
public readonly record struct SharedTour(string Code, string Station)
{
    /// <summary>None when the link means something else.</summary>
    public static SharedTour? Read(string link)
    {
        int command = link.IndexOf("//", StringComparison.Ordinal) + 2, end = link.IndexOf('?');
        if (command < 2 || end < command || link[command..end].TrimEnd('/') != "join") return null;
        string[] parts = link[(end + 1)..].Split('?')[0].Split('#');
        return parts[0].Length > 0 ? new(parts[0], parts.ElementAtOrDefault(1) ?? "") : null;
    }
}
