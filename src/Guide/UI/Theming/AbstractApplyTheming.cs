namespace Lumavo.UI.Theming;

/// <summary>Dresses its node in the edition's theme whenever it is enabled.</summary>
public abstract class AbstractApplyTheming : Component
{
    private LumavoProjectManager? projectManager;

    protected ThemeConfiguration? Theme => projectManager?.settings?.theme;

    protected override void OnEnabled()
    {
        projectManager = Global.Instance.projectManager;
        ApplyTheme(false);
    }

    /// <summary>The argument changes nothing.</summary>
    public abstract void ApplyTheme(bool unused);
}
