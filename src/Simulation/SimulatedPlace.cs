using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation.Hosting;
using Lumavo.Simulation.Panel;
using Lumavo.Simulation.Phone;
using Lumavo.Simulation.Places;
using Lumavo.Simulation.Town;
using Lumavo.Simulation.View;
using Lumavo.Simulation.Visit;

namespace Lumavo.Simulation;

/// <summary>A place to walk through with the phone in the hand. It lives beside the app and feeds the device.</summary>
public sealed class SimulatedPlace : ISurroundings, IDisposable
{
    /// <summary>Metres from which a board is read, and from which it is seen whole.</summary>
    private const float ReadingDistance = 1.1f, SeeingDistance = 1.6f;

    /// <summary>Metres from which phones know an anchor, and a house is seen whole.</summary>
    private const float AnchorDistance = 11;

    /// <summary>Metres within which a thing lies at one's feet, and from which it is seen down to its own.</summary>
    private const float Underfoot = 0.3f, WholeDistance = 2;

    /// <summary>Degrees. Who looks at the foot of what stands close by sees nothing but floor.</summary>
    private const float DeepestLook = 15;

    /// <summary>Quick enough for the impatient, slow enough to follow the way on the map.</summary>
    private const float HurryingPace = 9;

    /// <summary>How long a press of the key G waits for a goal, such as a scene that still loads.</summary>
    private const double WishSeconds = 3;

    private readonly IEnumerable<string> boardFiles;
    private readonly SimulationPanel panel;
    private readonly KeyCard keys;
    private readonly KeyHint hint = new();
    private readonly ScreenLight screen = new();
    private Stay stay;
    private (Stay, long Second, bool? Lamps) lightOf;
    private Daylight? light;
    private float delta;
    private double wishUntil;

    private SimulatedPlace(string folder, IEnumerable<string> boardFiles)
    {
        this.boardFiles = boardFiles;
        panel = new SimulationPanel(this);
        keys = new KeyCard(hasHost: () => HostApp is not null);
        stay = new Stay(FindSite(folder), Settings);
    }

    public SimulationSettings Settings { get; } = new();
    public PlaceData Data => stay.Data;
    public TownModel Town => stay.Town;
    public Visitor Visitor => stay.Visitor;
    public Errand Errand => stay.Errand;
    public SimulatedPhone Phone => stay.Phone;

    /// <summary>Where the visitor stands on earth, exactly.</summary>
    public (double Latitude, double Longitude) Position => Data.Frame.ToGeo(Visitor.At.X, Visitor.At.Y);

    /// <summary>The hour of the day as people in the place would say it: noon is when the sun stands highest.</summary>
    public float Hour => Settings.Hour ?? (float)((Clock.UtcNow.TimeOfDay.TotalHours + Data.Frame.Longitude / 15 + 24) % 24);

    public bool IsDark => Light().Night > 0.5f;

    /// <summary>Where the visitor wants to go next; the key G leads there.</summary>
    public Func<Goal?>? Goal { get; set; }

    /// <summary>What a newcomer has to know about the keys at this moment.</summary>
    public Func<Lesson?>? Lesson { get; set; }

    /// <summary>Another app on the device, which opens the guide; most editions have none.</summary>
    public HostApp? HostApp { get; set; }

    /// <summary>The visitor stands in another place.</summary>
    public event Action? Travelled;

    /// <summary>Opens the folder of a place and puts the program into it.</summary>
    /// <param name="boardFiles">Further files with boards, such as those of an edition.</param>
    /// <exception cref="PlaceException">The folder holds no place that could be shown.</exception>
    public static SimulatedPlace Open(string folder, params IEnumerable<string> boardFiles)
    {
        var place = new SimulatedPlace(folder, boardFiles);
        Host.Surroundings = place;
        ArDevice.Current = place.Phone;
        return place;
    }

    /// <summary>Travels to another place; a running AR session begins anew there.</summary>
    public async Task GoTo(string folder)
    {
        try
        {
            var site = Host.IsStepped ? FindSite(folder) : await Work.Run(() => FindSite(folder));
            if (!ReferenceEquals(Host.Surroundings, this)) return;
            var next = new Stay(site, Settings);
            stay.Dispose();
            stay = next;
            ArDevice.Current = Phone;
            Device.MapFile = Data.PlanFile;
            ArSession.Current?.Reset();
            Travelled.Raise();
        }
        catch (PlaceException problem)
        {
            Log.Warning(problem.Message);
        }
    }

