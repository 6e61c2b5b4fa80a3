namespace Lumavo.General;

/// <summary>Holds the edition's configuration as it was read; <see cref="Global.settings"/> is the copy that may change.</summary>
public sealed class LumavoProjectManager : Component
{
    public ProjectConfiguration? settings;
    public bool didChangeProject;
    public bool didChangeAssets;
    public bool noGUI;
    public string previousProjectName = "";
    public string lastAppliedProjectName = "";

    protected override void OnStarted() => previousProjectName = lastAppliedProjectName = settings?.projectName ?? "";
}
