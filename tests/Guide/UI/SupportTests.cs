/*
 * Checks the support desk's client against a small desk held in memory. The constructor enters the
 * edition, then routes HTTP calls to Answer and notes the announcements of unread answers in
 * order. Questions sent by the program reach Write by way of Answer, while the tests call Write
 * directly to play the desk's reply. The program picks such replies up while the host runs, so
 * each check comes after a Run long enough for that. The last two tests need no desk and read the
 * help articles from their files.
 */
using Newtonsoft.Json.Linq;

namespace Lumavo.Tests.UI;

/// <summary>The help of an edition with a support desk, which answers from memory here.</summary>
public sealed class SupportTests : GuideTest
{
    /// <summary>
    /// The desk's whole memory in order of arrival. Numbers and new ids are taken from its count,
    /// so taking a message out would give a number twice.
    /// </summary>
    private readonly List<JObject> messages = [];
    private readonly List<string> announced = [];

    public SupportTests()
    {
        Enter("self-guided");
        Http.Handler = (call, _) => Task.FromResult(Answer(call));
        Messages.Get<NewZendeskMessage>().AddListener(count => announced.Add($"{count}"));
        Messages.Get<AllZendeskMessagesRead>().AddListener(() => announced.Add("read"));
    }

    private static Global Global => Global.Instance;
    private static SupportRequests Requests => ZendeskNotificationController.zendeskNode!.Get<SupportRequests>()!;

    [Fact]
    public void Unread_answers_are_announced_until_they_are_read()
    {
        // Null begins a new question. The desk finds no id in the call and makes one from its
        // count, here "id0", which Send hands back for the replies below.
        string id = Await(Requests.Send(null, "Where is the board?"))!;
        Assert.Equal("self-guided App - Support Request", (string?)messages[0]["subject"]);
        Host.Run(3.1);
        Assert.Equal(["0"], announced);
        Write(id, "Behind the crane.", isAnswer: true);
        Write(id, "Look up!", isAnswer: true);
        Host.Run(6);
        // The first announcement after the replies still says 0, the next one counts both
        // together.
        Assert.Equal(["0", "0", "2"], announced);
        Requests.MarkRead(Requests.Questions[0]);
        Host.Run(3);
        Assert.Equal(["0", "0", "2", "read", "0"], announced);
    }

    [Fact]
    public void Everybody_finds_only_their_own_questions_and_those_again()
    {
        Await(Requests.Send(null, "A visitor's"));
        LogIn("ada@lumavo.example");
        // The visitor's question must vanish from view with the login, yet come back after the
        // logout below.
        Assert.Empty(Known());
        Await(Requests.Send(null, "An author's"));
        Assert.Equal("ada@lumavo.example", (string?)messages[^1]["email"]);
        Global.loginViewController.Logout();
        Host.Run(4);
        Assert.Equal(["A visitor's"], Known());
        Assert.Equal("", ZendeskNotificationController.zendeskNode!.Get<SupportClient>()!.Identity.Email);
        LogIn("ada@lumavo.example");
        Assert.Equal(["An author's"], Known());
    }

    [Fact]
    public void Who_writes_sees_the_caret_above_the_keyboard_and_the_words_stay_until_they_have_arrived()
    {
        Device.ShowsKeyboard = true;
        ZendeskNotificationController.zendeskNode!.Get<SupportClient>()!.Identity = new("ada@lumavo.example", "");
        string id = Await(Requests.Send(null, "The first"))!;
        // With the question itself this makes the 21 messages that are counted below.
        for (int i = 0; i < 20; i++) Write(id, $"Answer {i}", isAnswer: true);
        Messages.Get<OpenZendeskMenu>().Send();
        Touch("Support.YourQuestions");
        Touch("The first");
        var field = Scenes.Find<InputFieldKeyboardHelper>()!.resizeVerticalInputField;
        var list = field.Node.Above<ScrollView>()!;
        // Taken before writing, so that the last check can tell whether the list got its room back
        // once the keyboard had gone.
        float height = list.Content!.Height;

        field.BeginEdit();
        for (int i = 0; i < 8; i++)
        {
            InputFeed.Type($"Line {i}\n");
            Host.Run(0.5);
            // Y grows upwards, so the caret must stay above the keyboard's top edge after each new
            // line, however tall the field becomes.
            Assert.InRange(field.Caret.Y, Device.KeyboardHeight + 1, Screen.Height);
        }
        Engine.Network.IsOffline = true;
        Touch("Button.arrow-up");
        // A failed sending keeps the words in the field and adds nothing to the desk's 21
        // messages; the second touch sends the same words.
        Assert.Contains("Line 7", field.Text);
        Assert.Equal(21, messages.Count);
        Engine.Network.IsOffline = false;
        Touch("Button.arrow-up");
        Host.Run(1);
        Assert.Equal(("", 22, 0f), (field.Text, messages.Count, Device.KeyboardHeight));
        Assert.InRange(list.Content!.Height, height, height + 900);
    }

