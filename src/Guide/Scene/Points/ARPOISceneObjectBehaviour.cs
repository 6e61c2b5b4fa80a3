namespace Lumavo.AR;

/// <summary>
/// Writes a point's name and text: from the terms that the end of its id tells, after "==_", or else as its author has named it.
/// </summary>
[Content("ARPOISceneObjectBehaviour")]
public sealed class ARPOISceneObjectBehaviour : AbstractSceneObjectBehaviour
{
    private const string BeforeTerm = "==_", ContentName = "Content";

    /// <summary>Metres within which its name stands in the room; farther off it lies on the screen.</summary>
    [Setting("_distanceThreshold")] public float DistanceThreshold { get; set; } = 1;

    [Setting] public TextGraphic? poiTitle;

    /// <summary>Without a translation, the author's name for the point is shown.</summary>
    [Setting] public bool replaceTitleIfTranslationIsEmpty = true;

    private TextGraphic? _contentText;
    private string? entered;
    private bool isShown;

    /// <summary>As it is read, without markup.</summary>
    internal string Title => poiTitle switch { RichLabel rich => rich.PlainText, { } plain => plain.Text, _ => "" };

    public override Task<Results> DownloadContent(Action<float>? onProgress)
    {
        onProgress?.Invoke(1);
        return Task.FromResult(Results.Success);
    }

    public override void OnSceneActivated()
    {
        Node.Get<ARPOISelection>()?.Join();
        ARPOIManager.Instance?.ResetPOIs();
        isShown = true;
        WriteTexts();
    }

    /// <summary>Only a name that an author has given is worth keeping; a translation isn't.</summary>
    public override void OnSceneDeactivated()
    {
        isShown = false;
        if (entered != null && ObjectRecord is { } record) record.arTitle = entered;
    }

    public void AddTitleToPOI(string title)
    {
        entered = title;
        if (poiTitle.Exists()) poiTitle.Text = title;
        if (ObjectRecord is not { } record) return;
        record.arTitle = title;
        Global.Instance.databaseManager.KeepEdit();
    }

    protected override void OnCreated()
    {
        _contentText = Node.FindAll<TextGraphic>(includeInactive: true).Find(text => text.Node.Name == ContentName);
        Localisation.Localised += FollowLanguage;
    }

    protected override void OnDestroyed() => Localisation.Localised -= FollowLanguage;

    private void FollowLanguage()
    {
        if (isShown) WriteTexts();
    }

    private void WriteTexts()
    {
        string term = TermOf(Node.Name), title = Global.Instance.GetTermTranslationOrEmpty(term + ".Title");
        if (title.Length == 0 && replaceTitleIfTranslationIsEmpty) title = ObjectRecord?.arTitle ?? "";
        if (title.Length > 0 && poiTitle.Exists()) poiTitle.Text = title;
        string content = Global.Instance.GetTermTranslationOrEmpty(term + ".Content");
        if (content.Length > 0 && _contentText.Exists()) _contentText.Text = content;
    }

    private static string TermOf(string name)
    {
        int mark = name.IndexOf(BeforeTerm, StringComparison.Ordinal);
        string term = mark >= 0 ? name[(mark + BeforeTerm.Length)..] : name.Length > 2 ? name[2..] : "";
        return term.Replace('–', ' ');
    }
}
