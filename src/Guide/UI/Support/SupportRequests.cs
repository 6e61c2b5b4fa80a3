namespace Lumavo.UI;

/// <summary>A question with all that was written in it, oldest first.</summary>
public sealed record SupportQuestion(string Id, IReadOnlyList<SupportMessage> Messages)
{
    public int Unread { get; } = Messages.Count(message => message.isAnswer && message.number > SupportQuestions.ReadUpTo(Id));

    /// <summary>Its first line.</summary>
    public string Title => Messages[0].text.Split('\n')[0].Trim();
}

/// <summary>The questions of whoever holds the device.</summary>
public sealed class SupportRequests(SupportClient client) : Component
{
    private readonly List<SupportMessage> messages = [];
    private string asked = "";
    private int newest;
    private bool isAsking;

    /// <summary>The one that was written in last comes first.</summary>
    public IReadOnlyList<SupportQuestion> Questions { get; private set; } = [];

    /// <summary>Answers that nobody has read.</summary>
    public int NewMessages => Questions.Sum(question => question.Unread);

    /// <summary>Whether the desk has answered since this person's questions are wanted.</summary>
    public bool IsKnown { get; private set; }

    public event Action? Changed;

    /// <summary>Somebody has read an answer.</summary>
    public event Action? HasRead;

    private static string Subject => $"{Global.Instance.settings.projectName} App - Support Request";

    /// <summary>Asks the desk for what is new, if there are questions.</summary>
    public async Task Refresh()
    {
        ForgetOthers();
        if (isAsking || client.Provider is not { } desk || SupportQuestions.Ids is not { Length: > 0 } ids) return;
        isAsking = true;
        string askedFor = asked;
        var found = await desk.Find(ids, newest);
        isAsking = false;
        // Somebody else may hold the device by now.
        if (!this.Exists() || askedFor != asked || found is null) return;
        bool isFirst = !IsKnown;
        IsKnown = true;
        if (found.Length > 0) newest = Math.Max(newest, found.Max(message => message.number));
        if (Add(found) || isFirst) Tell();
    }

    /// <summary>Answers the question's id, or none when the words didn't arrive. Without an id they begin a new question.</summary>
    public async Task<string?> Send(string? question, string text)
    {
        string owner = SupportQuestions.Owner;
        if (client.Provider is not { } desk || await desk.Send(question, Subject, client.Identity, text) is not { } sent) return null;
        SupportQuestions.Add(owner, sent.question);
        if (!this.Exists() || owner != SupportQuestions.Owner) return sent.question;
        ForgetOthers();
        if (Add([sent])) Tell();
        return sent.question;
    }

    public void MarkRead(SupportQuestion question)
    {
        if (question.Unread == 0) return;
        SupportQuestions.SetRead(question.Id, question.Messages[^1].number);
        Tell();
        HasRead.Raise();
    }

    /// <summary>A login or a logout brings other questions.</summary>
    private void ForgetOthers()
    {
        string stored = SupportQuestions.Stored;
        if (stored == asked) return;
        bool hasGrown = asked.Length > 0 && stored.StartsWith(asked, StringComparison.Ordinal);
        asked = stored;
        if (hasGrown) return;
        (newest, IsKnown) = (0, false);
        messages.Clear();
        Tell();
    }

    private bool Add(SupportMessage[] found)
    {
        int before = messages.Count;
        messages.AddRange(found.Where(message => !messages.Exists(known => known.number == message.number)));
        return messages.Count > before;
    }

    private void Tell()
    {
        Questions =
        [
            .. messages.GroupBy(message => message.question)
                .Select(group => new SupportQuestion(group.Key, [.. group.OrderBy(message => message.number)]))
                .OrderByDescending(question => question.Messages[^1].number),
        ];
        Changed.Raise();
    }
}
