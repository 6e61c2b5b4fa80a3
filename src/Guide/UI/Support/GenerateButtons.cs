namespace Lumavo.UI;

/// <summary>Shows the articles of the support desk's help centre. Throws when they can't be had.</summary>
public interface IHelpCentreView
{
    Task LoadArticles(long sectionId);
}

/// <summary>Says that something of the support desk can't be had.</summary>
public interface ISupportErrorView
{
    void ShowErrorPage(bool fullScreen, bool withReload);
}

/// <summary>One section of the help centre: a tap opens its articles. The first of a category carries its name.</summary>
public sealed class GenerateButtons(Node categoryGO, TextGraphic categoryText, TextGraphic sectionText) : Component, IUiComponent
{
    private long sectionId;
    private IHelpCentreView? helpCenter;
    private ISupportErrorView? errorView;

    /// <summary>Category → section.</summary>
    public Dictionary<string, string> helpObjects { get; } = [];

    public void Init(string category, string section, long sectionId, IHelpCentreView helpCenter, ISupportErrorView errorView)
    {
        (this.sectionId, this.helpCenter, this.errorView) = (sectionId, helpCenter, errorView);
        helpObjects[category] = section;
        categoryGO.Active = category.Length > 0;
        categoryText.Text = category;
        sectionText.Text = section;
        Node.Active = true;
    }

    public async void button_OpenSection()
    {
        if (helpCenter is null) return;
        try
        {
            await helpCenter.LoadArticles(sectionId);
        }
        catch (Exception problem)
        {
            Log.Warning($"Section {sectionId} of the help centre can't be opened: {problem.Message}");
            errorView?.ShowErrorPage(fullScreen: true, withReload: true);
        }
    }
}
