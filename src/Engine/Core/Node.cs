using System.Numerics;

namespace Lumavo.Engine;

/// <summary>One place in the tree, 3D and UI alike: a name, a pose, children and components.</summary>
public sealed partial class Node : EngineObject
{
    private readonly List<Node> children = [];
    private readonly List<Component> components = [];

    /// <summary>Creates a node as the last root of the active scene.</summary>
    public Node(string name)
    {
        Name = name;
        Scenes.Active.Adopt(this);
    }

    private Node() => Name = "";

    /// <summary>A node outside all scenes: nothing in it runs until it is put into a living tree.</summary>
    internal static Node Dormant(string name) => new() { Name = name };

    public string Name { get; set; }

    /// <summary>One free text, "" by default.</summary>
    public string Tag { get; set; } = "";

    /// <summary>0 to 31; see <see cref="Layers"/>.</summary>
    public int Layer { get; set; }

    public Node? Parent { get; private set; }

    public Roster<Node> Children => new(children);

    public Roster<Component> Components => new(components);

    /// <summary>The scene that holds this node's root, or null while it is dormant.</summary>
    public Scene? Scene => Root.ownScene;

    public Node Root
    {
        get
        {
            var node = this;
            while (node.Parent is { } above) node = above;
            return node;
        }
    }

    /// <summary>This node's own flag.</summary>
    public bool Active
    {
        get;
        [Operation]
        set
        {
            if (IsDestroyed || field == value) return;
            field = value;
            RefreshActivity();
        }
    } = true;

    /// <summary>Own flag and those of all above, in a living scene.</summary>
    public bool ActiveInTree { get; private set; }

    private Scene? ownScene;

    internal Scene? OwnScene
    {
        get => ownScene;
        set
        {
            ownScene = value;
            RefreshActivity();
        }
    }

    /// <summary>Adds a new child at the end. Under a rectangle the child has one too.</summary>
    public Node Child(string name)
    {
        var child = Dormant(name);
        if (rect is not null) _ = child.Rect;
        child.SetParent(this, keepWorldPose: false);
        return child;
    }

    /// <summary>Moves this node to the end of a new parent's children; null makes it a root of its scene.</summary>
    public void SetParent(Node? parent, bool keepWorldPose)
    {
        if (IsDestroyed || IsEnding || parent == Parent && parent is not null) return;
        if (parent is { IsDestroyed: true }) return;
        if (parent is not null && parent.IsInside(this))
            throw new InvalidOperationException($"\"{Name}\" cannot become a child of its own descendant \"{parent.Name}\".");

        var world = keepWorldPose ? WorldMatrix : default;
        var scene = Scene;
        var before = Parent;
        Detach();
        Parent = parent;
        parent?.children.Add(this);
        rect?.MarkSizeStale();
        MarkMoved();
        if (keepWorldPose) TakeWorldPose(world);
        if (parent is null) (scene ?? Scenes.Active).Adopt(this);
        else RefreshActivity();
        before?.TellChildrenChanged();
        parent?.TellChildrenChanged();
    }

    /// <summary>Place among the siblings (or among the roots of the scene).</summary>
    public int SiblingIndex
    {
        get => Siblings?.IndexOf(this) ?? 0;
        set
        {
            if (Siblings is not { } siblings || IsDestroyed) return;
            siblings.Remove(this);
            siblings.Insert(Math.Clamp(value, 0, siblings.Count), this);
            Parent?.TellChildrenChanged();
        }
    }

    public bool IsInside(Node other)
    {
        for (var node = this; node is not null; node = node.Parent)
            if (node == other) return true;
        return false;
    }

    /// <summary>Attaches a new component, then runs its <c>OnCreated</c> if this node is active.</summary>
    public T Add<T>(T component) where T : Component
    {
        if (IsDestroyed) throw new InvalidOperationException($"\"{Name}\" is destroyed; {typeof(T).Name} cannot be added.");
        if (component.IsAttached) throw new InvalidOperationException($"This {typeof(T).Name} is attached already.");
        component.Attach(this);
        components.Add(component);
        if (component is IUiComponent) _ = Rect;
        if (ActiveInTree) Activation.Attached(component);
        return component;
    }

