/*
 * Turns lists of titles into nodes: each operation hands one title list, its template and a
 * filling step to Create, which makes one copy per title, names it and lets the step write texts,
 * films or pictures into it. The lists are tied by index alone, so entry 2 of a title list takes
 * entry 2 of the list beside it. Nothing made earlier is looked for or removed, so running an
 * operation again adds a second set.
 */
namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>Helps authors: makes a point for each title of its lists. What belongs to a title stands at the same place of the list beside it.</summary>
[Content("TextPOIManager")]
public sealed class TextPOIManager : Component
{
    private const string TitleName = "Title", ContentName = "Content";

    [Setting] public List<string> titles4 = [];
    [Setting] public Template? textPrefab;

    [Setting] public List<string> audioTitle = [];
    [Setting] public List<VideoClip> videoForAudioTitles = [];
    [Setting] public Template? audioPrefab;

    [Setting] public List<string> videoTitle = [];
    [Setting] public List<VideoClip> videoClips = [];
    [Setting] public Template? videoPrefab;

    [Setting] public List<string> imageTitle = [];
    [Setting] public List<Sprite> images = [];
    [Setting] public Template? imagePrefab;

    /// <summary>Authors' drafts, from which nothing is made.</summary>
    [Setting] public List<string> content = [], title = [], titles2 = [], contents2 = [], titles3 = [];

    /// <inheritdoc cref="content"/>
    [Setting] public List<bool> textPOIHasLine = [], textPOIHasLine3 = [];

    [Operation]
    public void CreateTextPrefabs() => Create(titles4, textPrefab, "K13_", (copy, number) => WriteTitles(copy, titles4[number]));

    [Operation]
    public void CreateAudioPrefabs() => Create(audioTitle, audioPrefab, "W6_", (copy, number) => FillFilm(copy, audioTitle[number], videoForAudioTitles[number]));

    [Operation]
    public void CreateVideoPrefabs() => Create(videoTitle, videoPrefab, "", (copy, number) => FillFilm(copy, videoTitle[number], videoClips[number]));

    /// <summary>
    /// Titles and pictures are matched by node name within the copy, inactive nodes included; a
    /// template without such nodes yields a copy that is only named.
    /// </summary>
    [Operation]
    public void CreateImagePrefabs() => Create(imageTitle, imagePrefab, "Modell_", (copy, number) =>
    {
        WriteTitles(copy, imageTitle[number]);
        foreach (var picture in copy.FindAll<Image>(includeInactive: true))
            if (picture.Node.Name == ContentName) picture.Sprite = images[number];
    });

    public static string WithoutUmlaute(string text) =>
        text.Replace("ü", "ue").Replace("Ü", "Ue").Replace("ä", "ae").Replace("Ä", "Ae").Replace("ö", "oe").Replace("Ö", "Oe");

    /// <summary>
    /// Runs after the umlauts are replaced: "Tür (alt)" becomes "Tuer (alt)" and then "Tueralt".
    /// Characters outside both lists, such as "ß" or a hyphen, stay.
    /// </summary>
    public static string WithoutSpaces(string text) => string.Concat(text.Where(letter => !" „“/()".Contains(letter)));

    /// <summary>
    /// The title list sets the count: surplus entries in the list beside it are ignored, but a
    /// shorter one makes the index in the filling step throw, after the copy has been created and
    /// named.
    /// </summary>
    private static void Create(List<string> titles, Template? template, string prefix, Action<Node, int> fill)
    {
        if (template == null) return;
        for (int number = 0; number < titles.Count; number++)
        {
            var copy = template.Create();
            copy.Name = prefix + WithoutSpaces(WithoutUmlaute(titles[number]));
            fill(copy, number);
        }
    }

    private static void WriteTitles(Node copy, string title)
    {
        foreach (var text in copy.FindAll<TextGraphic>(includeInactive: true))
            if (text.Node.Name == TitleName) text.Text = $"<size=30>{title}</size>";
    }

    /// <summary>
    /// Unlike WriteTitles, takes the first text found whatever its node's name, and gives every
    /// localized entry the same film.
    /// </summary>
    private static void FillFilm(Node copy, string title, VideoClip film)
    {
        if (copy.Find<TextGraphic>(includeInactive: true) is { } text) text.Text = title;
        foreach (var entry in copy.Find<ContentLocalization>(includeInactive: true)?.localizedContent ?? []) entry.videoClip = film;
    }
}
