using Lumavo.Bench;

(string Name, Action Run)[] all =
[
<<<<<<< HEAD
    ("canvas", CanvasBench.Run),
=======
    ("frame", FrameBench.Run),
>>>>>>> main
    ("drawing", DrawingBench.Run),
    ("media", MediaBench.Run),
];

foreach (var (name, run) in all)
    if (args.Length == 0 || args.Any(name.Contains)) run();
