using System.Globalization;

namespace Lumavo.ContentServer;

/// <summary>
/// The support desk. Visitors ask without an account: each question gets a long random id, which only the device that asked
/// knows, and is shown to nobody else. Whoever has the authors' token reads and answers all of them.
/// </summary>
internal sealed class SupportApi(Store store, Tokens tokens)
{
    /// <summary>In characters; the guide stops typing long before.</summary>
    private const int LongestText = 10_000, LongestName = 200;

    private const int MostQuestions = 500;

    private const string Table = """
        create table if not exists messages (number integer primary key, question text, subject text, email text, name text, text text, answers integer, moment text);
        create index if not exists messages_of_question on messages (question);
        """;

    public void Map(WebApplication app)
    {
        store.Execute(Table);
        var support = app.MapGroup("/support");
        support.MapPost("/messages", Take);
        support.MapPost("/messages/find", Find);
        support.MapGet("/desk", () => Results.Text(SupportPage.Text, "text/html; charset=utf-8"));
        support.MapGet("/desk/messages", ShowAll);
        support.MapPost("/desk/messages", Answer);
    }

    /// <summary>Without an id it begins a new question.</summary>
    private IResult Take(Message sent)
    {
        if (!IsMeant(sent.text) || !IsShort(sent.subject) || !IsShort(sent.email) || !IsShort(sent.name)) return Results.BadRequest();
        if (sent.question != null && !Exists(sent.question)) return Results.NotFound();
        string question = sent.question ?? Tokens.Make();
        return Results.Json(new { question, number = Write(question, sent, answers: false) });
    }

    /// <summary>What was written in these questions after the last message that the device has.</summary>
    private IResult Find(Search wanted) => wanted.questions is { Length: <= MostQuestions } ids
        ? Results.Json(ids.Distinct().SelectMany(id => store.Query(
            "select number, text, answers, moment from messages where question = $question and number > $after order by number",
            row => new { question = id, number = row.GetInt64(0), text = row.GetString(1), isAnswer = row.GetBoolean(2), moment = row.GetString(3) },
            ("$question", id), ("$after", wanted.after))))
        : Results.BadRequest();

    /// <summary>The desk knows a question by the number of its first message; the ids stay between devices and server.</summary>
    private IResult ShowAll(HttpRequest request)
    {
        if (!tokens.IsAuthor(Tokens.Of(request))) return Results.Unauthorized();
        return Results.Json(store.Query(
            "select min(number) over (partition by question), subject, email, name, text, answers, moment from messages order by number",
            row => new
            {
                question = row.GetInt64(0), subject = row.GetString(1), email = row.GetString(2), name = row.GetString(3), text = row.GetString(4),
                isAnswer = row.GetBoolean(5), moment = row.GetString(6),
            }));
    }

    private IResult Answer(HttpRequest request, Reply sent)
    {
        if (!tokens.IsAuthor(Tokens.Of(request))) return Results.Unauthorized();
        if (!IsMeant(sent.text)) return Results.BadRequest();
        if (store.Query("select question from messages where number = $number", row => row.GetString(0), ("$number", sent.question)) is not [var question])
            return Results.NotFound();
        Write(question, new(question, null, null, null, sent.text), answers: true);
        return Results.NoContent();
    }

    private bool Exists(string question) => store.Query("select 1 from messages where question = $question limit 1", _ => true, ("$question", question)).Count > 0;

    private long Write(string question, Message sent, bool answers) => store.Query(
        "insert into messages (question, subject, email, name, text, answers, moment) "
            + "values ($question, $subject, $email, $name, $text, $answers, $moment) returning number",
        row => row.GetInt64(0),
        ("$question", question), ("$subject", sent.subject ?? ""), ("$email", sent.email ?? ""), ("$name", sent.name ?? ""),
        ("$text", sent.text!.Trim()), ("$answers", answers), ("$moment", DateTime.UtcNow.ToString("s", CultureInfo.InvariantCulture) + "Z"))[0];

    private static bool IsMeant(string? text) => !string.IsNullOrWhiteSpace(text) && text.Length <= LongestText;

    private static bool IsShort(string? text) => text is null or { Length: <= LongestName };

    private sealed record Message(string? question, string? subject, string? email, string? name, string? text);

    private sealed record Search(string[]? questions, long after);

    private sealed record Reply(long question, string? text);
}
