namespace Lumavo.Engine;

/// <summary>Anything with an identity and an end: nodes, components, textures, materials, clips.</summary>
public abstract class EngineObject
{
    private static int lastId;

    /// <summary>Unique in this process, never reused.</summary>
    public int Id { get; } = Interlocked.Increment(ref lastId);

    public bool IsDestroyed { get; private protected set; }

    /// <summary>From the call that destroys it on: its last callbacks run, and may themselves ask for its end.</summary>
    private protected bool IsEnding { get; set; }

    /// <summary>Ends this object late in the running frame; until then it exists and runs.</summary>
    public void Destroy() => Destruction.Schedule(this);

    /// <summary>Ends this object inside the call.</summary>
    public void DestroyNow()
    {
        if (IsDestroyed || IsEnding) return;
        IsEnding = true;
        OnDestroyNow();
    }

    private protected virtual void OnDestroyNow() => IsDestroyed = true;
}

public static class EngineObjectExtensions
{
    /// <summary>False for null and for destroyed objects.</summary>
    public static bool Exists([System.Diagnostics.CodeAnalysis.NotNullWhen(true)] this EngineObject? item) =>
        item is { IsDestroyed: false };

    /// <summary>The object itself, or null once it is destroyed, so that <c>?.</c> is safe.</summary>
    public static T? OrNull<T>(this T? item) where T : EngineObject => item.Exists() ? item : null;
}

/// <summary>Objects that end in the destruction step of a frame.</summary>
internal static class Destruction
{
    private static List<EngineObject> scheduled = [];
    private static List<EngineObject> running = [];

    public static void Schedule(EngineObject item)
    {
        if (!item.IsDestroyed) scheduled.Add(item);
    }

    public static void Step()
    {
        if (scheduled.Count == 0) return;
        (scheduled, running) = (running, scheduled);
        foreach (var item in running) item.DestroyNow();
        running.Clear();
    }

    public static void Reset() => scheduled.Clear();
}
