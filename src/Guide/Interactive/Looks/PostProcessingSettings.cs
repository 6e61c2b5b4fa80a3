using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.General;

/// <summary>What the sliders have set, as it is stored with their object.</summary>
public sealed record PostProcessingSettings
{
    public float? bloomIntensity, bloomThreshold, colorFilterHue, colorFilterSaturation, postExposure;

    private static readonly string[] Names =
    [
        nameof(bloomIntensity), nameof(bloomThreshold), nameof(colorFilterHue), nameof(colorFilterSaturation), nameof(postExposure),
    ];

    /// <summary>None for any other text, such as a title that an author has given the object.</summary>
    public static PostProcessingSettings? Read(string text)
    {
        try
        {
            return JToken.Parse(text) is JObject data && data.Count > 0 && data.Properties().All(property => Names.Contains(property.Name))
                ? data.ToObject<PostProcessingSettings>()
                : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    public string Write() => JsonConvert.SerializeObject(this, Formatting.Indented, new JsonSerializerSettings { NullValueHandling = NullValueHandling.Ignore });
}
