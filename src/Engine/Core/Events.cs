namespace Lumavo.Engine;

/// <summary>Raises events so that a failing listener doesn't keep the others from hearing.</summary>
public static class EventExtensions
{
    public static void Raise(this Action? listeners)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Tell(listener);
    }

    public static void Raise<T>(this Action<T>? listeners, T argument)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Tell(listener, argument);
    }

    public static void Raise<T1, T2>(this Action<T1, T2>? listeners, T1 first, T2 second)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try { listener(first, second); }
            catch (Exception error) { Log.Exception(error); }
        }
    }

    /// <summary>Passes over methods of objects that are destroyed, if only by a listener before them.</summary>
    internal static void RaiseToLiving(this Action? listeners)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
            if (!IsGone(listener)) Tell(listener);
    }

    /// <inheritdoc cref="RaiseToLiving"/>
    internal static void RaiseToLiving<T>(this Action<T>? listeners, T argument)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
            if (!IsGone(listener)) Tell(listener, argument);
    }

    private static bool IsGone(Delegate listener) => listener.Target is EngineObject { IsDestroyed: true };

    private static void Tell(Action listener)
    {
        try { listener(); }
        catch (Exception error) { Log.Exception(error); }
    }

    private static void Tell<T>(Action<T> listener, T argument)
    {
        try { listener(argument); }
        catch (Exception error) { Log.Exception(error); }
    }
}

/// <summary>An event that content can listen to.</summary>
internal interface IWired
{
    /// <summary>What it tells; none for events that only happen.</summary>
    Type? Argument { get; }

    IReadOnlyList<BundleCall> Calls { get; }

    void Wire(BundleCall call);
}

/// <summary>
/// An event of a control or of content: listeners wired by the template run first, then those added in code.
/// Listeners on destroyed objects are skipped.
/// </summary>
public sealed class Wired : IWired
{
    private Action? wired, added;

    private List<BundleCall>? calls;

    Type? IWired.Argument => null;

    IReadOnlyList<BundleCall> IWired.Calls => calls ?? [];

    void IWired.Wire(BundleCall call)
    {
        (calls ??= []).Add(call);
        Wire(call.For());
    }

    /// <summary>For templates and content: survives <see cref="RemoveAll"/>.</summary>
    public void Wire(Action listener) => wired += listener;

    public void Add(Action listener) => added += listener;

    public void Remove(Action listener) => added -= listener;

    public void RemoveAll() => added = null;

    public void Raise()
    {
        wired.RaiseToLiving();
        added.RaiseToLiving();
    }

    public static Wired operator +(Wired to, Action listener)
    {
        to.Add(listener);
        return to;
    }

    public static Wired operator -(Wired from, Action listener)
    {
        from.Remove(listener);
        return from;
    }
}

/// <inheritdoc cref="Wired"/>
public sealed class Wired<T> : IWired
{
    private Action<T>? wired, added;

    private List<BundleCall>? calls;

    Type? IWired.Argument => typeof(T);

    IReadOnlyList<BundleCall> IWired.Calls => calls ?? [];

    void IWired.Wire(BundleCall call)
    {
        (calls ??= []).Add(call);
        Wire(call.For<T>());
    }

    /// <summary>For templates and content: survives <see cref="RemoveAll"/>.</summary>
    public void Wire(Action<T> listener) => wired += listener;

    public void Add(Action<T> listener) => added += listener;

    public void Remove(Action<T> listener) => added -= listener;

    public void RemoveAll() => added = null;

    public void Raise(T argument)
    {
        wired.RaiseToLiving(argument);
        added.RaiseToLiving(argument);
    }

    public static Wired<T> operator +(Wired<T> to, Action<T> listener)
    {
        to.Add(listener);
        return to;
    }

    public static Wired<T> operator -(Wired<T> from, Action<T> listener)
    {
        from.Remove(listener);
        return from;
    }
}
