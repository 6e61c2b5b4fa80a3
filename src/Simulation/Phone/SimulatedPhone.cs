/*
 * Plays the AR device for the framework: Begin opens a session where the device is held, and
 * Notify then tells state, pose, picture, planes, prints, points and anchors, as far as they are
 * wanted. Positions are worked out in the place and pass through Space on their way out, so drift
 * and jumps reach the framework by changing that one transform. A blind camera stops the pose and
 * starts the search for its position again; planes, prints, points and anchors wait until 0.7 s of
 * sight have passed. Picture serves still pictures apart from this loop.
 */
using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation.Town;
using Lumavo.Simulation.View;
using Lumavo.Simulation.Visit;

namespace Lumavo.Simulation.Phone;

/// <summary>The camera side of the phone: what the AR framework learns from where the visitor stands and looks.</summary>
public sealed class SimulatedPhone : IArDevice, IDisposable
{
    private const float FrameEvery = 1 / 30f;
    private const float SecondsToFindItself = 0.7f;
    private const float HostingReach = 3;

    /// <summary>Bare ground has 80 to 120 within reach, once somebody has walked round on it.</summary>
    private const int PointsForGood = 65, PointsForSufficient = 30;

    /// <summary>Switches the depth of walls on in the material that draws the camera's picture.</summary>
    private static readonly string[] DepthKeywords = ["ENVIRONMENT_DEPTH"];

    private readonly Sight sight;
    private readonly SimulationSettings settings;
    private readonly Func<Pose> hold;
    private readonly PlaneFinder planes;
    private readonly PrintFinder prints;
    private readonly PointFinder points;
    private readonly PlaceCamera camera;
    private readonly PaperView paper;
    private readonly PlaceService service;
    private readonly RoomClassifier rooms;
    private readonly (int Property, Texture Texture)[] pictures, darkness, depths;

    private Pose device, anchoredIn;
    private Daylight light;
    private float sinceFrame, finding;
    private bool runs, wasLost;

    /// <param name="hold">How the device is held right now.</param>
    public SimulatedPhone(TownModel town, Sight sight, SimulationSettings settings, Func<Pose> hold)
    {
        (this.sight, this.settings, this.hold) = (sight, settings, hold);
        (planes, prints, points) = (new PlaneFinder(sight), new PrintFinder(town, sight), new PointFinder(sight));
        // The camera has to exist before the arrays below, which take their textures from it once.
        camera = new PlaceCamera(town);
        pictures = [(Shader.PropertyId("_MainTex"), camera.Picture)];
        darkness = [(Shader.PropertyId("_MainTex"), Darkness())];
        depths = [(Shader.PropertyId("_EnvironmentDepth"), camera.Metres)];
        paper = new PaperView(town, sight);
        service = new PlaceService(town, sight, settings, Space);
        rooms = new RoomClassifier(town, sight);
        light = Daylight.From(40, 0);
    }

    /// <summary>
    /// One object for the phone's whole life: the place service holds it too, so Begin resets it
    /// instead of replacing it.
    /// </summary>
    public SessionSpace Space { get; } = new();

    internal PlaceCamera Camera => camera;

    public bool IsSupported => true;
    public bool SeesDepth => true;
    public bool SeesPeople => false;
    public IArPlaceService PlaceService => service;

    private Lens Lens => Lens.Of(device, Screen.Size);

    private static bool MaySee => Permissions.StateOf(DevicePermission.Camera) == PermissionState.Granted;

    /// <summary>A link to the guide was touched elsewhere on the phone.</summary>
    public static void OpenLink(string address) => Links.TellOpened(address);

    /// <summary>
    /// sinceFrame starts full, so the first Notify already brings a picture.
    /// </summary>
    public void Begin()
    {
        (runs, device) = (true, hold());
        (sinceFrame, finding, wasLost) = (FrameEvery, 0, false);
        Space.Begin(device);
        camera.Open(forEyes: false);
        // Taken after Space.Begin, so that the first TellAnchors doesn't report the move from the
        // session before.
        anchoredIn = Space.InPlace;
        planes.Forget();
        prints.Forget();
        points.Forget();
    }

    public void End()
    {
        runs = false;
        camera.Rest();
    }

