namespace Lumavo.General.Database;

/// <summary>The last database of every login that was on this device, for days without a network.</summary>
internal static class DatabaseCache
{
    private static string Folder => Path.Combine(Files.DataFolder, "DatabaseCache");

    /// <summary>A blank login stands for the database of all.</summary>
    public static string PathOf(string login) =>
        Path.Combine(Folder, login == "" ? DatabaseManager.databaseFileName : $"{login}_{DatabaseManager.databaseFileName}");

    /// <summary>A full disk only means that there is no copy.</summary>
    public static async Task Keep(string login, string text)
    {
        var error = await Work.Run(() => StoredDatabase.Try(() => Files.Write(PathOf(login), text)));
        if (error != null) Log.Warning($"There is no copy of the tour for days without a network: {error.Message}");
    }

    /// <summary>None when there is no copy.</summary>
    public static Task<string?> Read(string login) =>
        Work.Run(() => File.Exists(PathOf(login)) ? File.ReadAllText(PathOf(login)) : null);
}
