using Lumavo.Engine;

namespace Lumavo.Packer;

/// <summary>Lets components that help authors do their work, and writes down what came of it.</summary>
internal static class Workshop
{
    /// <summary>The folder of a thing that was made or changed; what was there already wasn't written.</summary>
    public sealed record Result(string Folder, bool IsWritten);

    /// <summary>A thing that may change, with the words of the bundle that it came from.</summary>
    private sealed record Piece(Node Thing, BundleWriter Writer)
    {
        private readonly string before = Writer.Describe(Thing);

        public bool HasChanged => Thing.Exists() && Writer.Describe(Thing) != before;
    }

    /// <param name="folders">The bundle that holds the components, and further things for them to work on.</param>
    /// <param name="calls">Id and operation of each, such as "makers.CreateTextPrefabs".</param>
    /// <param name="into">Each thing that was made or changed becomes a folder of its own below this one.</param>
    public static IReadOnlyList<Result> Run(string[] folders, string[] calls, string into)
    {
        var (root, writer) = Open(folders[0]);
        var others = folders.Skip(1).Select(Open).ToArray();
        var known = root.Children.ToArray().Select(thing => new Piece(thing, writer)).Concat(others.Select(other => new Piece(other.Root, other.Writer))).ToArray();
        foreach (var work in calls.Select(call => Find(root, call)).ToArray()) work();
        Host.Step(0);

        var made = Scenes.Active.Roots.Where(thing => thing != root && !Array.Exists(others, other => other.Root == thing)).Select(thing => (thing, writer));
        var changed = known.Where(piece => piece.HasChanged).Select(piece => (piece.Thing, piece.Writer));
        var results = made.Concat(changed).ToArray();
        // Two titles may differ only in letters that names can't have.
        if (results.GroupBy(piece => FolderOf(piece.Item1), StringComparer.OrdinalIgnoreCase).FirstOrDefault(alike => alike.Count() > 1) is { } twice)
            throw new InvalidDataException($"{twice.Count()} things would become the same folder, {twice.Key}: give them titles that differ more.");
        return [.. results.Select(piece => Write(piece.Item2, piece.Item1, into))];
    }

    private static (Node Root, BundleWriter Writer) Open(string folder)
    {
        folder = Path.TrimEndingDirectorySeparator(Path.GetFullPath(folder));
        var root = ContentBundle.OpenNow(folder).Templates[0].Create();
        root.Name = PlainName(root);
        return (root, new BundleWriter(folder));
    }

    /// <summary>Only what was handed in to be changed is replaced: on all else somebody may have worked by hand since it was made.</summary>
    private static Result Write(BundleWriter writer, Node thing, string into)
    {
        string folder = Path.Combine(into, FolderOf(thing));
        if (Path.Exists(folder) && !writer.IsFrom(folder)) return new(folder, IsWritten: false);
        writer.Write(thing, folder);
        return new(folder, IsWritten: true);
    }

    private static string FolderOf(Node thing)
    {
        char[] refused = Path.GetInvalidFileNameChars();
        return string.Concat(PlainName(thing).Select(letter => refused.Contains(letter) ? '-' : letter)) + ".bundle";
    }

    private static string PlainName(Node thing) => thing.Name.Replace("(Clone)", "");

    private static Action Find(Node root, string call)
    {
        var parts = call.Split('.', 2);
        if (parts.Length < 2) throw new InvalidDataException($"\"{call}\" should be an id and an operation, such as \"makers.CreateTextPrefabs\".");
        var things = root.Below().SelectMany(node => node.Components.ToArray().Prepend<EngineObject>(node)).ToArray();
        var named = things
            .Where(thing => BundleOrigins.IdOf(thing) == parts[0] || thing is Component component && BundleOrigins.IdOf(component.Node) == parts[0])
            .ToArray();
        if (named.Length == 0)
            throw new InvalidDataException($"There is no \"{parts[0]}\".{BundleFaults.Offer(parts[0], things.Select(BundleOrigins.IdOf).OfType<string>())}");
        string operation = parts[1].TrimEnd('(', ')');
        foreach (var thing in named)
            if (ContentTable.Of(thing.GetType()).Operations.TryGetValue(operation + "()", out var found)) return () => Do(call, () => found.Call(thing, null));
        var known = named.SelectMany(thing => ContentTable.Of(thing.GetType()).Operations.Values.Select(entry => entry.Name));
        throw new InvalidDataException($"\"{parts[0]}\" can't do that.{BundleFaults.Offer(operation, known)}");
    }

    private static void Do(string call, Action work)
    {
        try { work(); }
        catch (InvalidOperationException error) { throw new InvalidDataException($"\"{call}\" works only in the running program: {error.Message}", error); }
    }
}
