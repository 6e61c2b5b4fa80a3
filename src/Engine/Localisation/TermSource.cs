namespace Lumavo.Engine;

/// <summary>Terms with a text per language.</summary>
public sealed class TermSource(string name)
{
    private const double LongestImport = 9;

    /// <summary>Some ten pages. Whatever is longer came into the sheet by mistake, and would take minutes to lay out.</summary>
    private const int LongestText = 20_000;

    private readonly Dictionary<string, Dictionary<string, string>> terms = [];
    private Dictionary<(string Term, string Code), string> lookUp = [];
    private string[] wholeLanguages = [];
    private string? lastImport;
    private bool changed;

    public string Name { get; } = name;

    /// <summary>A word that lacks the visitor's language is shown in the first one: without a program's own words nobody finds the way.</summary>
    public bool MustBeRead { get; init; }

    public List<Language> Languages { get; } = [];

    /// <summary>The sheet that <see cref="ImportRemote"/> reads; none keeps the source as it is.</summary>
    public string? RemoteAddress { get; set; }

    public IReadOnlyCollection<string> Terms => terms.Keys;

    public bool Has(string term) => terms.ContainsKey(term);

    public void Add(string term) => changed |= terms.TryAdd(term, []);

    public void Remove(string term) => changed |= terms.Remove(term);

    /// <summary>"" when missing.</summary>
    public string GetText(string term, string languageCode) =>
        terms.TryGetValue(term, out var texts) ? texts.GetValueOrDefault(languageCode, "") : "";

    public void SetText(string term, string languageCode, string text)
    {
        if (GetText(term, languageCode) == text && Has(term)) return;
        Add(term);
        if (Languages.All(known => known.Code != languageCode) && Language.Find(languageCode) is { } language) Languages.Add(language);
        terms[term][languageCode] = text;
        changed = true;
    }

    /// <summary>Makes changes findable.</summary>
    public void Rebuild()
    {
        if (!changed) return;
        changed = false;
        if (MustBeRead) wholeLanguages = [.. Languages.Select(static language => language.Code).Where(code => terms.Keys.All(term => GetText(term, code) != ""))];
        lookUp = terms.SelectMany(term => term.Value.Select(text => (Key: (term.Key, text.Key), text.Value))).ToDictionary();
        Localisation.Tell();
    }

    /// <summary>The sheet as CSV: term, then a column per language. Only the chosen terms, if not all.</summary>
    public string ExportCsv(Func<string, bool>? isChosen = null) => Csv.Write(
        terms.Keys.Where(isChosen ?? (_ => true)).Order(StringComparer.Ordinal)
            .Select(term => Languages.Select(language => GetText(term, language.Code)).Prepend(term))
            .Prepend(Languages.Select(language => $"{language.Name} [{language.Code}]").Prepend("Term")));

    /// <summary>
    /// Takes over a sheet, merging with or replacing the present terms. An empty cell leaves a text as it is. Throws a
    /// <see cref="FormatException"/> for a text that is no sheet, such as the page of a server that wants a login; then all stays.
    /// </summary>
    public void ImportCsv(string csv, bool replace)
    {
        var rows = ReadSheet(csv);
        var codes = rows[0].Skip(1).Select(ReadLanguage).ToArray();
        if (codes.All(code => code is null)) throw new FormatException("its first line names no language.");
        if (replace)
        {
            terms.Clear();
            changed = true;
        }
        foreach (var row in rows.Skip(1))
        {
            if (row[0].Length == 0) continue;
            Add(row[0]);
            foreach (var (code, text) in codes.Zip(row.Skip(1)))
                if (code is not null && text.Length > 0) SetText(row[0], code, Shorten(text, row[0]));
        }
        Rebuild();
    }

    /// <summary>
    /// Completes within 10 s, offline too, with whether there was new data and any error. An old sheet is taken over, too:
    /// it brings back what was removed here.
    /// </summary>
    public async Task<(bool HasNewData, string? Error)> ImportRemote()
    {
        if (RemoteAddress is not { } address) return (false, null);
        var answer = await Fetch(address);
        if (!answer.IsSuccess) return (false, answer.Error);
        try
        {
            string sheet = Csv.TextOf(answer.Body);
            ImportCsv(sheet, replace: false);
            if (sheet == lastImport) return (false, null);
            if (lastImport is { } before) TakeAwayWhatIsGone(before, sheet);
            lastImport = sheet;
            Keep(answer.Body);
            return (true, null);
        }
        catch (FormatException error)
        {
            return (false, $"The term sheet can't be read: {error.Message}");
        }
    }

