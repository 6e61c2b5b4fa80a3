namespace Lumavo.General;

/// <summary>How a station can be visited, as a small card.</summary>
public static class TagCardBehaviour
{
    /// <summary>The tag in the visitor's language, or else its own name: "Home Mode".</summary>
    public static string TextOf(Tag tag)
    {
        string term = tag switch { Tag.OnSite => "OnSiteMode.Title", Tag.HomeMode => "HomeMode.Title", _ => "" };
        return term != "" && Global.Instance?.GetTermTranslationOrEmpty(term) is { Length: > 0 } text ? text : ToFormattedText(tag.ToString());
    }

    /// <summary>A blank before every capital letter.</summary>
    public static string ToFormattedText(string text) =>
        string.Concat(text.Select(letter => char.IsUpper(letter) ? " " + letter : letter.ToString())).Trim();
}
