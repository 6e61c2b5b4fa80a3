/*
 * Lets a visitor pick one file from a shelf and answers through a task that ends once. OnCreated
 * builds the head and the wall and starts the first read of the shelf on a worker; OnRectChanged
 * derives the columns and the row template from the width. Entries and template may arrive in
 * either order, so both paths reload the list. A tapped tile comes back through Take, which either
 * opens a folder and reads again or answers with the file.
 */
namespace Lumavo.Engine;

/// <summary>The device's page for choosing a file: a wall of small pictures, the newest first, or a person's folders.</summary>
internal sealed class PickerPage(IShelf shelf) : Component, IListSource
{
    private const float Margin = 60, Gap = 24, HeadHeight = 144, NameHeight = 96, Seconds = 0.25f;

    private readonly TaskCompletionSource<string?> choice = new();
    private IReadOnlyList<ShelfEntry> entries = [];
    private Template? row;
    private CanvasGroup? group;
    private Label? title, empty;
    private RecyclingList? list;
    private float width;
    private int columns = 1;

    /// <summary>Ends with the chosen file's path, or none.</summary>
    public Task<string?> Choice => choice.Task;

    /// <summary>
    /// Rounds up, so that a last row that isn't full counts too: 7 entries in 3 columns give (7 +
    /// 2) / 3 = 3 rows, and no entries give 0.
    /// </summary>
    public int Count => (entries.Count + columns - 1) / columns;

    private float Tile => (width - 2 * Margin - (columns - 1) * Gap) / columns;

    public float SizeOf(int index) => Tile + (shelf.ShowsNames ? NameHeight : 0);

    public ListCell CellFor(RecyclingList list, int index)
    {
        var cell = list.Take(row!);
        ((PickerRow)cell).Show(entries.Skip(index * columns).Take(columns));
        return cell;
    }

    public void Choose(string? path)
    {
        // The first answer wins: another tap or Escape during the fade finds the task ended and
        // changes nothing.
        if (!choice.TrySetResult(path)) return;
        group!.Interactable = false;
        group.FadeTo(0, Seconds).WhenDone(Node.Destroy);
    }

    protected override void OnCreated()
    {
        group = Node.Add(new CanvasGroup { Alpha = 0 });
        Node.Add(new ClosesByEscape(GoBack));
        var ground = Node.Child("Ground");
        ground.Rect.Fill();
        ground.Add(new Image { Colour = DeviceLook.Ground });
        BuildHead(ground);
        BuildWall(ground);
        group.FadeTo(1, Seconds);
        _ = Fill();
    }

    protected override void OnRectChanged()
    {
        if (list is null || width == Node.Rect.Width) return;
        width = Node.Rect.Width;
        // One gap is added because n tiles have n - 1 gaps between them: a width of 1080 with
        // tiles of at least 300 gives 984 / 324, so 3 columns of 304 each. On a narrow page the
        // minimum of 2 wins, and tiles get smaller than SmallestTile.
        columns = Math.Max(2, (int)((width - 2 * Margin + Gap) / (SmallestTile + Gap)));
        // Rows fix their tile count and size when they are created, so a new width needs a new
        // template. The recipe reads columns and Tile only when it runs; both must be up to date
        // by then.
        row = Template.Of("Row", root => root.Add(new PickerRow(columns, Tile, Gap, shelf.ShowsNames, Take)));
        list.Reload();
    }

    private void BuildHead(Node ground)
    {
        var head = ground.Child("Head");
        head.Rect.Anchor(new(0, 1), new(1, 1));
        head.Rect.Pivot = new(0.5f, 1);
        head.Rect.SizeDelta = new(-2 * Margin, HeadHeight);
        head.Rect.Anchored = new(0, -Top);
        head.Add(new HorizontalLayout { Spacing = 36, Alignment = Alignment.MiddleLeft });

        var back = head.Field("Back", HeadHeight, HeadHeight);
        var face = back.Add(new RoundedImage { Colour = Colour.White, Radii = new(HeadHeight / 2) });
        back.Add(new Button { Face = face }).Click += GoBack;
        back.Icon("arrow-left", 66, DeviceLook.Ink).Get<IconImage>()!.FollowsLanguage = true;
        title = head.Text(shelf.Title, DeviceLook.Title, DeviceLook.Ink);
        (title.Wraps, title.Shortens) = (false, true);
        head.Add(new DeviceLetters());
    }

    private void BuildWall(Node ground)
    {
        var wall = ground.Child("Wall");
        wall.Rect.Fill(0, 0, Top + HeadHeight + Gap, 0);
        list = wall.Add(new RecyclingList { Source = this, Spacing = Gap, Padding = new((int)Margin, (int)Margin, (int)Gap, (int)Margin), LookAfter = SmallestTile });

        empty = ground.Text("", DeviceLook.Body, DeviceLook.Third, TextAlign.Centre);
        empty.Node.Rect.Pin(0.5f, 0.5f, 960, 300);
        empty.Node.Add(new DeviceLetters());
    }

    private static float SmallestTile => Screen.Device.Class == DeviceClass.Tablet ? 480 : 300;

    private static float Top => Margin + Screen.Device.SafeMargins.Top;

    private async Task Fill()
    {
        try
        {
            entries = await Work.Run(shelf.Read, Alive);
        }
        catch (Exception refusal) when (refusal is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"A folder can't be read: {refusal.Message}");
            entries = [];
        }
        title!.Text = shelf.Title;
        empty!.Text = entries.Count > 0 ? "" : DeviceLayer.Say(shelf.ShowsNames ? "Files.Empty" : "Album.Empty");
        // Without a template the width isn't known yet; OnRectChanged then reloads the list
        // itself.
        if (row is not null) list!.Reload();
    }

    private void Take(ShelfEntry entry)
    {
        if (!entry.IsFolder)
        {
            Choose(entry.Path);
            return;
        }
        shelf.Open(entry.Path);
        _ = Fill();
    }

    private void GoBack()
    {
        // A shelf without a step back, such as the album, ends the page with no file.
        if (shelf.GoUp()) _ = Fill();
        else Choose(null);
    }
}
