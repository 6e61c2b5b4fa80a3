using Lumavo.Bench;

(string Name, Action Run)[] all =
[
    ("canvas", CanvasBench.Run),
    ("frame", FrameBench.Run),
    ("drawing", DrawingBench.Run),
    ("media", MediaBench.Run),
    ("town", TownBench.Run),
];

foreach (var (name, run) in all)
    if (args.Length == 0 || args.Any(name.Contains)) run();
