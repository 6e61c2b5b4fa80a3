/*
 * Shows a simulated place through an AR camera and tells in four labels what is found there. Build
 * opens the place, grants the camera permission, has CameraRig draw into a texture and lays that
 * texture on a card. CameraWatch sits on the same field: it refreshes three labels with each
 * update and the fourth from a timer that looks for QR codes away from the main thread. The labels
 * are known by their position alone, so their order in Build and the indices in CameraWatch must
 * agree. The rig stands outside the page's tree and is taken down by CameraWatch.
 */
using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation;
using ZXing;
using ZXing.Common;
using ZXing.QrCode;

namespace Lumavo.Gallery.Pages;

/// <summary>The simulated place through the phone's camera, with what the AR framework makes of it.</summary>
public static class PlacePage
{
    private const float Width = 2640;

    public static void Build(Node page, Look look)
    {
        // A place that is already open is used again; another is opened only if the host's
        // surroundings are something else or nothing.
        var place = Host.Surroundings as SimulatedPlace ?? SimulatedPlace.Open(Folder());
        Permissions.Set(DevicePermission.Camera, PermissionState.Granted);

        var card = page.Card(look, "W A S D walks, the right button looks round, C covers the camera, H lets the phone hang");
        // Gives the field the proportions of the screen: on one of 2400 by 1080 the height is 2640
        // * 1080 / 2400 = 1188. The rig draws at half that size, 1320 by 594, and the image is
        // stretched over the field.
        var height = Width * Screen.Height / Screen.Width;
        var field = card.Field("Camera", Width, height);
        var rig = CameraRig.Build(Width / 2, height / 2);
        field.Add(new RawImage { Texture = rig.Camera.Target, TakesTouches = false, Radii = new(42) });

        var facts = page.Row("Facts", 36);
        // ToArray builds the four cards here and now, and just once; a lazy sequence would make
        // new cards whenever it was walked through.
        var labels = new[] { "Tracking", "Planes", "Print", "Code" }.Select(name => Fact(facts, look, name)).ToArray();
        field.Add(new CameraWatch(place, rig, labels));
    }

    /// <summary>
    /// Climbs from the program's folder until one holds places/town. At the root GetDirectoryName
    /// gives null, which ends the loop and leaves a path relative to the working directory.
    /// </summary>
    private static string Folder()
    {
        var at = AppContext.BaseDirectory;
        while (at != null && !Directory.Exists(Path.Combine(at, "places", "town"))) at = Path.GetDirectoryName(at);
        return Path.Combine(at ?? "", "places", "town");
    }

    private static Label Fact(Node row, Look look, string name)
    {
        var card = row.Card(look, name, 480);
        return card.Say("–", Look.Body, look.Ink);
    }
}

/// <summary>A small AR rig that draws into a texture.</summary>
internal sealed record CameraRig(Node Root, Camera Camera, ArPlanes Planes, ArImages Images)
{
    public static CameraRig Build(float width, float height)
    {
        var root = new Node("Rig");
        var origin = root.Child("Origin");
        origin.Add(new ArOrigin());
        var eye = origin.Child("Camera");
        var camera = eye.Add(new Camera { Target = new RenderTexture((int)width, (int)height, samples: 4), Clear = ClearMode.Depth });
        eye.Add(new ArCamera());
        eye.Add(new ArBackground());
        eye.Add(new ArOcclusion { EnvironmentDepth = ArDepthMode.Medium });
        var planes = root.Add(new ArPlanes { Template = PlaneVisual });
        var images = root.Add(new ArImages
        {
            Library = new ArImageLibrary([.. new[] { "first-ship", "weighed-whale", "rope-and-knot", "the-long-storm", "old-light" }
                .Select(name => new ArReferenceImage(name, 0.42f))]),
            Template = PrintVisual,
        });
        root.Add(new ArSession());
        return new CameraRig(root, camera, planes, images);
    }

    private static readonly Template PlaneVisual = Template.Of("Plane", node =>
    {
        node.Add(new ArPlane());
        node.Add(new MeshRenderer { Mesh = new Mesh(), CastsShadow = false });
        // Comes last, since PlaneSheet looks up the plane and the renderer on its node when it is
        // created.
        node.Add(new PlaneSheet());
    });

