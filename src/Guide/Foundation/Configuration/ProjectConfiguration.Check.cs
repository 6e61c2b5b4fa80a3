/*
 * Tests a configuration against rules that a field's type can't express: ranges, the spelling of
 * names and addresses, and values that depend on each other. Check goes through its tests from top
 * to bottom, and the first that fails ends it with a SettingsException. It looks at the values as
 * they stand, defaults included, so it belongs after the fields are filled.
 */
using System.Globalization;

namespace Lumavo.General;

public sealed partial class ProjectConfiguration
{
    /// <summary>Refuses values that have the right kind but make no sense. <paramref name="file"/> goes into the message.</summary>
    public void Check(string file)
    {
        // The length is tested apart because All holds for an empty text, and the field starts
        // empty: an edition has to name itself.
        Expect(nameof(projectName), projectName.Length > 0 && projectName.All(IsNameCharacter), "a name of letters, digits, \"-\" and \"_\"");
        Expect(nameof(targetFPS), targetFPS >= 0, "0 for the display's own rate, or a number above");
        Expect(nameof(mapStartingLat), IsDegrees(mapStartingLat, 90), "decimal degrees in quotes, from \"-90\" to \"90\"");
        Expect(nameof(mapStartingLon), IsDegrees(mapStartingLon, 180), "decimal degrees in quotes, from \"-180\" to \"180\"");
        Expect(nameof(maxMapZoom), maxMapZoom >= minMapZoom, "at least as high as \"minMapZoom\"");
        // Comes after the test that the limits are in order. Defaults count too: a file that sets
        // only maxMapZoom, to 12, is refused here, since the starting zoom stays 12.8.
        Expect(nameof(mapStartingZoom), mapStartingZoom >= minMapZoom && mapStartingZoom <= maxMapZoom, "between \"minMapZoom\" and \"maxMapZoom\"");
        Expect(nameof(defaultShowSceneDistance), defaultShowSceneDistance > 0, "a distance above 0 metres");
        Expect(nameof(maxMarkerScanDistance), maxMarkerScanDistance > 0, "a distance above 0 metres");
        // Five entries with Camera twice give 4 distinct against 5 and are refused; an empty list
        // passes with 0 against 0.
        Expect(nameof(onboardingScreenOrder), onboardingScreenOrder.Distinct().Count() == onboardingScreenOrder.Count, "a list in which no screen comes twice");
        Expect(nameof(cmsOrigin), IsWebAddress(cmsOrigin), "an http or https address, or empty");
        Expect(nameof(accountsOrigin), IsWebAddress(accountsOrigin), "an http or https address, or empty");
        Expect(nameof(termSheetUrl), IsWebAddress(termSheetUrl), "an http or https address, or empty");
        Expect(nameof(internetCheckUrl), IsWebAddress(internetCheckUrl), "an http or https address, or empty");
        Expect(nameof(slackWebhookUrl), Lumavo.Network.SettingAddress.IsValid(slackWebhookUrl), "an http or https address, a path on the server, or empty");
        Expect(nameof(anchorFormAddress), Lumavo.Network.SettingAddress.IsValid(anchorFormAddress), "an http or https address, a path on the server, or empty");

        Expect(nameof(tourShareURL), Lumavo.Network.SettingAddress.IsValid(tourShareURL), "an http or https address, a path on the server, or empty");
        Expect(nameof(supportDeskURL), Lumavo.Network.SettingAddress.IsValid(supportDeskURL), "an http or https address, a path on the server, or empty");
        Expect(nameof(eventsAddress), Lumavo.Network.SettingAddress.IsValid(eventsAddress), "an http or https address, a path on the server, or empty");
        Expect(nameof(memorivaURL), Lumavo.Network.SettingAddress.IsValid(memorivaURL), "an http or https address, a path on the server, or empty");

        void Expect(string key, bool holds, string expected)
        {
            // Names the key and the rule but not the value, which keeps a secret such as
            // slackWebhookUrl out of the message.
            if (!holds) throw new SettingsException(file, key, expected);
        }
    }

    private static bool IsNameCharacter(char c) => char.IsAsciiLetterOrDigit(c) || c is '-' or '_';

    /// <summary>
    /// The invariant culture reads "54.0" alike on every device, while "54,0" fails. The limit
    /// itself passes; an empty text and "NaN" don't.
    /// </summary>
    private static bool IsDegrees(string text, double limit) =>
        double.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out double degrees) && Math.Abs(degrees) <= limit;

    private static bool IsWebAddress(string text) => text.Length == 0 || Lumavo.Network.SettingAddress.IsComplete(text);
}
