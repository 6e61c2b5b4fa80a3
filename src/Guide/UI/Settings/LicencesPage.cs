/*
 * Turns one table of works and their licences into the credits page of the settings. View walks
 * the table: each group becomes a section under its term, and each work a row with its name and
 * licence. Works flattens the same table into bare names, so what the page shows and what other
 * code checks can't drift apart.
 */
namespace Lumavo.UI.Settings;

/// <summary>Whose work the program stands on. A test holds it and `licences/README.md` to the libraries that are shipped.</summary>
internal static class LicencesPage
{
    /// <summary>
    /// Groups and works appear on the page in the order they have here. A new work needs only a
    /// pair in its group; both View and Works pick it up.
    /// </summary>
    private static readonly (string Term, (string Name, string Licence)[] Works)[] Sections =
    [
        ("Licences.Fonts", [("Inter", "OFL 1.1"), ("Noto Sans Arabic", "OFL 1.1"), ("Noto Sans Hebrew", "OFL 1.1")]),
        ("Licences.Icons", [("Lucide", "ISC")]),
        ("Licences.Libraries",
        [
            ("SDL", "zlib"), ("SDL3-CS", "MIT"), ("Silk.NET", "MIT"), ("SkiaSharp", "MIT"), ("HarfBuzz", "MIT"), ("RichTextKit", "Apache 2.0"),
            ("Svg.Skia", "MIT"), ("Svg.Model", "MIT"), ("Svg.Custom", "MS-PL"), ("ExCSS", "MIT"), ("Mapsui", "MIT"), ("NetTopologySuite", "BSD 3-Clause"),
            ("SharpGLTF", "MIT"), ("NVorbis", "MIT"), ("NLayer", "MIT"), ("ZXing.Net", "Apache 2.0"), ("Newtonsoft.Json", "MIT"), ("LiteNetLib", "MIT"),
            ("PuppeteerSharp", "MIT"), ("WebDriverBiDi", "MIT"), ("ReactiveExtensionsSharp", "MIT"), ("RecyclableMemoryStream", "MIT"), ("ProtectedData", "MIT"),
            ("Microsoft.Extensions", "MIT"), ("PlatformAbstractions", "MIT"),
        ]),
    ];

    public static readonly Template View = Template.Of("Licences", root =>
    {
        var stacked = root.Add(new StackedView());
        // PopView is this page's way back: it leaves the settings' own list open, where that
        // list's way back hides the whole controller.
        var column = root.ListScreen("Settings.Licences", stacked.PopView);
        column.Say("Body", "Settings.Licences.Text", "SecondInkColor");
        foreach (var (term, works) in Sections)
        {
            var rows = column.Section(term);
            foreach (var (name, licence) in works)
            {
                var row = rows.Row(name, 42, new Padding(Rows.Inset, 24));
                // The name takes the width that is left over, which pushes the licence to the far
                // end of the row.
                row.Say("Body", name).Node.Add(new LayoutElement { FlexibleWidth = 1 });
                row.Value(licence);
            }
        }
    });

    /// <summary>All that is named here.</summary>
    public static IEnumerable<string> Works => Sections.SelectMany(static section => section.Works).Select(static work => work.Name);
}