    void ISurroundings.Move(float delta)
    {
        this.delta = delta;
        if (Keys.IsPressed(Key.F1)) keys.Toggle();
        if (Keys.IsPressed(Key.F2)) panel.Toggle();
        if (Keys.IsPressed(Key.F7)) ScreenReader.IsSystemReaderOn ^= true;
        panel.Step();
        keys.Step();
        HostApp?.Step();
        screen.Step();
        if (Keys.IsPressed(Key.G)) wishUntil = Clock.Time + WishSeconds;
        if (Clock.Time < wishUntil && Goal?.Invoke() is { } goal)
        {
            wishUntil = 0;
            Hurry(goal).Forget();
        }
        stay.Move(delta);
        hint.Step(Lesson?.Invoke(), Visitor);
    }

    void ISurroundings.Notify() => stay.Notify(Light(), delta);

    Pose ISurroundings.Eye
    {
        get => new(Visitor.Eye, Angles.ToRotation(Visitor.Pitch, Visitor.Yaw, 0));
        set
        {
            var degrees = Angles.From(value.Rotation);
            Visitor.Stand(new Vector2(value.Position.X, value.Position.Z), degrees.Y);
            Visitor.Turn(0, Angles.Difference(Visitor.Pitch, degrees.X));
        }
    }

    /// <summary>Walks to a position on earth as near as feet can come; where a board stands, in front of it.</summary>
    public Task<bool> WalkTo(double latitude, double longitude, float stopAt = 0)
    {
        var at = Data.Frame.ToPlaceVector(latitude, longitude);
        return BoardNear(at) is { } board && stopAt <= 0 ? WalkTo(board.Id) : Errand.WalkTo(at, stopAt);
    }

    /// <summary>The ground below a position on earth; where a board stands, the spot before it, from which it is seen.</summary>
    public Goal GoalAt(double latitude, double longitude)
    {
        var at = Data.Frame.ToPlaceVector(latitude, longitude);
        return BoardNear(at) is { } board ? new(InFrontOf(board, SeeingDistance), Town.PrintOf(board).Centre) : new(at);
    }

    /// <summary>
    /// The ground below a spot in the world of the app, such as placed content, and a thing to look at from there. What stands
    /// on that very spot is looked at from before it, but no further off than it shows itself.
    /// </summary>
    public Goal GoalAt(Vector3 inWorld, Vector3? sight, float seenFrom)
    {
        var at = ToPlace(inWorld).Flat();
        if (sight is not { } thing) return new(at);
        var seen = ToPlace(thing);
        if ((seen.Flat() - at).Length() > Underfoot) return new(at, seen);
        var (sin, cos) = MathF.SinCos(Visitor.Yaw * MathF.PI / 180);
        var back = Visitor.At - at;
        if (back.Length() < Underfoot) back = -new Vector2(sin, cos);
        return new(at + Vector2.Normalize(back) * Math.Min(WholeDistance, seenFrom * 0.9f), seen);
    }

    /// <summary>A spot from which one sees what stands at an anchor that came with the place.</summary>
    public Goal? GoalBefore(string anchor)
    {
        if (Data.Anchors.FirstOrDefault(shipped => shipped.Id == anchor) is not { } found) return null;
        var (sin, cos) = MathF.SinCos(found.Heading * MathF.PI / 180);
        return new(found.At - new Vector2(sin, cos) * AnchorDistance, Find(anchor));
    }

    private Site FindSite(string folder) => Site.Of(PlaceFile.Load(folder, Log.Warning, boardFiles));

    private async Task Hurry(Goal goal)
    {
        if (await Errand.WalkTo(goal.At, 0, HurryingPace) && goal.Sight is { } sight) await Errand.LookAt(sight, DeepestLook);
    }

