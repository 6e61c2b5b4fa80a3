using System.Globalization;
using Newtonsoft.Json;

namespace Lumavo.Network;

/// <summary>A file as the content server describes it.</summary>
public sealed record CMSFileObject
{
    /// <summary>The address of the asset.</summary>
    public string id { get; init; } = "";

    /// <summary>The server's own name for it; also the name under which videos and models are kept here.</summary>
    public string filename_disk { get; init; } = "";

    public string filename_download { get; init; } = "";
    public string type { get; init; } = "";
    public string folder { get; init; } = "";
    public string modified_on { get; init; } = "";
    public int width { get; init; }
    public int height { get; init; }
    public bool transparent { get; init; }

    /// <summary>When it last changed; the earliest moment there is for a text that names none.</summary>
    internal DateTime Modified => MomentOf(modified_on);

    internal static DateTime MomentOf(string text) =>
        DateTime.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal, out var moment) ? moment : default;
}

public sealed record CmsFolderObject
{
    public string id { get; init; } = "";
    public string name { get; init; } = "";
    public string parent { get; init; } = "";
}

/// <summary>A ready-made object with one file per platform.</summary>
public sealed record CmsAssetBundleObject
{
    public string id { get; init; } = "";
    public string title { get; init; } = "";
    public string local_path { get; init; } = "";
    public string platform_ios { get; init; } = "";
    public string platform_android { get; init; } = "";
    public string user_email { get; init; } = "";
}

/// <summary>What the server's JSON answers say.</summary>
internal static class JsonAnswer
{
    private static readonly JsonSerializerSettings Settings = new()
    {
        NullValueHandling = NullValueHandling.Ignore,
        DateParseHandling = DateParseHandling.None,
    };

    /// <summary>A null counts as missing. None for a text that says nothing of the kind.</summary>
    public static T? Read<T>(string text) where T : class
    {
        try { return JsonConvert.DeserializeObject<T>(text, Settings); }
        catch (JsonException) { return null; }
    }

    public static T? ReadData<T>(string text) where T : class => Read<Envelope<T>>(text)?.data;

    private sealed record Envelope<T>(T? data);
}
