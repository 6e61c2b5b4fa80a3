using System.Globalization;
using System.Security.Cryptography;

namespace Lumavo.Network;

/// <summary>How a guided group is found: by the number that people tell each other, and a mark that no other guide's device has.</summary>
public sealed record GroupName(int Number, string Mark)
{
    private const string NumberKey = "group_number", MarkKey = "group_mark", Letters = "abcdefghijkmnpqrstuvwxyz23456789";
    private const int First = 100, Last = 999, MarkLength = 6;

    /// <summary>Drawn once and kept, so that guests find the same group again.</summary>
    public static GroupName OfThisDevice()
    {
        if (Preferences.GetText(MarkKey) == "") Preferences.Set(MarkKey, RandomNumberGenerator.GetString(Letters, MarkLength));
        return Preferences.GetInt(NumberKey) == 0 ? Draw([]) : new(Preferences.GetInt(NumberKey), Preferences.GetText(MarkKey));
    }

    /// <summary>Another number than those, if there is one.</summary>
    public static GroupName Draw(IReadOnlyCollection<int> taken)
    {
        int[] free = [.. Enumerable.Range(First, Last - First + 1).Except(taken).DefaultIfEmpty(First)];
        Preferences.Set(NumberKey, free[RandomNumberGenerator.GetInt32(free.Length)]);
        Preferences.Save();
        return OfThisDevice();
    }

    /// <summary>From the id under which the relay lists the group: its name and a number of the relay's own.</summary>
    public static GroupName? OfLobby(string id) =>
        id.Split('-', '.') is [var number, var mark, _] && int.TryParse(number, NumberStyles.None, CultureInfo.InvariantCulture, out int read) ? new(read, mark) : null;

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{Number}-{Mark}");
}
