namespace Lumavo.Vedir;

/// <summary>One picture or film on the gallery page, and how far it has come.</summary>
internal sealed class Capture(bool isFilm)
{
    public bool IsFilm => isFilm;

    /// <summary>Where it lies now; none until it is written.</summary>
    public string? File { get; set; }

    /// <summary>Width over height.</summary>
    public float AspectRatio { get; init; } = 1;

    /// <summary>It lies in the album, or came from there: its file is never touched again.</summary>
    public bool IsInAlbum { get; set; }

    /// <summary>On its way there.</summary>
    public Task? Keeping { get; set; }

    /// <summary>On its way to the server.</summary>
    public bool IsSending { get; set; }

    /// <summary>It was to go there, but the way was closed.</summary>
    public bool WasHeldUp { get; set; }

    /// <summary>Whoever saw its code can fetch it from there.</summary>
    public bool WasCodeShown { get; set; }
}
