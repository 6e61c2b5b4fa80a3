using System.Collections.Immutable;

namespace Lumavo.General.Database;

/// <summary>What an author changes: stored at once, and known as unsent until the server has it.</summary>
public sealed partial class DatabaseManager
{
    private UnsentWork work = new();
    private bool hasNewEdits, hasNewWords;

    /// <summary>Two tasks: an edit that comes while those of the last tour are being settled mustn't wait for them, or nobody would store it.</summary>
    private Task storing = Task.CompletedTask, settling = Task.CompletedTask;

    /// <summary>The disk took none of the last edits. The author was told, once.</summary>
    internal bool WasRefused { get; private set; }

    /// <summary>An author has changed the tour that everybody is on. Nothing was replaced, so nobody begins anew.</summary>
    public event Action? OnTourEdited;

    /// <summary>Ends when all edits are stored, also those of a tour that another one takes the place of meanwhile.</summary>
    internal Task EditsStored => AwaitEdits();

    /// <summary>The tour, its texts, or deletions among them that the server doesn't have yet. Only an upload clears these.</summary>
    public bool dataChanged => work.IsDataChanged;
    public bool termDataChanged => work.HasTexts;
    public bool dataDeleted => work.IsDataDeleted;

    /// <summary>
    /// To be called after each finished change of a record, undo and redo included. All that still changes within this
    /// frame is stored with it. What an author was still at when the server refused their saved login is theirs all the same.
    /// </summary>
    public void KeepEdit(bool isDeletion = false)
    {
        work = work.Edited(UserManager.CurrentLogin ?? work.Login, isDeletion);
        StoreEdits();
    }

    /// <summary>
    /// The same for changes of the tour itself: its places, their order, names, spots and days, and the scenes they hold.
    /// Everybody shows them at once and goes on where they are.
    /// </summary>
    public void KeepTourEdit(bool isDeletion = false)
    {
        if (!UsesCustomTours) GenerateToursFromStations();
        foreach (var tour in tours) tour.stations.RemoveAll(station => !stations.Contains(station));
        KeepEdit(isDeletion);
        OnTourEdited.Raise();
    }

    /// <summary>
    /// A colleague's tour that has just come is the author's own from now on: it outlasts the next start, and can be sent. Its words get
    /// keys of the author's own once the sheet is here that goes with it; without that sheet they stay the colleague's.
    /// </summary>
    internal async Task KeepCopy(string colleague)
    {
        KeepTourEdit();
        string copy = work.Id;
        await stored.LeaveAside(work);
        if (!RecordTerms.CanBeSent || !await RecordTerms.Download() || work.Id != copy || work.Login != UserManager.CurrentLogin) return;
        KeepTexts().Forget();
        RecordTerms.Adopt(colleague);
        KeepTourEdit();
    }

    /// <summary>Stores a step of somebody else's, which this device only follows.</summary>
    internal void KeepFollowedStep() => StoreEdits();

    /// <summary>Changed texts by language; none for a removed term.</summary>
    internal void KeepTerm(string term, ImmutableDictionary<string, string>? texts)
    {
        work = work.Worded(UserManager.CurrentLogin ?? work.Login, term, texts);
        hasNewWords = true;
        StoreSoon();
    }

    internal UnsentWork Unsent => work;

    /// <summary>Whether the tour of this device holds something that its author has not sent.</summary>
    internal bool HoldsUnsentWorkOf(string login) => work.IsAny && work.Login == login;

    /// <summary>A tour that was begun here is theirs once they have made something of it.</summary>
    internal bool CameFrom(string login) => isLoaded && !(isBlank && work.IsUntouched) && work.Login == login;

    /// <summary>Whoever is logged in has this tour from the server, or has sent it there.</summary>
    internal bool WasOnServerOf(string login) => login == UserManager.CurrentLogin && CameFrom(login) && work.KnownCopies.Count > 0;

    /// <summary>Whether what the server had with this print is in this tour already.</summary>
    internal bool Knows(string print) => work.KnownCopies.Contains(print) || work.ServedCopy == print;

    /// <summary>Whether the server had a later copy than the one with this print. Then it was brought back from a backup, and its texts with it.</summary>
    internal bool KnowsLaterThan(string print) => work.KnownCopies.SkipWhile(known => known != print).Skip(1).Contains(work.ServedCopy);

    /// <summary>Whether this very copy is the tour at hand, with whatever its author has changed since.</summary>
    internal bool IsOn(ReadDatabase copy) => work.Login == copy.Owner && work.KnownCopies.LastOrDefault() == copy.Print;

    /// <summary>
    /// The author goes on with what is here, although the server has something else. Both say what they say under the same keys, so
    /// all texts of this tour are to be sent, also those that were there before.
    /// </summary>
    internal Task KeepDespite(string print)
    {
        work = work.Knowing(print) with { ServedCopy = print, IsDataChanged = true };
        if (UserManager.CurrentLogin is { } login && work.SentTerms != null && RecordTerms.CanBeSent) work = work.Refusing(print, login);
        RecordTerms.LayUnsentOver();
        return stored.Note(work);
    }

