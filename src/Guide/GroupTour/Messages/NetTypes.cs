namespace Lumavo.Network;

/// <summary>What a message between the devices of a group is about: its first byte.</summary>
public enum NetTypes : byte
{
    Ping = 0, JoinLobby = 1, LeaveLobby = 2, CreateLobby = 3, GetHost = 4, SetLobbyVisibility = 5, GetLobbyData = 6, HostChanged = 7,
    GetLobbyList = 8, FindLobbyByName = 9, AskForState = 10, State = 11, HostMigrationEnabled = 12, LobbyClosed = 13, AudioSync = 14,
    SceneSync = 15, StationSync = 16, ContentWorldTrigger = 17, ContentSwitch = 18, Countdown = 19, CustomMessage = 20, UserCalibrated = 21,
    CloseAR = 22, MainLightSync = 23, UserLeft = 24,
}

public enum PacketReliability { UnreliableUnordered = 0, ReliableUnordered = 1, ReliableOrdered = 2 }

/// <summary>A message as it came in; <see cref="data"/> begins with its <see cref="NetTypes"/>.</summary>
public readonly record struct ReceivedData(string fromUserId, ArraySegment<byte> data);