    private static readonly Template PrintVisual = Template.Of("Print", node =>
    {
        var colour = new Material("Unlit") { MainColour = Colour.Hex("#C8431F").WithAlpha(0.9f) };
        // Four bars make a frame. The outer edge is at 0.225 + 0.01 = 0.235, hence the length of
        // 0.47; the opening is 0.43 wide, a little more than the 0.42 given to the reference
        // images.
        foreach (var (x, z, width, depth) in new[] { (0f, 0.225f, 0.47f, 0.02f), (0f, -0.225f, 0.47f, 0.02f), (0.225f, 0f, 0.02f, 0.45f), (-0.225f, 0f, 0.02f, 0.45f) })
        {
            var bar = node.Child("Bar");
            bar.LocalPosition = new Vector3(x, 0.01f, z);
            bar.Add(new MeshRenderer { Mesh = Mesh.Box(new Vector3(width, 0.015f, depth)), SharedMaterial = colour });
        }
    });
}

/// <summary>Shows a plane as a tinted sheet that grows with it.</summary>
internal sealed class PlaneSheet : Component
{
    protected override void OnCreated()
    {
        var plane = Node.Find<ArPlane>()!;
        var sheet = Node.Find<MeshRenderer>()!;
        sheet.SharedMaterial = Sheer(Colour.Hex("#0E6F73").WithAlpha(0.3f));
        // Refills the plane's own mesh at each change of the boundary and hides the sheet when no
        // mesh could be made of it. The mesh must not be shared between planes.
        plane.BoundaryChanged += changed => sheet.Visible = changed.TryFill(sheet.Mesh!);
    }

    private static Material Sheer(Colour colour) => new("Particle") { MainColour = colour };
}

/// <summary>Says in words what is found, and reads codes twice a second.</summary>
internal sealed class CameraWatch(SimulatedPlace place, CameraRig rig, Label[] labels) : Component
{
    /// <summary>
    /// True while a picture is being read; ticks of the timer that fall into that time are skipped,
    /// so no two reads overlap.
    /// </summary>
    private bool reads;

    protected override void OnStarted() => Timers.Every(0.5f, 0.5f, () =>
    {
        if (IsActiveAndEnabled && !reads) _ = Read();
    });

    protected override void OnUpdate()
    {
        var session = ArSession.Current;
        // A covered camera comes before any tracking state, and "Off" stands for no session at
        // all.
        labels[0].Text = place.Settings.Covered ? "Covered" : session?.TrackingState.ToString() ?? "Off";
        // Whatever is not vertical counts as a floor, so ceilings or tables would too.
        int floors = rig.Planes.Planes.Count(p => p.Alignment != ArPlaneAlignment.Vertical);
        int walls = rig.Planes.Planes.Count(p => p.Alignment == ArPlaneAlignment.Vertical);
        labels[1].Text = $"{floors} floors, {walls} walls";
        labels[2].Text = rig.Images.Images.FirstOrDefault(i => i.TrackingState == ArTrackingState.Tracking)?.Reference.Name ?? "–";
    }

    /// <summary>
    /// The rig's root was made without a parent, so it does not go with the page and has to be
    /// destroyed here.
    /// </summary>
    protected override void OnDestroyed() => rig.Root.Destroy();

    private async Task Read()
    {
        // Without a picture the flag stays down, and the next tick tries again.
        if (ArCamera.Current?.TakeImage() is not { } image) return;
        reads = true;
        using (image)
        {
            var grey = await image.Convert(new ArConversion { Format = TextureFormat.Alpha8, Mirror = ArMirror.UpsideDown });
            var (width, height) = (image.Width, image.Height);
            // Decoding is slow, so it runs on a worker. No code in sight gives null and shows as a
            // dash. The picture stays open until the end of the block.
            var text = await Work.Run(() => new QRCodeReader().decode(
                new BinaryBitmap(new HybridBinarizer(new PlanarYUVLuminanceSource(grey, width, height, 0, 0, width, height, false))))?.Text);
            // The page may have been closed during the two awaits, so the label is touched only if
            // this component is still there.
            if (this.Exists()) labels[3].Text = text ?? "–";
        }
        reads = false;
    }
}
