/*
 * Keeps the two occlusion switches as JSON in the preferences, under a key that depends on who is
 * logged in. Reading falls back to the values in memory, and saving replaces both.
 */
using Newtonsoft.Json;

namespace Lumavo.UI.Settings;

/// <summary>What may stand in front of placed content.</summary>
public sealed record OcclusionSettings
{
    public bool humanSegmentationEnabled { get; init; } = true;
    public bool environmentOcclusionEnabled { get; init; } = true;
}

public sealed partial class SettingsViewController
{
    private OcclusionSettings _savedOcclusionSettings = new();
    private bool _didLoadOcclusionSettings;

    /// <summary>Every user of the device has their own.</summary>
    private static string OcclusionPrefsKey =>
        Global.userManager is { isLoggedIn: true, currentUserPrefs.userEmail: { Length: > 0 } email } ? "OcclusionSettings-" + email : "OcclusionSettings";

    /// <summary>
    /// Pass force after a change of user, since the cached values may come from another key.
    /// Missing text, a JSON null or damaged JSON leaves the values in memory as they are; these
    /// start with both switches on. Only a successful read sets the flag that lets later calls skip
    /// the preferences.
    /// </summary>
    public OcclusionSettings GetOcclusionSettings(bool force)
    {
        if (!force && _didLoadOcclusionSettings) return _savedOcclusionSettings;
        string stored = Preferences.GetText(OcclusionPrefsKey);
        if (stored.Length == 0) return _savedOcclusionSettings;
        try
        {
            if (JsonConvert.DeserializeObject<OcclusionSettings>(stored) is not { } settings) return _savedOcclusionSettings;
            _savedOcclusionSettings = settings;
            _didLoadOcclusionSettings = true;
        }
        catch (JsonException problem)
        {
            Log.Warning("The stored occlusion settings can't be read: " + problem.Message);
        }
        return _savedOcclusionSettings;
    }

    public void SaveOcclusionSettings(OcclusionSettings settings)
    {
        _savedOcclusionSettings = settings;
        Preferences.Set(OcclusionPrefsKey, JsonConvert.SerializeObject(settings));
        Preferences.Save();
    }
}
