using Lumavo.ContentServer;

namespace Lumavo.Tests.Content;

/// <summary>The content room with a real server of its own, over a real connection.</summary>
public abstract class ServedTest : ContentTest
{
    private protected readonly string folder = Directory.CreateTempSubdirectory("lumavo-server-").FullName;
    private protected readonly Server server;

    /// <summary>What hotels and trains answer in a server's place until one has logged in there.</summary>
    private protected static Task<HttpAnswer> Page => Task.FromResult(new HttpAnswer(HttpOutcome.Success, 200, "<html>"u8.ToArray(), null, "text/html; charset=utf-8"));

    protected ServedTest(params ReadOnlySpan<string> logins)
    {
        server = Task.Run(() => Server.Start(new() { Port = 0, Data = folder, IsEmpty = true })).Result;
        foreach (string login in logins) server.Accounts.Add(login, "secret");
        Settings.accountsOrigin = server.Address;
    }

    public override void Dispose()
    {
        base.Dispose();
        Task.Run(() => server.DisposeAsync().AsTask()).Wait();
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>Where the server keeps what a login has sent.</summary>
    private protected string SentBy(string login) => Path.Combine(folder, "files", "guides", login, DatabaseManager.databaseFileName);

    private protected static void Answer(string button)
    {
        Assert.True(Until(() => Global.Instance.genericPopup.currentlyActive), "Nobody asks.");
        Pointer.Click(Global.Instance.genericPopup.Node.FindAll<TextGraphic>().First(label => label.Text == button).Node.Above<Button>()!.Node);
        Host.Run(1);
    }
}
