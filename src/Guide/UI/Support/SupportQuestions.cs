namespace Lumavo.UI;

/// <summary>
/// The ids of the questions that were asked on this device; the desk shows a question only to whoever has its id. They lie under
/// the saved login's name, so a login and a logout change them, and who comes back finds their own.
/// </summary>
public static class SupportQuestions
{
    private const string Name = "ZendeskTickets", ReadKey = "SupportRead-";

    /// <summary>Each id is followed by a blank.</summary>
    public static string Stored => Preferences.GetText(Key);

    public static string[] Ids => Stored.Split(' ', StringSplitOptions.RemoveEmptyEntries);

    private static string Key => UserManager.SavedName + Name;

    public static void Add(string id)
    {
        if (Ids.Contains(id)) return;
        Preferences.Set(Key, $"{Stored}{id} ");
        Preferences.Save();
    }

    /// <summary>Under which key unsent words are kept; a new question has no id yet.</summary>
    internal static string DraftKey(string? id) => $"{UserManager.SavedName}SupportDraft-{id}";

    /// <summary>Up to which message somebody has read the question.</summary>
    internal static int ReadUpTo(string id) => Preferences.GetInt(ReadKey + id);

    internal static void SetRead(string id, int message)
    {
        Preferences.Set(ReadKey + id, message);
        Preferences.Save();
    }
}
