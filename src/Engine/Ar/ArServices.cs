using System.Numerics;

namespace Lumavo.Engine;

/// <summary>
/// Switches on what knows the place beyond one session: anchors that are kept for later visits, and where on earth the
/// device is. Without an enabled one nobody answers.
/// </summary>
public sealed class ArServices : Component
{
    static ArServices() => Host.OnReset(() => Current = null);

    public static ArServices? Current { get; private set; }

    internal static IArPlaceService? Answering => Current is null || ArSession.Current is null ? null : ArDevice.Current?.PlaceService;

    protected override void OnEnabled() => Current = this;

    protected override void OnDisabled()
    {
        if (Current == this) Current = null;
    }
}

/// <summary>What the device's services answer. Poses are those of the session; answers come in step 2 of a frame.</summary>
public interface IArPlaceService
{
    /// <summary>Where on earth the device is, as far as it has found out.</summary>
    ArEarthReading Earth { get; }

    /// <summary>Keeps a spot for so many days; the answer has its id.</summary>
    Task<ArKeptSpot> Keep(Pose spot, int days, CancellationToken token);

    /// <summary>Looks for a kept spot until it is found.</summary>
    Task<ArKeptSpot> Find(string id, CancellationToken token);

    /// <summary>A pose above the ground at a position on earth; none when there is no such place.</summary>
    Task<Pose?> FindOnEarth(double latitude, double longitude, float height, Quaternion rotation, CancellationToken token);
}

/// <summary>An answer about a spot that is kept for later visits.</summary>
public readonly record struct ArKeptSpot(ArKeptState State, string Id = "", Pose Pose = default);

/// <summary>How far the keeping or finding of an anchor has come; whatever follows success is a failure.</summary>
public enum ArKeptState { None, InProgress, Success, NotAuthorised, NotFound, Failed }
