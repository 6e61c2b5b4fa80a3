/*
 * Shows sample texts in several scripts, first one card for each and then lines that mix them,
 * each set to the side on which its script begins.
 */
using Lumavo.Engine;

namespace Lumavo.Gallery.Pages;

/// <summary>Latin, Arabic and Hebrew, alone and in one line.</summary>
public static class ScriptsPage
{
    private static readonly (string Name, string Title, string Text)[] Scripts =
    [
        ("English", "The town remembers", "Walk at your own pace; pictures, voices and ships appear where they belong."),
        ("Deutsch, Français, Polski", "Süße Möwen, où êtes-vous?", "Größe und Maß · à bientôt, garçon · Zażółć gęślą jaźń"),
        ("العربية", "المدينة تتذكر", "امشِ على مهلك؛ تظهر الصور والأصوات والسفن في أماكنها. المنارة على بعد 180 متر · 3 دقائق."),
        ("עברית", "העיר זוכרת", "לכו בקצב שלכם; תמונות, קולות ואוניות מופיעים במקומם. המגדלור במרחק 180 מטר · 3 דקות."),
    ];

    private static readonly string[] Mixed =
    [
        "Turn left at מגדלור 24 and walk 180 m to المنارة القديمة.",
        "The sign says \"ברוכים הבאים\" (welcome), below it \"أهلا وسهلا\".",
        "התחנה הבאה היא Customs Quay, במרחק 40 מטר (scene 2 of 3).",
        "المحطة التالية هي The Ropewalk، على بعد 40 متر (1742).",
    ];

    public static void Build(Node page, Look look)
    {
        foreach (var (name, title, text) in Scripts)
        {
            var card = page.Card(look, name);
            // The first character decides for title and text alike. Hebrew starts at U+0590 and
            // Arabic follows it, so 'ע' (U+05E2) and 'ا' (U+0627) go right, while 'W' (U+0057)
            // goes left. Other scripts above that mark would go right as well, and an empty text
            // would throw.
            bool isRightToLeft = text[0] > '\u0590';
            var align = isRightToLeft ? TextAlign.Right : TextAlign.Left;
            card.Say(title, Look.Title, look.Ink).Align = align;
            card.Say(text, Look.Body, look.Second).Align = align;
        }
        var mixed = page.Card(look, "In one line");
        // Mixed lines follow the same rule: "Turn left at" goes left despite its Hebrew and Arabic
        // names, and a line that opens in Hebrew goes right despite its English ones.
        foreach (var line in Mixed) mixed.Say(line, Look.Body, look.Ink).Align = line[0] > '\u0590' ? TextAlign.Right : TextAlign.Left;
    }
}
