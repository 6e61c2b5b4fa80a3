/*
 * Reads each term sheet straight from disk, with no guide running, and checks its rows for equal
 * length, blank cells and repeated terms.
 */
namespace Lumavo.Tests.Foundation;

public sealed class TermSheetTests
{
    /// <summary>One torn line swallows all texts up to the next quotation mark.</summary>
    [Theory]
    [InlineData("common")]
    [InlineData("demo")]
    [InlineData("cabinet")]
    [InlineData("mavren")]
    public void Every_text_stands_once_and_in_every_language(string edition)
    {
        var rows = Csv.Read(File.ReadAllText(Path.Combine(Edition.Shared, "..", edition, Edition.TermsFile)));
        Assert.All(rows, row => Assert.Equal(rows[0].Length, row.Length));
        Assert.All(rows, row => Assert.DoesNotContain(row, string.IsNullOrWhiteSpace));
        // The first column is the key, so no two rows may share it.
        Assert.Equal(rows.Count, rows.DistinctBy(row => row[0]).Count());
    }
}
