using System.Collections.Immutable;
using System.Security.Cryptography;
using System.Text;

namespace Lumavo.General.Database;

using Texts = ImmutableDictionary<string, string>;

/// <summary>
/// What an author made on this device and the server doesn't have yet, and which copies of the server it stands on. It lies
/// beside the tour that it belongs to, so it outlives the program.
/// </summary>
internal sealed record UnsentWork
{
    private const int MostCopies = 10;

    /// <summary>Tells the tours of this device apart, so that none takes the place of another unnoticed.</summary>
    public string Id { get; init; } = Guid.NewGuid().ToString("N");

    /// <summary>Whose work it is. For a tour that nobody has changed here, the login that it came from.</summary>
    public string Login { get; init; } = "";

    public bool IsDataChanged { get; init; }

    public bool IsDataDeleted { get; init; }

    /// <summary>Changed texts by term and language; none for a removed term.</summary>
    public ImmutableDictionary<string, Texts?> Terms { get; init; } = ImmutableDictionary<string, Texts?>.Empty;

    /// <summary>Prints of the server's copies that are in this tour already.</summary>
    public IReadOnlyList<string> KnownCopies { get; init; } = [];

    /// <summary>Grows with each edit of this run, so that an upload clears only what was in it.</summary>
    internal int Edits { get; private init; }

    internal bool IsAny => IsDataChanged || Terms.Count > 0;

    /// <summary>Nothing was changed here, and nothing sent.</summary>
    internal bool IsUntouched => !IsAny && KnownCopies.Count == 0;

    public static string PrintOf(string text) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(text)));

    public UnsentWork Edited(string login, bool isDeletion) =>
        this with { Login = login, Edits = Edits + 1, IsDataChanged = true, IsDataDeleted = IsDataDeleted || isDeletion };

    public UnsentWork Worded(string login, string term, Texts? texts) => this with { Login = login, Terms = Terms.SetItem(term, texts) };

    public UnsentWork Knowing(string copy) => this with { KnownCopies = [.. KnownCopies.Where(known => known != copy).TakeLast(MostCopies - 1), copy] };

    public UnsentWork WithoutData(UnsentWork sent) => Edits == sent.Edits ? this with { IsDataChanged = false, IsDataDeleted = false } : this;

    /// <summary>What was worded anew since then stays.</summary>
    public UnsentWork WithoutTerms(UnsentWork sent) =>
        this with { Terms = Terms.RemoveRange(sent.Terms.Where(term => ReferenceEquals(Terms.GetValueOrDefault(term.Key), term.Value)).Select(term => term.Key)) };
}
