/*
 * Checks that tables are read into the same rows whatever encoding, separator or line end they
 * were saved with, that written rows can be read back, and that a misplaced quote is refused.
 * Csv.TextOf turns bytes into text, Csv.Read turns text into rows, and Csv.Write goes the other
 * way.
 */
using System.Text;

namespace Lumavo.Engine.Tests.Localisation;

public class CsvTests
{
    /// <summary>As spreadsheets save a table with German settings: by semicolons or tabs, in letters of their own.</summary>
    [Theory]
    [InlineData("Term;English [en];Deutsch [de]\r\nHall;\"Hall; great\";Große Halle, „neu“\r\n", 1252)]
    [InlineData("\uFEFFTerm;English [en];Deutsch [de]\r\nHall;\"Hall; great\";Große Halle, „neu“\r\n", 65001)]
    [InlineData("\uFEFFTerm\tEnglish [en]\tDeutsch [de]\r\nHall\tHall; great\tGroße Halle, „neu“\r\n", 1200)]
    public void Tables_are_read_however_a_spreadsheet_saves_them(string table, int encoding)
    {
        // The provider knows 1252, which .NET lacks by itself, and answers null for the Unicode
        // ones, which .NET has. GetBytes adds no byte order mark, so the samples bring their own.
        byte[] file = (CodePagesEncodingProvider.Instance.GetEncoding(encoding) ?? Encoding.GetEncoding(encoding)).GetBytes(table);
        Assert.Equal([["Term", "English [en]", "Deutsch [de]"], ["Hall", "Hall; great", "Große Halle, „neu“"]], Csv.Read(Csv.TextOf(file)));
    }

    [Fact]
    public void Values_with_commas_quotes_and_line_breaks_survive_a_round_trip()
    {
        string[][] rows = [["Key", "en", "ar"], ["Say", "\"Hello\", she said,\nand left.", "مرحبا"], ["Empty", "", ""]];
        Assert.Equal(rows, Csv.Read(Csv.Write(rows)));
    }

    /// <summary>
    /// The blank line makes no row, and quotes inside a value that doesn't begin with one stay as
    /// they are.
    /// </summary>
    [Fact]
    public void Sheets_from_elsewhere_may_have_a_mark_at_the_start_other_line_ends_and_blank_lines() =>
        Assert.Equal([["Key", "en"], ["A", "1 \"inch\""]], Csv.Read("\uFEFFKey,en\r\n\r\nA,1 \"inch\"\r\n"));

    /// <summary>Else it would swallow the rows up to the next one.</summary>
    [Theory]
    [InlineData("a,b\nc,\"d\ne,f\n")]
    [InlineData("a,b\nc,\"d\ne,\"f\"\n")]
    [InlineData("a,b\nc,\"d\" he said\n")]
    public void A_stray_quote_is_refused_with_its_line(string sheet) =>
        Assert.Contains("line 2", Assert.Throws<FormatException>(() => Csv.Read(sheet)).Message);
}
