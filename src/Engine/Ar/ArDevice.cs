using System.Numerics;

namespace Lumavo.Engine;

/// <summary>What lies below the framework: the phone's camera and its sense of place. Poses are those of the session.</summary>
public interface IArDevice
{
    bool IsSupported { get; }
    bool SeesDepth { get; }
    bool SeesPeople { get; }

    /// <summary>A new session begins: its zero point is where the device stands, facing the way it faces.</summary>
    void Begin();

    void End();

    /// <summary>A surface that no plane covers yet, as far as the device can guess it.</summary>
    bool Estimate(Ray ray, out Pose surface);

    /// <summary>The camera's latest picture; none before the first one and without permission.</summary>
    IArPicture? TakePicture();

    ArMappingQuality QualityAt(Pose pose);

    /// <summary>What knows the place beyond this session; none where the device has no such services.</summary>
    IArPlaceService? PlaceService => null;
}

/// <summary>A picture of the camera that can be converted more than once.</summary>
public interface IArPicture
{
    int Width { get; }
    int Height { get; }

    /// <summary>Pixels as RGBA, rows from the top down as the camera delivers them.</summary>
    Task<byte[]> Read();
}

/// <summary>
/// The way from the device to the framework. The device calls these once a frame in the order camera, planes,
/// images, anchors.
/// </summary>
public static class ArDevice
{
    static ArDevice() => Host.OnReset(() => Current = null);

    public static IArDevice? Current { get; set; }

    /// <summary>What the app's managers want at the moment.</summary>
    public static ArWishes Wishes => ArWishes.Now();

    public static void TellState(ArRunState run, ArTrackingState tracking)
    {
        if (ArSession.Current is not { } session) return;
        session.TrackingState = tracking;
        session.RunState = run;
    }

    public static void TellPose(Pose device) => ArCamera.Current?.Place(device);

    public static void TellFrame(ArFrame frame) => ArCamera.Current?.Tell(frame);

    public static void TellDepth(ArDepthFrame frame) => ArOcclusion.Current?.Tell(frame);

    public static void TellPlanes(IReadOnlyList<ArPlaneReading> seen, IReadOnlyList<int> gone) => ArPlanes.Current?.Take(seen, gone);

    public static void TellImages(IReadOnlyList<ArImageReading> seen) => ArImages.Current?.Take(seen);

    public static void TellPoints(IReadOnlyList<Vector3> fresh) => ArPoints.Current?.Take(fresh);

    /// <summary>What stayed in the place has moved by this much within the session.</summary>
    public static void TellAnchors(Pose shift) => ArAnchors.Current?.Correct(shift);
}

/// <summary>What a device should look for; whatever nobody wants costs nothing.</summary>
public readonly record struct ArWishes(bool Session, bool Planes, bool Images, bool Points, bool Anchors, bool Earth, ArLights Light, bool Depth, bool People)
{
    internal static ArWishes Now() => new(
        ArSession.Current is not null,
        ArPlanes.Current is not null,
        ArImages.Current is not null,
        // The services go by them, too.
        ArPoints.Current is not null || ArServices.Current is not null,
        ArAnchors.Current is not null,
        ArEarth.Current is { IsOn: true } && ArServices.Current is not null,
        ArCamera.Current?.RequestedLight ?? ArLights.None,
        ArOcclusion.Current is { EnvironmentDepth: not ArDepthMode.Disabled },
        ArOcclusion.Current is { People: not ArDepthMode.Disabled });
}

/// <param name="Boundary">Corners on the plane, in its own x and z, clockwise as seen from its front.</param>
/// <param name="MergedInto">The larger plane that has swallowed this one.</param>
public readonly record struct ArPlaneReading(int Id, Pose Pose, ArPlaneAlignment Alignment, Vector2[] Boundary, ArTrackingState Tracking, int? MergedInto = null);

/// <param name="Name">The picture's name in the reference library.</param>
public readonly record struct ArImageReading(string Name, Pose Pose, ArTrackingState Tracking);
