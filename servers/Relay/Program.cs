/*
 * Starts the relay from its arguments, tells its address and key, and waits for SIGINT or SIGTERM;
 * it ends with 1 when the arguments or the start fail.
 */
using System.Runtime.InteropServices;
using Lumavo.Engine;
using Lumavo.Relay;

if (RelayOptions.Read(args) is not { } options)
{
    Console.WriteLine(RelayOptions.Help);
    return args is ["--help" or "-h"] ? 0 : 1;
}
try
{
    using var relay = Server.Start(options);
    Terminal.Tell($"{relay.Address}#{relay.Key}");
    using var end = new ManualResetEventSlim();
    using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, End);
    using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, End);
    end.Wait();
    return 0;

    void End(PosixSignalContext signal)
    {
        // Keeps the signal from ending the process at once, so that Wait returns and the relay is
        // disposed.
        signal.Cancel = true;
        end.Set();
    }
}
catch (RelayException reason)
{
    Journal.Write(reason.Message);
    return 1;
}