    internal void Remove(Component component) => components.Remove(component);

    internal void TellChildrenChanged()
    {
        if (rect is not null) CanvasChanges.MarkContent(this);
        Tell(Callback.ChildrenChanged);
    }

    /// <summary>Calls one callback of every enabled component on this node.</summary>
    internal void Tell(Callback callback, bool argument = false)
    {
        for (int i = 0; i < components.Count; i++)
            if (components[i].IsEnabledNow) components[i].Call(callback, argument);
    }

    private List<Node>? Siblings => Parent is { } parent ? parent.children : ownScene?.RootList;

    private void Detach()
    {
        Parent?.children.Remove(this);
        ownScene?.RootList.Remove(this);
        ownScene = null;
        Parent = null;
    }

    private void RefreshActivity()
    {
        bool above = Parent is { } parent ? parent.ActiveInTree : ownScene is { IsRunning: true };
        bool now = Active && above && !IsDestroyed && !IsEnding;
        if (now == ActiveInTree) return;
        if (rect is not null)
        {
            Layout.Mark(this);
            CanvasChanges.MarkContent(Parent ?? this);
        }
        if (now)
        {
            SetFlags(true, null);
            Activation.Activate([this]);
            return;
        }
        var batch = Activation.Rent();
        SetFlags(false, batch);
        Activation.Deactivate(batch);
        Activation.Return(batch);
    }

    /// <summary>Activates several trees as one batch.</summary>
    internal static void ActivateTogether(IReadOnlyList<Node> roots)
    {
        var started = roots.Where(root => root is { Active: true, ActiveInTree: false, IsDestroyed: false }).ToArray();
        foreach (var root in started) root.SetFlags(true, null);
        Activation.Activate(started);
    }

    private void SetFlags(bool active, List<Component>? deactivated)
    {
        ActiveInTree = active;
        deactivated?.AddRange(components);
        foreach (var child in children)
            if (child.Active && child.ActiveInTree != active) child.SetFlags(active, deactivated);
    }

    private protected override void OnDestroyNow()
    {
        var parent = Parent;
        var all = Activation.Rent();
        BeginEnd(all);
        foreach (var component in all) Activation.Disable(component);
        foreach (var component in all)
            if (component.IsCreated) component.Call(Callback.Destroyed);
        foreach (var component in all) component.End();
        Activation.Return(all);
        Detach();
        EndTree();
        parent?.TellChildrenChanged();
    }

    /// <summary>From here on nothing in this tree can be switched on, moved or destroyed once more.</summary>
    private void BeginEnd(List<Component> all)
    {
        IsEnding = true;
        ActiveInTree = false;
        foreach (var component in components)
            if (component.JoinEnd()) all.Add(component);
        foreach (var child in children)
            if (!child.IsEnding) child.BeginEnd(all);
    }

    private void EndTree()
    {
        IsDestroyed = true;
        ActiveInTree = false;
        foreach (var child in children) child.EndTree();
    }

    public override string ToString() => Name;
}

/// <summary>Marks components that need a rectangle on their node.</summary>
public interface IUiComponent;

/// <summary>Names of the 32 layers; layer 0 is "Default".</summary>
public static class Layers
{
    private static readonly string?[] Names = new string?[32];

    static Layers() => Reset();

    public const int Everything = -1;

    public static void Define(int layer, string name) => Names[layer] = name;

    /// <summary>The layer's number, or -1 for an unknown name.</summary>
    public static int ByName(string name) => Array.IndexOf(Names, name);

    public static IEnumerable<string> All => Names.OfType<string>();

    /// <summary>The mask that selects the named layers.</summary>
    public static int Mask(params string[] names)
    {
        int mask = 0;
        foreach (var name in names)
            if (ByName(name) is >= 0 and var layer) mask |= 1 << layer;
        return mask;
    }

    internal static void Reset()
    {
        Array.Clear(Names);
        Names[0] = "Default";
    }
}

/// <summary>A set of layers; content writes it as a list of their names.</summary>
public readonly record struct LayerMask(int Bits)
{
    public static readonly LayerMask Everything = new(Layers.Everything);

    public static implicit operator int(LayerMask mask) => mask.Bits;
}
