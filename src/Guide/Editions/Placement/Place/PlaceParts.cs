/// <summary>The parts of the place where façades stand. Its scripts know each other's things only by these names.</summary>
internal static class PlaceParts
{
    public const string Canvas = "Canvas", BackCanvas = "backCanvas", Components = "ARComponents", Session = "ARSession", Camera = "ARCamera";
    public const string Pattern = "Placement Indicator/steinmuster/steinmuster", Controls = "ASAaddedUI";

    /// <summary>A root, or what lies at a path below it.</summary>
    public static Node Find(string path)
    {
        int end = path.IndexOf('/');
        string root = end < 0 ? path : path[..end];
        foreach (var scene in Scenes.Loaded)
            foreach (var node in scene.Roots)
                if (node.Name == root && (end < 0 ? node : node.At(path[(end + 1)..])) is { } found) return found;
        throw new InvalidOperationException($"The scene has no \"{path}\".");
    }

    /// <summary>While the scene is still being built.</summary>
    public static Node PatternIn(Scene scene) => scene.Roots.First(static root => root.Name == "Placement Indicator");

    public static Node Part(this Node node, string path) => node.At(path) ?? throw new InvalidOperationException($"\"{node.Name}\" has no \"{path}\".");

    public static T Part<T>(this Node node) where T : Component => node.Get<T>() ?? throw new InvalidOperationException($"\"{node.Name}\" has no {typeof(T).Name}.");
}
