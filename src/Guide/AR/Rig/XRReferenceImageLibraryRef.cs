using Newtonsoft.Json;

namespace Lumavo.General;

/// <summary>The prints that the camera shall know: those of the edition's template, or else of its file.</summary>
public sealed class XRReferenceImageLibraryRef : Component
{
    public const string MarkersFile = "markers";

    public required ArImageLibrary xrReferenceImageLibraryRef;

    public static ArImageLibrary Of(ProjectConfiguration settings)
    {
        if (settings.ARMarkerAssetAndroid is not { } asset)
            return new(ReadFile());

        var holder = asset.Create(active: false);
        var library = holder.Find<XRReferenceImageLibraryRef>(includeInactive: true)?.xrReferenceImageLibraryRef;
        holder.Destroy();
        return library ?? new([]);
    }

    /// <summary>Throws a <see cref="SettingsException"/> for a file that can't be read: without it no board would ever be found.</summary>
    public static void Check() => ReadFile();

    private static List<ArReferenceImage> ReadFile()
    {
        if (Resources.Load<string>(MarkersFile) is not { } text) return [];
        try
        {
            return Json.Read<List<ArReferenceImage>>(text) ?? [];
        }
        catch (JsonException error)
        {
            throw new SettingsException(Resources.FindFile(MarkersFile) ?? MarkersFile, $"not readable: {error.Message}");
        }
    }
}
