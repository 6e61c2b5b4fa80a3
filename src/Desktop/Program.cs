using Lumavo.Desktop;
using Lumavo.General;
using Lumavo.Network;

return Launcher.Run(args, options =>
{
    if (options.Server is { } server && !ContentServer.TryUse(server))
        throw new UsageException("A server's address begins with https, or with http on this machine.");
    return new Tour(Edition.Load(options.Edition), options.Place);
}, show: Path.Combine(Tour.Root, "tests", "visits", "straight.txt"));
