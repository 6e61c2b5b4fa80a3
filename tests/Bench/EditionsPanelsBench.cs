/*
 * Plays a visitor's way to a stone's panel several times and prints the longest frame of each
 * stage: while its pictures come, while it hangs there, while it opens and while its list glides.
 * Run starts the host, paints the pictures once and lets Rehearse play through before anything is
 * measured. Each visit then gets a scene of its own from Surround and destroys it at the end, so
 * visits share the textures but no nodes.
 */
using Lumavo.AR;
using Lumavo.Engine;
using Lumavo.General;
using Lumavo.UI;

namespace Lumavo.Bench;

/// <summary>A panel beside a memorial stone that opens with twenty pictures: no frame may be late while they come, nor under the finger.</summary>
public static class EditionsPanelsBench
{
    private const int Pictures = 20, Visits = 5;
    private const double FrameLimit = 16;

    public static void Run()
    {
        Host.Reset();
        Host.Start(new() { Mode = HostMode.Window });
        var edition = Edition.Load("memoriva");
        edition.OpenTexts();
        Theme.Use(edition.Configuration.theme!);
        // All pictures are begun together, and frames are played until the last is done; reading
        // pictures.Result further down therefore never has to wait.
        var pictures = Task.WhenAll(Enumerable.Range(0, Pictures).Select(Paint));
        while (!pictures.IsCompleted) Host.PlayFrame();

        Rehearse();
        for (int visit = 1; visit <= Visits; visit++)
        {
            var root = Surround(pictures.Result);
            Cost.OfPlayed(20);
            var panels = StonePanels.Build(root);
            panels.Node.Active = true;
            var filling = panels.Fill();
            var arriving = new List<double>();
            while (!filling.IsCompleted) arriving.AddRange(Cost.OfPlayed(1));
            double standing = Cost.OfPlayed(60).Max();
            var panel = panels.Node.Find<StonePanel>()!;
            // Choose runs between two frames, so no frame's time contains it. It is timed by
            // itself, and the report takes the larger of it and the longest frame after it, not
            // their sum.
            double choosing = Cost.OwnTime();
            panels.Choose(panel);
            choosing = Cost.OwnTime() - choosing;
            double opening = Cost.OfPlayed(120).Max();
            var list = panel.Node.Find<SnapScrollCtrl>()!;
            list.scrollRect!.Velocity = new(-12, 0);
            double gliding = Cost.OfPlayed(120).Max();
            Console.WriteLine($"visit {visit} to a panel with {Pictures} pictures: "
                + $"the longest frame takes {arriving.Max():0.0} ms while they come, {standing:0.0} ms while it hangs there, "
                + $"{Math.Max(choosing, opening):0.0} ms while it opens, {gliding:0.0} ms while they glide (at most {FrameLimit})");
            root.Destroy();
            Cost.OfPlayed(5);
        }
        Host.Reset();
    }

    /// <summary>As while a visitor looks for the floor.</summary>
    private static void Rehearse()
    {
        // No pictures are needed here, but the scene is: Surround makes the main camera that the
        // rehearsal is played with.
        var root = Surround([]);
        var playing = new Rehearsal().Play(Camera.Main!);
        while (!playing.IsCompleted) Host.PlayFrame();
        root.Destroy();
        Cost.OfPlayed(5);
    }

    private static Node Surround(Texture[] pictures)
    {
        var root = new Node("Memorial");
        var eye = root.Child("Eye");
        eye.LocalPosition = new(0, 1.4f, -1.6f);
        eye.Add(new Camera { IsMain = true });
        var stone = root.Add(new DataConfig());
        stone.arrayBildGallery = [.. pictures.Select(picture =>
            new DataConfig.BildGallery { bildGalleryImage = picture, descriptionText = "Half the town stood in the bakery." })];
        return root;
    }

    /// <summary>As large as photographs from a host are.</summary>
    private static async Task<Texture> Paint(int number)
    {
        var picture = new Texture(1600, 1200);
        // The factor keeps the red within a byte and different for each picture: number 19, the
        // last, gives 228.
        await picture.Paint(canvas => canvas.Clear(new SkiaSharp.SKColor((byte)(number * 12), 120, 90)));
        return picture;
    }
}
