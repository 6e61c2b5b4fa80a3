namespace Lumavo.General;

/// <summary>Takes the switches out of a scene that begins with the reader on, for editions that want it simple. Nothing here creates it.</summary>
public sealed class ToggleDisabler : Component
{
    protected override void OnStarted()
    {
        if (ScreenReader.IsActive) DisableToggles();
    }

    public static void DisableToggles()
    {
        foreach (var toggle in Scenes.FindAll<Toggle>(includeInactive: true)) toggle.Node.Active = false;
    }
}
