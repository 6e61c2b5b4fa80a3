/*
 * Runs picture loading against real PNG files in a temporary folder: the image manager, the
 * thumbnail generator, the thumbnails of scene objects and stations, the cache, and scaling and
 * cropping. The constructor makes that folder a resource folder, adds the download handlers and
 * sets up one global ImageManager. Most tests then write their pictures with Store, ask for them
 * by an address below the folder and compare sizes, since the size tells which picture came back
 * and how it was reduced.
 */
namespace Lumavo.Tests.Content;

public class PictureTests : ContentTest
{
    private readonly string resources = Directory.CreateTempSubdirectory("lumavo-media-").FullName;
    private readonly ImageManager images = new();

    public PictureTests()
    {
        Resources.Folders.Add(resources);
        UploadDownloadManager.handlers.AddRange([new NullHandler(), new LocalDownloadHandler()]);
        new Node("Images").Add(images);
        Global.Instance.imageManager = images;
    }

    public override void Dispose()
    {
        // The base class finishes while the folder still exists; the files go last.
        base.Dispose();
        Directory.Delete(resources, recursive: true);
    }

    [Fact]
    public void The_sources_answer_for_what_they_have_and_the_request_ends_when_none_does()
    {
        Store("Media/hall.png", 30, 20);
        // With or without its extension the address leads to the same picture, and the result
        // carries the address without it.
        foreach (string address in (string[])["Media/hall", "Media/hall.png"])
        {
            var found = Await(UploadDownloadManager.LoadAsset<Sprite>(address));
            Assert.Equal((30, "Media/hall"), (found.Result!.texture!.Width, found.Result.address));
            // Although a Sprite is asked for, the local source fills in the texture and leaves
            // sprite null, so a caller has to read texture.
            Assert.Null(found.Result.sprite);
        }
        var missing = Await(UploadDownloadManager.LoadAsset<Sprite>("Media/other"));
        Assert.Equal((UploadDownloadHandlerStatus.NotFound, "Asset not found in any handler"), (missing.Status, missing.Message));
    }

    [Fact]
    public void The_catalogue_lists_the_folders_of_the_index()
    {
        Store("Media/hall.png", 4, 4);
        Store("Other/hidden.png", 4, 4);
        // The index names Media and a folder that doesn't exist, but not Other. One entry is left,
        // hall, and its extension is given as jpg although the file is a png.
        File.WriteAllText(Path.Combine(resources, "LocalContentIndex.txt"), "Media\nMissing\n");
        var entry = Assert.Single(Await(UploadDownloadManager.LoadAllAssets()).Result!.assets);
        Assert.Equal(("Media/hall", "hall", "jpg"), (entry.address, entry.name, entry.extension));
    }

    /// <summary>
    /// The rows fit a limit of 512 on the height: 1600 by 1200 becomes 1600 * 512 / 1200 = 683
    /// wide, and 3000 by 1 stays, being low enough. The width doesn't fall below 1: 1 by 3000 would
    /// otherwise come to 0.17.
    /// </summary>
    [Theory]
    [InlineData(1600, 1200, 683, 512)]
    [InlineData(400, 300, 400, 300)]
    [InlineData(3000, 1, 3000, 1)]
    [InlineData(1, 3000, 1, 512)]
    public void A_thumbnail_is_the_reduced_picture(int width, int height, int smallWidth, int smallHeight)
    {
        Store("Media/hall.png", width, height);
        var picture = Await(images.GetImageForObject(new() { imagePath = "Media/hall" }, generateThumbnail: true));
        Assert.Equal((smallWidth, smallHeight), (picture.texture!.Width, picture.texture.Height));
    }

    /// <summary>
    /// The generator enlarges until the shorter side reaches 512. For 3000 by 1 that would make a
    /// picture 1536000 wide, so the longer side is held at 8192 and the proportions are given up.
    /// </summary>
    [Theory]
    [InlineData(3000, 1, 8192, 512)]
    [InlineData(1, 3000, 512, 8192)]
    public void A_thin_line_does_not_fill_the_memory(int width, int height, int smallWidth, int smallHeight)
    {
        Store("Media/line.png", width, height);
        var picture = Await(new ImageThumbnailGenerator().GenerateThumbnail("Media/line", 512, 512))!;
        Assert.Equal((smallWidth, smallHeight), (picture.Width, picture.Height));
    }

