namespace Lumavo.General;

/// <summary>The ways in which content tells the user that something went wrong.</summary>
internal static class ContentPopups
{
    private const float ToastSeconds = 12;

    /// <summary>Wherever a line may end, a path's signs have no direction of their own.</summary>
    private const string LeftToRight = "\u200E";

    private static readonly HashSet<(string File, AppStatus.AppUIState Where)> toldDamages = [];
    private static bool saysDiskIsFull;

    static ContentPopups() => Host.OnReset(() =>
    {
        saysDiskIsFull = false;
        toldDamages.Clear();
    });

    /// <summary>Said once, however many downloads fail together.</summary>
    public static void ShowDiskIsFull()
    {
        if (saysDiskIsFull) return;
        saysDiskIsFull = true;
        ShowError("Popup.Error.InsufficientSpaceLoadContent", whenRead: () => saysDiskIsFull = false);
    }

    /// <summary>
    /// A picture, sound, film or model is missing and would stay so. Said once on the map and once in the camera view,
    /// however often the file is asked for.
    /// </summary>
    public static void ShowDamaged(string file)
    {
        var global = Global.Instance;
        if (AppStatus.Instance is not { } status || !toldDamages.Add((file, status.appUIState))) return;
        string message = global.GetTermTranslationOrTerm("Toast.FileDamaged").Replace("{file}", file, StringComparison.Ordinal);
        global.infoOverlay.ShowTerm(message, Icon.Warning, timeout: ToastSeconds);
    }

    /// <summary>The message's "{reason}" is replaced by the reason.</summary>
    public static void ShowError(string messageTerm, string reason = "", Action? whenRead = null)
    {
        var global = Global.Instance;
        string message = reason.Length == 0 ? messageTerm : global.GetTermTranslationOrTerm(messageTerm).Replace("{reason}", reason, StringComparison.Ordinal);
        var okay = new PromptButton("Button.Okay", whenRead);
        global.CreatePopup("Popup.Error.Title", message, okay, Icon.Warning, closeOnLostFocus: false);
    }

    /// <summary>Whether another tour may take the place of work that nobody else has; the message's "{folder}" says where that stays.</summary>
    public static Task<bool> AskToGiveUpWork(string titleTerm, string messageTerm) =>
        Ask(titleTerm, Global.Instance.GetTermTranslationOrTerm(messageTerm)
            .Replace("{folder}", LeftToRight + StoredDatabase.AsideFolder.Replace("/", "/" + LeftToRight, StringComparison.Ordinal), StringComparison.Ordinal));

    public static Task<bool> Ask(string titleTerm, string messageTerm, string yes = "Button.Yes", string no = "Button.No")
    {
        var answer = new TaskCompletionSource<bool>();
        Global.Instance.genericPopup.Show(new PromptRequest(titleTerm, messageTerm, Icon.None, closeOnLostFocus: false)
        {
            promptButtons = [new(yes, () => answer.TrySetResult(true)), new(no, () => answer.TrySetResult(false))],
            isAwaited = true,
        });
        return answer.Task;
    }
}
