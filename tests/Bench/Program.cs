using Lumavo.Bench;

(string Name, Action Run)[] all = [("drawing", DrawingBench.Run), ("interface", InterfaceBench.Run)];

foreach (var (name, run) in all)
    if (args.Length == 0 || args.Any(name.Contains)) run();