    [Fact]
    public void A_stored_thumbnail_stands_for_a_square_one_that_is_missing()
    {
        // Just the plain thumbnail exists, neither the picture itself nor a square version. The
        // width of 8 shows that this file was used; for cellar there is nothing, and the result
        // says so through Exists.
        Store("Media/hall_thumbnail.png", 8, 6);
        var picture = Await(images.GetThumbnailFromFile("Media/hall.jpg", square: true));
        Assert.Equal(8, picture.texture!.Width);
        Assert.False(Await(images.GetThumbnailFromFile("Media/cellar.jpg", square: true)).Exists);
    }

    [Fact]
    public void A_picture_that_left_the_cache_can_still_be_shown()
    {
        // These are 21 pictures, enough to push number 0 out of the cache while number 20 stays in
        // it.
        for (int number = 0; number <= 20; number++) Store($"Media/{number}.png", 600, 600);
        var shown = Enumerable.Range(0, 21)
            .Select(number => Await(images.GetThumbnailForImage($"Media/{number}", generateThumbnail: true, square: true)).texture!).ToArray();
        // Leaving the cache mustn't destroy a texture, since a card on the screen may still show
        // it. That number 0 did leave is seen below, where asking again yields a different
        // texture.
        Assert.All(shown, picture => Assert.True(picture.Exists()));
        Assert.NotSame(shown[0], Await(images.GetThumbnailForImage("Media/0", generateThumbnail: true, square: true)).texture);
        Assert.Same(shown[20], Await(images.GetThumbnailForImage("Media/20", generateThumbnail: true, square: true)).texture);
    }

    [Fact]
    public void Objects_of_the_same_name_keep_their_own_pictures_on_the_disk()
    {
        Store("Media/red.png", 40, 40);
        Store("Media/wide.png", 80, 40);
        // Both records share an objectID, which also contains a slash, so a thumbnail stored under
        // the bare id would be mixed up or land in a subfolder.
        SceneObjectRecord red = new() { objectID = "a/b", imagePath = "Media/red" }, wide = new() { objectID = "a/b", imagePath = "Media/wide" };
        // Two requests at the same time and a later one end in the same texture.
        Assert.Same(Await(Task.WhenAll(red.GetThumbnail(), red.GetThumbnail()))[0], Await(red.GetThumbnail()));
        Assert.Equal(1024 / 2, Await(wide.GetThumbnail())!.Width);

        // The sources are emptied but keep their times, so they look unchanged and can't be
        // decoded. The thumbnail asked for after the release from memory can therefore come from
        // nothing but the copy on the disk.
        foreach (string file in Directory.GetFiles(Path.Combine(resources, "Media")))
        {
            var time = File.GetLastWriteTimeUtc(file);
            File.WriteAllText(file, "");
            File.SetLastWriteTimeUtc(file, time);
        }
        red.ReleaseThumbnailFromMemory();
        Assert.Equal(512, Await(red.GetThumbnail())!.Height);
        // With another path the stored copy of the old picture must not be used, though the
        // objectID is the same.
        red.imagePath = "Media/gone";
        Assert.Null(Await(red.GetThumbnail()));
    }

    [Fact]
    public void A_picture_that_was_replaced_under_its_name_is_shown_even_if_it_is_older()
    {
        string file = Path.Combine(resources, "Media/hall.png");
        Store("Media/hall.png", 40, 40);
        Assert.Equal(512, HeightOnCard());
        Store("Media/hall.png", 80, 40);
        // The new file is a year older than the old one, so a test for newer files would miss the
        // change. The height tells them apart: 40 by 40 gives 512, 80 by 40 gives 256.
        File.SetLastWriteTimeUtc(file, File.GetLastWriteTimeUtc(file).AddYears(-1));
        Assert.Equal(256, HeightOnCard());

        static int HeightOnCard() => Await(new SceneObjectRecord { objectID = "a", imagePath = "Media/hall.png" }.GetThumbnail())!.Height;
    }

