using Newtonsoft.Json;

namespace Lumavo.UI;

public sealed record HelpStep(string title, string text);

/// <summary>An answer to read, in a few steps; its picture lies in the edition's folder.</summary>
public sealed record HelpArticle(string title, string? picture, HelpStep[] steps);

/// <summary>Articles that belong together.</summary>
public sealed record HelpTopic(string name, string icon, HelpArticle[] articles);

/// <summary>The edition's help articles: one file for each language.</summary>
public static class HelpArticles
{
    private const string Folder = "support/articles/", EverybodysLanguage = "en";

    /// <summary>In another language if this one has none that can be read; empty when there are none at all.</summary>
    public static HelpTopic[] Load(string locale) =>
        new[] { locale, EverybodysLanguage }.Distinct().Select(Read).FirstOrDefault(static topics => topics.Length > 0) ?? [];

    private static HelpTopic[] Read(string locale)
    {
        if (Resources.Load<string>(Folder + locale) is not { } text) return [];
        try
        {
            var topics = Json.Read<HelpTopic[]>(text) ?? [];
            if (!Array.TrueForAll(topics, IsWhole)) Log.Warning($"Some help articles in \"{locale}\" lack words and are left out.");
            return Array.FindAll(topics, IsWhole);
        }
        catch (JsonException error)
        {
            Log.Warning($"The help articles in \"{locale}\" can't be read: {error.Message}");
            return [];
        }
    }

    private static bool IsWhole(HelpTopic? topic) =>
        topic is { name.Length: > 0, articles.Length: > 0 }
        && Array.TrueForAll(topic.articles, static article => article is { title.Length: > 0, steps: not null }
            && Array.TrueForAll(article.steps, static step => step is { title: not null, text: not null }));
}
