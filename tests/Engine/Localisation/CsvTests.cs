namespace Lumavo.Engine.Tests.Localisation;

public class CsvTests
{
    [Fact]
    public void Values_with_commas_quotes_and_line_breaks_survive_a_round_trip()
    {
        string[][] rows = [["Key", "en", "ar"], ["Say", "\"Hello\", she said,\nand left.", "مرحبا"], ["Empty", "", ""]];
        Assert.Equal(rows, Csv.Read(Csv.Write(rows)));
    }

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