    /// <summary>A scene's picture stands in for it, so that nobody would notice.</summary>
    [Theory]
    [InlineData("Media/hall", true, 0)]
    [InlineData("Media/hal", false, 1)]
    [InlineData("", false, 0)]
    public void A_stations_picture_that_was_mistyped_is_named_once(string picture, bool isShown, int complaints)
    {
        Store("Media/hall.png", 8, 8);
        Store("Media/gate.png", 8, 8);
        var warnings = new List<string>();
        Log.Written += line => warnings.Add(line.Text);
        SceneObjectRecord chosen = new() { imagePath = picture }, gate = new() { imagePath = "Media/gate" };
        var station = new StationRecord { thumbnailObject = chosen, scenes = [new() { objects = [gate] }] };
        // The station is asked twice, yet "hal" may lead to one warning in total. An empty address
        // is no mistake and falls back to the scene's picture without a word.
        foreach (int _ in (int[])[1, 2]) Assert.Same(Await((isShown ? chosen : gate).GetThumbnail()), Await(station.GetThumbnail()));
        Assert.Equal(complaints, warnings.Count(text => text.Contains("is missing", StringComparison.Ordinal)));
    }

    /// <summary>
    /// The rows fit two steps: the longer side goes to 512, then the other to the nearest power of
    /// two. 640 by 480 gives 384, halfway, and goes up to 512; 1000 by 700 gives 358 and goes down
    /// to 256. 300 by 200 is small enough to stay as it is.
    /// </summary>
    [Theory]
    [InlineData(640, 480, 512, 512)]
    [InlineData(1000, 700, 512, 256)]
    [InlineData(2048, 1024, 512, 256)]
    [InlineData(600, 300, 512, 256)]
    [InlineData(300, 200, 300, 200)]
    public void Large_pictures_are_stored_with_sides_that_are_powers_of_two(int width, int height, int storedWidth, int storedHeight)
    {
        var stored = Await(Cache.AddToCache("key", new Texture(width, height)));
        Assert.Equal((storedWidth, storedHeight), (stored.Width, stored.Height));
        Assert.Equal(storedWidth, Await(Cache.GetFromCache("key"))!.Width);
        Assert.Null(Await(Cache.GetFromCache("other")));
    }

    [Fact]
    public void A_crop_is_counted_from_the_bottom_left()
    {
        var picture = new Texture(4, 4);
        picture.SetPixel(1, 3, Colour.White);
        // The cut starts at column 1, row 2, so the white pixel at (1, 3) lands at (0, 1). Counted
        // from the top, row 3 would lie outside the cut.
        var part = Await(TextureScale.CropGPU(picture, 1, 2, 2, 2));
        Assert.Equal(Colour.White, part.GetPixel(0, 1));
        Assert.Equal(0, part.GetPixel(1, 1).A);
    }

    [Fact]
    public void A_sound_is_drawn_around_the_middle_and_cut_off_at_the_edges()
    {
        // Four samples share two columns. Silence still paints one pixel, and full loudness fills
        // the height of 8 without writing past it.
        byte[] pixels = AssetPictures.DrawBars([0, 0, 1, 1], width: 2, height: 8, Colour.Black);
        // A pixel takes four bytes, the last of them its opacity; 255 there counts as painted.
        int[] painted = [.. Enumerable.Range(0, 2).Select(x => Enumerable.Range(0, 8).Count(y => pixels[(y * 2 + x) * 4 + 3] == 255))];
        Assert.Equal([1, 8], painted);
    }

    private void Store(string path, int width, int height)
    {
        string file = Path.Combine(resources, path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllBytes(file, new Texture(width, height).EncodePng());
        // The folder leaves the list, one lookup runs without it, and it returns, so that the next
        // lookup meets a changed list and notices the file just written.
        Resources.Folders.Remove(resources);
        _ = Resources.FindFile("");
        Resources.Folders.Add(resources);
    }
}
