using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.ContentServer;

/// <summary>An edition of the guide, as far as a server hands it out: its tour, its texts, its media and the files that its settings name.</summary>
internal sealed class Edition
{
    private const string ConfigurationFile = "configuration.json", SecretsFile = "configuration.local.json", TextsFile = "terms.csv", Demo = "demo";

    private readonly JObject configuration;

    private Edition(string folder)
    {
        Folder = folder;
        configuration = Read(Path.Combine(folder, ConfigurationFile));
    }

    public string Folder { get; }

    public string Project => (string?)configuration["projectName"] ?? "";

    /// <summary>Some editions sign all their visitors in with a login of their own.</summary>
    public string? VisitorsLogin => (string?)configuration["clientLoginName"] is { Length: > 0 } login ? login : null;

    /// <summary>None for an edition whose tours are all made by its authors.</summary>
    public JObject? ReadTour() => FileOf((string?)configuration["zozezizovudDatabase"]) is { } file ? Read(file) : null;

    public string? Texts => FileOf(TextsFile);

    /// <summary>The demo of this installation, when the name is blank; none when there is no such edition.</summary>
    public static Edition? Find(string nameOrFolder)
    {
        string[] folders = nameOrFolder == "" ? [Path.Combine(Editions, Demo)] : [Path.Combine(Editions, nameOrFolder), Path.GetFullPath(nameOrFolder)];
        return Array.Find(folders, folder => File.Exists(Path.Combine(folder, ConfigurationFile))) is { } folder ? new(folder) : null;
    }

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

    private string? FileOf(string? name) =>
        !string.IsNullOrEmpty(name) && Engine.Files.Inside(Folder, name) is { } path && File.Exists(path) ? path : null;

    /// <summary>Beside the program, or above it while it runs from its sources.</summary>
    private static string Editions
    {
        get
        {
            for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder != null; folder = folder.Parent)
                if (Path.Combine(folder.FullName, "editions") is var editions && Directory.Exists(editions)) return editions;
            return AppContext.BaseDirectory;
        }
    }
}
