using Newtonsoft.Json;

namespace Lumavo.General.Database;

/// <summary>The database file of this device. It is read and written by one hand, in order, and never half.</summary>
internal sealed class StoredDatabase
{
    private readonly Turnstile access = new();
    private readonly Lock writing = new();

    /// <summary>The last word was written; no worker may come after it.</summary>
    private bool isClosed;

    /// <summary>The disk refused a tour that was taken over. What the file still holds may be all there is of somebody's work.</summary>
    private bool holdsAnother;

    private static string FilePath => DatabaseManager.persistentFilePath;

    /// <summary>None when there is no file that can be read.</summary>
    public Task<string?> Read() => access.Run(() => Work.Run(() =>
    {
        string? text = null;
        if (DiskWrite.Try(() => text = File.Exists(FilePath) ? File.ReadAllText(FilePath) : null) is { } error)
            Log.Warning($"The stored tour can't be read: {error.Message}");
        return text;
    }));

    /// <summary>Answers with the text, and with what kept it from being stored.</summary>
    public Task<SavedText> Write(Task<DataRoot> snapshot) => access.Run(async () =>
    {
        var root = await snapshot;
        return await Work.Run(() =>
        {
            string text = DatabaseText.Write(root);
            return new SavedText(text, DiskWrite.Try(() => Store(text, keepsOld: holdsAnother)));
        });
    });

    /// <summary>For a program that ends before its workers do: writes at once, and nothing after it.</summary>
    public void Close(DataRoot root)
    {
        lock (writing)
        {
            if (isClosed) return;
            if (DiskWrite.Try(() => Store(DatabaseText.Write(root), keepsOld: holdsAnother)) is { } error)
                Log.Warning($"The tour wasn't saved at the end: {error.Message}");
            isClosed = true;
        }
    }

    /// <summary>Takes over a text from elsewhere. What it replaces stays as a backup, unless it is the same tour.</summary>
    public Task<Exception?> Replace(string text) => access.Run(() => Work.Run(() => DiskWrite.Try(() =>
    {
        holdsAnother = true;
        Store(text, keepsOld: true);
    })));

    public Task<bool> Delete() => access.Run(() => Work.Run(() =>
    {
        bool existed = File.Exists(FilePath);
        File.Delete(FilePath);
        return existed;
    }));

    /// <summary>Gives the file another ending. That needs no room on a full disk.</summary>
    public Task PutAside(string ending) => access.Run(() => Work.Run(() =>
    {
        if (DiskWrite.Try(() => File.Move(FilePath, $"{FilePath}.{ending}", overwrite: true)) is { } error)
            Log.Warning($"The damaged tour stays where it is: {error.Message}");
    }));

    private void Store(string text, bool keepsOld)
    {
        lock (writing)
            if (!isClosed) StoreAlone(text, keepsOld);
    }

    private void StoreAlone(string text, bool keepsOld)
    {
        string? old = keepsOld && File.Exists(FilePath) ? File.ReadAllText(FilePath) : null;
        if (old != null && !AreSame(old, text)) Files.Write(FilePath + ".backup", old);
        if (old != text) Files.Write(FilePath, text);
        holdsAnother = false;
    }

    /// <summary>Other programs write the same tour in another way, and so did older versions of this one.</summary>
    private static bool AreSame(string one, string other)
    {
        if (one == other) return true;
        try { return DatabaseText.Write(DatabaseText.Read(one)) == DatabaseText.Write(DatabaseText.Read(other)); }
        catch (JsonException) { return false; }
    }
}

/// <summary>A database that was written down; the error tells why it didn't reach the disk.</summary>
public sealed record SavedText(string Text, Exception? Error);
