/*
 * Decides which settings rows a persona is offered. Switches start as true, so each set names only
 * what it withholds, and For picks the set from the persona's type.
 */
namespace Lumavo.UI.Settings;

/// <summary>Which rows somebody may see.</summary>
public sealed record SettingsConfigOption
{
    public bool loginInfo = true;
    public bool guideModeToggle = true;
    public bool languageOptions = true;
    public bool occlusionOptions = true;
    public bool support = true;
    public bool logoutButton = true;
    public bool lumavoButton = true;
}

/// <summary>One set of rows for each kind of person.</summary>
public sealed record SettingsConfig
{
    public SettingsConfigOption guestMode = new() { guideModeToggle = false, logoutButton = false };
    public SettingsConfigOption travellerMode = new() { guideModeToggle = false };
    public SettingsConfigOption guideMode = new();

    /// <summary>
    /// A creator shares the guide's set; null and unlisted personas get the guest's, which
    /// withholds the most.
    /// </summary>
    public SettingsConfigOption For(Persona? persona) => persona switch
    {
        Creator or Users.Persona.Personas.Guide => guideMode,
        Traveller => travellerMode,
        _ => guestMode,
    };
}
