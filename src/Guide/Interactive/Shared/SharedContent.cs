namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>A piece of content whose one yes or no is told to its twins on other devices, which bear the same identifier.</summary>
public abstract class SharedContent : NetworkedComponent, IGuidedThing
{
    [Setting("identifier")]
    public string Identifier { get => identifier; set => identifier = value; }

    private protected void Tell(NetTypes what, bool value, string userId = "")
    {
        Serializer.Reset();
        Serializer.Add(what);
        Serializer.Add(identifier);
        Serializer.Add(value);
        SendToUser(userId, Serializer.GetBuffer());
    }

    /// <summary>Whether the message at hand is for this piece; its value comes next.</summary>
    private protected bool IsMeant(NetTypes what) => Serializer.GetByte() == (byte)what && Serializer.GetString() == identifier;
}
