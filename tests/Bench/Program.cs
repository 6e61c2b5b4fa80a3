using Lumavo.Bench;

(string Name, Action Run)[] all =
[
    ("canvas", CanvasBench.Run),
    ("content", ContentBench.Run),
    ("drawing", DrawingBench.Run),
    ("frame", FrameBench.Run),
    ("media", MediaBench.Run),
    ("start", StartBench.Run),
];

switch (args.FirstOrDefault())
{
    case StartBench.Picture: LeaveAfter(StartBench.ShowPicture); break;
    case StartBench.Window: LeaveAfter(StartBench.ShowWindow); break;
}
foreach (var (name, run) in all)
    if (args.Length == 0 || args.Any(name.Contains)) run();

// The process ends at once, without tidying up.
static void LeaveAfter(Action picture)
{
    picture();
    Environment.Exit(0);
}