    /// <summary>The server has lost the tour: what its sheet lacks, too, is to be sent again.</summary>
    internal Task KeepLost(IReadOnlySet<string> sheet)
    {
        work = work.Lacking(sheet);
        RecordTerms.LayUnsentOver();
        return stored.Note(work);
    }

    /// <summary>The sheet that goes with an author's tour is here. Another device may change it later, so the device notes how the tour reads.</summary>
    internal async Task KeepTexts()
    {
        bool isAuthors = work.IsAny || work.Login == UserManager.CurrentLogin;
        if (isAuthors && work.SentTerms == null) await stored.Note(work = work with { SentTerms = RecordTerms.ReadOwn(work.Login) });
    }

    /// <summary>The author wants the server's copy instead. What was made here stays in a folder of its own.</summary>
    internal async Task GiveUpEdits()
    {
        SettleEdits();
        var given = work;
        work = new() { Login = given.Login };
        await stored.GiveUp(given);
        RecordTerms.TakeBack(given.Terms.Keys);
    }

    /// <summary>Stores the database with a new timestamp, by which others see that there is something new. Answers with what is in it.</summary>
    internal async Task<(SavedText Saved, UnsentWork Sent)> StoreToSend()
    {
        var sent = work;
        var saved = await Store(updateTimestamp: true);
        // From here on the server may have it, whether we hear of that or not.
        string print = await Work.Run(() => UnsentWork.PrintOf(saved.Text));
        await NoteOf(sent, work => work.Knowing(print));
        return (saved, sent.Knowing(print));
    }

    internal Task NoteDataSent(UnsentWork sent) => NoteOf(sent, work => work.WithoutData(sent));

    internal Task NoteTermsSent(UnsentWork sent) => NoteOf(sent, work => work.WithoutTerms(sent));

    /// <summary>An author without any tour begins with an empty one where only authors enter, and else with the tour at hand.</summary>
    internal async Task BeginFor(string login)
    {
        bool isEmpty = Global.Instance.settings.requireLogin;
        if (work.IsAny && !isEmpty) await LoadJsonFile(Global.Instance.databaseAsset, ignorePersistentFile: true);
        _dataRoot.login = login;
        if (isEmpty)
        {
            ResetToEmptyDatabase();
            return;
        }
        work = new() { Login = login };
        TriggerDatabaseChangedEvent();
    }

    /// <summary>Unsent work of this login becomes the content again, wherever it had to make room for another tour.</summary>
    internal async Task BringBackWork(string login)
    {
        SettleEdits();
        if (await stored.BringBack(login) is { } id && id != work.Id) await LoadJsonFile(fallbackFile: null, ignorePersistentFile: false);
    }

    /// <summary>Nothing where another tour has taken the place of the sent one: its author's work is still to be sent.</summary>
    private Task NoteOf(UnsentWork sent, Func<UnsentWork, UnsentWork> note) => work.Id == sent.Id ? stored.Note(work = note(work)) : Task.CompletedTask;

    private void StoreEdits()
    {
        hasNewEdits = true;
        StoreSoon();
    }

    private void StoreSoon()
    {
        if (App.IsQuitting) StoreLastWord();
        else if (storing.IsCompleted) (storing = StoreAllEdits()).Forget();
    }

    /// <summary>One after the other, since edits may be settled while the first task still runs.</summary>
    private async Task AwaitEdits()
    {
        await storing;
        await settling;
    }

    private async Task StoreAllEdits()
    {
        App.FocusChanged += StoreBeforeSleep;
        App.Quitting += StoreLastWord;
        while (true)
        {
            await Task.Yield();
            if (!hasNewEdits && !hasNewWords) break;
            bool isTourSame = !hasNewEdits;
            hasNewEdits = hasNewWords = false;
            // Texts lie beside the tour: a letter needn't write down hundreds of places.
            if (isTourSame && await stored.Note(work)) continue;
            var saved = await Store(updateTimestamp: false);
            if (saved.Error is { } error && !WasRefused) ContentPopups.ShowError("Popup.Error.CantSaveDatabase", error.Message);
            WasRefused = saved.Error != null;
        }
        App.FocusChanged -= StoreBeforeSleep;
        App.Quitting -= StoreLastWord;
    }

    /// <summary>Before another tour takes its place, the present one is written with its last edits.</summary>
    private void SettleEdits()
    {
        if (!hasNewEdits && !hasNewWords) return;
        hasNewEdits = hasNewWords = false;
        (settling = stored.Write(_dataRoot, work)).Forget();
    }

    private void StoreBeforeSleep(bool isAwake)
    {
        if (!isAwake) stored.WriteAtOnce(_dataRoot, work, isLastWord: false);
    }

    private void StoreLastWord() => stored.WriteAtOnce(_dataRoot, work, isLastWord: true);
}
