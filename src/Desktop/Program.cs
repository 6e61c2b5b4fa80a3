/*
 * Hands the arguments to Launcher.Run, whose result is the exit status, with a callback that
 * builds the Tour for a Session.
 */
using Lumavo.Desktop;
using Lumavo.General;
using Lumavo.Network;

return Launcher.Run(args, options =>
{
    // Launcher has taken the data folder by now. TryUse is asked only if the option was given, and
    // a refusal ends the callback before an edition is loaded.
    if (options.Server is { } server && !ContentServer.TryUse(server))
        throw new UsageException("A server's address begins with https, or with http on this machine.");
    if (options.Relay is { } relay && !RelayServer.TryUse(relay))
        throw new UsageException("A relay is written HOST:PORT#KEY, as ./relay prints it.");
    var edition = Edition.Load(options.Edition);
    // One of several copies side by side leaves the links to the person's own.
    if (options is { Showing: Showing.Window, Script: null, Tile: null })
        DesktopLinks.Register(edition.Configuration.urlScheme, args, hasServer: options.Server is not null || edition.Configuration.accountsOrigin.Length > 0);
    return new Tour(edition, options.Place, options.Anchors);
}, show: Path.Combine(Tour.Root, "tests", "visits", "straight.txt"));
