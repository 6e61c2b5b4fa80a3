namespace Lumavo.MessageBus;

/// <summary>Base of components for which a scene's author chooses a notice by its full name.</summary>
public abstract class MessageComponentBase : Component
{
    public readonly List<string> cachedMessageNames = [];
    public string messageName = "";
    protected Message? _messageObj;

    public List<string> GetMessageTypeNames()
    {
        cachedMessageNames.Clear();
        cachedMessageNames.AddRange(MessageTypes.All.Select(type => type.FullName!));
        return cachedMessageNames;
    }

    public Type? GetMessageTypeForName(string messageName) =>
        MessageTypes.All.FirstOrDefault(type => type.FullName == messageName);

    public Message GetMessageObj()
    {
        if (messageName.Length == 0) throw new ArgumentException("Empty messageName, can't get Message type!");
        return GetMessageTypeForName(messageName) is { } type && Messages.Get(type) is Message message
            ? message
            : throw new ArgumentException($"\"{messageName}\" is no message without arguments.");
    }

    protected void ChooseFirstIfEmpty()
    {
        if (messageName.Length == 0) messageName = MessageTypes.All[0].FullName!;
    }
}

/// <summary>Runs reactions that were wired in a scene whenever its notice is sent. Nothing here creates it.</summary>
public sealed class MessageListener : MessageComponentBase
{
    public Wired onMessageReceived = new();

    /// <summary>Off: hears its notice from creation to destruction, also while its node is inactive.</summary>
    public bool onlyCallWhenNodeActive = true;

    protected override void OnCreated()
    {
        ChooseFirstIfEmpty();
        _messageObj = GetMessageObj();
        if (!onlyCallWhenNodeActive) _messageObj.AddListener(React);
    }

    protected override void OnEnabled()
    {
        if (onlyCallWhenNodeActive) _messageObj?.AddListener(React);
    }

    protected override void OnDisabled()
    {
        if (onlyCallWhenNodeActive) _messageObj?.RemoveListener(React);
    }

    protected override void OnDestroyed() => _messageObj?.RemoveListener(React);

    private void React() => onMessageReceived.Raise();
}

/// <summary>Lets a button of a scene send a notice. Nothing here creates it.</summary>
public sealed class MessageSender : MessageComponentBase
{
    protected override void OnStarted() => ChooseFirstIfEmpty();

    public void Send()
    {
        ChooseFirstIfEmpty();
        (_messageObj ??= GetMessageObj()).Send();
    }
}
