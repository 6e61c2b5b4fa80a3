using System.Globalization;
using System.Text;

namespace Lumavo.General;

/// <summary>Makes the signs of the house, one for each title.</summary>
public sealed class MavrenSignageManager : Component
{
    /// <summary>Texts on nodes of this name show a sign's title.</summary>
    public const string TitleNode = "Title";

    /// <summary>The number of the sign that names the exhibition; what it says belongs to the edition.</summary>
    internal const int ExhibitionSign = 5;

    private static readonly (string From, string To)[] Umlauts = [("ü", "ue"), ("Ü", "Ue"), ("ä", "ae"), ("Ä", "Ae"), ("ö", "oe"), ("Ö", "Oe")];

    private const string LeftOut = " „“/()-\r\n";

    public List<string> titles =
    [
        "Alte Bügelstube", "Anlieferung", "Ausgang", "Ausgang / Toiletten", "", "Briefkasten", "Bügelstube", "Ehemalige Bewohner erinnern sich",
        "Fernsehraum", "Kammern hinter der Stahltür", "Küchenaufsicht", "Küchenhall", "Kühlkammer", "Lebenswege und Erinnerungsstücke", "Pausenraum",
        "Rückblicke", "Rückzugsort", "Schälküche", "Schaukasten", "Schlafraum", "Spülküche", "Teeküche", "Übergang Küchenbereich",
        "Übergang Wohnbereich", "Überwachung im Haus", "Vorbereitungsküche", "Wäscherei", "Waschraum", "weitere Räume", "Wohnbereich",
    ];

    public Template signTemplate = SignTemplates.Sign;

    /// <summary>In the order of the titles; they stand nowhere yet.</summary>
    public List<Node> CreateSigns() => [.. titles.Select((title, index) => CreateSign(title, index + 1))];

    public static string WithoutUmlaute(string text) => Umlauts.Aggregate(text, (result, pair) => result.Replace(pair.From, pair.To, StringComparison.Ordinal));

    public static string WithoutSpaces(string text) =>
        text.Where(letter => !LeftOut.Contains(letter)).Aggregate(new StringBuilder(), (result, letter) => result.Append(letter)).ToString();

    internal static IEnumerable<TextGraphic> TitlesOf(Node sign) => sign.FindAll<TextGraphic>(includeInactive: true).Where(text => text.Node.Name == TitleNode);

    private Node CreateSign(string title, int number)
    {
        var sign = signTemplate.Create();
        sign.Name = string.Create(CultureInfo.InvariantCulture, $"Sign_NEW{number:000}_{WithoutSpaces(WithoutUmlaute(title))}");
        foreach (var text in TitlesOf(sign)) text.Text = title;
        return sign;
    }
}
