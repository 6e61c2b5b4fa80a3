using Lumavo.ContentServer;

if (ServerOptions.Read(args) is not { } options)
{
    Console.WriteLine(ServerOptions.Help);
    return args is ["--help" or "-h"] ? 0 : 1;
}
await using var server = await Server.Start(options);
if (options.NewLogin is { } account)
{
    server.Backend.AddAccount(account.Login, account.Password);
    return 0;
}
Console.WriteLine($"{server.Address}#{server.Tokens.Author}");
await server.Wait();
return 0;
