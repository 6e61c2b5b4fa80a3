using Lumavo.Desktop;
using Lumavo.General;
using Lumavo.Network;

return Launcher.Run(args, options =>
{
    if (options.Server is { } server && !ContentServer.TryUse(server))
        throw new UsageException("A server's address begins with https, or with http on this machine.");
    if (options.Relay is { } relay && !RelayServer.TryUse(relay))
        throw new UsageException("A relay is written HOST:PORT#KEY, as ./relay prints it.");
    return new Tour(Edition.Load(options.Edition), options.Place, options.Anchors);
}, show: Path.Combine(Tour.Root, "tests", "visits", "straight.txt"));
