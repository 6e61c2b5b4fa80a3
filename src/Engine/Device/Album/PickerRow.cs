/*
 * Shows one row of the picker's wall, with a small picture for each image or film in it. The row
 * creates its tiles once and can then be filled anew through Show, which hands one entry to each
 * tile and switches off those left over. A tile holds one texture at a time: Show and OnDisabled
 * both go through Clear, which cancels the running load and gives the texture back, so a late
 * picture doesn't land on another entry.
 */
namespace Lumavo.Engine;

/// <summary>A row of tiles on the picker's page.</summary>
internal sealed class PickerRow(int columns, float size, float gap, bool showsNames, Action<ShelfEntry> take) : ListCell
{
    private readonly List<PickerTile> tiles = [];

    public void Show(IEnumerable<ShelfEntry> entries)
    {
        int filled = 0;
        // There must be no more entries than columns, or the index runs past the last tile.
        foreach (var entry in entries) tiles[filled++].Show(entry);
        foreach (var tile in tiles.Skip(filled)) tile.Node.Active = false;
    }

    protected override void OnCreated()
    {
        for (int i = 0; i < columns; i++)
        {
            var node = Node.Child("Tile");
            node.Rect.Pin(0, 1, size, size, i * (size + gap));
            tiles.Add(node.Add(new PickerTile(size, showsNames, take)));
        }
    }
}

/// <summary>One picture, film, folder or other file; its small picture is made when it comes into view and given back when it leaves.</summary>
internal sealed class PickerTile(float size, bool showsName, Action<ShelfEntry> take) : Component
{
    private const float Badge = 84, Inset = 18;

    private ShelfEntry? entry;
    private CancellationTokenSource? loading;
    private RawImage? picture;
    private IconImage? icon;
    private Node? badge;
    private Label? name;
    private ReaderElement? spoken;
    private Texture? shown;

    public void Show(ShelfEntry next)
    {
        Node.Active = true;
        entry = next;
        Node.Name = next.Name;
        icon!.Name = IconOf(next);
        // The type comes from the extension alone, so a folder called "trip.mp4" would count as a
        // film without the second test.
        bool isFilm = next.Type.StartsWith("video/", StringComparison.Ordinal) && !next.IsFolder;
        badge!.Active = isFilm;
        if (name is not null) name.Text = next.Name;
        // Nobody knows a picture by its file's name.
        else spoken!.Text = $"{DeviceLayer.Say(isFilm ? "Album.Film" : "Album.Picture")}, {next.Taken.ToString("f", Localisation.Culture)}";
        Clear();
        if (next.IsFolder || !Mime.Fits(next.Type, ["image/*", "video/*"])) return;
        // Clear or Alive can end the load, whichever comes first.
        loading = CancellationTokenSource.CreateLinkedTokenSource(Alive);
        _ = Load(next, loading.Token);
    }

    protected override void OnCreated()
    {
        var face = Node.Add(new RoundedImage { Colour = DeviceLook.Line, Radii = new(42) });
        Node.Add(new Button { Face = face }).Click += () => take(entry!);
        if (!showsName) spoken = Node.Add(new ReaderElement());
        icon = Node.Icon("", 96, DeviceLook.Third).Get<IconImage>()!;
        var view = Node.Child("Picture");
        view.Rect.Fill();
        picture = view.Add(new RawImage { Radii = new(42), Colour = Colour.Clear, TakesTouches = false });

        badge = Node.Child("Film");
        badge.Rect.Pin(0, 0, Badge, Badge, Inset, Inset);
        badge.Add(new RoundedImage { Colour = DeviceLook.Ink.WithAlpha(0.7f), Radii = new(Badge / 2), TakesTouches = false });
        badge.Icon("play", 42, Colour.White).Get<IconImage>()!.IsFilled = true;

        if (!showsName) return;
        name = Node.Text("", DeviceLook.Small, DeviceLook.Second, TextAlign.Centre);
        (name.Wraps, name.Shortens) = (false, true);
        name.Node.Rect.Pin(0.5f, 0, size, 60, 0, -72);
        name.Node.Add(new DeviceLetters());
    }

    protected override void OnDisabled() => Clear();

    private async Task Load(ShelfEntry wanted, CancellationToken token)
    {
        try
        {
            // SquareOf cuts the longer side, so the picture is made larger than the tile: for a
            // 3:2 picture, 1.5 times the tile's size on the longer side leaves just the tile's
            // size on the shorter one.
            var made = await SmallPictures.Of(wanted.Path, (int)(size * Screen.UnitScale * 1.5f), token);
            // The load may finish although it was cancelled. The tile doesn't hold this texture
            // yet, so Clear can't give it back and it has to go here.
            if (token.IsCancellationRequested)
            {
                made.DestroyNow();
                return;
            }
            shown = made;
            icon!.Name = "";
            picture!.Texture = made;
            picture.Part = SquareOf(made);
            picture.FadeTo(1, 0.15f);
        }
        catch (OperationCanceledException) { }
        catch (Exception fault) when (fault is InvalidDataException or IOException or UnauthorizedAccessException)
        {
            Log.Info($"{wanted.Name} shows no small picture: {fault.Message}");
            icon!.Name = "image-off";
        }
    }

    private void Clear()
    {
        loading?.Cancel();
        loading = null;
        picture!.Texture = null;
        // Transparent again, so that the next picture fades in from nothing and the icon can be
        // seen until then.
        picture.Colour = Colour.White.WithAlpha(0);
        shown?.Destroy();
        shown = null;
    }

    private static Rectangle SquareOf(Texture texture)
    {
        // Width and height are fractions of the texture: 400 by 300 gives a side of 300, so 0.75
        // and 1, and the centred square begins at 0.125 and 0.
        float side = Math.Min(texture.Width, texture.Height), width = side / texture.Width, height = side / texture.Height;
        return new((1 - width) / 2, (1 - height) / 2, width, height);
    }

    private static string IconOf(ShelfEntry entry) => entry.IsFolder ? "folder" : entry.Type.Split('/')[0] switch
    {
        "image" => "image",
        "video" => "film",
        "audio" => "music",
        "model" => "box",
        _ => "file",
    };
}
