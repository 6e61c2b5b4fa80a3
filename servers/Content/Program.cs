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
if (server.AuthorsPassword is { } password) Console.WriteLine($"The demo tour's author logs in as {DemoContent.Author} with the password {password}");
await server.Wait();
return 0;
