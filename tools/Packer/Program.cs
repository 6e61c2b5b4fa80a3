/*
 * Picks a job by the shape of the command line: list the vocabulary, check a folder, check and
 * pack it, or run components on it. Loading and its complaints go through Trial. The exit code is
 * 0 when the job succeeded, 1 when it found faults or couldn't write, and 2 when the arguments fit
 * no job.
 */
using Lumavo.Engine;
using Lumavo.Packer;

const string Help = """
    Checks and packs what authors write for scenes: folders with a bundle.json, models/ and media/.

      ./pack FOLDER           loads it as the program does and names what is wrong
      ./pack FOLDER FILE      packs it too, if nothing was
      ./pack --list [WORD]    tells all components with their settings, events and operations
      ./pack FOLDER [MORE…] --run ID.OPERATION… --to NEW
                              lets components that help authors do their work, and writes each thing
                              that they made or changed as a folder of its own below NEW;
                              further folders are things for them to work on.
                              What is there already stays, unless it is one of these

    """;

switch (args)
{
    case ["--list", .. var words] when words.Length < 2:
        Vocabulary.Print(Console.Out, words.FirstOrDefault() ?? "");
        return 0;
    case [var folder] when Directory.Exists(folder):
        return Check(folder) ? 0 : 1;
    // At least one folder must stand before --run and one operation between it and --to. With A
    // --run x.Y --to N, run is 1 and the length 5, so 1 < 2 holds; without x.Y it would be 1 < 1.
    case [_, .., "--to", var into] when Array.IndexOf(args, "--run") is > 0 and var run && run < args.Length - 3 && Array.TrueForAll(args[..run], Directory.Exists):
        using (var trial = new Trial()) return trial.Runs(args[..run], args[(run + 1)..^2], into) ? 0 : 1;
    case [var folder, var file] when Directory.Exists(folder):
        // Packing starts only after a check without complaints.
        return Check(folder) && Pack(folder, file) ? 0 : 1;
    default:
        Console.Error.Write(args is [] or ["--help"] or ["-h"] ? Help : $"There is no folder \"{args[0]}\".\n\n{Help}");
        return args is ["--help"] or ["-h"] ? 0 : 2;
}

static bool Pack(string folder, string file)
{
    try
    {
        Files.Write(file, packed => ContentBundle.Pack(folder, packed));
        Console.WriteLine($"Packed {file}");
        return true;
    }
    catch (Exception reason) when (reason is IOException or UnauthorizedAccessException)
    {
        Console.Error.WriteLine($"{file} can't be written: {reason.Message}");
        return false;
    }
}

static bool Check(string folder)
{
    using var trial = new Trial();
    return trial.Passes(folder);
}
