namespace Lumavo.General;

/// <summary>One small card for each way in which a station can be visited.</summary>
public sealed class TagCardManager : Component
{
    private const float IconSize = 36;

    /// <summary>The tags that the cards stand for.</summary>
    private List<Tag>? lastTagCards;

    public void SetOrUpdateTagCards(StationRecord station)
    {
        if (ReferenceEquals(lastTagCards, station.tags)) return;
        lastTagCards = station.tags;
        RemoveAllTagCards();
        foreach (var tag in station.tags) CreateCard(tag);
    }

    public void RemoveAllTagCards()
    {
        foreach (var card in Node.FindAll<TagCardBehaviour>()) card.Node.DestroyNow();
    }

    public void CreateCard(Tag tag)
    {
        var label = Node.Chip(tag.ToString());
        var card = label.Node.Parent!;
        var icon = card.Picture("", IconSize, Theme.Colour("SecondInkColor"));
        icon.Node.SiblingIndex = 0;
        card.Get<HorizontalLayout>()!.Spacing = IconSize / 3;
        card.Add(new TagCardBehaviour(label, icon)).SetCard(tag);
    }
}

/// <summary>How a station can be visited, as a small card.</summary>
public sealed class TagCardBehaviour(TextGraphic tagCardLabel, IconImage tagIcon) : Component
{
    public Tag tag { get; private set; }

    public void SetCard(Tag tag)
    {
        this.tag = tag;
        tagIcon.Name = Global.Instance.iconRepository.GetIcon(tag switch { Tag.OnSite => Icon.ArStation, Tag.HomeMode => Icon.NoARStation, _ => Icon.None }) ?? "";
        tagCardLabel.SetTerm(null);
        tagCardLabel.Text = TextOf(tag);
    }

    /// <summary>The tag in the visitor's language, or else its own name: "Home Mode".</summary>
    public static string TextOf(Tag tag)
    {
        string term = tag switch { Tag.OnSite => "OnSiteMode.Title", Tag.HomeMode => "HomeMode.Title", _ => "" };
        return term != "" && Global.Instance.GetTermTranslationOrEmpty(term) is { Length: > 0 } text ? text : ToFormattedText(tag.ToString());
    }

    /// <summary>A blank before every capital letter.</summary>
    public static string ToFormattedText(string text) =>
        string.Concat(text.Select(letter => char.IsUpper(letter) ? " " + letter : letter.ToString())).Trim();
}