    /// <summary>Tells the framework what the phone sees from here: camera, planes, images, anchors.</summary>
    public void Notify(Daylight light, float delta)
    {
        (device, this.light) = (hold(), light);
        camera.Stand(Lens, light);
        // Device, light and the camera's stand are kept current even without a session.
        if (!runs) return;
        var wishes = ArDevice.Wishes;
        var isBlind = settings.Covered || settings.Hangs || !MaySee || !camera.IsReady;
        TellState(isBlind, delta);
        if (!isBlind)
        {
            // In a minute this adds up to 24 cm in x, 12 cm in z and 1.2 degrees. It comes before
            // TellPose so that the pose already carries it.
            if (settings.Drift) Space.Slip(new Vector3(0.004f, 0, 0.002f) * delta, 0.02f * delta);
            ArDevice.TellPose(Space.ToSession(device));
        }

        sinceFrame += delta;
        // The tolerance catches rounding: two steps of 1/60 s may add up to a hair less than 1/30,
        // and the picture would then wait for a third. Any surplus is dropped, so steps of 0.02 s
        // give a picture after 0.04 s, 25 a second.
        var hasFrame = sinceFrame >= FrameEvery - 1e-4f;
        var passed = sinceFrame;
        if (hasFrame) sinceFrame = 0;
        Show(wishes, hasFrame);
        // TellState has just updated finding, so this agrees with the state it told. The rooms
        // need no more than an open camera and go on while tracking is still being found.
        bool isLost = isBlind || finding < SecondsToFindItself;
        service.Step(isLost ? null : Lens, wishes.Earth, delta);
        rooms.Step(isBlind ? null : Lens, delta);
        if (isLost) return;

        // Planes get the delta of each call, as their finder keeps its own pace; prints get the
        // time since the last picture.
        if (wishes.Planes)
        {
            var (seen, gone) = planes.Look(Lens, Space, delta);
            ArDevice.TellPlanes(seen, gone);
        }
        if (wishes.Images && hasFrame && ArImages.Current?.Library is { } library) ArDevice.TellImages(prints.Look(Lens, Space, library, passed));
        if (wishes.Points && hasFrame) ArDevice.TellPoints(points.Look(Lens, Space));
        if (wishes.Anchors) TellAnchors();
    }

    public bool Estimate(Ray ray, out Pose surface)
    {
        var start = Space.ToPlace(ray.Origin);
        // Two points of the ray are moved and subtracted, so the direction turns with the space
        // but doesn't take on its shift.
        var way = Vector3.Normalize(Space.ToPlace(ray.At(1)) - start);
        surface = Pose.Identity;
        if (sight.Look(new Ray(start, way), 10) is not { } glimpse) return false;
        surface = Space.ToSession(new Pose(glimpse.At, Angles.Look(MathF.Abs(glimpse.Normal.Y) > 0.9f ? Vector3.UnitZ : Vector3.UnitY, glimpse.Normal)));
        return true;
    }

    public IArPicture? TakePicture() =>
        !runs || !MaySee || settings.Hangs ? null : new Picture(this, Lens, settings.Covered);

    /// <summary>
    /// Counts the 0.3 m cells that PointFinder has met within 3 m. 66 or more are good, 31 to 65
    /// sufficient.
    /// </summary>
    public ArMappingQuality QualityAt(Pose pose)
    {
        var around = Space.ToPlace(pose.Position);
        var known = points.CountNear(around, HostingReach);
        return known > PointsForGood ? ArMappingQuality.Good : known > PointsForSufficient ? ArMappingQuality.Sufficient : ArMappingQuality.Insufficient;
    }

    public void Dispose()
    {
        camera.Dispose();
        paper.Dispose();
        darkness[0].Texture.Destroy();
    }

    /// <summary>Anchors stay in the place while the session's space shifts.</summary>
    private void TellAnchors()
    {
        // Tells where the zero point of the last telling now lies in the session: identity if
        // nothing slipped, and -0.12 m in x after an unturned session slipped by 0.12 m. While
        // anchors aren't wanted, the shift adds up until they are.
        ArDevice.TellAnchors(Space.ToSession(anchoredIn));
        anchoredIn = Space.InPlace;
    }

