/*
 * Renders objects and blurs video frames in offscreen mode, then judges the results by size and
 * alpha. The constructor adds the demo media and download handlers and registers one ImageManager
 * with Global. Both tests measure opaque pixels with ShareSeen, since exact colours are not
 * compared.
 */
namespace Lumavo.Tests.Content;

/// <summary>Pictures that only a program that draws can make, of the demo tour's own media.</summary>
public class DrawnPictureTests : ContentTest
{
    private readonly ImageManager images = new();

    public DrawnPictureTests() : base(HostMode.Offscreen)
    {
        Resources.Folders.Add(Path.Combine(Edition.Shared, "..", "demo"));
        UploadDownloadManager.handlers.AddRange([new NullHandler(), new LocalDownloadHandler()]);
        new Node("Images").Add(images);
        // Records fetch their own thumbnails without being handed a manager, so Global has to know
        // the same instance.
        Global.Instance.imageManager = images;
    }

    /// <summary>
    /// Each case fills one of the two paths and leaves the other empty, which covers prefabs and
    /// glTF models.
    /// </summary>
    [Theory]
    [InlineData("models/good-intent", "")]
    [InlineData("", "models/keepers-lantern")]
    public void An_object_stands_alone_on_a_transparent_ground(string prefab, string model)
    {
        var item = new SceneObjectRecord { objectID = "object", prefabPath = prefab, gltfPath = model };
        Look(Await(images.GetImageForObject(item, generateThumbnail: true)).texture!, 512, 384);
        Look(Await(item.GetThumbnail())!, 512, 512);
        Look(Await(images.GetFullImageForObject(item))!, 2048, 1536);

        static void Look(Texture picture, int width, int height)
        {
            Assert.Equal((width, height), (picture.Width, picture.Height));
            // A pixel near the corner must be fully transparent, and 5 to 90 percent of the
            // picture opaque: neither empty nor filled to the edges.
            Assert.Equal(0, picture.GetPixel(2, 2).A);
            Assert.InRange(ShareSeen(picture), 0.05, 0.9);
        }
    }

    [Theory]
    [InlineData("videos/arrival", false)]
    [InlineData("videos/weigh-mistress", true)]
    public void A_playing_video_leaves_a_soft_copy(string video, bool isAlphaPacked)
    {
        var node = new Node("Film");
        var player = node.Add(new VideoPlayer { Url = Resources.FindFile(video) });
        var material = new Material("Unlit");
        node.Add(new Blur { video = player, outputImageMaterial = material, isAlphaPacked = isAlphaPacked });
        player.Play();
        // Waits for a few decoded frames, so that both the player's texture and the blurred copy
        // exist.
        Assert.True(Host.RunUntil(() => player.Frame > 4));
        var soft = (RenderTexture)material.GetTexture("_Blur")!;
        // The copy has a quarter of the picture's width. A packed video shows only half of its
        // texture, so a width of 1600 gives 200 instead of 400.
        Assert.Equal(player.Texture!.Width / (isAlphaPacked ? 8 : 4), soft.Width);
        Assert.InRange(ShareSeen(soft.Read()), 0.99, 1);
    }

    /// <summary>
    /// Share of pixels with alpha above 128. With four bytes per pixel alpha comes last, so pixel 2
    /// is read at byte 11.
    /// </summary>
    private static double ShareSeen(Texture picture) =>
        Enumerable.Range(0, picture.Width * picture.Height).Average(pixel => picture.Bytes[pixel * 4 + 3] > 128 ? 1.0 : 0);
}
