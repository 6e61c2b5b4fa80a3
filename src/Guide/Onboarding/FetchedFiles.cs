namespace Lumavo.UI.Onboarding;

/// <summary>Media of the introduction that were fetched ahead. Beside each file stands the address it came from, since that may depend on the language.</summary>
internal sealed class FetchedFiles(string extension)
{
    private const double Patience = 3;

    public string PathOf(Component media) => Path.Combine(Files.DataFolder, Files.ToPlainName(media.Node.Name) + extension);

    public bool Has(Component media, string address)
    {
        string source = SourceOf(media);
        return File.Exists(PathOf(media)) && (!File.Exists(source) || File.ReadAllText(source) == address);
    }

    /// <summary>False when it can't be had now; the next start tries again.</summary>
    public async Task<bool> Fetch(Component media, string address, CancellationToken token)
    {
        var answer = await Http.Send(new("GET", address) { Timeout = Patience, SaveTo = PathOf(media), RefusesPages = true }, token);
        if (!answer.IsSuccess) return false;
        Files.Write(SourceOf(media), address);
        return true;
    }

    private string SourceOf(Component media) => PathOf(media) + ".source";
}
