using System.Text.RegularExpressions;

/// <summary>By the numbers under which devices know them.</summary>
public enum SystemLanguage { English = 10, German = 15 }

/// <summary>
/// Gives a label of the stand-alone scenes its text. They don't take part in the guide's own terms: each language has a table
/// of its own in "Localization/", and all labels share the one that is loaded.
/// </summary>
public sealed partial class LocalizeVardu : Component
{
    private const string Folder = "Localization/", Preference = "locale", StonesEnglish = "en";

    private static readonly Dictionary<string, string> CurrentLanguageStrings = [];
    private static string? currentLanguage;

    private Label? text;
    private RichLabel? richText;

    static LocalizeVardu() => Host.OnReset(static () =>
    {
        CurrentLanguageStrings.Clear();
        currentLanguage = null;
        CurrentLanguageHasBeenSet = false;
    });

    /// <summary>Other scripts may change it; <see cref="UpdateLocale"/> shows it.</summary>
    public string localizationKey = "";

    /// <summary>Whether the stone has had its say.</summary>
    public static bool CurrentLanguageHasBeenSet { get; private set; }

    public static SystemLanguage PlayerLanguage
    {
        get => (SystemLanguage)Preferences.GetInt(Preference, (int)(Localisation.SystemLanguage == nameof(SystemLanguage.German) ? SystemLanguage.German : SystemLanguage.English));
        set
        {
            Preferences.Set(Preference, (int)value);
            Preferences.Save();
        }
    }

    /// <summary>Setting it loads the table of that language, or the English one where there is none.</summary>
    public static string? CurrentLanguage
    {
        get => currentLanguage;
        set
        {
            if (string.IsNullOrWhiteSpace(value)) return;
            currentLanguage = value;
            var table = Resources.Load<string>(Folder + currentLanguage);
            if (table is null)
            {
                Log.Warning($"Missing locale '{currentLanguage}', loading English.");
                currentLanguage = nameof(SystemLanguage.English);
                table = Resources.Load<string>(Folder + currentLanguage);
            }
            if (table is null) Log.Error($"Locale Language '{currentLanguage}' not found!");
            else Read(table);
        }
    }

    /// <summary>Takes the language that the host has written down for the stone. Call it once that file was read, or is known to be missing.</summary>
    public static void ChooseStonesLanguage()
    {
        CurrentLanguageHasBeenSet = true;
        SetCurrentLanguage(DataConfig.main?.myglobalvariables.language == StonesEnglish ? SystemLanguage.English : SystemLanguage.German);
    }

    /// <summary>What the device itself says is said in that language, too.</summary>
    public static void SetCurrentLanguage(SystemLanguage language)
    {
        CurrentLanguage = language.ToString();
        Localisation.CurrentLanguage = language.ToString();
        PlayerLanguage = language;
        foreach (var label in Scenes.FindAll<LocalizeVardu>()) label.UpdateLocale();
    }

    /// <summary>Empty when the table doesn't hold the key.</summary>
    public static string GetLocalizedString(string key) => CurrentLanguageStrings.GetValueOrDefault(key, "");

    /// <summary>Without an entry the label keeps its text.</summary>
    public void UpdateLocale()
    {
        if (!CurrentLanguageStrings.TryGetValue(localizationKey, out var value)) return;
        value = value.Replace("\\n", "\n", StringComparison.Ordinal);
        if (text is not null) text.Text = value;
        else if (richText is not null) richText.Text = value;
    }

    protected override void OnEnabled()
    {
        text ??= Node.Get<Label>();
        richText ??= Node.Get<RichLabel>();
        UpdateLocale();
    }

    /// <summary>Key and value are parted by the first tab or "=" of their line; a key that comes twice has its last value.</summary>
    private static void Read(string table)
    {
        CurrentLanguageStrings.Clear();
        foreach (var line in LineEnds().Split(table))
            if (line.IndexOfAny(['\t', '=']) is >= 0 and var end) CurrentLanguageStrings[line[..end].Trim()] = line[(end + 1)..].Trim();
    }

    [GeneratedRegex("\r\n|\n\r|\n")]
    private static partial Regex LineEnds();
}
