namespace Lumavo.UI;

/// <summary>Something that was written in a question, by who asked or by the desk.</summary>
public sealed record SupportMessage(string question, int number, string text, bool isAnswer, DateTimeOffset moment);

/// <summary>Carries questions to the support desk's server, and its answers back.</summary>
public sealed class SupportProvider(string address)
{
    private const double Patience = 15;

    /// <summary>Without a question's id it begins a new one. None when it didn't arrive.</summary>
    public async Task<SupportMessage?> Send(string? question, string subject, SupportIdentity from, string text)
    {
        var answer = await Ask("messages", new { question, subject, email = from.Email, name = from.Name, text });
        return JsonAnswer.Read<Receipt>(answer.Text) is { question.Length: > 0 } taken ? new(taken.question, taken.number, text, isAnswer: false, Clock.UtcNow) : null;
    }

    /// <summary>All that was written in these questions after the message of that number; none when nobody answers.</summary>
    public async Task<SupportMessage[]?> Find(string[] questions, int after)
    {
        var found = JsonAnswer.Read<SupportMessage?[]>((await Ask("messages/find", new { questions, after })).Text);
        return found is null ? null : [.. found.OfType<SupportMessage>().Where(static message => message is { question: not null, text: not null })];
    }

    private async Task<HttpAnswer> Ask(string what, object content)
    {
        var answer = await Http.SendPatiently(new("POST", $"{address}/{what}") { Json = Json.Write(content), Timeout = Patience });
        // Being offline is nothing to report.
        if (answer.Outcome == HttpOutcome.HttpError) Log.Warning($"The support desk refuses: {answer.Error}");
        return answer.IsSuccess ? answer : answer with { Body = [] };
    }

    private sealed record Receipt(string question, int number);
}
