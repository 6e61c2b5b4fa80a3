using System.Text.RegularExpressions;
using Lumavo.Engine;
using Lumavo.General;

namespace Lumavo.Tests.Foundation;

public sealed class TermSheetTests
{
    /// <summary>A row torn in two swallows those after it, and their terms then stand on the screen as they are.</summary>
    [Theory]
    [InlineData("common")]
    [InlineData("demo")]
    public void Every_text_of_the_program_is_there_in_all_its_languages(string edition)
    {
        var sheet = new TermSource(edition);
        sheet.ImportCsv(File.ReadAllText(Path.Combine(Edition.Shared, "..", edition, Edition.TermsFile)), replace: true);
        var broken =
            from term in sheet.Terms
            from language in sheet.Languages
            let text = sheet.GetText(term, language.Code)
            where text == "" || Regex.IsMatch(text, @"\n[\w.-]+,")
            select $"{term} ({language.Code})";
        Assert.Empty(broken);
    }
}
