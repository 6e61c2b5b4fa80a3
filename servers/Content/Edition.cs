using Lumavo.General;
using Lumavo.Network;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.ContentServer;

/// <summary>An edition of the guide, as far as a server hands it out: its tour, its texts, its media and the files that its settings name.</summary>
internal sealed class Edition
{
    private const string SecretsFile = "configuration.local.json", TextsFile = "terms.csv", Demo = "demo";

    private readonly JObject configuration = [];

    /// <summary>Its own, and those of the editions on which it is built.</summary>
    private readonly string[] folders;

    private Edition(string folder)
    {
        folders = EditionFolders.FollowDown(folder, FindBelow);
        foreach (string place in folders.Reverse()) configuration.Merge(ReadSettings(place));
    }

    public string Folder => folders[0];

    public string Project => TextOf("projectName") ?? "";

    /// <summary>Some editions sign all their visitors in with a login of their own.</summary>
    public string? VisitorsLogin => TextOf("clientLoginName");

    /// <summary>How links begin that open the guide.</summary>
    public string? LinkScheme => TextOf("urlScheme");

    /// <summary>Whether its guides ask a server for media, by their ids. Others know only what lies in the edition, by its name there.</summary>
    public bool AsksForMedia => configuration["useCMSLocation"] is JValue { Value: true };

    public string? Texts => FileOf(TextsFile);

    /// <summary>All media below its folders, with their names there.</summary>
    public IEnumerable<EditionMedium> Media => folders
        .SelectMany(folder => FindMedia(new(folder)).Select(file => new EditionMedium(Path.GetRelativePath(folder, file).Replace('\\', '/'), file)))
        .DistinctBy(medium => medium.Name)
        .OrderBy(medium => medium.Name, StringComparer.Ordinal);

    /// <summary>The demo of this installation, when the name is blank; none when there is no such edition.</summary>
    public static Edition? Find(string nameOrFolder) => EditionFolders.Find(nameOrFolder == "" ? Demo : nameOrFolder) is { } folder ? new(folder) : null;

    /// <summary>None for an edition whose tours are all made by its authors.</summary>
    public JObject? ReadTour() => FileOf(TextOf("zozezizovudDatabase")) is { } file ? Read(file) : null;

    /// <summary>Settings name files by a path that begins with "/". Whatever else lies in the folder, such as secrets, is nobody's business.</summary>
    public string? FindNamed(string path) =>
        configuration.Properties().Any(setting => setting.Value.Type == JTokenType.String && (string)setting.Value! == path) ? FileOf(path.TrimStart('/')) : null;

    /// <summary>The visitors' password stays on this machine, with the edition's other secrets.</summary>
    public void TellPassword(string password)
    {
        string file = Path.Combine(Folder, SecretsFile);
        var secrets = File.Exists(file) ? Read(file) : [];
        (secrets["clientLoginName"], secrets["clientLoginPassword"]) = (VisitorsLogin, password);
        Engine.Files.Write(file, secrets.ToString());
    }

    /// <summary>A bundle may be a folder, but is still one medium.</summary>
    private static IEnumerable<string> FindMedia(DirectoryInfo folder) => folder.EnumerateFileSystemInfos().SelectMany(entry =>
        MediaLibrary.Accepts(entry.Name) ? [entry.FullName] : entry is DirectoryInfo below ? FindMedia(below) : []);

    private static string? FindBelow(string folder)
    {
        if (TextOf("basedOn", ReadSettings(folder), folder) is not { } name) return null;
        return EditionFolders.FindBelow(folder, name) ?? throw new ServerException($"{folder} is based on \"{name}\", but there is no such edition.");
    }

    private static JObject ReadSettings(string folder) => Read(Path.Combine(folder, EditionFolders.ConfigurationFile));

    private static JObject Read(string file)
    {
        try
        {
            return JObject.Parse(File.ReadAllText(file));
        }
        catch (JsonException error)
        {
            throw new ServerException($"{file} can't be read: {error.Message}");
        }
    }

    /// <summary>None where the setting is missing or blank.</summary>
    private string? TextOf(string setting) => TextOf(setting, configuration, Folder);

    private static string? TextOf(string setting, JObject settings, string folder) => settings[setting] switch
    {
        null or JValue { Value: null or "" } => null,
        JValue { Value: string text } => text,
        var other => throw new ServerException($"{folder}: \"{setting}\" should be a text in quotes, not {other.ToString(Formatting.None)}."),
    };

    private string? FileOf(string? name) => string.IsNullOrEmpty(name)
        ? null
        : folders.Select(folder => Files.Inside(folder, name)).FirstOrDefault(File.Exists);
}

/// <summary>A picture, film, sound or model, with its name in the edition.</summary>
internal sealed record EditionMedium(string Name, string File)
{
    /// <summary>As tours name it.</summary>
    public string Path => System.IO.Path.ChangeExtension(Name, null);

    /// <summary>Authors work in a bundle's folder; others get it as one file.</summary>
    public Stream Open()
    {
        if (!Directory.Exists(File)) return System.IO.File.OpenRead(File);
        var packed = new MemoryStream();
        ContentBundle.Pack(File, packed);
        return new MemoryStream(packed.ToArray());
    }
}
