using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation.Phone;
using Lumavo.Simulation.Places;
using Lumavo.Simulation.Town;
using Lumavo.Simulation.View;
using Lumavo.Simulation.Visit;

namespace Lumavo.Simulation;

/// <summary>A place to walk through with the phone in the hand. It lives beside the app and feeds the device.</summary>
public sealed class SimulatedPlace : ISurroundings, IDisposable
{
    private readonly HandsOn hands;
    private readonly DeviceSenses senses;
    private readonly EyeView eyes;
    private float delta;

    private SimulatedPlace(PlaceData data)
    {
        Data = data;
        Town = new TownModel(data);
        var footing = new Footing(Town);
        var sight = new Sight(Town);
        Visitor = new Visitor(footing, Town.Terrain);
        Errand = new Errand(Visitor, new Ways(Town, footing));
        Phone = new SimulatedPhone(Town, sight, Settings, () => Device);
        senses = new DeviceSenses(data, Settings);
        eyes = new EyeView(Town, Phone.Camera);
        hands = new HandsOn(Visitor, Errand, Settings, sight, eyes);
        var start = data.Spawns.FirstOrDefault() ?? new Spawn("", Vector2.Zero, 0);
        Visitor.Stand(start.At, start.Heading);
    }

    public PlaceData Data { get; }
    public TownModel Town { get; }
    public Visitor Visitor { get; }
    public Errand Errand { get; }
    public SimulatedPhone Phone { get; }
    public SimulationSettings Settings { get; } = new();

    /// <summary>Opens the folder of a place and puts the program into it.</summary>
    /// <param name="boardFiles">Further files with boards, such as those of an edition.</param>
    /// <exception cref="PlaceException">The folder holds no place that could be shown.</exception>
    public static SimulatedPlace Open(string folder, params IEnumerable<string> boardFiles)
    {
        var place = new SimulatedPlace(PlaceFile.Load(folder, Log.Warning, boardFiles));
        Host.Surroundings = place;
        ArDevice.Current = place.Phone;
        return place;
    }

    void ISurroundings.Move(float delta)
    {
        this.delta = delta;
        hands.Step(delta);
        if (Errand.IsBusy) Errand.Step(delta);
        else Visitor.Go(hands.Wish, delta);
    }

    void ISurroundings.Notify()
    {
        var light = Light();
        senses.Tell(Visitor, Device, delta);
        Phone.Notify(light, delta);
        eyes.Show(Visitor, light, Settings.Hangs);
    }

    /// <summary>Walks to a position on earth as near as feet can come; where a board stands, in front of it.</summary>
    public Task<bool> WalkTo(double latitude, double longitude, float stopAt = 0)
    {
        var at = Data.Frame.ToPlaceVector(latitude, longitude);
        var board = Data.Boards.FirstOrDefault(b => (b.At - at).Length() < 3);
        return board != null && stopAt <= 0 ? WalkTo(board.Id) : Errand.WalkTo(at, stopAt);
    }

    /// <summary>Walks in front of a board, or to whatever else in the place bears this name.</summary>
    public Task<bool> WalkTo(string name, float stopAt = 0)
    {
        if (Board(name) is not { } board) return Find(name) is { } at ? Errand.WalkTo(at.Flat(), stopAt) : Task.FromResult(false);
        var (sin, cos) = MathF.SinCos(board.Faces * MathF.PI / 180);
        return stopAt > 0 ? Errand.WalkTo(board.At, stopAt) : Errand.WalkTo(board.At + new Vector2(sin, cos) * 1.1f);
    }

    /// <summary>Turns to something that bears this name: a board, a building, a square, a street.</summary>
    public Task<bool> LookAt(string name) => Find(name) is { } at ? Errand.LookAt(at) : Task.FromResult(false);

    /// <summary>Turns to a spot in the world of the app, such as placed content.</summary>
    public Task<bool> LookAt(Vector3 inWorld)
    {
        var inSession = ArOrigin.Current?.ToSession(new Pose(inWorld, Quaternion.Identity)).Position ?? inWorld;
        return Errand.LookAt(Phone.Space.ToPlace(inSession));
    }

    public Task<bool> LookAt(double latitude, double longitude)
    {
        var at = Data.Frame.ToPlaceVector(latitude, longitude);
        return Errand.LookAt(at.Up(Town.Terrain.Height(at) + Visitor.EyeHeight));
    }

    /// <summary>Where the visitor stands on earth, exactly.</summary>
    public (double Latitude, double Longitude) Position => Data.Frame.ToGeo(Visitor.At.X, Visitor.At.Y);

    /// <summary>The middle of a board's print or of another named thing; null when nothing bears the name.</summary>
    public Vector3? Find(string name)
    {
        if (Board(name) is { } board) return BoardStand.PrintOf(board, board.At.Up(Town.Terrain.Height(board.At))).Centre;
        if (Data.Spawns.FirstOrDefault(s => Same(s.Name, name)) is { } spawn) return spawn.At.Up(Town.Terrain.Height(spawn.At) + Visitor.EyeHeight);
        if (Data.Plan.Features.FirstOrDefault(f => Same(f.Name, name)) is not { } feature) return null;
        var middle = feature.Shape.InteriorPoint;
        var at = new Vector2((float)middle.X, (float)middle.Y);
        return at.Up(Town.Terrain.Height(at) + (feature.Kind == PlanKind.Building ? feature.Height * 0.6f : 1));
    }

    public void Dispose()
    {
        if (ReferenceEquals(Host.Surroundings, this)) Host.Surroundings = null;
        if (ArDevice.Current == Phone) ArDevice.Current = null;
        hands.Dispose();
        eyes.Dispose();
        Phone.Dispose();
    }

    private Board? Board(string name) => Data.Boards.FirstOrDefault(b => Same(b.Id, name) || Same(b.Title, name) || Same(b.Marker, name));

    private static bool Same(string? a, string b) => string.Equals(a, b, StringComparison.OrdinalIgnoreCase);

    private Pose Device => Settings.Hangs ? HangingDevice() : Visitor.Device;

    /// <summary>At the end of a hanging arm, its camera towards the ground.</summary>
    private Pose HangingDevice()
    {
        var held = Visitor.Device;
        var side = Angles.ToRotation(0, Visitor.Yaw, 0);
        return new Pose(held.Position + Vector3.Transform(new Vector3(0.28f, -0.62f, 0), side), side * Angles.ToRotation(108, 0, 0));
    }

    private Daylight Light()
    {
        var frame = Data.Frame;
        var now = Clock.UtcNow;
        if (Settings.Hour is { } hour)
        {
            // The hour is meant as people in the place would say it: noon is when the sun stands highest.
            now = now.Date.AddHours(hour - frame.Longitude / 15);
        }
        return Daylight.At(now, frame.Latitude, frame.Longitude, (float)frame.North);
    }
}
