using Lumavo.Bench;

switch (args.FirstOrDefault())
{
    case StartBench.Picture: LeaveAfter(StartBench.ShowPicture); break;
    case StartBench.Window: LeaveAfter(StartBench.ShowWindow); break;
    case RelayBench.Forwarder: LeaveAfter(BareForwarder.Run); break;
    case RestBench.Map: LeaveAfter(RestBench.ShowMap); break;
    case RestBench.Window: LeaveAfter(RestBench.ShowWindow); break;
}

// Every class called …Bench takes part; arguments choose by name.
foreach (var type in typeof(Report).Assembly.GetTypes().Where(type => type.Name.EndsWith("Bench")).OrderBy(type => type.Name))
    if (args.Length == 0 || args.Any(part => type.Name.Contains(part, StringComparison.OrdinalIgnoreCase)))
    {
        // What one bench awaits must not come back in the frames of the one before, which nobody steps any more.
        SynchronizationContext.SetSynchronizationContext(null);
        type.GetMethod("Run")!.CreateDelegate<Action>()();
    }

// The process ends at once, without tidying up.
static void LeaveAfter(Action picture)
{
    picture();
    Environment.Exit(0);
}
