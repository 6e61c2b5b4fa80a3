namespace Lumavo.Engine;

/// <summary>A set of root nodes that lives and ends together.</summary>
public sealed class Scene
{
    internal readonly List<Node> RootList = [];

    internal Scene(string name) => Name = name;

    public string Name { get; }

    public IReadOnlyList<Node> Roots => RootList;

    public bool IsLoaded { get; private set; }

    /// <summary>True once its nodes may be active.</summary>
    internal bool IsRunning { get; private set; }

    /// <summary>Adds a root; for recipes.</summary>
    public Node Root(string name)
    {
        var node = Node.Dormant(name);
        Adopt(node);
        return node;
    }

    internal void Adopt(Node root)
    {
        if (root.OwnScene == this) return;
        root.OwnScene?.RootList.Remove(root);
        RootList.Add(root);
        root.OwnScene = this;
    }

    /// <summary>Creates and enables the nodes of all roots as one batch.</summary>
    internal void Start()
    {
        if (IsRunning) return;
        IsRunning = true;
        IsLoaded = true;
        Node.ActivateTogether(RootList);
    }

    internal void End()
    {
        foreach (var root in RootList.ToArray()) root.DestroyNow();
        IsLoaded = IsRunning = false;
    }
}

/// <summary>A scene load that goes on in the background.</summary>
public sealed class SceneLoad
{
    internal readonly Scene Scene;
    internal readonly bool Additive;
    internal bool IsBuilt;

    /// <summary>Built while the scenes before still run; otherwise only after those that it replaces have ended.</summary>
    internal bool IsInBackground;

    internal SceneLoad(Scene scene, bool additive)
    {
        Scene = scene;
        Additive = additive;
    }

    /// <summary>Stays at exactly 0.9 while held; 1 when active.</summary>
    public float Progress { get; internal set; }

    /// <summary>Whether the finished scene waits for its release.</summary>
    public bool Hold { get; set; }

    public bool IsDone { get; internal set; }

    public event Action? Completed;

    internal void Finish()
    {
        Progress = 1;
        IsDone = true;
        Completed.Raise();
    }
}

/// <summary>Defines, loads and searches scenes. Scenes switch between two frames.</summary>
public static class Scenes
{
    private static readonly List<(string Name, Action<Scene> Recipe)> Definitions = [];
    private static readonly List<Scene> LoadedScenes = [];
    private static readonly List<SceneLoad> Loads = [];
    private static readonly List<Scene> Unloading = [];
    private static Scene kept = NewRunning("Kept");
    private static Scene? active, building;

    static Scenes() => Host.OnReset(Reset);

    /// <summary>In order of loading, without the kept nodes.</summary>
    public static IReadOnlyList<Scene> Loaded => LoadedScenes;

    public static event Action<Scene>? SceneLoaded;

    /// <summary>A scene has been asked for and isn't there yet.</summary>
    internal static bool IsAnyOnItsWay => Loads.Count > 0;

    /// <summary>Receives new root nodes; while a recipe runs, that is the scene which it builds.</summary>
    public static Scene Active
    {
        get
        {
            if ((building ?? active) is { } receiver) return receiver;
            active = NewRunning("");
            LoadedScenes.Add(active);
            return active;
        }
        set => active = value;
    }

    /// <summary>The order of definition is the build position.</summary>
    public static void Define(string name, Action<Scene> recipe)
    {
        int index = Definitions.FindIndex(definition => definition.Name == name);
        if (index < 0) Definitions.Add((name, recipe));
        else Definitions[index] = (name, recipe);
    }

    public static bool IsDefined(string name) => Definitions.Exists(definition => definition.Name == name);

    public static bool IsLoaded(string name) => LoadedScenes.Exists(scene => scene.Name == name);

    /// <summary>Loads at the end of this frame.</summary>
    public static SceneLoad Load(string name, bool additive = false) => Begin(new(new(name), additive));

    public static SceneLoad Load(int position, bool additive = false) => Load(Definitions[position].Name, additive);

