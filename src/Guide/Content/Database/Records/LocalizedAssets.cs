namespace Lumavo.General.Database.Records;

/// <summary>One asset per language.</summary>
public sealed class LocalizedAssets
{
    /// <summary>Asset addresses by language code.</summary>
    public Dictionary<string, string> assets = [];

    /// <summary>Without a language, the first asset.</summary>
    public string? GetAssetPath(string? languageCode)
    {
        if (!string.IsNullOrEmpty(languageCode)) return assets.GetValueOrDefault(languageCode);
        var first = assets.Values.FirstOrDefault();
        return string.IsNullOrEmpty(first) ? null : first;
    }

    public void SetAsset(string languageCode, string assetPath) => assets[languageCode] = assetPath;

    /// <summary>From all languages that have it; false when none does.</summary>
    internal bool Remove(string assetPath)
    {
        string[] languages = [.. assets.Where(entry => entry.Value == assetPath).Select(entry => entry.Key)];
        foreach (string language in languages) assets.Remove(language);
        return languages.Length > 0;
    }
}
