namespace Lumavo.UI;

/// <summary>One question with its answers, and a field to go on writing. Without a question, the first words begin one.</summary>
internal sealed partial class Conversation(SupportRequests requests) : Component
{
    private string? question;
    private bool isSending;

    private string Draft => SupportQuestions.DraftKey(question);

    protected override void OnEnabled()
    {
        requests.Changed += Show;
        Show();
        field.Placeholder = Localisation.Translate("Support.Write");
        field.SetQuietly(Preferences.GetText(Draft));
    }

    protected override void OnDisabled() => requests.Changed -= Show;

    private void Show()
    {
        var asked = requests.Questions.FirstOrDefault(known => known.Id == question);
        if (asked is { Unread: > 0 })
        {
            // Whoever has the page open hears what comes.
            if (messages.Children.Count > 0) ScreenReader.Announce(Spoken(asked.Messages.Last(static message => message.isAnswer)));
            // Tells of the change, and so comes back here.
            requests.MarkRead(asked);
            return;
        }
        invitation.Active = question is null;
        title.Text = asked?.Title ?? "";
        ShowMessages(asked?.Messages ?? []);
    }

    private void KeepDraft(string text)
    {
        Preferences.Set(Draft, text);
        Say(text.Length >= MostLetters ? "Support.Full" : null);
    }

    private async void Send()
    {
        string text = field.Text.Trim(), draft = Draft;
        if (text.Length == 0 || isSending) return;
        SetSending(true);
        string? sent = await requests.Send(question, text);
        if (sent is not null) Preferences.Delete(draft);
        if (!this.Exists()) return;
        SetSending(false);
        Say(sent is null ? "Support.NotSent" : null);
        if (sent is null) return;
        ScreenReader.Announce(Localisation.Translate("Support.Sent"));
        question = sent;
        field.SetQuietly("");
        Show();
    }

    private void SetSending(bool sends)
    {
        isSending = sends;
        field.Interactable = send.Interactable = !sends;
    }

    /// <summary>A sentence below the field, or none.</summary>
    private void Say(string? term)
    {
        notice.Active = term is not null;
        if (term is not null) notice.Get<TextGraphic>()!.SetTerm(term);
    }
}
