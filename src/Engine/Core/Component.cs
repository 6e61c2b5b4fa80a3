using System.Collections;

namespace Lumavo.Engine;

/// <summary>A behaviour attached to a node. Constructors only store; work begins in <see cref="OnCreated"/>.</summary>
public abstract class Component : EngineObject
{
    private readonly CallbackSet callbacks;
    private CancellationTokenSource? alive;
    private List<Routine>? routines;
    private Node? node;

    internal bool IsCreated, IsEnabledNow, IsStarted;
    internal int UpdateIndex = -1, LateUpdateIndex = -1;

    protected Component() => callbacks = CallbackSet.Of(GetType());

    /// <summary>The node that carries this component.</summary>
    public Node Node => node ?? throw new InvalidOperationException($"{GetType().Name} is not attached to a node yet.");

    public bool IsAttached => node is not null;

    /// <summary>This component's own flag; callbacks run while it is set and the node is active in the tree.</summary>
    public bool Enabled
    {
        get;
        [Operation]
        set
        {
            if (IsDestroyed || field == value) return;
            field = value;
            if (node is not null) Activation.Refresh(this);
        }
    } = true;

    public bool IsActiveAndEnabled => Enabled && node is { ActiveInTree: true };

    /// <summary>Cancelled when this component is destroyed.</summary>
    public CancellationToken Alive
    {
        get
        {
            if (alive is null)
            {
                alive = new CancellationTokenSource();
                if (IsDestroyed) alive.Cancel();
            }
            return alive.Token;
        }
    }

    /// <summary>Once, when the node is first active in the tree, even if <see cref="Enabled"/> is off.</summary>
    protected virtual void OnCreated() { }

    /// <summary>Whenever flag and activity together become true.</summary>
    protected virtual void OnEnabled() { }

    /// <summary>Whenever flag and activity together become false.</summary>
    protected virtual void OnDisabled() { }

    /// <summary>Once, before the first update, after everything activated together was created.</summary>
    protected virtual void OnStarted() { }

    protected virtual void OnUpdate() { }

    protected virtual void OnLateUpdate() { }

    /// <summary>After <see cref="OnDisabled"/>, only if <see cref="OnCreated"/> ran.</summary>
    protected virtual void OnDestroyed() { }

    protected virtual void OnChildrenChanged() { }

    /// <summary>The node's rectangle has another size (or its first one); raised during layout.</summary>
    protected virtual void OnRectChanged() { }

    protected virtual void OnFocus(bool hasFocus) { }

    protected virtual void OnQuit() { }

    protected virtual void OnLowMemory() { }

    /// <summary>A 3D renderer on the node comes into some camera's view.</summary>
    protected virtual void OnSeen() { }

    /// <summary>No camera sees the node's renderer any more.</summary>
    protected virtual void OnUnseen() { }

    /// <summary>Runs the first step inside this call; ends with the node's activity.</summary>
    public Routine StartRoutine(IEnumerator steps)
    {
        if (node is not { ActiveInTree: true } || IsDestroyed)
        {
            Log.Warning($"A routine of {GetType().Name} was refused: its node is not active.");
            return Routine.Refused;
        }
        var routine = new Routine(steps, this);
        (routines ??= []).Add(routine);
        Routines.Start(routine);
        return routine;
    }

    public void StopAllRoutines()
    {
        if (routines is null) return;
        foreach (var routine in routines.ToArray()) routine.Stop();
    }

    internal void Forget(Routine routine) => routines?.Remove(routine);

    /// <summary>Those that run at this moment.</summary>
    internal Routine[] RunningRoutines => routines is { Count: > 0 } ? [.. routines] : [];

    /// <summary>Takes part in the end of its node, unless it is ending by itself.</summary>
    internal bool JoinEnd()
    {
        if (IsEnding) return false;
        return IsEnding = true;
    }

    internal void Attach(Node to) => node = to;

    internal bool Has(Callback callback) => callbacks.Has(callback);

    internal void Call(Callback callback, bool argument = false)
    {
        if (!callbacks.Has(callback)) return;
        try
        {
            switch (callback)
            {
                case Callback.Created: OnCreated(); break;
                case Callback.Enabled: OnEnabled(); break;
                case Callback.Disabled: OnDisabled(); break;
                case Callback.Started: OnStarted(); break;
                case Callback.Update: OnUpdate(); break;
                case Callback.LateUpdate: OnLateUpdate(); break;
                case Callback.Destroyed: OnDestroyed(); break;
                case Callback.ChildrenChanged: OnChildrenChanged(); break;
                case Callback.RectChanged: OnRectChanged(); break;
                case Callback.Focus: OnFocus(argument); break;
                case Callback.Quit: OnQuit(); break;
                case Callback.LowMemory: OnLowMemory(); break;
                case Callback.Seen: OnSeen(); break;
                case Callback.Unseen: OnUnseen(); break;
            }
        }
        catch (Exception error)
        {
            Log.Exception(error);
        }
    }

    private protected override void OnDestroyNow()
    {
        if (node is null)
        {
            End();
            return;
        }
        Activation.Disable(this);
        if (IsCreated) Call(Callback.Destroyed);
        End();
        node.Remove(this);
    }

    /// <summary>Marks the component as gone after its callbacks ran.</summary>
    internal void End()
    {
        IsDestroyed = true;
        StopAllRoutines();
        alive?.Cancel();
    }
}

/// <summary>The virtual callbacks of <see cref="Component"/>.</summary>
internal enum Callback
{
    Created, Enabled, Disabled, Started, Update, LateUpdate, Destroyed, ChildrenChanged,
    RectChanged, Focus, Quit, LowMemory, Seen, Unseen,
}

/// <summary>Which callbacks a component class overrides, so that the others cost nothing.</summary>
internal sealed class CallbackSet
{
    private static readonly Dictionary<Type, CallbackSet> Known = [];
    private readonly uint overridden;

    private CallbackSet(Type type)
    {
        foreach (var callback in Enum.GetValues<Callback>())
        {
            var method = type.GetMethod("On" + callback,
                System.Reflection.BindingFlags.Instance | System.Reflection.BindingFlags.NonPublic | System.Reflection.BindingFlags.Public);
            if (method!.GetBaseDefinition().DeclaringType != method.DeclaringType) overridden |= 1u << (int)callback;
        }
    }

    public static CallbackSet Of(Type type)
    {
        lock (Known) return Known.TryGetValue(type, out var set) ? set : Known[type] = new CallbackSet(type);
    }

    public bool Has(Callback callback) => (overridden & (1u << (int)callback)) != 0;
}
