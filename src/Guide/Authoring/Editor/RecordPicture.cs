namespace Lumavo.UI.GuideMode;

/// <summary>
/// The picture of a record in a list. It is fetched once the row has come to rest, for thousands may fly past, and given
/// back when the row is out of sight.
/// </summary>
public sealed class RecordPicture : Component, IUiComponent
{
    private const float Quick = 1500;
    private const int AtOnce = 4;

    /// <summary>A film that must be fetched as a whole doesn't hold up the others for longer.</summary>
    private const double Patience = 4;

    private static int coming;
    private static long lastStart;

    private FramedPicture picture = null!;
    private ScrollView? list;
    private object? record;
    private Func<Task<Texture?>>? fetch;
    private bool isWanted;

    static RecordPicture() => Host.OnReset(() => (coming, lastStart) = (0, 0));

    /// <summary>Seen until there is a picture.</summary>
    public Node? StandIn { get; set; }

    /// <summary>Fills the frame; until the picture is there, and without one, the frame has a quiet ground.</summary>
    public static RecordPicture Fill(Node frame, float radius = Pieces.PictureRadius, string ground = "QuietFillColor")
    {
        frame.Add(new RoundedImage { Colour = Theme.Colour(ground), Radii = new(radius), TakesTouches = false });
        return frame.Add(new RecordPicture { picture = FramedPicture.Build(frame, radius) });
    }

    public void Show(object of, Func<Task<Texture?>> picture)
    {
        if (Equals(record, of)) return;
        (record, fetch) = (of, picture);
        Clear();
    }

    protected override void OnStarted() => list = Node.Above<ScrollView>();

    /// <summary>A list that is made anew lays its rows aside for a moment; they keep their pictures.</summary>
    protected override void OnDisabled() => Timers.NextFrame(() =>
    {
        if (this.Exists() && !Node.ActiveInTree) Clear();
    });

    protected override void OnUpdate()
    {
        if (!isWanted || lastStart == Clock.Frame || coming >= AtOnce || list is { } moving && moving.Velocity.Length() > Quick) return;
        isWanted = false;
        lastStart = Clock.Frame;
        Bring().Forget();
    }

    private async Task Bring()
    {
        coming++;
        var taking = Take(record, fetch!());
        taking.Forget();
        await Task.WhenAny(taking, Clock.Delay(Patience, real: true));
        coming--;
    }

    private async Task Take(object? wanted, Task<Texture?> coming)
    {
        var found = await coming;
        if (found is null || !this.Exists() || record != wanted || !Node.ActiveInTree) return;
        picture.Show(found);
        if (StandIn is { } standIn) standIn.Active = false;
    }

    private void Clear()
    {
        picture.Show(null);
        isWanted = fetch != null;
        if (StandIn is { } standIn) standIn.Active = true;
    }
}
