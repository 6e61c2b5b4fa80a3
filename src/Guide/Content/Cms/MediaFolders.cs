using System.Text.RegularExpressions;

namespace Lumavo.Network;

/// <summary>Whose a medium of the content server is, as its folders say. Names count only as a whole: one address may end like another.</summary>
public static partial class MediaFolders
{
    private const string Common = "Common";

    /// <summary>The folder named after a person, or nothing. Only whoever bears that name may delete what is in it.</summary>
    public static string OwnerOf(string path) => PersonsFolder().Match(path).Value;

    /// <summary>Lies in a folder of this login, wherever that is.</summary>
    public static bool IsOf(string login, string path) => Above(path).Contains(login, StringComparer.OrdinalIgnoreCase);

    /// <summary>Is there for everybody.</summary>
    public static bool IsForAll(string path) => Above(path).Any(folder => folder.Contains(Common, StringComparison.Ordinal));

    private static IEnumerable<string> Above(string path) => path.Split('/').SkipLast(1);

    [GeneratedRegex("(?<=/).*?@.*?(?=/)")]
    private static partial Regex PersonsFolder();
}
