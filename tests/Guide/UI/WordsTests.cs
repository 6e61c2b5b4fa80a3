using Lumavo.Engine;
using Lumavo.General;

namespace Lumavo.Tests.UI;

public sealed class WordsTests
{
    /// <summary>Sheets are edited by many hands; a line that was lost or doubled leaves a bare term on screen.</summary>
    [Fact]
    public void Every_text_of_the_program_is_there_once_in_every_language()
    {
        var rows = Csv.Read(File.ReadAllText(Path.Combine(Edition.Shared, Edition.TermsFile)));
        int columns = rows[0].Length;
        Assert.Empty(rows.Where(row => row.Length != columns || row.Any(string.IsNullOrWhiteSpace)).Select(row => row[0]));
        Assert.Empty(rows.GroupBy(row => row[0]).Where(group => group.Count() > 1).Select(group => group.Key));
    }
}
