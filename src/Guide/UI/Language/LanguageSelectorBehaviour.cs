/*
 * Builds one row per language at the start and keeps the rows in step with the current language. A
 * tap only sets the language and reports it; the marks move when the Localised event calls Follow,
 * so a change made elsewhere shows here too. That handler stays attached until the component is
 * destroyed. SpeechLocale uses none of this state and only maps a language code to a locale.
 */
namespace Lumavo.General;

/// <summary>A list of languages, each under its own name; a tap changes every word on screen.</summary>
public sealed class LanguageSelectorBehaviour(Node languageContainer, Template settingsItemTemplate) : Component
{
    private const float ItemHeight = 130, FadeSeconds = 0.15f;

    /// <summary>
    /// Both lists run in parallel: AddItem appends to each, and Follow pairs them by position, so
    /// neither may be sorted or shortened alone.
    /// </summary>
    private readonly List<string> languageCodeList = [];
    private readonly List<Node> languageItemList = [];

    protected override void OnStarted()
    {
        foreach (var language in Localisation.Languages) AddItem(language);
        // The rows must exist before this first pass, which sets names and marks without waiting
        // for a change of language.
        Follow();
        Localisation.Localised += Follow;
    }

    protected override void OnDestroyed() => Localisation.Localised -= Follow;

    public void OnSelectLanguage(string langCode)
    {
        Localisation.CurrentLanguage = langCode;
        Global.Instance.firebaseHandler.ChangeLanguageAnalytics();
    }

    /// <summary>How the device's voice names a language; none leaves the voice as it is.</summary>
    public static string? SpeechLocale(string languageCode) => languageCode switch
    {
        "de" => "de-DE",
        "pl" => "pl-PL",
        "hu" => "hu-HU",
        "sk" => "sk-SK",
        "cs" => "cs-CZ",
        "en" => "en-GB",
        _ => null,
    };

    private void AddItem(Engine.Language language)
    {
        var item = settingsItemTemplate.Create(languageContainer);
        if (item.Get<LayoutElement>() is { } size) size.PreferredHeight = ItemHeight;
        foreach (string part in (string[])["Image", "Checkmark", "Arrow"])
            if (item.FindNode(part) is { } node) node.Active = false;
        item.Get<Button>()!.Click += () => OnSelectLanguage(language.Code);
        languageCodeList.Add(language.Code);
        languageItemList.Add(item);
    }

    private void Follow()
    {
        foreach (var (code, item) in languageCodeList.Zip(languageItemList))
        {
            Check(item, code == Localisation.CurrentCode);
            item.GetOrAdd<ReaderElement>().IsChosen = code == Localisation.CurrentCode;
            var label = item.FindNode("Label")!;
            // The label's own binding goes off first, so that it can't write over the language's
            // name.
            if (label.Get<Localise>() is { } binding) binding.Enabled = false;
            label.Get<TextGraphic>()!.Text = LanguageNames.Of(code);
        }
    }

    private static void Check(Node item, bool isChosen)
    {
        if (item.FindNode("Checkmark") is not { } mark)
        {
            Log.Info("Checkmark is null");
            return;
        }
        if (mark.Get<Graphic>() is not { } image)
        {
            Log.Info("Image is null");
            return;
        }
        // A hidden mark has to be active before its fade in can be seen; when fading out it stays
        // active until the fade is done.
        if (isChosen) mark.Active = true;
        image.FadeTo(isChosen ? 1 : 0, FadeSeconds).WhenDone(() => mark.Active = isChosen);
    }
}