    private void TellState(bool isBlind, float delta)
    {
        if (isBlind)
        {
            // A loss counts if tracking had begun, so the first search ends without a jump. The
            // flag outlasts further blind frames, when finding is already 0.
            wasLost |= finding >= SecondsToFindItself;
            finding = 0;
        }
        else
        {
            finding += delta;
        }
        var tracks = finding >= SecondsToFindItself;
        if (tracks && wasLost)
        {
            wasLost = false;
            if (settings.JumpsAfterLoss) Space.Slip(new Vector3(0.12f, 0.01f, -0.08f), 1.5f);
        }
        ArDevice.TellState(tracks ? ArRunState.Tracking : ArRunState.Initialising, tracks ? ArTrackingState.Tracking : ArTrackingState.Limited);
    }

    private void Show(ArWishes wishes, bool hasFrame)
    {
        if (!MaySee || settings.Hangs || !camera.IsReady)
        {
            // Without a camera the framework still gets frames, but they carry the time alone.
            camera.Rest();
            if (hasFrame) ArDevice.TellFrame(new ArFrame { Time = Clock.Time });
            return;
        }
        var lens = Lens;
        var seen = settings.Covered ? Covered(light) : light;
        if (settings.Covered) camera.Rest();
        else camera.Show(lens, seen, wishes.Depth);
        // The camera is shown at each call; telling the framework keeps to 30 a second at most.
        if (!hasFrame) return;
        ArDevice.TellFrame(new ArFrame
        {
            Time = Clock.Time,
            Textures = settings.Covered ? darkness : pictures,
            Display = Matrix4x4.Identity,
            Projection = lens.Projection(0.1f, 1000),
            Light = LightEstimate.Of(seen, wishes.Light, Space),
        });
        if (wishes.Depth) ArDevice.TellDepth(new ArDepthFrame { Textures = depths, KeywordsOn = DepthKeywords });
    }

    /// <summary>
    /// So little is left that LightEstimate falls to its least brightness, 0.02.
    /// </summary>
    private static Daylight Covered(Daylight light) => light with { Sun = Vector3.Zero, Sky = new(0.004f, 0.001f, 0.001f), Ground = new(0.004f, 0.001f, 0.001f) };

    /// <summary>Almost black: a finger lets a little red through.</summary>
    private static Texture Darkness()
    {
        var texture = new Texture(1, 1);
        texture.SetPixel(0, 0, new Colour(0.06f, 0.025f, 0.025f));
        texture.Apply();
        return texture;
    }

    /// <summary>One picture for the app's own eyes, made when it is read.</summary>
    private sealed class Picture(SimulatedPhone phone, Lens lens, bool isDark) : IArPicture
    {
        private const int LongSide = 1280;

        /// <summary>
        /// The longer side is fixed: an aspect of 0.5 gives 640 by 1280.
        /// </summary>
        public int Width { get; } = lens.Aspect >= 1 ? LongSide : (int)(LongSide * lens.Aspect);
        public int Height { get; } = lens.Aspect >= 1 ? (int)(LongSide / lens.Aspect) : LongSide;

        public async Task<byte[]> Read()
        {
            if (isDark) return new byte[Width * Height * 4];
            // Without a graphics device there is no texture to read back, so the paper view paints
            // the picture from the lens.
            if (Engine.Rendering.Drawing.Gpu == null) return phone.paper.Paint(lens, Width, Height);

            phone.camera.Read();
            var small = RenderTexture.Rent(Width, Height);
            Engine.Rendering.Drawing.FinishTargets();
            Graphics.Blit(phone.camera.Picture, small);
            var copy = await small.ReadLater();
            small.Release();
            // A failed readback gives zeros in the full size, so the caller still gets an array
            // that fits Width and Height.
            if (copy == null) return new byte[Width * Height * 4];
            var pixels = TopDown(copy.Bytes);
            copy.Destroy();
            return pixels;
        }

        /// <summary>
        /// Reverses the rows, so row 0 ends up at Height - 1. A row is Width * 4 bytes long, and
        /// the span must hold Height of them.
        /// </summary>
        private byte[] TopDown(ReadOnlySpan<byte> pixels)
        {
            var turned = new byte[pixels.Length];
            var row = Width * 4;
            for (var y = 0; y < Height; y++) pixels.Slice(y * row, row).CopyTo(turned.AsSpan((Height - 1 - y) * row));
            return turned;
        }
    }
}
