/*
 * Shows a sideways scrolling row of thumbnails, one for each open station, and marks those that
 * are wholly on the device. OnEnabled fills the row from the database, and OnDatabaseChanged fills
 * it anew while the component is enabled. Look then asks UploadDownloadManager about one place
 * after the other, and Follow rings the next one to load and scrolls to it. Since Look awaits, the
 * row can be rebuilt or destroyed in the middle of a pass.
 */
using System.Numerics;

namespace Lumavo.UI.Settings;

/// <summary>The places of the tour in a row. Each has its tick once all of it is on the device.</summary>
public sealed class KeptPlaces(ScrollView view) : Component, IUiComponent
{
    internal const float Height = 144;

    private const float Size = 132, BadgeSize = 48, Spacing = 18, FadeSeconds = 0.25f, Faint = 0.35f;

    private readonly List<Place> places = [];
    private bool isLooking, mustLookAgain;

    /// <summary>Every place of the tour can be visited without a network.</summary>
    public bool AreAllKept => places.TrueForAll(static place => place.IsKept);

    private static DatabaseManager Database => Global.Instance.databaseManager;

    public static KeptPlaces Build(Node under)
    {
        var view = under.Sized("Places", float.NaN, Height);
        view.Add(new TouchSurface());
        view.Add(new Mask());
        var row = view.Row("Row", Spacing);
        // The row takes the view's full height and has its pivot at x 0, so the width that the
        // SizeFitter gives it grows from that edge.
        row.Rect.InReadingOrder().Anchor(Vector2.Zero, Vector2.UnitY);
        row.Rect.Pivot = new(0, 0.5f);
        row.Rect.SizeDelta = row.Rect.Anchored = default;
        row.Add(new SizeFitter { Horizontal = Fit.Preferred });
        return row.Add(new KeptPlaces(view.Add(new ScrollView { Content = row.Rect, Viewport = view.Rect, Horizontal = true, Vertical = false })));
    }

    /// <summary>To be called whenever something has come or gone.</summary>
    public async void Look()
    {
        // A call during a pass only leaves this mark, so passes do not overlap. Three calls during
        // one pass lead to one more pass, not three.
        mustLookAgain = true;
        if (isLooking) return;
        isLooking = true;
        while (mustLookAgain && this.Exists())
        {
            mustLookAgain = false;
            // Goes through a copy, because Fill may change the list during an await, and going on
            // through a changed list throws.
            foreach (var place in places.ToArray()) await place.Look();
            Follow();
        }
        isLooking = false;
    }

    protected override void OnEnabled()
    {
        Database.OnDatabaseChanged += Fill;
        // Changes are not heard while disabled, so the row is filled afresh here.
        Fill();
    }

    protected override void OnDisabled() => Database.OnDatabaseChanged -= Fill;

    private void Fill()
    {
        foreach (var place in places) place.Frame.Destroy();
        places.Clear();
        foreach (var station in Database.stations)
            if (station.IsOpen()) places.Add(new(station, Node));
        Node.Rect.Anchored = default;
        // If a pass over the old places is still running, this makes it go round again with the
        // new ones.
        Look();
    }

    /// <summary>While places come one after the other, the one whose turn it is stays in sight.</summary>
    private void Follow()
    {
        bool isLoading = Database.isDownloadingContent;
        // The first place in the row that is not kept counts as next. When nothing is loading it
        // is null, which takes the ring off each place.
        var next = isLoading ? places.Find(static place => !place.IsKept) : null;
        foreach (var place in places) place.Mark(place == next);
        // For a frame at X 300 this asks for the stretch from 168 to 432, which is 132 to either
        // side of its position.
        if (next != null) view.Reveal(new(next.Frame.LocalPosition.X - Size, 0, 2 * Size, Size));
    }

    private sealed class Place
    {
        private readonly StationRecord station;
        private readonly CanvasGroup picture;
        private readonly Border ring;
        private readonly Node tick;
        private readonly ReaderElement spoken;

        public Place(StationRecord station, Node row)
        {
            this.station = station;
            Frame = row.Sized("Place", Size, Size);
            var inner = Frame.Child("Picture");
            inner.Rect.Fill();
            // Faint and without a tick is the look of IsKept being false. Look returns early when
            // nothing has changed, so the first look has to match that value.
            picture = inner.Add(new CanvasGroup { Alpha = Faint });
            inner.Add(new RoundedImage { Colour = Theme.Colour("QuietFillColor"), Radii = new(Pieces.PictureRadius), TakesTouches = false });
            inner.Picture("image", 54, Theme.Colour("ThirdInkColor")).Node.Rect.Pin(0.5f, 0.5f, 54, 54);
            inner.Cover(station.GetThumbnail(), Pieces.PictureRadius);
            var edge = Frame.Child("Ring");
            edge.Rect.Fill();
            edge.Add(new RoundedImage { Colour = Colour.White.WithAlpha(0), Radii = new(Pieces.PictureRadius), TakesTouches = false });
            ring = edge.Add(new Border { Colour = Theme.Colour("WayColor"), Width = 0 });

            tick = Frame.Child("Tick");
            tick.Rect.InReadingOrder().Pin(1, 0, BadgeSize, BadgeSize);
            tick.Add(new RoundedImage { Colour = Theme.Colour("WayColor"), Radii = new(BadgeSize / 2), TakesTouches = false });
            tick.Add(new Border { Colour = Theme.Colour("SurfaceColor"), Width = 6 });
            tick.Picture("check", 27, Theme.Colour("SurfaceColor")).Node.Rect.Pin(0.5f, 0.5f, 27, 27);
            tick.Active = false;
            spoken = Frame.Add(new ReaderElement { Text = station.GetTitle() });
        }

        public Node Frame { get; }

        public bool IsKept { get; private set; }

        public async Task Look()
        {
            bool isKept = await UploadDownloadManager.HasAllOf(station);
            // The frame may have been destroyed during the await, so this check has to stand
            // before anything touches its nodes.
            if (isKept == IsKept || !Frame.Exists()) return;
            IsKept = tick.Active = isKept;
            picture.FadeTo(isKept ? 1 : Faint, FadeSeconds);
            // The spoken text says in words what the tick shows.
            spoken.Text = isKept ? $"{station.GetTitle()}, {Global.Instance.GetTermTranslationOrTerm("Storage.Kept")}" : station.GetTitle();
        }

        public void Mark(bool isNext)
        {
            // Width 0 hides the ring without removing it. The frame is checked because Follow runs
            // after awaits, when the row may be gone.
            if (Frame.Exists()) ring.Width = isNext ? 9 : 0;
        }
    }
}
