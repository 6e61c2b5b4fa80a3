namespace Lumavo.Network;

/// <summary>This device's part in a group tour: the host steers, the others follow it and nobody else.</summary>
internal static class GroupRole
{
    private static NetworkManagerBase? Group => Global.Instance.networkManager.OrNull() is { isInitialized: true } group ? group : null;

    public static bool IsInGroup => Group is not null;

    public static bool IsHost => Group is { } group && group.GetHostImmediate() == group.GetLocalUserId();

    public static bool IsFollower => Group is { } group && group.GetHostImmediate() != "" && !IsHost;

    public static bool Follows(ReceivedData message) => IsFollower && message.fromUserId == Group!.GetHostImmediate();
}
