/*
 * Hands out one shared object per message type, so that senders and listeners meet without
 * references to each other. Get creates the object on first use through Bind, and Messages gives
 * static access to a bus that is replaced on a host reset.
 */
namespace Lumavo.MessageBus;

/// <summary>Keeps the one object of every kind of notice.</summary>
public sealed class MessageBus
{
    private readonly Dictionary<Type, IMessage> _messages = [];

    public T Get<T>() where T : IMessage => (T)Get(typeof(T));

    public IMessage Get(Type messageType) =>
        _messages.TryGetValue(messageType, out var message) ? message : Bind(messageType);

    public IMessage Bind(Type messageType)
    {
        if (_messages.TryGetValue(messageType, out var existing))
        {
            Log.Error($"Message already registered for type {messageType}");
            return existing;
        }
        // Needs a public constructor without parameters. If creation or the cast throws, nothing
        // is stored.
        return _messages[messageType] = (IMessage)Activator.CreateInstance(messageType)!;
    }

    /// <summary>The message of that full type name, if somebody has asked for it before.</summary>
    public IMessage? Find(string hash) => _messages.Values.FirstOrDefault(message => message.Hash == hash);
}

/// <summary>The program's one bus: <c>Messages.Get&lt;CloseARMsg&gt;().Send()</c>.</summary>
public static class Messages
{
    private static MessageBus _bus = new();

    /// <summary>
    /// Listeners stay behind on the old bus's messages, so a message object kept across a reset no
    /// longer meets new senders.
    /// </summary>
    static Messages() => Host.OnReset(() => _bus = new MessageBus());

    public static T Get<T>() where T : IMessage => _bus.Get<T>();

    public static IMessage Get(Type messageType) => _bus.Get(messageType);

    /// <summary>
    /// Does nothing if the message hasn't been created yet or carries arguments.
    /// </summary>
    public static void AddListenerToHash(string messageHash, Action handler) =>
        (_bus.Find(messageHash) as Message)?.AddListener(handler);

    public static void RemoveListenerFromHash(string messageHash, Action handler) =>
        (_bus.Find(messageHash) as Message)?.RemoveListener(handler);
}
