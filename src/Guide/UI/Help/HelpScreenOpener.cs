namespace Lumavo.UI.Widgets;

/// <summary>One page of a help that is swiped; all texts are terms.</summary>
public readonly record struct HelpScreenPage(string pageTitle, string pageSubtitle, Texture? image, string bulletPoint);

/// <summary>Opens the help that belongs to where it stands.</summary>
public sealed class HelpScreenOpener : Component
{
    public string title = "", message = "";
    public string[] bulletPoints = [];

    /// <summary>With pages the help is swiped.</summary>
    public HelpScreenPage[] pages = [];

    public bool swipeable, isCalibrationHelp;

    /// <summary>What the visitor can do about it at once.</summary>
    public PromptButton? action;

    private static Global Global => Global.Instance;

    public void Show()
    {
        if (!swipeable)
            CreateHelpScreen(title, message, [.. bulletPoints.Where(point => Global.GetTermTranslationOrEmpty(point).Length > 0)]);
        else if (pages.Length > 0) CreateHelpScreen(pages);
    }

    public void CreateHelpScreen(string title, string message, IReadOnlyList<string> bulletPoints) =>
        View().Show(title, message, bulletPoints, Icon.None, action);

    public void CreateHelpScreen(HelpScreenPage[] pages) => View().Show(pages);

    private HelpScreenViewController View()
    {
        var view = Global.helpScreenViewController;
        view.isCalibrationHelp = isCalibrationHelp;
        return view;
    }
}