    /// <summary>Builds the scene dormant; while <paramref name="hold"/> is set it isn't activated.</summary>
    public static SceneLoad LoadInBackground(string name, bool additive = false, bool hold = false) =>
        Begin(new(new(name), additive) { IsInBackground = true, Hold = hold });

    public static void Unload(Scene scene)
    {
        if (!Unloading.Contains(scene)) Unloading.Add(scene);
    }

    /// <summary>Takes a root out of all scenes, so that it survives their changes.</summary>
    public static void Keep(Node root) => kept.Adopt(root.Root);

    /// <summary>The first component of that kind in all loaded scenes, then among kept nodes.</summary>
    public static T? Find<T>(bool includeInactive = false) where T : class
    {
        foreach (var root in AllRoots())
            if (root.Find<T>(includeInactive) is { } found) return found;
        return null;
    }

    public static List<T> FindAll<T>(bool includeInactive = false) where T : class =>
        AllRoots().SelectMany(root => root.FindAll<T>(includeInactive)).ToList();

    public static Node? FindNode(string name, bool includeInactive = false) =>
        FindNodes(name: name, includeInactive: includeInactive).FirstOrDefault();

    public static IEnumerable<Node> FindNodes(string? name = null, string? tag = null, int layer = -1, bool includeInactive = false) =>
        AllRoots().SelectMany(root => root.FindNodes(name, tag, layer, includeInactive));

    /// <summary>Kept nodes stand after all scenes.</summary>
    internal static int PlaceOf(Scene? scene) => scene is null ? -1 : LoadedScenes.IndexOf(scene) is >= 0 and var place ? place : int.MaxValue;

    internal static IEnumerable<Node> AllRoots() => LoadedScenes.Append(kept).SelectMany(scene => scene.RootList).ToArray();

    /// <summary>Between two frames: builds what was asked for, then switches.</summary>
    internal static void Step()
    {
        if (Unloading.Count > 0) EndUnloaded();
        if (Loads.Count == 0) return;
        foreach (var load in Loads.ToArray())
        {
            if (load.IsInBackground) Build(load);
            if (load.Hold) continue;
            Loads.Remove(load);
            Activate(load);
        }
    }

    internal static void EndAll()
    {
        foreach (var scene in LoadedScenes.ToArray()) scene.End();
        kept.End();
        LoadedScenes.Clear();
        active = null;
    }

    private static void Reset()
    {
        EndAll();
        Loads.Clear();
        Unloading.Clear();
        Definitions.Clear();
        SceneLoaded = null;
        kept = NewRunning("Kept");
    }

    private static SceneLoad Begin(SceneLoad load)
    {
        if (!IsDefined(load.Scene.Name)) throw new ArgumentException($"There is no scene \"{load.Scene.Name}\".");
        Loads.Add(load);
        return load;
    }

    private static void Build(SceneLoad load)
    {
        if (load.IsBuilt) return;
        load.IsBuilt = true;
        building = load.Scene;
        try
        {
            Definitions.Find(definition => definition.Name == load.Scene.Name).Recipe(load.Scene);
        }
        catch (Exception error)
        {
            Log.Exception(error);
        }
        building = null;
        load.Progress = 0.9f;
    }

    private static void Activate(SceneLoad load)
    {
        if (!load.Additive)
        {
            foreach (var scene in LoadedScenes) scene.End();
            LoadedScenes.Clear();
            active = null;
        }
        Build(load);
        LoadedScenes.Add(load.Scene);
        active ??= load.Scene;
        load.Scene.Start();
        load.Finish();
        SceneLoaded.Raise(load.Scene);
    }

    private static void EndUnloaded()
    {
        foreach (var scene in Unloading)
        {
            scene.End();
            LoadedScenes.Remove(scene);
            if (active == scene) active = LoadedScenes.LastOrDefault();
        }
        Unloading.Clear();
    }

    private static Scene NewRunning(string name)
    {
        var scene = new Scene(name);
        scene.Start();
        return scene;
    }
}