    /// <summary>Enter leads from the address to the name, and there it sends both.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void Whoever_mistypes_an_address_goes_on_writing_there_with_open_or_closed_eyes(bool listens)
    {
        Messages.Get<OpenZendeskMenu>().Send();
        Touch("Support.YourQuestions");
        ScreenReader.IsActive = listens;
        Scenes.Find<ZendeskContactFormView>()!.Node.Find<TextField>()!.BeginEdit();
        // The first Enter leads to the name, the second finds "jonas@mail" wanting and leads back.
        // ".example" is then added to what stands there, the third Enter leads to the name again,
        // and the fourth, with nothing typed, sends both.
        foreach (string words in (string[])["jonas@mail", "Jonas", ".example", ""])
        {
            InputFeed.Type(words);
            InputFeed.KeyDown(Key.Enter);
            InputFeed.KeyUp(Key.Enter);
            Host.Run(0.5);
        }
        Assert.Equal(new SupportIdentity("jonas@mail.example", "Jonas"), ZendeskNotificationController.zendeskNode!.Get<SupportClient>()!.Identity);
    }

    /// <summary>
    /// Three ways to be unusable: JSON that breaks off, JSON that is whole but has an article
    /// without title or steps, and a bare null that parses to nothing.
    /// </summary>
    [Theory]
    [InlineData("""[{ "name": "Kamera", "icon": "camera", "articles": [{ "title": "Nur""")]
    [InlineData("""[{ "name": "Kamera", "icon": "camera", "articles": [{ "steps": null }] }]""")]
    [InlineData("null")]
    public void Articles_that_are_cut_in_half_are_read_in_another_language(string file)
    {
        string folder = Path.Combine(Files.DataFolder, "edition");
        Files.Write(Path.Combine(folder, "support/articles/de.json"), file);
        // First place in the list lets this folder's de.json come before the one that is shipped.
        Resources.Folders.Insert(0, folder);
        Assert.Equal("Camera", HelpArticles.Load("de")[0].name);
    }

    [Theory]
    [InlineData("en"), InlineData("de"), InlineData("ar")]
    public void Every_language_has_the_ten_articles(string language)
    {
        var topics = HelpArticles.Load(language);
        Assert.Equal(10, topics.Sum(topic => topic.articles.Length));
        // Icons must agree in number and order with the English topics, while the first name must
        // differ, so a file merely copied from English fails.
        Assert.Equal(HelpArticles.Load("en").Select(topic => topic.icon), topics.Select(topic => topic.icon));
        Assert.Equal(language == "en", topics[0].name == "Camera");
    }

    private static IEnumerable<string> Known() => Requests.Questions.Select(question => question.Title);

    private static void LogIn(string login)
    {
        Await(Global.userManager.LoginWithUserAndPassword(login, "Twelve ships"));
        Host.Run(4);
    }

    /// <summary>
    /// Plays the server. A call without JSON gets a 404, an address ending in "/find" gets the
    /// messages of the named questions numbered above "after", and other JSON is stored as a new
    /// message. With messages 1 to 3 under id0, an "after" of 1 answers 2 and 3.
    /// </summary>
    private HttpAnswer Answer(HttpCall call)
    {
        if (call.Json is null) return new(HttpOutcome.HttpError, 404, [], "Not here", null);
        var sent = JObject.Parse(call.Json);
        lock (messages)
        {
            if (call.Address.EndsWith("/find", StringComparison.Ordinal))
            {
                var ids = sent["questions"]!.Values<string>();
                return Json(new JArray(messages.Where(message => ids.Contains((string?)message["question"]) && (int)message["number"]! > (int)sent["after"]!)));
            }
            return Json(Write((string?)sent["question"] ?? $"id{messages.Count}", (string)sent["text"]!, isAnswer: false, sent));
        }
    }

    /// <summary>
    /// Copies the fields that were sent, such as subject and email, and then sets its own over
    /// them. Numbers begin at 1, so an "after" of 0 finds the first message too. The moment is the
    /// same for all, which leaves the number to tell their order.
    /// </summary>
    private JObject Write(string question, string text, bool isAnswer, JObject? sent = null)
    {
        var message = new JObject(sent ?? [])
        {
            ["question"] = question, ["number"] = messages.Count + 1, ["text"] = text,
            ["isAnswer"] = isAnswer, ["moment"] = "2026-05-12T09:30:00Z",
        };
        messages.Add(message);
        return message;
    }

    private static HttpAnswer Json(JToken content) => new(HttpOutcome.Success, 200, System.Text.Encoding.UTF8.GetBytes(content.ToString()), null, "application/json");
}
