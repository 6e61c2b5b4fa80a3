namespace Lumavo.General;

/// <summary>The prints that the camera shall know: those of the edition's template, or else of its file.</summary>
public sealed class XRReferenceImageLibraryRef : Component
{
    private const string MarkersFile = "markers";

    public required ArImageLibrary xrReferenceImageLibraryRef;

    public static ArImageLibrary Of(ProjectConfiguration settings)
    {
        if (settings.ARMarkerAssetAndroid is not { } asset)
            return new(Resources.Load<string>(MarkersFile) is { } text ? Json.Read<List<ArReferenceImage>>(text) ?? [] : []);

        var holder = asset.Create(active: false);
        var library = holder.Find<XRReferenceImageLibraryRef>(includeInactive: true)?.xrReferenceImageLibraryRef;
        holder.Destroy();
        return library ?? new([]);
    }
}
