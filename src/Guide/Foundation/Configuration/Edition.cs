using System.Security.Cryptography;
using System.Text;

namespace Lumavo.General;

/// <summary>One client's edition, read from its folder: configuration, theme, terms, tour database and media.</summary>
public sealed class Edition
{
    public const string ConfigurationFile = "configuration.json";
    public const string ThemeFile = "theme.json";
    public const string TermsFile = "terms.csv";

    /// <summary>Settings of this machine alone, such as access tokens; never part of the repository.</summary>
    public const string LocalConfigurationFile = "configuration.local.json";

    private const string SharedFolder = "common";

    /// <summary>Editions without a theme of their own wear this one's.</summary>
    private const string DefaultTheme = "demo";

    public required string Folder { get; init; }

    /// <summary>Where its content lies: its own folder, that of the edition it builds on, and the one of all.</summary>
    public required IReadOnlyList<string> Folders { get; init; }

    public required ProjectConfiguration Configuration { get; init; }

    /// <summary>What all editions have in common: interface texts, sounds, pictures.</summary>
    public static string Shared => Path.Combine(Root, SharedFolder);

    private static string Root => field ??= FindRoot();

    /// <summary>Takes a name of a folder in <c>editions/</c>, or any folder. Throws a <see cref="SettingsException"/>.</summary>
    public static Edition Load(string nameOrFolder)
    {
        string folder = Find(nameOrFolder);
        var configuration = new ProjectConfiguration();
        string file = Path.Combine(folder, ConfigurationFile);
        var settings = new SettingsFile(file);
        settings.ReadInto(configuration);
        string[] below = configuration.basedOn == "" ? [] : [Find(configuration.basedOn)];
        foreach (string other in below)
        {
            new SettingsFile(Path.Combine(other, ConfigurationFile)).ReadInto(configuration);
            settings.ReadInto(configuration);
        }
        string[] folders = [folder, .. below, Shared];
        Resources.Folders.Clear();
        Resources.Folders.AddRange(folders);
        string local = Path.Combine(folder, LocalConfigurationFile);
        if (File.Exists(local)) new SettingsFile(local).ReadInto(configuration);
        configuration.Check(file);

        configuration.theme = new ThemeConfiguration();
        string theme = folders.Select(place => Path.Combine(place, ThemeFile)).FirstOrDefault(File.Exists) ?? Path.Combine(Root, DefaultTheme, ThemeFile);
        new SettingsFile(theme).ReadInto(configuration.theme);
        configuration.theme.OnLoaded();
        return new Edition { Folder = folder, Folders = folders, Configuration = configuration };
    }

    /// <summary>
    /// What the edition's folder is called on a device, where it is an app of its own: as here, however that was written. One
    /// that a person keeps elsewhere also bears a print of its path, since another may have the same name.
    /// </summary>
    public static string NameOnDevice(string nameOrFolder)
    {
        string folder = Files.TruePath(Find(nameOrFolder)), name = Path.GetFileName(folder), plain = Files.ToPlainName(name);
        bool isUnique = Path.GetDirectoryName(folder) == Files.TruePath(Root) && name == plain && name != Album.FolderName;
        return isUnique ? name : $"{plain}-{Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(folder)), 0, 4)}";
    }

    /// <summary>The edition's own texts come first and can be edited; those of the program stand behind them. Throws a <see cref="SettingsException"/>.</summary>
    public void OpenTexts()
    {
        Localisation.Sources.Clear();
        foreach (string folder in Folders)
        {
            var source = new TermSource(Path.GetFileName(folder)) { MustBeRead = folder == Shared };
            string sheet = Path.Combine(folder, TermsFile);
            if (File.Exists(sheet)) ReadTexts(source, sheet);
            Localisation.Sources.Add(source);
        }
        if (Configuration.termSheetUrl.Length > 0)
        {
            Localisation.Sources[0].RemoteAddress = Configuration.termSheetUrl;
            Localisation.Sources[0].ReadKept();
        }
        Localisation.RecallChoice();
        Localisation.Refresh();
    }

    private static void ReadTexts(TermSource source, string sheet)
    {
        try
        {
            string csv = Csv.TextOf(File.ReadAllBytes(sheet));
            source.ImportCsv(csv, replace: true);
            foreach (string term in MovedTexts(csv))
                Log.Warning($"{sheet}: the texts of \"{term}\" stand in the wrong languages. Put each that holds a comma into quotation marks.");
        }
        catch (FormatException error)
        {
            throw new SettingsException(sheet, error.Message);
        }
    }

    /// <summary>The terms whose row goes on beyond the headings: a comma in a text has parted it.</summary>
    private static IEnumerable<string> MovedTexts(string csv)
    {
        var rows = Csv.Read(csv);
        int columns = Array.FindLastIndex(rows[0], static heading => !string.IsNullOrWhiteSpace(heading)) + 1;
        return from row in rows where row.Skip(columns).Any(static text => !string.IsNullOrWhiteSpace(text)) select row[0];
    }

    private static string Find(string nameOrFolder)
    {
        string known = Path.Combine(Root, nameOrFolder);
        foreach (string folder in (string[])[known, Path.GetFullPath(nameOrFolder)])
            if (File.Exists(Path.Combine(folder, ConfigurationFile))) return folder;

        if (Directory.Exists(nameOrFolder)) throw new SettingsException(nameOrFolder, $"the folder has no {ConfigurationFile}.");
        throw new SettingsException(nameOrFolder, $"there is no such edition; known ones are: {string.Join(", ", Names)}.");
    }

    private static IEnumerable<string> Names =>
        Directory.Exists(Root)
            ? Directory.EnumerateFiles(Root, ConfigurationFile, new EnumerationOptions { RecurseSubdirectories = true, MaxRecursionDepth = 1 })
                .Select(file => Path.GetFileName(Path.GetDirectoryName(file)!)).Order(StringComparer.Ordinal)
            : [];

    /// <summary>Beside the program, or above it while it runs from its sources.</summary>
    private static string FindRoot()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder is not null; folder = folder.Parent)
        {
            string root = Path.Combine(folder.FullName, "editions");
            if (Directory.Exists(root)) return root;
        }
        return Path.Combine(AppContext.BaseDirectory, "editions");
    }
}
