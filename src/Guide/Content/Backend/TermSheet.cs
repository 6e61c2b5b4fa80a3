namespace Lumavo.Network;

/// <summary>
/// The sheet with the texts of all tours. Authors share it, each changing only terms of their own; what others wrote there,
/// notes and the order of rows stay.
/// </summary>
public sealed class TermSheet
{
    private readonly List<string[]> rows;

    /// <summary>Throws a <see cref="FormatException"/> for a text that is no sheet.</summary>
    public TermSheet(string csv)
    {
        rows = Csv.Read(csv);
        if (rows.Count == 0) rows.Add(["Term"]);
    }

    /// <summary>The keys of all terms.</summary>
    public IEnumerable<string> Terms => rows.Skip(1).Select(row => row[0]);

    /// <summary>Takes over the texts of another sheet. An empty cell there leaves a text as it is.</summary>
    public void Merge(TermSheet other)
    {
        int[] columns = [.. other.rows[0].Skip(1).Select(FindColumn)];
        var places = new Dictionary<string, int>();
        for (int i = 1; i < rows.Count; i++) places.TryAdd(rows[i][0], i);
        foreach (var row in other.rows.Skip(1).Where(row => row[0].Length > 0))
        {
            if (!places.TryGetValue(row[0], out int place))
            {
                places[row[0]] = place = rows.Count;
                rows.Add([row[0]]);
            }
            string[] cells = rows[place];
            Array.Resize(ref cells, Math.Max(cells.Length, rows[0].Length));
            foreach (var (column, text) in columns.Zip(row.Skip(1)))
                if (text.Length > 0) cells[column] = text;
            rows[place] = [.. cells.Select(cell => cell ?? "")];
        }
    }

    public void Remove(Func<string, bool> isGone) => rows.RemoveAll(row => row != rows[0] && isGone(row[0]));

    public override string ToString() => Csv.Write(rows);

    /// <summary>Languages are the same when their codes are, however they are headed.</summary>
    private int FindColumn(string heading)
    {
        int column = Array.FindIndex(rows[0], known => CodeOf(known) == CodeOf(heading));
        if (column > 0) return column;
        rows[0] = [.. rows[0], heading];
        return rows[0].Length - 1;
    }

    private static string CodeOf(string heading) => Language.OfHeading(heading)?.Code ?? heading.Trim();
}
