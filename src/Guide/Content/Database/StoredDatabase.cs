using System.Collections.Immutable;
using Newtonsoft.Json;

namespace Lumavo.General.Database;

/// <summary>
/// The tour of this device, with what the server doesn't have of it. Both are read and written by one hand, in order, and
/// never half. Unsent work that another tour takes the place of is put aside under its login's name.
/// </summary>
internal sealed class StoredDatabase
{
    private const string WorkName = "unsent.json", TextsName = "texts.json", AsideName = "Unsent", Nobody = "nobody";

    private readonly Turnstile access = new();
    private readonly Lock writing = new();

    /// <summary>Saves are numbered as they are asked for; one that comes late doesn't undo a later one.</summary>
    private int asked, newest;

    /// <summary>The last word was written; no worker may come after it.</summary>
    private bool isClosed;

    /// <summary>What lies beside the stored tour, once that has been looked at.</summary>
    private UnsentWork? held;

    /// <summary>Work that had to make room for another tour, a folder for each login.</summary>
    public static string AsideFolder => Path.Combine(Files.DataFolder, AsideName);

    private static string FilePath => DatabaseManager.persistentFilePath;

    private static string WorkPath => Path.Combine(Files.DataFolder, WorkName);

    private static string TextsPath => Path.Combine(Files.DataFolder, TextsName);

    /// <summary>The text is none when there is no file that can be read.</summary>
    public Task<(string? Text, UnsentWork Work)> Read() => access.Run(() => Work.Run(() =>
    {
        lock (writing)
        {
            string? text = null;
            var work = Held;
            if (DiskWrite.Try(() => text = File.Exists(FilePath) ? File.ReadAllText(FilePath) : null) is { } error)
                Log.Warning($"The stored tour can't be read: {error.Message}");
            return (text, work);
        }
    }));

    /// <summary>Writes the database as it is now. Answers with the text, and with what kept it from being stored.</summary>
    public Task<SavedText> Write(DataRoot root, UnsentWork work)
    {
        int turn = ++asked;
        var snapshot = DatabaseSnapshot.Of(root);
        return access.Run(async () =>
        {
            var whole = await snapshot;
            return await Work.Run(() =>
            {
                string text = DatabaseText.Write(whole);
                return new SavedText(text, DiskWrite.Try(() => Store(text, work, turn)));
            });
        });
    }

    /// <summary>For a program that sleeps or ends before its workers do. After the last word, only a later one is written.</summary>
    public void WriteAtOnce(DataRoot root, UnsentWork work, bool isLastWord)
    {
        lock (writing)
        {
            isClosed = false;
            if (DiskWrite.Try(() => Store(DatabaseText.Write(root), work, ++asked)) is { } error)
                Log.Warning($"The tour wasn't saved at the end: {error.Message}");
            isClosed = isLastWord;
        }
    }

    /// <summary>Takes over a text from elsewhere.</summary>
    public Task<Exception?> Replace(string text, UnsentWork work)
    {
        int turn = ++asked;
        return access.Run(() => Work.Run(() => DiskWrite.Try(() => Store(text, work, turn))));
    }

    /// <summary>Writes only what the server doesn't have of the stored tour. False when another tour lies there, or the disk takes nothing.</summary>
    public Task<bool> Note(UnsentWork work) => access.Run(() => Work.Run(() =>
    {
        bool isNoted = false;
        return DiskWrite.Try(() =>
        {
            lock (writing)
            {
                isNoted = !isClosed && Held.Id == work.Id;
                if (isNoted) WriteWork(work);
            }
        }) == null && isNoted;
    }));

    /// <summary>Its author wants another tour instead. The work goes aside like any other, but where nothing overwrites it and no login brings it back.</summary>
    public Task GiveUp(UnsentWork work) => access.Run(() => Work.Run(() =>
    {
        if (DiskWrite.Try(() => GiveUp(work.Id)) is { } error) Log.Warning($"Work that was given up comes back with the next login: {error.Message}");
    }));

    /// <summary>
    /// The stored tour came from a colleague, and is its author's own from now on. What they had made before stays aside, where no login
    /// brings it back over this one.
    /// </summary>
    public Task LeaveAside(UnsentWork work) => access.Run(() => Work.Run(() =>
    {
        if (DiskWrite.Try(() => LeaveAsideFor(work)) is { } error) Log.Warning($"Work that was given up comes back with the next login: {error.Message}");
    }));

    /// <summary>Puts a login's unsent work back into its place, unless it is there. Answers with the id of what is stored then, or none without such work.</summary>
    public Task<string?> BringBack(string login)
    {
        int turn = ++asked;
        return access.Run(() => Work.Run(() =>
        {
            string? id = null;
            if (DiskWrite.Try(() => id = BringBack(login, turn)) is { } error) Log.Warning($"Unsent work stays aside: {error.Message}");
            return id;
        }));
    }

    public Task<bool> Delete() => access.Run(() => Work.Run(() =>
    {
        lock (writing)
        {
            bool existed = File.Exists(FilePath);
            MakeRoom(forText: null);
            File.Delete(FilePath);
            File.Delete(WorkPath);
            held = null;
            return existed;
        }
    }));

