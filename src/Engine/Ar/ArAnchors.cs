using System.Numerics;

namespace Lumavo.Engine;

/// <summary>How well the surroundings of a spot are known.</summary>
public enum ArMappingQuality { Insufficient, Sufficient, Good }

/// <summary>Keeps nodes where they are in the real place, also when the session's space shifts.</summary>
public sealed class ArAnchors : Component, IArManager
{
    private readonly List<ArAnchor> anchors = [];

    static ArAnchors() => Engine.Host.OnReset(() => Current = null);

    public static ArAnchors? Current { get; private set; }

    public IReadOnlyList<ArAnchor> Anchors => anchors;

    /// <summary>Fixes a new node on a plane.</summary>
    public ArAnchor Attach(ArPlane plane, Pose pose)
    {
        var anchor = Create(pose);
        anchor.Plane = plane;
        return anchor;
    }

    /// <summary>Fixes a new node anywhere.</summary>
    public ArAnchor Create(Pose pose)
    {
        var node = Home.Child("Anchor");
        node.Position = pose.Position;
        node.Rotation = pose.Rotation;
        return node.Add(new ArAnchor());
    }

    /// <summary>Keeps an anchor for later visits; none while <see cref="ArServices"/> are off.</summary>
    public ArKeptAnchor? Host(ArAnchor anchor, int days) => ArServices.Answering is { } service && anchor.Exists()
        ? ArKeptAnchor.Await(Home, "", token => service.Keep(ArOrigin.Current?.ToSession(anchor.Node.WorldPose) ?? anchor.Node.WorldPose, days, token))
        : null;

    /// <summary>Looks for an anchor that was kept before; none while <see cref="ArServices"/> are off.</summary>
    public ArKeptAnchor? Resolve(string id) => ArServices.Answering is { } service
        ? ArKeptAnchor.Await(Home, id, token => service.Find(id, token))
        : null;

    public ArMappingQuality QualityAt(Pose pose) =>
        ArDevice.Current?.QualityAt(ArOrigin.Current?.ToSession(pose) ?? pose) ?? ArMappingQuality.Insufficient;

    private Node Home => ArOrigin.Current?.Node ?? Node;

    void IArManager.Forget()
    {
        foreach (var anchor in anchors.ToArray()) anchor.Destroy();
    }

    internal void Add(ArAnchor anchor) => anchors.Add(anchor);

    internal void Remove(ArAnchor anchor) => anchors.Remove(anchor);

    internal void Correct(Pose shift)
    {
        foreach (var anchor in anchors) anchor.Correct(shift);
    }

    protected override void OnEnabled() => Current = this;

    protected override void OnDisabled()
    {
        if (Current == this) Current = null;
    }
}

/// <summary>Fixes its node in the real place.</summary>
public sealed class ArAnchor : Component
{
    /// <summary>Callers wait until an anchor has a rotation of its own, so it must never look like a fresh one.</summary>
    private const float LeastTurn = 0.25f;

    private ArAnchors? home;

    /// <summary>The plane it was put on, if any.</summary>
    public ArPlane? Plane { get; internal set; }

    /// <summary>None while the session has not confirmed it.</summary>
    public ArTrackingState TrackingState { get; private set; }

    internal void Correct(Pose shift)
    {
        var origin = ArOrigin.Current;
        var pose = (origin?.ToSession(Node.WorldPose) ?? Node.WorldPose).Within(shift);
        if (origin != null) pose = origin.ToWorld(pose);
        Node.Position = pose.Position;
        Node.Rotation = Angles.Between(pose.Rotation, Quaternion.Identity) < LeastTurn ? Angles.ToRotation(0, LeastTurn, 0) : pose.Rotation;
        TrackingState = ArTrackingState.Tracking;
    }

    protected override void OnEnabled()
    {
        home = ArAnchors.Current;
        home?.Add(this);
    }

    protected override void OnDisabled() => home?.Remove(this);
}
