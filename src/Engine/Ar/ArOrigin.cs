namespace Lumavo.Engine;

/// <summary>
/// Where the session's own space lies in the world of the app: a spot in the world is this node's pose times
/// the spot in the session. Planes, images and the camera hang below it.
/// </summary>
public sealed class ArOrigin : Component
{
    static ArOrigin() => Host.OnReset(() => Current = null);

    public static ArOrigin? Current { get; private set; }

    /// <summary>From the session's space into the world.</summary>
    public Pose ToWorld(Pose inSession) => inSession.Within(Node.WorldPose);

    /// <summary>From the world into the session's space.</summary>
    public Pose ToSession(Pose inWorld) => inWorld.Within(Node.WorldPose.Inverse());

    protected override void OnEnabled() => Current = this;

    protected override void OnDisabled()
    {
        if (Current == this) Current = null;
    }
}
