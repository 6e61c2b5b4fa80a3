namespace Lumavo.Engine;

/// <summary>A recipe for a tree of nodes; every caller gets nodes of its own.</summary>
public sealed class Template
{
    private readonly Action<Node> recipe;

    private Template(string name, Action<Node> recipe)
    {
        Name = name;
        this.recipe = recipe;
    }

    public string Name { get; }

    public static Template Of(string name, Action<Node> recipe) => new(name, recipe);

    /// <summary>
    /// Builds the tree dormant, runs <paramref name="setup"/>, puts it last under the parent (or among the roots of
    /// the active scene) and activates it. Created inactive, nothing in it is created until it is first activated.
    /// </summary>
    public Node Create(Node? parent = null, bool active = true, Action<Node>? setup = null)
    {
        var root = Build();
        if (parent is { HasRect: true }) _ = root.Rect;
        setup?.Invoke(root);
        root.Name += "(Clone)";
        root.Active = active && root.Active;
        if (parent is null) Scenes.Active.Adopt(root);
        else root.SetParent(parent, keepWorldPose: false);
        return root;
    }

    /// <summary>Like <see cref="Create"/>, answering the first component of that kind in the new tree.</summary>
    public T Create<T>(Node? parent = null, bool active = true, Action<Node>? setup = null) where T : Component =>
        Create(parent, active, setup).Find<T>(includeInactive: true)
        ?? throw new InvalidOperationException($"Template \"{Name}\" has no {typeof(T).Name}.");

    /// <summary>The bare tree, dormant, under its own name.</summary>
    internal Node Build()
    {
        var root = Node.Dormant(Name);
        recipe(root);
        return root;
    }
}
