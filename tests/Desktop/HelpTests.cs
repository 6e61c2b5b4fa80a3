/*
 * Runs a real content server on a temporary folder and checks the support conversation from both
 * ends. The visitor's side goes through the app's own buttons, the desk's side through web
 * requests with the author's token. Go paces the taps, Post sends one request and returns its
 * status and body, and Desk optionally answers before it lists what the desk sees. Server and
 * folder belong to one test and end with it.
 */
using System.Text;
using Lumavo.ContentServer;
using Lumavo.Desktop.Script;
using Lumavo.Engine;
using Newtonsoft.Json.Linq;

namespace Lumavo.Desktop.Tests;

/// <summary>The guide in a visitor's hand, and the support desk's own server.</summary>
public sealed class HelpTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("lumavo-help-").FullName;
    private readonly Server server;

    /// <summary>
    /// Port 0 lets the system pick a free port, so requests must take the address from the server.
    /// The start runs on a pool thread so that blocking on its result can't hold up its own
    /// continuations.
    /// </summary>
    public HelpTests() => server = Task.Run(() => Server.Start(new() { Port = 0, Data = folder })).Result;

    public void Dispose()
    {
        // The server must have ended before its data folder is deleted beneath it.
        Task.Run(() => server.DisposeAsync().AsTask()).Wait();
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void A_visitors_question_reaches_the_desk_and_its_answer_the_visitor()
    {
        using var visit = Visit.Start(new Options { Device = "phone", Server = $"{server.Address}#{server.Tokens.Author}" });
        Visit.AllowEverything();
        visit.WaitFor("Onboarding.Skip", 60);
        visit.Tap("Onboarding.Skip");
        visit.Wait(1);
        Go(visit, "Button.settings", "Settings.Help", "Support.FindAnswer", "The board isn't found", "Support.Ask", "Support.Contact.Email.Field");
        visit.Type("jonas@mail");
        Go(visit, "Button.Continue");
        visit.Do("expect Support.Contact.Invalid");
        Go(visit, "Support.Contact.Email.Field");
        visit.Type(".example");
        Go(visit, "Button.Continue", "Field");
        visit.Type("Where is it?");
        Go(visit, "Button.arrow-up");
        visit.WaitFor("Where is it?");

        var asked = Assert.Single(Desk());
        Assert.Equal(("demo App - Support Request", "jonas@mail.example", "Where is it?"), ((string?)asked["subject"], (string?)asked["email"], (string?)asked["text"]));
        // The question's number comes from the desk's own listing. Three answers are sent, which
        // is the 3 the visitor is expected to see after going back, and which must be gone once
        // the conversation has been opened.
        foreach (string text in (string[])["Thank you for writing.", "Behind the crane.", "Look up!"]) Desk(new { question = (long)asked["question"]!, text });
        for (int i = 0; i < 4; i++) Go(visit, "key Escape");
        visit.Wait(6);
        visit.Do("expect 3");
        Go(visit, "Settings.Help", "Support.YourQuestions", "Where is it?");
        visit.Do("expect \"Behind the crane.\"");
        for (int i = 0; i < 3; i++) Go(visit, "key Escape");
        Assert.DoesNotContain("3", visit.Texts);
    }

    [Theory]
    [InlineData("messages", """{ "text": " " }""", 400)]
    [InlineData("messages", """{ "question": "guessed", "text": "Hello" }""", 404)]
    [InlineData("messages/find", """{ "questions": ["guessed"], "after": 0 }""", 200)]
    [InlineData("messages/find", "{}", 400)]
    [InlineData("desk/messages", """{ "question": 1, "text": "I am no staff" }""", 401)]
    public void Strangers_learn_and_change_nothing(string what, string sent, int status)
    {
        // Only the search succeeds, and it finds an empty list for a question that was guessed;
        // the refusals carry no body that would tell a stranger more.
        Assert.Equal((status, status == 200 ? "[]" : ""), Post(what, sent));
        // 1 << 19 is 524,288 letters, a text the server must turn down as a bad request.
        Assert.Equal(400, Post("messages", $$"""{ "text": "{{new string('a', 1 << 19)}}" }""").Status);
        Assert.Empty(Desk());
    }

    /// <summary>
    /// A step that begins with "key " is played as a script command, and any other is the name or
    /// text of something to tap. The second after each step gives the next view time to come up.
    /// </summary>
    private static void Go(Visit visit, params string[] steps)
    {
        foreach (string step in steps)
        {
            if (step.StartsWith("key ", StringComparison.Ordinal)) visit.Do(step);
            else visit.Tap(step);
            visit.Wait(1);
        }
    }

    /// <summary>
    /// A refusal comes back as a status rather than an exception, because PostAsync doesn't throw
    /// for one; that lets the callers compare 400, 401 and 404.
    /// </summary>
    private (int Status, string Text) Post(string what, string content, string token = "")
    {
        using var web = new HttpClient { DefaultRequestHeaders = { Authorization = new("Bearer", token) } };
        return Task.Run(async () =>
        {
            var answer = await web.PostAsync($"{server.Address}/support/{what}", new StringContent(content, Encoding.UTF8, "application/json"));
            return ((int)answer.StatusCode, await answer.Content.ReadAsStringAsync());
        }).Result;
    }

    /// <summary>As the desk's page asks.</summary>
    private JArray Desk(object? answer = null)
    {
        // An answer is posted before the list is fetched, so the result already reflects it.
        // GetStringAsync throws on a status that isn't a success, so the fetch needs no check of
        // its own.
        if (answer is not null) Assert.Equal(204, Post("desk/messages", Json.Write(answer), server.Tokens.Author).Status);
        using var web = new HttpClient { DefaultRequestHeaders = { Authorization = new("Bearer", server.Tokens.Author) } };
        return JArray.Parse(Task.Run(() => web.GetStringAsync($"{server.Address}/support/desk/messages")).Result);
    }
}
