/*
 * Reads the options, then either adds one account and ends, or starts the server, prints its links
 * and hints and waits until it stops. The exit code is 0 after a normal end and 1 after unusable
 * arguments or an expected error.
 */
using Lumavo.ContentServer;

if (ServerOptions.Read(args) is not { } options)
{
    Console.WriteLine(ServerOptions.Help);
    // Help counts as success only when it was the sole argument.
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
    // The read-only token is added only when the server is open to the network.
    Terminal.Tell($"{server.Address}#{server.Tokens.Author}{(options.IsForNetwork ? $"#{server.Tokens.ReadOnly}" : "")}");
    foreach (var (login, password) in server.NewAuthors) Terminal.Tell($"New author: {login} with the password {password}");
    if (server.NewAuthors.Count > 0) Terminal.Tell("To log in, open the guide's settings and tap three times quickly on \"Lumavo\" at their end.");
    Terminal.Tell($"Visitors' questions: {server.Address}/support/desk#{server.Tokens.Author}");
    if (server.IsFirstStart && !options.IsEmpty && server.EditionFolder is { } edition)
        Terminal.Tell($"Tour, texts and media are those of {edition}. For another edition, name it with --edition and take a new --data folder.");
    // With an empty server, neither this hint nor the one above applies.
    if (!server.IsFirstStart && !options.IsEmpty)
        Terminal.Tell($"""
            Tour, texts and media are those of its first start and what authors have sent since; it doesn't look into the edition's folder again.
            Texts that you have changed there go row by row into {server.TextsFile}. Don't replace that file: it holds the authors' texts, too.
            For another edition, take a new --data folder.
            """);
    await server.Wait();
    return 0;
}
catch (Exception error) when (error is ServerException or UnauthorizedAccessException)
{
    // Only expected errors end in one line; any other keeps its stack trace.
    Terminal.Remark(error.Message);
    return 1;
}