    /// <summary>Gives the file another ending. That needs no room on a full disk.</summary>
    public Task PutAside(string ending) => access.Run(() => Work.Run(() =>
    {
        if (DiskWrite.Try(() => File.Move(FilePath, $"{FilePath}.{ending}", overwrite: true)) is { } error)
            Log.Warning($"The damaged tour stays where it is: {error.Message}");
    }));

    private UnsentWork Held
    {
        get
        {
            if (held != null) return held;
            held = ReadWork(Files.DataFolder) ?? new() { SentTerms = null };
            // The program was ended while it put this aside.
            if (held.IsAny && !File.Exists(FilePath)) MakeRoom(forText: null);
            return held ??= new();
        }
    }

    private void Store(string text, UnsentWork work, int turn)
    {
        lock (writing)
        {
            if (isClosed || turn < newest) return;
            bool isAnother = Held.Id != work.Id;
            if (isAnother) MakeRoom(text);
            // A mark without its edit does no harm; an edit without its mark might be replaced.
            if (!isAnother) WriteWork(work);
            Files.Write(FilePath, text);
            if (isAnother) WriteWork(work);
            newest = turn;
        }
    }

    private void WriteWork(UnsentWork work)
    {
        if (ReferenceEquals(held, work)) return;
        // What has been sent comes first: ended in between, the program takes it for unsent once more.
        if (work.SentTerms != null && work.SentTerms != held?.SentTerms) Files.Write(TextsPath, Json.Write(work.SentTerms, indented: true));
        Files.Write(WorkPath, Json.Write(work, indented: true));
        held = work;
    }

    /// <summary>Another tour is to stand here. Unsent work goes aside; of anything else the last one stays as a backup.</summary>
    private void MakeRoom(string? forText)
    {
        if (Held.IsAny)
        {
            MoveTo(FolderOf(Held.Login));
            return;
        }
        string? old = forText != null && File.Exists(FilePath) ? File.ReadAllText(FilePath) : null;
        if (old != null && !AreSame(old, forText!))
        {
            Files.Write(FilePath + ".backup", old);
            if (File.Exists(TextsPath)) File.Copy(TextsPath, TextsPath + ".backup", overwrite: true);
        }
        DatabaseCache.TakeTexts(Held.Login, TextsPath);
        File.Delete(TextsPath);
        File.Delete(WorkPath);
        held = null;
    }

    /// <summary>The tour and its work, into a folder that other work of the same login leaves for them.</summary>
    private void MoveTo(string folder)
    {
        if (File.Exists(Path.Combine(folder, WorkName))) Directory.Move(folder, FreeNameFor(folder));
        Directory.CreateDirectory(folder);
        // The tour goes first: without it, the rest of the work is still known here.
        if (File.Exists(FilePath)) File.Move(FilePath, Path.Combine(folder, DatabaseManager.databaseFileName));
        if (File.Exists(TextsPath)) File.Move(TextsPath, Path.Combine(folder, TextsName));
        File.Move(WorkPath, Path.Combine(folder, WorkName));
        held = null;
    }

    private void GiveUp(string id)
    {
        using var alone = writing.EnterScope();
        if (isClosed || Held.Id != id) return;
        string folder = FolderOf(Held.Login);
        MoveTo(folder);
        Directory.Move(folder, FreeNameFor(folder));
    }

    private void LeaveAsideFor(UnsentWork work)
    {
        using var alone = writing.EnterScope();
        if (isClosed || Held.Id != work.Id) return;
        string folder = FolderOf(work.Login);
        if (Directory.Exists(folder)) Directory.Move(folder, FreeNameFor(folder));
        // Right behind it: a program that was ended in between would begin with neither.
        WriteWork(work);
    }

    private string? BringBack(string login, int turn)
    {
        using var alone = writing.EnterScope();
        string folder = FolderOf(login), tour = Path.Combine(folder, DatabaseManager.databaseFileName);
        bool isHere = Held.IsAny && Held.Login == login;
        if (File.Exists(tour) && ReadWork(folder) is { } work && (!isHere || Held.Id == work.Id))
        {
            if (!isHere) Store(File.ReadAllText(tour), work, turn);
            isHere = Held.Id == work.Id;
            // A later save may have come first; then the work is still needed where it is.
            if (isHere) Directory.Delete(folder, recursive: true);
        }
        return isHere ? Held.Id : null;
    }

    private static string FolderOf(string login) => Path.Combine(AsideFolder, login == "" ? Nobody : Files.ToPlainName(login));

    private static string FreeNameFor(string folder)
    {
        int number = 2;
        while (Directory.Exists($"{folder} {number}")) number++;
        return $"{folder} {number}";
    }

    private static UnsentWork? ReadWork(string folder) => Read<UnsentWork>(Path.Combine(folder, WorkName)) is { } work
        ? work with { SentTerms = Read<ImmutableDictionary<string, ImmutableDictionary<string, string>?>>(Path.Combine(folder, TextsName)) }
        : null;

    /// <summary>None where there is nothing that can be read.</summary>
    internal static T? Read<T>(string path) where T : class
    {
        if (!File.Exists(path)) return null;
        try
        {
            return Json.Read<T>(File.ReadAllText(path));
        }
        catch (JsonException error)
        {
            Log.Warning($"What was not sent yet can't be read: {error.Message}");
            return null;
        }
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
