namespace Lumavo.UI.GuideMode;

/// <summary>
/// The picture of a record in a list. It is fetched once the row has come to rest, for thousands may fly past.
/// </summary>
public sealed class RecordPicture : Component, IUiComponent
{
    private const float FadeSeconds = 0.2f, Quick = 1500;

    private RawImage image = null!;
    private CoveringPicture cover = null!;
    private ScrollView? list;
    private object? record;
    private Func<Task<Texture?>>? fetch;

    /// <summary>Fills the frame; until the picture is there, and without one, the frame has a quiet ground.</summary>
    public static RecordPicture Fill(Node frame, float radius = Pieces.PictureRadius)
    {
        frame.Add(new RoundedImage { Colour = Theme.Colour("QuietFillColor"), Radii = new(radius), TakesTouches = false });
        var inner = frame.Child("Image");
        inner.Rect.Fill();
        var image = inner.Add(new RawImage { Colour = Colour.White.WithAlpha(0), Radii = new(radius), TakesTouches = false });
        return frame.Add(new RecordPicture { image = image, cover = inner.Add(new CoveringPicture(image, focus: 0.5f)) });
    }

    public void Show(object of, Func<Task<Texture?>> picture)
    {
        if (record == of && image.Texture.Exists()) return;
        (record, fetch) = (of, picture);
        image.Texture = null;
        image.Colour = image.Colour.WithAlpha(0);
    }

    protected override void OnStarted() => list = Node.Above<ScrollView>();

    protected override void OnUpdate()
    {
        if (fetch is null || list is { } moving && moving.Velocity.Length() > Quick) return;
        var (wanted, coming) = (record, fetch());
        fetch = null;
        Take(wanted, coming).Forget();
    }

    private async Task Take(object? wanted, Task<Texture?> coming)
    {
        var picture = await coming;
        if (picture is null || !this.Exists() || record != wanted) return;
        cover.Take(Task.FromResult<Texture?>(picture)).Forget();
    }
}
