namespace Lumavo.General.Database;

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
}
