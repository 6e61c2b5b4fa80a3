using System.Security.Cryptography;
using System.Text;

namespace Lumavo.General;

/// <summary>One client's edition, read from its folder: configuration, theme, terms, tour database and media.</summary>
public sealed class Edition
{
    public const string ConfigurationFile = EditionFolders.ConfigurationFile;
    public const string ThemeFile = "theme.json";
    public const string TermsFile = "terms.csv";

    /// <summary>Settings of this machine alone, such as access tokens; never part of the repository.</summary>
    public const string LocalConfigurationFile = "configuration.local.json";

    private const string SharedFolder = "common";

    /// <summary>What no other theme names comes from this one's.</summary>
    private const string DefaultTheme = "demo";

    public required string Folder { get; init; }

    /// <summary>Where its content lies: its own folder, those of the editions on which it is built, and the one of all.</summary>
    public required IReadOnlyList<string> Folders { get; init; }

    public required ProjectConfiguration Configuration { get; init; }

    /// <summary>What all editions have in common: interface texts, sounds, pictures.</summary>
    public static string Shared => Path.Combine(Root, SharedFolder);

    private static string Root => EditionFolders.Root;

    /// <summary>Takes a name of a folder in <c>editions/</c>, or any folder. Throws a <see cref="SettingsException"/>.</summary>
    public static Edition Load(string nameOrFolder)
    {
        string[] own = EditionFolders.FollowDown(Find(nameOrFolder), FindBelow), folders = [.. own, Shared];
        Resources.Folders.Clear();
        Resources.Folders.AddRange(folders);
        return new Edition { Folder = own[0], Folders = folders, Configuration = ReadSettings(own) };
    }

    /// <summary>Where a file or folder lies: in the first folder that has it, and else where the edition's own would be.</summary>
    public string PathOf(string name) => Folders.Select(folder => Path.Combine(folder, name)).FirstOrDefault(Path.Exists) ?? Path.Combine(Folder, name);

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
            // Inside another app an edition has screens of its own, with words of their own.
            var source = new TermSource(Path.GetFileName(folder)) { MustBeRead = folder == Shared || Configuration.IsHosted };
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

    /// <summary>What a folder leaves out is taken from those that follow.</summary>
    private static ProjectConfiguration ReadSettings(string[] folders)
    {
        var configuration = new ProjectConfiguration();
        foreach (string folder in folders.Reverse())
        {
            new SettingsFile(Path.Combine(folder, ConfigurationFile)).ReadInto(configuration);
            string local = Path.Combine(folder, LocalConfigurationFile);
            if (File.Exists(local)) new SettingsFile(local).ReadInto(configuration);
        }
        configuration.Check(Path.Combine(folders[0], ConfigurationFile));
        // An edition on which it is built may have a map.
        configuration.useMiniMap &= configuration.HasMap;
        configuration.theme = ReadTheme([.. folders, Path.Combine(Root, DefaultTheme)]);
        return configuration;
    }

    private static ThemeConfiguration ReadTheme(string[] folders)
    {
        var whole = new ThemeConfiguration();
        foreach (string file in folders.Reverse().Select(folder => Path.Combine(folder, ThemeFile)).Where(File.Exists))
        {
            var theme = new ThemeConfiguration();
            new SettingsFile(file).ReadInto(theme);
            int known = whole.colors.Count;
            whole.Take(theme);
            // The lowest theme is the program's own, and has every colour that a view asks for.
            if (known == 0) continue;
            foreach (var (name, _) in whole.colors.Skip(known))
                Log.Warning($"{file}: no view asks for a colour \"{name}\"; only content that names it will have it.");
        }
        whole.OnLoaded();
        return whole;
    }

    private static string Find(string nameOrFolder)
    {
        if (EditionFolders.Find(nameOrFolder) is { } folder) return folder;
        if (Directory.Exists(nameOrFolder)) throw new SettingsException(nameOrFolder, $"the folder has no {ConfigurationFile}.");
        throw new SettingsException(nameOrFolder, $"there is no such edition; known ones are: {string.Join(", ", Names)}.");
    }

    private static string? FindBelow(string folder)
    {
        string file = Path.Combine(folder, ConfigurationFile);
        if (new SettingsFile(file).ReadText(nameof(ProjectConfiguration.basedOn)) is not { Length: > 0 } name) return null;
        return EditionFolders.FindBelow(folder, name)
            ?? throw new SettingsException(file, $"it is based on \"{name}\", but there is no such edition; known ones are: {string.Join(", ", Names)}.");
    }

    private static IEnumerable<string> Names =>
        Directory.Exists(Root)
            ? Directory.EnumerateFiles(Root, ConfigurationFile, new EnumerationOptions { RecurseSubdirectories = true, MaxRecursionDepth = 1 })
                .Select(file => Path.GetFileName(Path.GetDirectoryName(file)!)).Order(StringComparer.Ordinal)
            : [];
}
