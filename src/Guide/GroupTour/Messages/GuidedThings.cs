namespace Lumavo.Network;

/// <summary>Guided groups share it, too, over their own connection. Scenes, stations and voices don't belong here: the guide leads those by commands.</summary>
public interface IGuidedThing;

/// <summary>Brings the messages of a guided group to the things that share a state there.</summary>
internal static class GuidedThings
{
    private static IEnumerable<NetworkedComponent> All => NetworkedComponent.All.Where(static component => component is IGuidedThing);

    /// <summary>Everybody may pull a lever, but how things stand the guide alone tells.</summary>
    public static void Receive(ReceivedData message, bool isFromGuide)
    {
        foreach (var thing in All)
            switch ((NetTypes)message.data[0])
            {
                case NetTypes.State when isFromGuide:
                    thing.ReceiveState(message);
                    break;
                case NetTypes.ContentSwitch or NetTypes.ContentWorldTrigger:
                    thing.Receive(message);
                    break;
            }
    }

    /// <summary>Somebody has come late.</summary>
    public static void TellStates(string peer)
    {
        foreach (var thing in All) (thing as IState)?.OnStateRequested(peer);
    }
}
