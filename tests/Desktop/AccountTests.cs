/*
 * Plays whole visits through the user interface against a content server that runs in the same
 * process. Each test gets its own server and temporary folder from the constructor, with one
 * author's account, and Dispose removes both. The first test passes one tablet from a guest to the
 * author and back, and checks whose questions are shown. The second lets an author make and send a
 * tour, then opens its link on another device. The helpers at the end expect a certain view to be
 * open and leave a known one behind, so their order matters.
 */
using Lumavo.ContentServer;
using Lumavo.Engine;

namespace Lumavo.Desktop.Tests;

/// <summary>One tablet in several hands, with a real server behind it.</summary>
public sealed class AccountTests : IDisposable
{
    private const string Author = "mara@oldharbour.example", Password = "Twelve ships";

    private readonly string folder = Directory.CreateTempSubdirectory("lumavo-accounts-").FullName;
    private readonly Server server;

    public AccountTests()
    {
        // Port 0 lets the system choose a free one, so the tests read the address from the server
        // afterwards. Task.Run keeps the blocking wait from holding up continuations that would
        // want this thread's context.
        server = Task.Run(() => Server.Start(new() { Port = 0, Data = folder })).Result;
        server.Accounts.Add(Author, Password);
    }

    public void Dispose()
    {
        // The server ends before its data folder is deleted, as it may still use files there.
        Task.Run(() => server.DisposeAsync().AsTask()).Wait();
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// Four turns on one device: a guest asks, the author logs in and asks, a guest continues, the
    /// author comes back. Each turn looks for the other's question, and the last two also for their
    /// own, so a list that merely stayed empty would fail.
    /// </summary>
    [Fact]
    public void Nobody_finds_what_somebody_else_left_and_who_comes_back_finds_their_own()
    {
        using var visit = Visit.Start(new Options { Server = $"{server.Address}#{server.Tokens.Author}" });
        visit.WaitFor("Onboarding.Skip");
        visit.Tap("Onboarding.Skip");
        visit.Tap("Allow");
        visit.Wait(2);
        visit.Tap("Button.settings");
        visit.Wait(1);
        Ask(visit, "Where is the whale?", address: "jonas@mail.example");

        LogIn(visit);
        OpenQuestions(visit);
        Assert.DoesNotContain("Where is the whale?", visit.Texts);
        CloseHelp(visit);
        Ask(visit, "Who else changes this tour?");

        visit.Tap("Log out");
        visit.WaitFor("Login.Title");
        // Logging out leads to the login view, which may not show the next person who was here.
        Assert.DoesNotContain(Author, visit.Texts);
        visit.Tap("Button.Continue");
        visit.Wait(2);
        Assert.Null(Users.UserManager.CurrentLogin);
        // The first ends the writing in the field that was pointed out.
        visit.Do("key Escape");
        visit.Do("key Escape");
        visit.Wait(1);
        visit.Tap("Button.settings");
        visit.Wait(1);
        // Another address than the guest gave before, and yet the guest's question has to be
        // there: what counts is that nobody is logged in.
        OpenQuestions(visit, "somebody@mail.example");
        Assert.DoesNotContain("Who else changes this tour?", visit.Texts);
        Assert.Contains("Where is the whale?", visit.Texts);
        CloseHelp(visit);

        LogIn(visit);
        OpenQuestions(visit);
        Assert.Contains("Who else changes this tour?", visit.Texts);
    }

    /// <summary>
    /// The author's visit ends before the stranger's begins, so the tour can reach the stranger
    /// only through the server and the link.
    /// </summary>
    [Fact]
    public void A_tour_made_from_nothing_reaches_a_strangers_phone_by_its_link()
    {
        // Nor does the server have one for everybody.
        File.Delete(Path.Combine(folder, "files", Lumavo.General.Database.DatabaseManager.databaseFileName));
        var options = new Options { Edition = "workshop", Server = $"{server.Address}#{server.Tokens.Author}" };
        string link;
        using (var author = Visit.Start(options))
        {
            author.WaitFor("Onboarding.Skip");
            author.Tap("Onboarding.Skip");
            author.Tap("Allow");
            WriteLogin(author);
            author.WaitFor("Untitled (1)", 20);
            author.Tap("Button.settings");
            // Before anything was sent, the settings ask for that first; after the upload the same
            // place shows the text with the link.
            author.WaitFor("Share.SendFirst");
            author.Wait(0.5);
            author.Do("key Escape");
            author.Wait(1);
            author.Tap("Button.pencil");
            author.WaitFor("Give it a name");
            author.Tap("Give it a name");
            author.Type("The lost compass");
            author.Tap("Button.OK");
            author.Wait(1);
            author.Tap("Button.arrow-left");
            author.WaitFor("Popup.UploadDatabase.Title");
            author.Tap("Button.Yes");
            author.WaitFor("Toast.TourSent");
            author.Tap("Button.settings");
            author.WaitFor("Share.Text");
            // Single also fails when two texts contain a link, so the test can't pick the wrong
            // one.
            link = author.Texts.Single(text => text.Contains("/portal?", StringComparison.Ordinal));
        }
        // The copy keeps edition and server and changes the device and the link.
        using var stranger = Visit.Start(options with { Device = "phone", Link = link });
        stranger.WaitFor("Onboarding.Skip");
        stranger.Tap("Onboarding.Skip");
        stranger.Tap("Allow");
        stranger.WaitFor("The lost compass");
        // The stranger comes as a traveller, although these options carry the author's token as
        // well.
        Assert.Equal("Traveller", stranger.State("persona"));
    }

    /// <summary>
    /// Needs the settings open: three taps on the name there lead to the login. The wait for "Log
    /// out" shows that the server has accepted it and that the settings are back.
    /// </summary>
    private static void LogIn(Visit visit)
    {
        for (int i = 0; i < 3; i++) visit.Tap("Lumavo");
        WriteLogin(visit);
        visit.WaitFor("Log out", 20);
        visit.Wait(0.5);
    }

    /// <summary>
    /// Typing goes to the field tapped last, so each tap has to come right before its text; Enter
    /// sends the form.
    /// </summary>
    private static void WriteLogin(Visit visit)
    {
        visit.WaitFor("Login.Title");
        visit.Wait(0.5);
        visit.Tap("Login.UserName");
        visit.Type(Author);
        visit.Tap("Login.Password");
        visit.Type(Password);
        visit.Do("key Enter");
    }

    /// <summary>
    /// Begins and ends in the settings, so calls can follow each other. The single Escape leaves
    /// the question just sent, and CloseHelp goes the rest of the way.
    /// </summary>
    private static void Ask(Visit visit, string question, string? address = null)
    {
        OpenQuestions(visit, address);
        visit.Tap("Support.Ask");
        visit.Wait(1);
        visit.Tap("Support.Write");
        visit.Type(question);
        visit.Tap("Button.arrow-up");
        visit.Wait(2);
        visit.Do("key Escape");
        visit.Wait(1);
        CloseHelp(visit);
    }

    /// <summary>
    /// Leaves the list of questions open for the caller to read and then close with CloseHelp. A
    /// guest is asked for an address first and has to pass one; whoever is logged in passes none.
    /// </summary>
    private static void OpenQuestions(Visit visit, string? address = null)
    {
        visit.Tap("Settings.Help");
        visit.Wait(1);
        visit.Tap("Support.YourQuestions");
        visit.Wait(1);
        if (address is null) return;
        visit.Tap("Support.Contact.Email.Field");
        visit.Type(address);
        visit.Tap("Button.Continue");
        visit.Wait(2);
    }

    /// <summary>
    /// One Escape for each of the two views that OpenQuestions went through, with a second for each
    /// to close.
    /// </summary>
    private static void CloseHelp(Visit visit)
    {
        for (int i = 0; i < 2; i++)
        {
            visit.Do("key Escape");
            visit.Wait(1);
        }
    }
}
