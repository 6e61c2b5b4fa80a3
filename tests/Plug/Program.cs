/*
 * Picks the role by the shape of the arguments: a named role for a child, the whole trial for none
 * or a number of rounds, and otherwise exit code 1.
 */
using Lumavo.Plug;

return args switch
{
    ["author", var data, var server, var password] => Author.Work(data, server, password),
    ["device", var data, var server, var password] => TwoDevices.Work(data, server, password),
    ["guest", var data, var server] => Guest.Work(data, server),
    ["server", .. var options] => await Child.Serve(options),
    [] => Plug.Pull(rounds: 20),
    [var rounds] when int.TryParse(rounds, out int count) => Plug.Pull(count),
    _ => 1,
};
