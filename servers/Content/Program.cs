using Lumavo.ContentServer;

if (ServerOptions.Read(args) is not { } options)
{
    Console.WriteLine(ServerOptions.Help);
    return args is ["--help" or "-h"] ? 0 : 1;
}
try
{
    if (options.NewLogin is { } account)
    {
        using var store = Store.In(options.Data);
        new Accounts(store).Add(account.Login, account.Password);
        return 0;
    }
    await using var server = await Server.Start(options);
    Console.WriteLine($"{server.Address}#{server.Tokens.Author}{(options.IsForNetwork ? $"#{server.Tokens.ReadOnly}" : "")}");
    foreach (var (login, password) in server.NewAuthors) Console.WriteLine($"New author: {login} with the password {password}");
    if (server.NewAuthors.Count > 0) Console.WriteLine("To log in, open the guide's settings and tap three times quickly on \"Lumavo\" at their end.");
    await server.Wait();
    return 0;
}
catch (ServerException error)
{
    Console.Error.WriteLine(error.Message);
    return 1;
}
