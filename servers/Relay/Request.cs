/*
 * Reads a device's request from its bytes into a value that Hall answers; fields that a kind
 * doesn't carry keep their defaults.
 */
using Lumavo.Network;

namespace Lumavo.Relay;

/// <summary>What a device asks about lobbies. Its answer repeats the id.</summary>
internal readonly record struct Request(NetTypes Kind, string Id, string AppId = "", string Lobby = "", int Most = int.MaxValue, bool Flag = false)
{
    private const int Longest = 1024;

    /// <summary>
    /// Shared by the halls, so only one message may be read at a time; Server's lock sees to that.
    /// </summary>
    private static readonly NetSerializer Reader = new();

    /// <summary>None when nobody could understand it.</summary>
    public static Request? Read(ArraySegment<byte> message)
    {
        if (message.Count > Longest) return null;
        Reader.Read(message);
        // Kind, id and then the fields of the kind are read in the order in which they were
        // written; changing the order of these calls changes the format.
        var request = new Request((NetTypes)Reader.GetByte(), Reader.GetString());
        switch (request.Kind)
        {
            case NetTypes.JoinLobby or NetTypes.CreateLobby or NetTypes.FindLobbyByName:
                request = request with { AppId = Reader.GetString(), Lobby = Reader.GetString() };
                break;
            case NetTypes.GetLobbyList:
                request = request with { AppId = Reader.GetString(), Most = Reader.GetInt() };
                break;
            case NetTypes.SetLobbyVisibility or NetTypes.HostMigrationEnabled:
                request = request with { Flag = Reader.GetBool() };
                break;
            case NetTypes.LeaveLobby or NetTypes.GetHost or NetTypes.GetLobbyData:
                break;
            default:
                return null;
        }
        // The reads above aren't checked one by one; a message that ended too soon is found only
        // here.
        return Reader.IsCut ? null : request;
    }
}
