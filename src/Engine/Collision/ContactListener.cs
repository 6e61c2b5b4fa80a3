/*
 * Polls for overlaps in fixed slices of game time and turns them into callbacks. For each slice
 * the static class gathers the moving colliders and the listeners, and each listener tests its
 * node's collider against those movers. It then compares the result with the contacts it
 * remembers, to tell entering, staying and leaving apart.
 */
namespace Lumavo.Engine;

/// <summary>Hears when a moving collider enters the one on its own node, stays in it and leaves.</summary>
public abstract class ContactListener : Component
{
    private readonly List<(Collider Other, bool IsThere)> contacts = [];

    protected override void OnEnabled() => Contacts.Listeners.Add(this);

    /// <summary>Whoever is inside is forgotten, not told to have left.</summary>
    protected override void OnDisabled()
    {
        Contacts.Listeners.Remove(this);
        contacts.Clear();
    }

    protected virtual void OnEntered(Collider other) { }

    /// <summary>At each further step.</summary>
    protected virtual void OnStays(Collider other) { }

    protected virtual void OnLeft(Collider other) { }

    internal void Step(List<Collider> movers)
    {
        // Marks are cleared first and set again by Meet; whatever is still unmarked afterwards has
        // left. That includes all contacts when the node's own collider is off.
        for (var i = 0; i < contacts.Count; i++) contacts[i] = contacts[i] with { IsThere = false };
        if (Node.Get<Collider>() is { IsActiveAndEnabled: true } own)
            foreach (var mover in movers)
                if (mover.Node != Node && own.Meets(mover)) Meet(mover);
        // Walking backwards keeps the unvisited indices valid after a removal, and the upper bound
        // is tested again because OnLeft may disable this listener, which empties the list.
        for (var i = contacts.Count - 1; i >= 0 && i < contacts.Count; i--)
        {
            if (contacts[i].IsThere) continue;
            var left = contacts[i].Other;
            contacts.RemoveAt(i);
            OnLeft(left);
        }
    }

    private void Meet(Collider other)
    {
        for (var i = 0; i < contacts.Count; i++)
        {
            if (contacts[i].Other != other) continue;
            contacts[i] = (other, true);
            OnStays(other);
            return;
        }
        contacts.Add((other, true));
        OnEntered(other);
    }
}

/// <summary>Looks for contacts in steps of game time. Without listeners it does nothing.</summary>
internal static class Contacts
{
    private const double StepSeconds = 0.02;
    private const int MostSteps = 5;

    private static readonly List<ContactListener> Running = [];
    private static readonly List<Collider> Movers = [];
    private static double waiting;

    static Contacts() => Host.OnReset(() =>
    {
        Listeners.Clear();
        waiting = 0;
    });

    public static List<ContactListener> Listeners { get; } = [];

    public static void Step()
    {
        if (Listeners.Count == 0) return;
        // At most 0.1 seconds are kept: a frame of 0.5 seconds gives five steps and the rest is
        // dropped.
        waiting = Math.Min(waiting + Clock.Delta, StepSeconds * MostSteps);
        for (; waiting >= StepSeconds - 1e-6; waiting -= StepSeconds)
        {
            Movers.Clear();
            foreach (var collider in Collisions.Colliders)
                if (collider.Moves) Movers.Add(collider);
            // Callbacks may enable or disable listeners, which changes the registered list, so a
            // copy is walked.
            Running.Clear();
            Running.AddRange(Listeners);
            foreach (var listener in Running)
                if (listener.IsActiveAndEnabled) listener.Step(Movers);
        }
    }
}
