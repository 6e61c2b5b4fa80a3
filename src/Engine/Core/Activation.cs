/*
 * Carries components through their life: created once, enabled and disabled as often as needed,
 * started once before their first update. Activation sets the state flags, runs the callbacks and
 * registers enabled components with Updates. Updates queues those not yet started and keeps one
 * ComponentList for each kind of update. A component stores its slot in each list, so it can be
 * taken out without a search.
 */
namespace Lumavo.Engine;

/// <summary>Runs the callbacks that follow from nodes and components becoming active, inactive or destroyed.</summary>
internal static class Activation
{
    /// <summary>
    /// A callback can activate or deactivate further nodes while a batch is being walked, so each
    /// nested call needs a list of its own.
    /// </summary>
    private static readonly Stack<List<Component>> Pool = new();

    /// <summary>Call after the flags of the subtree were set: creates all, then enables all, parents first.</summary>
    public static void Activate(ReadOnlySpan<Node> tops)
    {
        var batch = Rent();
        foreach (var top in tops) Collect(top, batch);
        // The batch is complete before the first callback, so changes to the tree can't upset
        // these loops; Create and Enable check the state again for each component. Enabling waits
        // until the whole batch has been through Create.
        foreach (var component in batch) Create(component);
        foreach (var component in batch) Enable(component);
        Return(batch);
    }

    /// <summary>Call after the flags of the subtree were cleared. A callback may switch what follows on again.</summary>
    public static void Deactivate(List<Component> batch)
    {
        foreach (var component in batch)
        {
            if (component.Node.ActiveInTree) continue;
            var routines = component.RunningRoutines;
            Disable(component);
            foreach (var routine in routines) routine.Stop();
        }
    }

    public static void Attached(Component component)
    {
        Create(component);
        Enable(component);
    }

    /// <summary>The component's own flag changed.</summary>
    public static void Refresh(Component component)
    {
        if (component.Enabled) Enable(component);
        else Disable(component);
    }

    public static void Disable(Component component)
    {
        if (!component.IsEnabledNow) return;
        // Cleared before the callback, so that disabling again from inside it returns at once.
        component.IsEnabledNow = false;
        Updates.Remove(component);
        if (component is IUiComponent)
        {
            Layout.Mark(component.Node);
            CanvasChanges.Mark(component);
        }
        component.Call(Callback.Disabled);
    }

    public static List<Component> Rent() => Pool.TryPop(out var list) ? list : [];

    public static void Return(List<Component> list)
    {
        list.Clear();
        Pool.Push(list);
    }

    private static void Create(Component component)
    {
        // A component attached under an inactive node stops here and is created when Activate
        // later collects it.
        if (component.IsCreated || component.IsDestroyed || !component.Node.ActiveInTree) return;
        component.IsCreated = true;
        component.Call(Callback.Created);
    }

    private static void Enable(Component component)
    {
        if (component.IsEnabledNow || !component.IsCreated || component.IsDestroyed || !component.IsActiveAndEnabled) return;
        component.IsEnabledNow = true;
        // Registered before the callback, so that one which disables its own component finds the
        // slots to give back.
        Updates.Add(component);
        if (component.Node.HasRect)
        {
            Layout.Join(component);
            CanvasChanges.Mark(component);
        }
        component.Call(Callback.Enabled);
    }

    private static void Collect(Node node, List<Component> batch)
    {
        if (!node.ActiveInTree) return;
        batch.AddRange(node.Components);
        foreach (var child in node.Children) Collect(child, batch);
    }
}

/// <summary>Steps 5 and 7 of a frame: starts, updates and late updates of enabled components.</summary>
internal static class Updates
{
    private static readonly ComponentList Updating = new(Callback.Update);
    private static readonly ComponentList LateUpdating = new(Callback.LateUpdate);
    /// <summary>
    /// Start swaps the two lists, so a component enabled by a Started callback joins the other one
    /// and waits for the next Start.
    /// </summary>
    private static List<Component> toStart = [];
    private static List<Component> starting = [];

    public static void Add(Component component)
    {
        // Switching off and on before the start queues a component twice; Start skips the second
        // entry because IsStarted is set by then.
        if (!component.IsStarted) toStart.Add(component);
        if (component.Has(Callback.Update)) component.UpdateIndex = Updating.Add(component);
        if (component.Has(Callback.LateUpdate)) component.LateUpdateIndex = LateUpdating.Add(component);
    }

    public static void Remove(Component component)
    {
        Updating.Remove(ref component.UpdateIndex);
        LateUpdating.Remove(ref component.LateUpdateIndex);
    }

    public static void Step()
    {
        // Counted before Start, so components enabled by its callbacks get their first update in
        // the next step: with 10 slots known and 2 added, slots 0 to 9 run.
        int known = Updating.Count;
        Start();
        Updating.Run(known);
    }

    public static void LateStep()
    {
        Start();
        // Counted after Start, so a component enabled during the updates is started above and gets
        // its late update in this same step.
        LateUpdating.Run(LateUpdating.Count);
    }

    public static void Reset()
    {
        Updating.Clear();
        LateUpdating.Clear();
        toStart.Clear();
    }

    private static void Start()
    {
        if (toStart.Count == 0) return;
        (toStart, starting) = (starting, toStart);
        foreach (var component in starting)
        {
            if (component.IsStarted || !component.IsEnabledNow) continue;
            component.IsStarted = true;
            component.Call(Callback.Started);
        }
        starting.Clear();
    }
}

/// <summary>Components in order of enabling; members may come and go while it runs.</summary>
internal sealed class ComponentList(Callback callback)
{
    /// <summary>
    /// A removed component leaves a null behind, which keeps the other slots and a running loop in
    /// place.
    /// </summary>
    private readonly List<Component?> items = [];
    private int removed;

    public int Count => items.Count;

    public int Add(Component component)
    {
        items.Add(component);
        return items.Count - 1;
    }

    public void Remove(ref int index)
    {
        // A negative index means that the component has no slot in this list.
        if (index < 0) return;
        items[index] = null;
        index = -1;
        removed++;
    }

    public void Run(int count)
    {
        for (int i = 0; i < count; i++)
        {
            var component = items[i];
            if (component is { IsStarted: true }) component.Call(callback);
        }
        // Compacting moves entries, so it waits for the end of the loop. Of 100 slots, 51 must be
        // empty; 32 empty ones are too few at any length.
        if (removed > 32 && removed > items.Count / 2) Compact();
    }

    public void Clear()
    {
        items.Clear();
        removed = 0;
    }

    private void Compact()
    {
        int kept = 0;
        for (int i = 0; i < items.Count; i++)
        {
            if (items[i] is not { } component) continue;
            // The stored index must follow the move, or a later Remove would empty another
            // component's slot.
            if (callback == Callback.Update) component.UpdateIndex = kept;
            else component.LateUpdateIndex = kept;
            items[kept++] = component;
        }
        items.RemoveRange(kept, items.Count - kept);
        removed = 0;
    }
}
