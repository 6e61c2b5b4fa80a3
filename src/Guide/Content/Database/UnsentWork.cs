using System.Collections.Immutable;
using System.Security.Cryptography;
using System.Text;
using Newtonsoft.Json;

namespace Lumavo.General.Database;

using TermTexts = ImmutableDictionary<string, ImmutableDictionary<string, string>?>;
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
    public TermTexts Terms { get; init; } = TermTexts.Empty;

    /// <summary>
    /// Its author's texts with which this tour came from the server or went there; none as long as they aren't known. The sheet may hold
    /// others by now, for all devices of a login use the same keys. These change seldom, and lie in a file of their own.
    /// </summary>
    [JsonIgnore]
    public TermTexts? SentTerms { get; init; } = TermTexts.Empty;

    /// <summary>Print of the server's copy that its author didn't want. Until all texts of this tour are sent, the sheet holds those of that copy.</summary>
    public string? Refused { get; init; }

    /// <summary>Prints of the server's copies that are in this tour already.</summary>
    public IReadOnlyList<string> KnownCopies { get; init; } = [];

    /// <summary>Print of the copy that the server surely had last; none where that isn't known. What was sent after it may have arrived or not.</summary>
    public string? ServedCopy { get; init; }

    /// <summary>Grows with each edit of this run, so that an upload clears only what was in it.</summary>
    internal int Edits { get; private init; }

    internal bool IsAny => IsDataChanged || HasTexts;

    internal bool HasTexts => Terms.Count > 0 || Refused != null;

    /// <summary>A sheet that is merged changes texts and adds some, but takes none away.</summary>
    internal bool TakesTextsAway => Refused != null || Terms.Any(term => term.Value == null || IsEmptied(term.Key, term.Value));

    /// <summary>Nothing was changed here, and nothing sent.</summary>
    internal bool IsUntouched => !IsAny && KnownCopies.Count == 0;

    public static string PrintOf(string text) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(text)));

    public UnsentWork Edited(string login, bool isDeletion) =>
        this with { Login = login, Edits = Edits + 1, IsDataChanged = true, IsDataDeleted = IsDataDeleted || isDeletion };

    public UnsentWork Worded(string login, string term, Texts? texts) => this with { Login = login, Terms = Terms.SetItem(term, texts) };

    /// <summary>Takes the place of a copy that the server has, with all that it says.</summary>
    public UnsentWork Refusing(string copy, string login) =>
        this with { Login = login, Refused = copy, Terms = SentTerms?.SetItems(Terms) ?? Terms };

    /// <summary>The server has lost this tour. What its sheet lacks, too, stands nowhere but here.</summary>
    public UnsentWork Lacking(IReadOnlySet<string> sheet)
    {
        var lost = (SentTerms ?? TermTexts.Empty)
            .Where(term => !sheet.Contains(term.Key) && !Terms.ContainsKey(term.Key) && term.Value?.Values.Any(static text => text != "") == true).ToArray();
        return lost.Length == 0 ? this : this with { IsDataChanged = true, Terms = Terms.AddRange(lost) };
    }

    public UnsentWork Knowing(string copy) => this with { KnownCopies = [.. KnownCopies.Where(known => known != copy).TakeLast(MostCopies - 1), copy] };

    public UnsentWork WithoutData(UnsentWork sent) => this with
    {
        IsDataChanged = IsDataChanged && Edits != sent.Edits,
        IsDataDeleted = IsDataDeleted && Edits != sent.Edits,
        ServedCopy = sent.KnownCopies[^1],
    };

    /// <summary>What was worded anew since then stays.</summary>
    public UnsentWork WithoutTerms(UnsentWork sent) => this with
    {
        Terms = Terms.RemoveRange(sent.Terms.Where(term => ReferenceEquals(Terms.GetValueOrDefault(term.Key), term.Value)).Select(term => term.Key)),
        SentTerms = SentTerms?.SetItems(sent.Terms),
        Refused = Refused == sent.Refused ? null : Refused,
    };

    /// <summary>In one language at least.</summary>
    private bool IsEmptied(string term, Texts texts) =>
        SentTerms?.GetValueOrDefault(term) is { } sent && sent.Any(text => text.Value != "" && texts.GetValueOrDefault(text.Key) == "");
}
