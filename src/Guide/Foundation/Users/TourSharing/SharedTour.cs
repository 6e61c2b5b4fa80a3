namespace Lumavo.Users.TourSharing;

/// <summary>What a link of the form SCHEME://join?CODE#STATION stands for, or the same behind the address of the page that hands it on.</summary>
/// <param name="Station">Empty when the link leads to the tour as a whole.</param>
public readonly record struct SharedTour(string Code, string Station)
{
    /// <summary>That page, as this edition names it. Codes lead nowhere but to the server that gave them.</summary>
    public static string? Portal => ContentServer.AccountsOrigin is null ? null : SettingAddress.Resolve(Global.Instance.settings.tourShareURL);

    /// <summary>None when the link means something else.</summary>
    public static SharedTour? Read(string link, string? portal = null)
    {
        int command = link.IndexOf("//", StringComparison.Ordinal) + 2, end = link.IndexOf('?');
        if (command < 2 || end < command || (link[command..end].TrimEnd('/') != "join" && link[..end] != portal)) return null;
        string[] parts = link[(end + 1)..].Split('?')[0].Split('#');
        // A chat may have added something of its own behind the code.
        string code = parts[0].Split('&')[0];
        return code.Length > 0 ? new(code, parts.ElementAtOrDefault(1) ?? "") : null;
    }
}
