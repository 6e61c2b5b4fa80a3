namespace Lumavo.Engine;

/// <summary>A printed picture that the camera shall know, with the width of the print in metres.</summary>
public sealed record ArReferenceImage(string Name, float Width)
{
    /// <summary>The printed picture, for those who show it.</summary>
    public string? File { get; init; }
}

/// <summary>The pictures that are looked for.</summary>
public sealed record ArImageLibrary(IReadOnlyList<ArReferenceImage> Images)
{
    public ArReferenceImage? ByName(string name)
    {
        for (var i = 0; i < Images.Count; i++)
        {
            if (Images[i].Name == name) return Images[i];
        }
        return null;
    }
}

/// <param name="Updated">Holds until the next notice.</param>
public readonly record struct ArImagesChange(IReadOnlyList<ArTrackedImage> Added, IReadOnlyList<ArTrackedImage> Updated, IReadOnlyList<ArTrackedImage> Removed);

/// <summary>Finds the prints of its library while enabled; each is added once in the life of the rig.</summary>
public sealed class ArImages : Component, IArManager
{
    private readonly Dictionary<string, ArTrackedImage> known = [];
    private readonly List<ArTrackedImage> updated = [];

    static ArImages() => Host.OnReset(() => Current = null);

    public static ArImages? Current { get; private set; }

    public ArImageLibrary? Library { get; set; }

    /// <summary>Comes with each found print; none makes bare nodes.</summary>
    public Template? Template { get; set; }

    public Dictionary<string, ArTrackedImage>.ValueCollection Images => known.Values;

    public event Action<ArImagesChange>? Changed;

    void IArManager.Forget()
    {
        foreach (var image in known.Values)
        {
            if (image.Exists()) image.Node.Destroy();
        }
        known.Clear();
    }

    internal void Take(IReadOnlyList<ArImageReading> seen)
    {
        if (seen.Count == 0) return;
        List<ArTrackedImage>? added = null;
        updated.Clear();
        for (var i = 0; i < seen.Count; i++)
        {
            var reading = seen[i];
            if (Library?.ByName(reading.Name) is not { } reference) continue;
            var isNew = !known.TryGetValue(reading.Name, out var image) || !image.Exists();
            if (isNew) known[reading.Name] = image = Create(reference);
            image!.Read(reading);
            (isNew ? added ??= [] : updated).Add(image);
        }
        if (added != null || updated.Count > 0) Changed.Raise(new ArImagesChange(added ?? [], updated, []));
    }

    protected override void OnEnabled() => Current = this;

    protected override void OnDisabled()
    {
        if (Current == this) Current = null;
    }

    private ArTrackedImage Create(ArReferenceImage reference)
    {
        var home = ArOrigin.Current?.Node ?? Node;
        var node = Template?.Create(home) ?? home.Child("Image");
        node.Name = $"Image {reference.Name}";
        var image = node.Find<ArTrackedImage>() ?? node.Add(new ArTrackedImage());
        image.Reference = reference;
        return image;
    }
}

/// <summary>A print in the place: +y points out of it, +z to its top.</summary>
public sealed class ArTrackedImage : Component
{
    public ArReferenceImage Reference { get; internal set; } = new("", 0);
    public ArTrackingState TrackingState { get; private set; }

    internal void Read(ArImageReading reading)
    {
        var pose = ArOrigin.Current?.ToWorld(reading.Pose) ?? reading.Pose;
        Node.Position = pose.Position;
        Node.Rotation = pose.Rotation;
        TrackingState = reading.Tracking;
    }
}
