using System.Numerics;

namespace Lumavo.Engine;

public enum ArEarthSupport { Unsupported, Undetermined, Supported }

/// <summary>Whether the service answers; what follows <see cref="Enabled"/> are reasons why not.</summary>
public enum ArEarthState { Enabled, SwitchedOff, NotReady, NotAuthorised, InternalError }

/// <summary>Where the camera is on earth. Accuracies are in metres and degrees; the rotation is east, up, north.</summary>
public readonly record struct ArEarthPose(double Latitude, double Longitude, double Altitude, double Heading, Quaternion Rotation)
{
    public double HorizontalAccuracy { get; init; }
    public double VerticalAccuracy { get; init; }
    public double HeadingAccuracy { get; init; }
    public double YawAccuracy { get; init; }
}

public readonly record struct ArEarthReading(ArEarthState State, ArEarthPose Camera);

/// <summary>Finds the place on earth by satellites and by what the camera sees.</summary>
public sealed class ArEarth : Component
{
    static ArEarth() => Host.OnReset(() => Current = null);

    public static ArEarth? Current { get; private set; }

    public ArEarthSupport Support => ArDevice.Current switch
    {
        null => ArEarthSupport.Undetermined,
        { PlaceService: null } => ArEarthSupport.Unsupported,
        _ => ArEarthSupport.Supported,
    };

    /// <summary>Nothing is measured before it is switched on.</summary>
    public bool IsOn { get; set; }

    public ArEarthState State => Reading.State;

    public ArEarthPose CameraPose => Reading.Camera;

    private ArEarthReading Reading => IsOn && ArServices.Answering is { } service ? service.Earth : new(ArEarthState.SwitchedOff, default);

    /// <summary>Asks for an anchor so high above the ground at a position on earth.</summary>
    public ArTerrainRequest AnchorOnTerrain(double latitude, double longitude, float height, Quaternion rotation)
    {
        var request = new ArTerrainRequest();
        MainThread.Run(() => request.Follow(State == ArEarthState.Enabled
            ? ArServices.Answering!.FindOnEarth(latitude, longitude, height, rotation, request.Token)
            : Task.FromResult<Pose?>(null)));
        return request;
    }

    protected override void OnEnabled() => Current = this;

    protected override void OnDisabled()
    {
        if (Current == this) Current = null;
    }
}

public enum ArRequestState { Pending, Cancelled, Done }

/// <summary>An anchor on the ground that the service is looking for.</summary>
public sealed class ArTerrainRequest
{
    private readonly CancellationTokenSource end = new();

    public ArRequestState State { get; private set; }

    /// <summary>None while it is pending, and when it could not be found.</summary>
    public ArAnchor? Anchor { get; private set; }

    internal CancellationToken Token => end.Token;

    public void Cancel()
    {
        if (State != ArRequestState.Pending) return;
        State = ArRequestState.Cancelled;
        end.Cancel();
    }

    internal async Task Follow(Task<Pose?> asked)
    {
        var found = await asked;
        if (State != ArRequestState.Pending) return;
        if (found is { } spot && ArAnchors.Current is { } anchors) Anchor = anchors.Create(ArOrigin.Current?.ToWorld(spot) ?? spot);
        State = ArRequestState.Done;
    }
}
