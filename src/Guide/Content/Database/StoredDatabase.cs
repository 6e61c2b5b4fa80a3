namespace Lumavo.General.Database;

/// <summary>The database file of this device. It is read and written by one hand, in order, and never half.</summary>
internal sealed class StoredDatabase
{
    private readonly Turnstile access = new();

    private static string FilePath => DatabaseManager.persistentFilePath;

    /// <summary>None when there is no file.</summary>
    public Task<string?> Read() => access.Run(() => Work.Run(() => File.Exists(FilePath) ? File.ReadAllText(FilePath) : null));

    /// <summary>Writes what the worker makes; answers with the text, and with what kept it from being stored.</summary>
    public Task<SavedText> Write(Func<string> makeText) => access.Run(() => Work.Run(() =>
    {
        string text = makeText();
        return new SavedText(text, DiskWrite.Try(() => Files.Write(FilePath, text)));
    }));

    /// <summary>Takes over a text from elsewhere. What it replaces stays as a backup, unless it is the same.</summary>
    public Task<Exception?> Replace(string text) => access.Run(() => Work.Run(() => DiskWrite.Try(() =>
    {
        if (File.Exists(FilePath) && File.ReadAllText(FilePath) is var old && old != text) Files.Write(FilePath + ".backup", old);
        Files.Write(FilePath, text);
    })));

    public Task<bool> Delete() => access.Run(() => Work.Run(() =>
    {
        bool existed = File.Exists(FilePath);
        File.Delete(FilePath);
        return existed;
    }));

    /// <summary>Copies the file aside under its name and an ending.</summary>
    public Task KeepCopy(string ending) => access.Run(() => Work.Run(() => File.Copy(FilePath, $"{FilePath}.{ending}", overwrite: true)));
}

/// <summary>A database that was written down; the error tells why it didn't reach the disk.</summary>
public sealed record SavedText(string Text, Exception? Error);