    /// <summary>Which terms the sheet has now: none where there is no sheet, and no answer when it can't be had.</summary>
    public async Task<HashSet<string>?> ListRemote()
    {
        const int notFound = 404;
        if (RemoteAddress is not { } address) return null;
        var answer = await Fetch(address);
        if (answer.Status == notFound) return [];
        try
        {
            return answer.IsSuccess ? [.. ReadSheet(Csv.TextOf(answer.Body)).Skip(1).Select(row => row[0])] : null;
        }
        catch (FormatException)
        {
            return null;
        }
    }

    private static Task<HttpAnswer> Fetch(string address) => Http.SendPatiently(new("GET", address) { Timeout = LongestImport });

    /// <summary>Its headings first. The script of a page may read like them.</summary>
    private static List<string[]> ReadSheet(string csv)
    {
        var rows = Csv.Read(csv);
        if (rows.Count == 0) throw new FormatException("the sheet is empty.");
        if (rows[0][0].TrimStart().StartsWith('<')) throw new FormatException("it is a page.");
        return rows;
    }

    /// <summary>What the last sheet had and this one hasn't was deleted by its author; somebody else's text may get its key.</summary>
    private void TakeAwayWhatIsGone(string before, string now)
    {
        var left = ReadTexts(now).ToHashSet();
        foreach (var (term, code) in ReadTexts(before))
            if (!left.Contains((term, code)) && terms.TryGetValue(term, out var texts)) changed |= texts.Remove(code);
        Rebuild();
    }

    /// <summary>Every cell of a sheet that holds a text.</summary>
    private IEnumerable<(string Term, string Code)> ReadTexts(string csv)
    {
        var rows = Csv.Read(csv);
        var codes = rows[0].Skip(1).Select(ReadLanguage).ToArray();
        return from row in rows.Skip(1)
               from cell in codes.Zip(row.Skip(1))
               where cell.First is not null && cell.Second.Length > 0
               select (row[0], cell.First);
    }

    /// <summary>Takes over the sheet that was imported last, so that a start without a network has its texts too.</summary>
    public void ReadKept()
    {
        string file = RemoteAddress is { } address && new Uri(address) is { IsFile: true } own ? own.LocalPath : KeptFile;
        if (!File.Exists(file)) return;
        try
        {
            lastImport = Csv.TextOf(File.ReadAllBytes(file));
            ImportCsv(lastImport, replace: false);
        }
        catch (FormatException error)
        {
            Log.Warning($"The kept term sheet can't be read: {error.Message}");
        }
    }

    private string Shorten(string text, string term)
    {
        if (text.Length <= LongestText) return text;
        Log.Warning($"The text of \"{term}\" is too long for {Name}; only its beginning is shown.");
        return text[..LongestText] + "…";
    }

    private void Keep(byte[] sheet)
    {
        try
        {
            Files.Write(KeptFile, sheet);
        }
        catch (IOException failure)
        {
            Log.Warning($"The term sheet was not kept for the next start: {failure.Message}");
        }
    }

    private string KeptFile => Path.Combine(Files.DataFolder, "terms", Files.ToPlainName(Name) + ".csv");

    /// <summary>Every word that must be read has a text in it. Much that is looked up is no term at all, and mustn't be looked for twice.</summary>
    internal bool IsWholeIn(string languageCode) => Array.IndexOf(wholeLanguages, languageCode) >= 0;

    internal string? Find(string term, string languageCode) =>
        lookUp.TryGetValue((term, languageCode), out var text) && text.Length > 0 ? text : null;

    private string? ReadLanguage(string heading)
    {
        if (Language.OfHeading(heading) is not { } language) return null;
        if (Languages.All(known => known.Code != language.Code)) Languages.Add(language);
        return language.Code;
    }
}
