using System.Collections.Immutable;

namespace Lumavo.General.Database;

using TermTexts = ImmutableDictionary<string, ImmutableDictionary<string, string>?>;

/// <summary>The last database of every login that was on this device, for days without a network.</summary>
internal static class DatabaseCache
{
    private static string Folder => Path.Combine(Files.DataFolder, "DatabaseCache");

    /// <summary>A blank login stands for the database of all.</summary>
    public static string PathOf(string login) =>
        Path.Combine(Folder, login == "" ? DatabaseManager.databaseFileName : $"{login}_{DatabaseManager.databaseFileName}");

    public static Task Keep(string login, string text) => Work.Run(() => DiskWrite.Spare(PathOf(login), text));

    /// <summary>None when there is no copy.</summary>
    public static Task<string?> Read(string login) =>
        Work.Run(() => (login == "" || Files.IsPlainName(login)) && File.Exists(PathOf(login)) ? File.ReadAllText(PathOf(login)) : null);

    /// <summary>An author's tour leaves its place on this device, with its texts. They come with the sheet again, unless the server has lost that.</summary>
    public static void TakeTexts(string login, string fromPath)
    {
        if (login == "" || !File.Exists(fromPath)) return;
        Directory.CreateDirectory(Folder);
        File.Move(fromPath, TextsOf(login), overwrite: true);
    }

    /// <summary>None when they aren't known.</summary>
    public static Task<TermTexts?> ReadTexts(string login) => Work.Run(() => StoredDatabase.Read<TermTexts>(TextsOf(login)));

    private static string TextsOf(string login) => Path.Combine(Folder, Files.ToPlainName(login) + "_texts.json");
}
