/*
 * Opens a memorial scene from the gallery, with data made up here instead of loaded from a
 * service. A choice starts Fill, which loads pictures and voice and returns an action that writes
 * them into a DataConfig. Open awaits that action, hides the gallery, builds the set with its own
 * camera and listener, applies the data and then has the panels built and filled. The round button
 * brings the gallery back and destroys the set.
 */
using System.Numerics;
using Lumavo.Desktop;
using Lumavo.Engine;
using Lumavo.General;

namespace Lumavo.Gallery.Pages;

/// <summary>The panels round a memorial stone, filled by hand: they stand in a dark room in which one looks round by dragging.</summary>
public static class MemorialPage
{
    /// <summary>
    /// Picture names and texts are matched by position, and Fill singles out positions 2 and 3 for
    /// its gaps, so reordering the entries moves those gaps.
    /// </summary>
    private static readonly (string Picture, string Words)[] Pages =
    [
        ("ropewalk", "On Saturdays she carried the warm bread to the ropemakers, and stayed for the songs."),
        ("herring", "Herring came in before dawn; by seven the whole quay smelled of it."),
        ("keeper", "The keeper let her climb the tower when the lamp was cleaned."),
        ("quiet-bell", "The bell that didn’t ring for a year."),
        ("long-storm", "Nobody slept in the night of the long storm. In the morning the ropewalk had lost its roof, "
            + "and half the town stood in the bakery, because it was the only place with a fire. She handed out bread until noon."),
    ];

    public static void Build(Node page, Look look)
    {
        GuideRoom.Open();
        Edition.Load("memoriva").OpenTexts();
        page.Card(look, "Drag beside the panels to look round").Choices(
            ("All panels", () => Open(page, look, Fill(full: true))),
            ("Little is known", () => Open(page, look, Fill(full: false))),
            ("Twenty pictures", () => Open(page, look, Fill(full: true, pictures: 20))));
    }

    private static async void Open(Node page, Look look, Task<Action<DataConfig>> coming)
    {
        // Awaited before anything is hidden, so the gallery stays in view while the files load.
        var fill = await coming;
        var gallery = page.Root;
        gallery.Active = false;
        var set = new Node("Memorial");
        var eye = set.Child("Eye");
        eye.LocalPosition = new(0, 1.4f, -1.6f);
        eye.Add(new Camera { IsMain = true, Background = Colour.Hex("#1B2730") });
        eye.Add(new AudioListener());
        eye.Add(new LooksRound());
        Put(set, Mesh.Plane(12, 12), "#2A3742", default);
        Put(set, Mesh.Box(new(0.5f, 0.3f, 0.14f)), "#8C8471", new(0, 0.15f, 0));
        // The data goes in before StonePanels.Build is given the set that holds it.
        fill(set.Add(new DataConfig()));
        var panels = StonePanels.Build(set);
        set.Child("Screen").Add(new Canvas { ScaleFactor = 0.67f });
        set.FindNode("Screen")!.RoundButton(look, "x", () =>
        {
            // The gallery is woken before the set goes, and the set takes its camera, listener and
            // panels with it.
            gallery.Active = true;
            set.Destroy();
        }).Rect.Pin(0, 1, 144, 144, 60, -60);
        await Task.Yield();
        await panels.Fill();
        // Comes after Fill has been awaited, so the panels are switched on with their content in
        // place.
        panels.Node.Active = true;
    }

    private static async Task<Action<DataConfig>> Fill(bool full, int pictures = 6)
    {
        // WhenAll returns results in the order of its tasks, whichever finishes first, so
        // textures[i] belongs to Pages[i].
        var textures = await Task.WhenAll(Pages.Select(page => Picture(page.Picture)));
        var portrait = await Picture("otto");
        var house = await Picture("weigh-house");
        var voice = await AudioClip.Load(Path.Combine(AppContext.BaseDirectory, "voice.ogg"));
        // Loading and writing are kept apart because the DataConfig doesn't exist until Open has
        // made its set. The action captures the loaded files and can then write them without
        // waiting.
        return stone =>
        {
            stone.basicInfo.stonename = "Hanna Feldt";
            stone.basicInfo.portraitTexture = portrait;
            // The remainder repeats the five entries for any count: picture 7 of twenty uses
            // texture and words 2. The usual six show the first one twice.
            stone.arrayBildGallery = [.. Enumerable.Range(0, full ? pictures : 1).Select(i =>
                new DataConfig.BildGallery { bildGalleryImage = textures[i % textures.Length], descriptionText = Pages[i % Pages.Length].Words })];
            // With little known, the stone keeps a name, a portrait and one gallery picture; the
            // other fields stay as DataConfig set them.
            if (!full) return;
            // Entry 3 gets a picture without text, and below entry 2 gets sound without a picture,
            // so the panels are also shown with gaps.
            stone.arrayBasaleInfo = [.. Pages.Select((page, i) => new DataConfig.BasaleInfo { basaleImage = textures[i], basaletext = i == 3 ? "" : page.Words })];
            stone.arraySwipeStory = [.. Pages.Select((_, i) => new DataConfig.SwipeStory { swipestoryImage = i == 2 ? null : textures[i], swipestoryAudio = voice })];
            stone.contenttitles.swipestoryTitle = "The yard behind the bakery";
            (stone.contenttitles.audiostoryTitle, stone.AS.audiostoryAudio) = ("What her brother remembered", voice);
            (stone.contenttitles.textVorlesenTitle, stone.mytextVorlesenAudio.textVorlesenAudio) = ("Her life, read aloud", voice);
            stone.myfassadeImage.fassadeImage = house;
        };
    }

    private static Task<Texture> Picture(string name) => Texture.Load(Path.Combine(Tour.Root, "editions", "demo", "pictures", name + ".png"), 1024);

    private static void Put(Node under, Mesh mesh, string colour, Vector3 place)
    {
        var node = under.Child(mesh.Name);
        node.LocalPosition = place;
        // Unlit, so the piece shows its colour although the set has no light.
        node.Add(new MeshRenderer { Mesh = mesh, SharedMaterial = new Material("Unlit") { MainColour = Colour.Hex(colour) } });
    }

    private sealed class LooksRound : Component
    {
        private const float DegreesPerPixel = 0.06f;

        private Vector2 angles;

        protected override void OnUpdate()
        {
            // Drags that began over the interface are left to it. The rest add up over the frames,
            // so the view stays where it was let go: 100 pixels sideways turn it by 6 degrees.
            // Vertical movement feeds the first angle, sideways movement the second.
            foreach (var finger in Fingers.All)
                if (!finger.BeganOverUi) angles += new Vector2(finger.Delta.Y, -finger.Delta.X) * DegreesPerPixel;
            Node.LocalAngles = new(angles, 0);
        }
    }
}
