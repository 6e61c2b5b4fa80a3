namespace Lumavo.Engine;

// Searches go depth-first, parents before children. Dormant trees are found only from within.
public sealed partial class Node
{
    /// <summary>The first component of that kind on this node, base types and interfaces included.</summary>
    public T? Get<T>() where T : class
    {
        foreach (var component in components)
            if (component is T found) return found;
        return null;
    }

    public IEnumerable<T> GetAll<T>() where T : class => components.OfType<T>();

    /// <summary>The component of that kind, added if it was missing.</summary>
    public T GetOrAdd<T>() where T : Component, new() => Get<T>() ?? Add(new T());

    /// <summary>The first component of that kind here or below.</summary>
    public T? Find<T>(bool includeInactive = false) where T : class
    {
        if (!includeInactive && !Active) return null;
        if (Get<T>() is { } own) return own;
        foreach (var child in children)
            if (child.Find<T>(includeInactive) is { } found) return found;
        return null;
    }

    public List<T> FindAll<T>(bool includeInactive = false) where T : class
    {
        var found = new List<T>();
        foreach (var node in Below(includeInactive))
            foreach (var component in node.components)
                if (component is T match) found.Add(match);
        return found;
    }

    /// <summary>The first node here or below with exactly this name.</summary>
    public Node? FindNode(string name, bool includeInactive = true) =>
        Below(includeInactive).FirstOrDefault(node => node.Name == name);

    public IEnumerable<Node> FindNodes(string? name = null, string? tag = null, int layer = -1, bool includeInactive = true) =>
        Below(includeInactive).Where(node =>
            (name is null || node.Name == name) && (tag is null || node.Tag == tag) && (layer < 0 || node.Layer == layer));

    /// <summary>The nearest component of that kind on this node or above.</summary>
    public T? Above<T>() where T : class
    {
        for (var node = this; node is not null; node = node.Parent)
            if (node.Get<T>() is { } found) return found;
        return null;
    }

    /// <summary>Follows child names parted by "/", inactive nodes included.</summary>
    public Node? At(string path)
    {
        var node = this;
        foreach (var name in path.Split('/'))
        {
            node = node.children.Find(child => child.Name == name);
            if (node is null) return null;
        }
        return node;
    }

    /// <summary>This node and all below, parents first.</summary>
    public IEnumerable<Node> Below(bool includeInactive = true)
    {
        if (!includeInactive && !Active) yield break;
        yield return this;
        foreach (var child in children)
            foreach (var node in child.Below(includeInactive)) yield return node;
    }

    /// <summary>Whether this node stands after the other one in a walk through all scenes.</summary>
    internal bool ComesAfter(Node other)
    {
        int depth = Depth, otherDepth = other.Depth;
        var (a, b) = (this, other);
        for (; depth > otherDepth; depth--) a = a.Parent!;
        for (; otherDepth > depth; otherDepth--) b = b.Parent!;
        if (a == b) return Depth > other.Depth;
        while (a.Parent != b.Parent) (a, b) = (a.Parent!, b.Parent!);
        return a.Scene == b.Scene ? a.SiblingIndex > b.SiblingIndex : Scenes.PlaceOf(a.Scene) > Scenes.PlaceOf(b.Scene);
    }

    /// <summary>Nodes above this one.</summary>
    internal int Depth
    {
        get
        {
            int depth = 0;
            for (var node = Parent; node is not null; node = node.Parent) depth++;
            return depth;
        }
    }
}
