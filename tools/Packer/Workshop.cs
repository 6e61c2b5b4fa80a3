using Lumavo.Engine;

namespace Lumavo.Packer;

/// <summary>Lets a component that helps authors do its work, and writes down what came of it.</summary>
internal static class Workshop
{
    /// <param name="call">Id and operation, such as "makers.CreateTextPrefabs".</param>
    /// <param name="into">Each thing that was made or changed becomes a folder of its own below this one.</param>
    /// <returns>The folders.</returns>
    public static IReadOnlyList<string> Run(string folder, string call, string into)
    {
        folder = Path.TrimEndingDirectorySeparator(Path.GetFullPath(folder));
        var root = ContentBundle.OpenNow(folder).Templates[0].Create();
        var writer = new BundleWriter(folder);
        var before = root.Children.ToArray().ToDictionary(thing => thing, writer.Describe);
        var work = Find(root, call);
        try { work(); }
        catch (InvalidOperationException error) { throw new InvalidDataException($"\"{call}\" works only in the running program: {error.Message}", error); }
        Host.Run(0.1);

        var made = Scenes.Active.Roots.Where(other => other != root);
        var changed = root.Children.ToArray().Where(thing => !before.TryGetValue(thing, out var text) || text != writer.Describe(thing));
        return [.. made.Concat(changed).Select(thing => Write(writer, thing, into))];
    }

    private static string Write(BundleWriter writer, Node thing, string into)
    {
        string name = string.Concat(thing.Name.Replace("(Clone)", "").Select(letter => Path.GetInvalidFileNameChars().Contains(letter) ? '-' : letter));
        string folder = Path.Combine(into, name + ".bundle");
        writer.Write(thing, folder);
        return folder;
    }

    private static Action Find(Node root, string call)
    {
        var parts = call.Split('.', 2);
        if (parts.Length < 2) throw new InvalidDataException($"\"{call}\" should be an id and an operation, such as \"makers.CreateTextPrefabs\".");
        var things = root.Below().SelectMany(node => node.Components.ToArray().Prepend<EngineObject>(node)).ToArray();
        var named = things.Where(thing => BundleOrigins.IdOf(thing) == parts[0] || thing is Component component && BundleOrigins.IdOf(component.Node) == parts[0]).ToArray();
        if (named.Length == 0) throw new InvalidDataException($"There is no \"{parts[0]}\".{BundleFaults.Offer(parts[0], things.Select(BundleOrigins.IdOf).OfType<string>())}");
        string operation = parts[1].TrimEnd('(', ')');
        foreach (var thing in named)
            if (ContentTable.Of(thing.GetType()).Operations.TryGetValue(operation + "()", out var found)) return () => found.Call(thing, null);
        throw new InvalidDataException($"\"{parts[0]}\" can't do that.{BundleFaults.Offer(operation, named.SelectMany(thing => ContentTable.Of(thing.GetType()).Operations.Values.Select(known => known.Name)))}");
    }
}
