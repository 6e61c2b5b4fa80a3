/*
 * Holds a table of works with their licences and a template that lays it out as a page. The
 * template reads the table group by group: the term heads a section, and each pair becomes a row.
 */
namespace Lumavo.UI.Settings;

// Whose work the program stands on.
public sealed partial class SettingsViewController
{
    private static readonly (string Term, (string Name, string Licence)[] Works)[] Licences =
    [
        ("Licences.Fonts", [("Inter", "OFL 1.1"), ("Noto Sans Arabic", "OFL 1.1"), ("Noto Sans Hebrew", "OFL 1.1")]),
        ("Licences.Icons", [("Lucide", "ISC")]),
        ("Licences.Libraries",
        [
            ("SDL", "zlib"), ("Silk.NET", "MIT"), ("SkiaSharp", "MIT"), ("HarfBuzz", "MIT"), ("RichTextKit", "Apache 2.0"), ("Svg.Skia", "MIT"), ("Svg.Custom", "MS-PL"), ("ExCSS", "MIT"),
            ("Mapsui", "MIT"), ("NetTopologySuite", "BSD 3-Clause"), ("SharpGLTF", "MIT"), ("NVorbis", "MIT"), ("NLayer", "MIT"),
            ("ZXing.Net", "Apache 2.0"), ("Newtonsoft.Json", "MIT"),
        ]),
    ];

    private static readonly Template LicencesView = Template.Of("Licences", root =>
    {
        // The page has a stack of its own, and its PopView serves as the way back from the list
        // screen.
        var stacked = root.Add(new StackedView());
        var column = root.ListScreen("Settings.Licences", stacked.PopView);
        column.Say("Body", "Settings.Licences.Text", "SecondInkColor");
        foreach (var (term, works) in Licences)
        {
            var rows = column.Section(term);
            foreach (var (name, licence) in works)
            {
                var row = rows.Row(name, 42, new Padding(Rows.Inset, 24));
                // Flexible width lets the name fill the row, so the licences line up at the far
                // end however long the names are.
                row.Say("Body", name).Node.Add(new LayoutElement { FlexibleWidth = 1 });
                row.Value(licence);
            }
        }
    });
}
