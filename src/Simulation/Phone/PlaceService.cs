using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation.Places;
using Lumavo.Simulation.Town;
using Lumavo.Simulation.Visit;

namespace Lumavo.Simulation.Phone;

/// <summary>How the services beyond the phone behave.</summary>
public enum ServiceManner { Works, Refuses, Silent }

/// <summary>
/// Keeps and finds anchors, and finds the phone's place on earth by the houses that its camera sees. All of it is earned:
/// it takes time, and somebody has to look.
/// </summary>
internal sealed class PlaceService(TownModel town, Sight sight, SimulationSettings settings, SessionSpace space) : IArPlaceService
{
    private const float SecondsToKeep = 3, SecondsToRecognise = 1.5f, SecondsToMeasure = 0.6f, FarthestAnchor = 15, FarthestHouse = 80;

    /// <summary>What satellites alone tell, and what is left after 10 s of looking at houses, in metres and degrees.</summary>
    private const float FirstError = 8, LeastError = 0.6f, LeastIndoors = 3, FirstTurn = 25, LeastTurn = 1.5f, SecondsToKnow = 10;

    /// <summary>Everything lies astray by these shares of the accuracy, the same way each time.</summary>
    private static readonly Vector3 Astray = new(0.55f, 0, -0.35f);
    private const float TurnedAstray = -0.6f;

    private readonly KeptAnchors anchors = new(town, settings);
    private readonly List<Errand> errands = [];
    private Lens lens;
    private float known;

    /// <summary>Somebody waits until so many seconds have passed in which it could go on.</summary>
    private sealed record Errand(Func<bool> GoesOn, Action Answer, CancellationToken Token)
    {
        public float Left { get; set; }
    }

    public ArEarthReading Earth => settings.Services switch
    {
        ServiceManner.Refuses => new(ArEarthState.NotAuthorised, default),
        ServiceManner.Silent => new(ArEarthState.NotReady, default),
        _ => new(ArEarthState.Enabled, CameraOnEarth()),
    };

    private GeoFrame Frame => town.Place.Frame;

    /// <summary>Metres by which the phone may be wrong at this moment.</summary>
    private float Error => Sharpened(FirstError, Math.Max(settings.BestAccuracy ?? 0, town.Place.Reception.Indoor ? LeastIndoors : LeastError));

    private float Turn => Sharpened(FirstTurn, LeastTurn);

    /// <summary>Once a frame, with what the camera sees; a camera that sees nothing loses its place on earth.</summary>
    public void Step(Lens? seen, bool measuresEarth, float delta)
    {
        if (seen is null) known = 0;
        if (seen is not { } view || settings.Services == ServiceManner.Silent) return;
        lens = view;
        if (measuresEarth && SeesHouses()) known = Math.Min(1, known + delta / SecondsToKnow);
        foreach (var errand in errands.ToArray())
            if (errand.GoesOn() && (errand.Left -= delta) <= 0 && errands.Remove(errand)) errand.Answer();
        errands.RemoveAll(errand => errand.Token.IsCancellationRequested);
    }

    public Task<ArKeptSpot> Keep(Pose spot, int days, CancellationToken token)
    {
        var inPlace = space.ToPlace(spot);
        return After(SecondsToKeep, () => true, () => anchors.Keep(inPlace, days) is { } id
            ? new ArKeptSpot(ArKeptState.Success, id, space.ToSession(inPlace))
            : new ArKeptSpot(ArKeptState.Failed), new ArKeptSpot(ArKeptState.NotAuthorised), token);
    }

    public Task<ArKeptSpot> Find(string id, CancellationToken token)
    {
        return anchors.Find(id) is { } spot
            ? After(SecondsToRecognise, () => SeesAnchor(spot.Position), () => new(ArKeptState.Success, id, space.ToSession(spot)), new ArKeptSpot(ArKeptState.NotAuthorised, id), token)
            : After(SecondsToRecognise, () => true, () => new(ArKeptState.NotFound, id), new ArKeptSpot(ArKeptState.NotAuthorised, id), token);
    }

    public Task<Pose?> FindOnEarth(double latitude, double longitude, float height, Quaternion rotation, CancellationToken token)
    {
        if (Math.Abs(latitude) <= 90 && Math.Abs(longitude) <= 180)
            return After<Pose?>(SecondsToMeasure, () => true, () => space.ToSession(Placed(latitude, longitude, height, rotation)), null, token);
        Log.Warning($"There is no place on earth at {latitude}, {longitude}.");
        return Task.FromResult<Pose?>(null);
    }

    private Task<T> After<T>(float seconds, Func<bool> goesOn, Func<T> answer, T refusal, CancellationToken token)
    {
        var asked = new TaskCompletionSource<T>();
        errands.Add(new(() => settings.Services == ServiceManner.Refuses || goesOn(),
            () => asked.SetResult(settings.Services == ServiceManner.Refuses ? refusal : answer()), token) { Left = seconds });
        return asked.Task;
    }

    private float Sharpened(float first, float last) => last >= first ? last : first * MathF.Pow(last / first, known);

    private bool SeesAnchor(Vector3 spot) => (spot - lens.Device.Position).Length() < FarthestAnchor && lens.Sees(spot, margin: -0.2f);

    private bool SeesHouses()
    {
        var walls = 0;
        for (var x = 0.1f; x < 1; x += 0.2f)
            if (sight.Look(lens.Through(x, 0.55f), FarthestHouse) is { IsWall: true }) walls++;
        return walls >= 2;
    }

    private ArEarthPose CameraOnEarth()
    {
        var at = lens.Device.Position + Astray * Error;
        var (latitude, longitude) = Frame.ToGeo(at.X, at.Z);
        var rotation = Bearing((float)Frame.North + TurnedAstray * Turn) * lens.Device.Rotation;
        var ahead = Vector3.Transform(Vector3.UnitZ, rotation);
        var heading = (MathF.Atan2(ahead.X, ahead.Z) * 180 / MathF.PI + 360) % 360;
        return new(latitude, longitude, Frame.Altitude + at.Y, heading, rotation)
        {
            HorizontalAccuracy = Error, VerticalAccuracy = Error * 1.5f, HeadingAccuracy = Turn, YawAccuracy = Turn,
        };
    }

    /// <summary>Where the phone takes a position to be: as far off as it errs about itself.</summary>
    private Pose Placed(double latitude, double longitude, float height, Quaternion rotation)
    {
        var ground = Frame.ToPlaceVector(latitude, longitude);
        var wrong = Bearing(-TurnedAstray * Turn);
        var way = ground.Up(town.Terrain.Height(ground) + height) - lens.Device.Position;
        return new Pose(lens.Device.Position + Vector3.Transform(way, wrong) - Astray * Error, wrong * Bearing(-(float)Frame.North) * rotation);
    }

    private static Quaternion Bearing(float degrees) => Angles.ToRotation(0, degrees, 0);
}