    /// <summary>Walks in front of a board and turns to it, or walks to whatever else in the place bears this name.</summary>
    public async Task<bool> WalkTo(string name, float stopAt = 0)
    {
        if (Board(name) is not { } board) return Find(name) is { } at && await Errand.WalkTo(at.Flat(), stopAt);
        if (stopAt > 0) return await Errand.WalkTo(board.At, stopAt);
        return await Errand.WalkTo(InFrontOf(board, ReadingDistance)) && await Errand.LookAt(Town.PrintOf(board).Centre);
    }

    /// <summary>Turns to something that bears this name: a board, a building, a square, a street.</summary>
    public Task<bool> LookAt(string name) => Find(name) is { } at ? Errand.LookAt(at) : Task.FromResult(false);

    public Task<bool> LookAt(double latitude, double longitude)
    {
        var at = Data.Frame.ToPlaceVector(latitude, longitude);
        return Errand.LookAt(at.Up(Town.Terrain.Height(at) + Visitor.EyeHeight));
    }

    /// <summary>Turns to a spot in the world of the app, such as placed content.</summary>
    public Task<bool> LookAt(Vector3 inWorld) => Errand.LookAt(ToPlace(inWorld));

    /// <summary>Where something in the world of the app, such as placed content, stands in this place.</summary>
    public Pose ToPlace(Pose inWorld) => Phone.Space.ToPlace(ArOrigin.Current?.ToSession(inWorld) ?? inWorld);

    private Vector3 ToPlace(Vector3 inWorld) => ToPlace(new Pose(inWorld, Quaternion.Identity)).Position;

    /// <summary>The middle of a board's print or of another named thing; null when nothing bears the name.</summary>
    public Vector3? Find(string name)
    {
        if (Board(name) is { } board) return Town.PrintOf(board).Centre;
        if (Data.Spawns.FirstOrDefault(s => Same(s.Name, name)) is { } spawn) return spawn.At.Up(Town.Terrain.Height(spawn.At) + Visitor.EyeHeight);
        if (Data.Anchors.FirstOrDefault(a => Same(a.Id, name)) is { } anchor) return anchor.At.Up(Town.Terrain.Height(anchor.At) + anchor.Height + Visitor.EyeHeight);
        if (Data.Plan.Features.FirstOrDefault(f => Same(f.Name, name)) is not { } feature) return null;
        var middle = feature.Shape.InteriorPoint;
        var at = new Vector2((float)middle.X, (float)middle.Y);
        return at.Up(Town.Terrain.Height(at) + (feature.Kind == PlanKind.Building ? feature.Height * 0.6f : 1));
    }

    public void Dispose()
    {
        if (ReferenceEquals(Host.Surroundings, this)) Host.Surroundings = null;
        if (ArDevice.Current == Phone) ArDevice.Current = null;
        HostApp?.Dispose();
        stay.Dispose();
    }

    /// <summary>In a house another one may hang behind the wall.</summary>
    private Board? BoardNear(Vector2 at) => Data.Boards.Where(board => (board.At - at).Length() < 3).MinBy(board => (board.At - at).Length());

    private static Vector2 InFrontOf(Board board, float distance)
    {
        var (sin, cos) = MathF.SinCos(board.Faces * MathF.PI / 180);
        return board.At + new Vector2(sin, cos) * distance;
    }

    private Board? Board(string name) => Data.Boards.FirstOrDefault(b => Same(b.Id, name) || Same(b.Title, name) || Same(b.Marker, name));

    private static bool Same(string? a, string b) => string.Equals(a, b, StringComparison.OrdinalIgnoreCase);

    /// <summary>Made anew every second at most; the sun is slow.</summary>
    private Daylight Light()
    {
        var frame = Data.Frame;
        var now = Settings.MomentAt(frame.Longitude) ?? Clock.UtcNow;
        var moment = (stay, now.Ticks / TimeSpan.TicksPerSecond, Settings.Lamps);
        if (light != null && moment == lightOf) return light;
        lightOf = moment;
        light = Daylight.At(now, frame.Latitude, frame.Longitude, (float)frame.North);
        if (Data.Reception.Indoor) light = light.Indoors();
        return light = Settings.Lamps is { } on ? light with { Lamps = on ? 1 : 0 } : light;
    }
}

/// <summary>Where to go, and what to look at from there; both in the place.</summary>
public readonly record struct Goal(Vector2 At, Vector3? Sight = null);
