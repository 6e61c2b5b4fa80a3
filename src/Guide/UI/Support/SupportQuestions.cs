namespace Lumavo.UI;

/// <summary>
/// The ids of the questions that were asked on this device; the desk shows a question only to whoever has its id. They lie under
/// the saved login's name, so a login and a logout change them, and who comes back finds their own.
/// </summary>
public static class SupportQuestions
{
    private const string Name = "ZendeskTickets", ReadKey = "SupportRead-";

    /// <summary>Each id is followed by a blank.</summary>
    public static string Stored => Of(Owner);

    public static string[] Ids => Stored.Split(' ', StringSplitOptions.RemoveEmptyEntries);

    /// <summary>Whoever holds the device; "" for a visitor.</summary>
    internal static string Owner => UserManager.SavedName;

    /// <summary>The owner may have changed while the question was on its way.</summary>
    internal static void Add(string owner, string id)
    {
        if (Of(owner).Split(' ').Contains(id)) return;
        Preferences.Set(owner + Name, $"{Of(owner)}{id} ");
        Preferences.Save();
    }

    /// <summary>Under which key unsent words are kept; a new question has no id yet.</summary>
    internal static string DraftKey(string? id) => $"{Owner}SupportDraft-{id}";

    /// <summary>Up to which message somebody has read the question.</summary>
    internal static int ReadUpTo(string id) => Preferences.GetInt(ReadKey + id);

    internal static void SetRead(string id, int message)
    {
        Preferences.Set(ReadKey + id, message);
        Preferences.Save();
    }

    private static string Of(string owner) => Preferences.GetText(owner + Name);
}
