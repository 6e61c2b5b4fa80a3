/*
 * Shows the help articles of one language as a list by topic and opens the one that is tapped.
 * Build makes the empty page and Fill(locale) has to follow, which loads the articles and adds a
 * row for each. The place of an article in the articles list serves as its section id: a row's
 * GenerateButtons hands it back through LoadArticles, and turns to ShowErrorPage if that throws.
 */
namespace Lumavo.UI;

/// <summary>The edition's help articles by topic.</summary>
public sealed class HelpCentre : Component, IHelpCentreView, ISupportErrorView
{
    private readonly List<HelpArticle> articles = [];
    private StackedView page = null!;
    private Node topics = null!;
    private string locale = "";
    private Action? ask;

    public static Template Page(string locale, Action ask) => Template.Of("Help Centre", root =>
    {
        var page = root.Add(new StackedView());
        Build(root, page, page.PopView, ask).Fill(locale);
    });

    /// <param name="ask">Leads to the desk, if there is one.</param>
    public static HelpCentre Build(Node root, StackedView page, Action back, Action? ask)
    {
        var column = root.ListScreen("Support.FindAnswer", back);
        var topics = column.Column("Topics", 36);
        if (ask is not null) column.PrimaryButton("Support.Ask", ask, "message-circle");
        return root.Add(new HelpCentre { page = page, topics = topics, ask = ask });
    }

    public void Fill(string locale)
    {
        this.locale = locale;
        Fill();
    }

    public Task LoadArticles(long sectionId)
    {
        // An id outside the list throws here, before a task is handed back, and the row's button
        // catches it.
        page.OpenStackedSubview(HelpArticlePage.Of(articles[(int)sectionId], ask));
        return Task.CompletedTask;
    }

    /// <summary>In the place of the list; there is always another way to help.</summary>
    public void ShowErrorPage(bool fullScreen, bool withReload)
    {
        if (fullScreen) Clear();
        topics.Say("Body", "Support.NoArticles", "SecondInkColor");
        // Tries again with the language that Fill(locale) kept.
        if (withReload) topics.SecondaryButton("Button.TryAgain", Fill);
    }

    private void Fill()
    {
        Clear();
        articles.Clear();
        foreach (var topic in HelpArticles.Load(locale)) Add(topic);
        if (articles.Count == 0) ShowErrorPage(fullScreen: true, withReload: false);
    }

    private void Add(HelpTopic topic)
    {
        var section = topics.Column("Topic", 24, new Padding(0, 0, 12, 0));
        var heading = section.Row("Heading", 21, new Padding(6, 0));
        heading.Picture(topic.icon, 54, Theme.Colour("WayColor"));
        // Empty until Init writes the topic's name; the rows of a topic share this heading and
        // write the same name.
        var name = heading.Say("Label", "", "WayColor");
        var rows = section.RowCard("Articles");
        foreach (var article in topic.articles)
        {
            var row = rows.ActionRow("", "", static () => { });
            row.FindNode("Image")!.Destroy();
            var entry = row.Add(new GenerateButtons(heading, name, row.FindNode("Label")!.Get<TextGraphic>()!));
            row.Get<Button>()!.Click += entry.button_OpenSection;
            // Has to come before the article is added, while the count is still its coming index:
            // topics of 3 and 2 articles get 0 to 2 and 3 to 4.
            entry.Init(topic.name, article.title, articles.Count, this, this);
            articles.Add(article);
        }
    }

    private void Clear()
    {
        foreach (var part in topics.Children.ToArray()) part.Destroy();
    }
}
