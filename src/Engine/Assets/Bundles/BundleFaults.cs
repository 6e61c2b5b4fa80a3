using Newtonsoft.Json;

namespace Lumavo.Engine;

/// <summary>Tells authors what is wrong in a bundle: where it stands, and what would fit. Each fault is told once, however many copies have it.</summary>
internal sealed class BundleFaults(string bundle)
{
    private readonly HashSet<string> told = [];

    public void Tell(IJsonLineInfo? at, string fault) => Tell(at?.HasLineInfo() == true ? at.LineNumber : 0, fault);

    /// <param name="line">0 where no line is to blame.</param>
    public void Tell(int line, string fault)
    {
        var text = line > 0 ? $"{bundle}, {BundleFiles.DescriptionFile}, line {line}: {fault}" : $"{bundle}: {fault}";
        lock (told)
            if (!told.Add(text)) return;
        Log.Warning(text);
    }

    /// <summary>What would fit where an error names something that isn't there; "" for other errors.</summary>
    /// <param name="names">All names of such things.</param>
    public static string Offer(Exception error, Func<Type, IEnumerable<string>> names) =>
        error is UnknownIdException unknown ? Offer(unknown.Id, names(unknown.Type)) : "";

    /// <summary>" It has …" with the nearest names first; a slip of the pen finds its word at once.</summary>
    public static string Offer(string wrong, IEnumerable<string> names)
    {
        const int most = 6;
        var known = names.Distinct().Select(name => (Name: name, Distance: Distance(wrong.ToLowerInvariant(), name.ToLowerInvariant())))
            .OrderBy(entry => entry.Distance).ThenBy(entry => entry.Name, StringComparer.Ordinal).ToArray();
        if (known.Length == 0) return "";
        if (known[0].Distance <= Math.Max(1, wrong.Length / 3)) return $" Is it \"{known[0].Name}\"?";
        return $" There is {string.Join(", ", known.Take(most).Select(entry => entry.Name))}{(known.Length > most ? ", …" : "")}.";
    }

    /// <summary>How many letters one must change, add or drop.</summary>
    private static int Distance(string from, string to)
    {
        var row = Enumerable.Range(0, to.Length + 1).ToArray();
        for (var i = 1; i <= from.Length; i++)
        {
            var corner = row[0];
            row[0] = i;
            for (var j = 1; j <= to.Length; j++)
            {
                var changed = corner + (from[i - 1] == to[j - 1] ? 0 : 1);
                corner = row[j];
                row[j] = Math.Min(changed, Math.Min(row[j], row[j - 1]) + 1);
            }
        }
        return row[^1];
    }
}
