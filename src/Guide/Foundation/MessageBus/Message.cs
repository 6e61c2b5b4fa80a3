namespace Lumavo.MessageBus;

/// <summary>A kind of notice that senders and listeners share without knowing each other.</summary>
public interface IMessage
{
    string Hash { get; }
}

/// <summary>Gives every notice its full type name as identity.</summary>
public abstract class BaseMessage : IMessage
{
    private string hash = "";

    public virtual string Hash => hash.Length > 0 ? hash : hash = GetType().FullName!;
}

/// <summary>A notice without arguments.</summary>
public class Message : BaseMessage
{
    private Action? _callback;

    public void AddListener(Action handler) => _callback += handler;
    public void RemoveListener(Action handler) => _callback -= handler;
    public void RemoveAllListeners() => _callback = null;

    /// <summary>Calls the listeners in order, inside this call. A listener's exception reaches the sender.</summary>
    public void Send() => _callback?.Invoke();
}

/// <summary>A notice with one argument.</summary>
public class Message<T> : BaseMessage
{
    private Action<T>? _callback;

    public void AddListener(Action<T> handler) => _callback += handler;
    public void RemoveListener(Action<T> handler) => _callback -= handler;
    public void RemoveAllListeners() => _callback = null;
    public void Send(T value) => _callback?.Invoke(value);
}

/// <summary>A notice with two arguments.</summary>
public class Message<T1, T2> : BaseMessage
{
    private Action<T1, T2>? _callback;

    public void AddListener(Action<T1, T2> handler) => _callback += handler;
    public void RemoveListener(Action<T1, T2> handler) => _callback -= handler;
    public void RemoveAllListeners() => _callback = null;
    public void Send(T1 first, T2 second) => _callback?.Invoke(first, second);
}

/// <summary>A notice with three arguments.</summary>
public class Message<T1, T2, T3> : BaseMessage
{
    private Action<T1, T2, T3>? _callback;

    public void AddListener(Action<T1, T2, T3> handler) => _callback += handler;
    public void RemoveListener(Action<T1, T2, T3> handler) => _callback -= handler;
    public void RemoveAllListeners() => _callback = null;
    public void Send(T1 first, T2 second, T3 third) => _callback?.Invoke(first, second, third);
}
