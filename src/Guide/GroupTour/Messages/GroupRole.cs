namespace Lumavo.Network;

/// <summary>This device's part in a group: the host of a lobby steers, the others follow it and nobody else; a guide leads guests.</summary>
internal static class GroupRole
{
    private static NetworkManagerBase? Group => Global.Instance.networkManager.OrNull() is { isInitialized: true } group ? group : null;

    /// <summary>A shared tour: a few devices that found each other in a lobby.</summary>
    public static bool IsInLobby => Group is not null;

    /// <summary>A guided tour: devices that follow a guide's commands, this one among them.</summary>
    public static bool IsInGuidedGroup => MultipeerManager.IsGuideSyncOn && MultipeerManager.Instance?.GetConnectedPeerCount() > 0;

    public static bool IsHost => Group is { } group && group.GetHostImmediate() == group.GetLocalUserId();

    public static bool IsFollower => Group is { } group && group.GetHostImmediate() != "" && !IsHost;

    /// <summary>A guide chooses what this device shows, and when it is over.</summary>
    public static bool IsLed => Global.isInstantiated && Global.Instance.relayTransport is { IsLed: true };

    /// <summary>Guests follow this device: a guide's, and one whose guide has turned to editing.</summary>
    public static bool Leads => UserManager.CurrentPersona is Guide || Global.isInstantiated && Global.Instance.relayTransport is { IsLeading: true };

    /// <summary>Whoever walks by themselves, or leads the others.</summary>
    public static bool MaySteer => !IsFollower && !IsLed;

    public static bool Follows(ReceivedData message) => IsFollower && message.fromUserId == Group!.GetHostImmediate();

    /// <summary>The host of the lobby, or the guide, has the say about how things stand.</summary>
    public static bool ObeysState(ReceivedData message) => Follows(message) || IsLed && message.fromUserId == Global.Instance.relayTransport!.GuideId;

    /// <summary>Word that somebody else is host now may overtake the last message of the one before.</summary>
    public static bool FollowsOrDid(ReceivedData message) => Follows(message) || Group?.WasHostLately(message.fromUserId) == true;
}
