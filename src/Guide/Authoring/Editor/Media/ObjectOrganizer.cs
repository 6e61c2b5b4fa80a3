/*
 * Fills the page of media and decides what a tap on a card does. InitItemList loads the catalogue
 * and sorts it into the items, the overrides tell the base class how to name, filter and lay them
 * out, and the cards pass their taps to Take. If OpenObjectOrganizerForSelection has left a
 * callback, the chosen medium goes there; otherwise Place brings it into the open scene. The
 * callback lasts until a choice or Leave, and meanwhile the editor's flags narrow the list through
 * Fits.
 */
namespace Lumavo.UI.GuideMode;

/// <summary>
/// The page of media. A tap brings one into the scene before the author, or hands it to the editor that has asked for one.
/// </summary>
public sealed partial class ObjectOrganizer : AbstractOrganizer<ObjectItemData>
{
    private const float HintSeconds = 6, CardWidth = 740, PictureShape = 0.66f;

    private IReadOnlyList<ObjectItemData> items = [];
    /// <summary>
    /// True while Place waits for a download; Take ignores taps until then, unless somebody has
    /// asked for a medium.
    /// </summary>
    private bool isPlacing;
    /// <summary>
    /// The id of the toast that asks for a choice. It comes through a callback, and Leave uses it
    /// to take the toast away.
    /// </summary>
    private string? hint;
    private ServerNotice notice = null!;

    /// <summary>Who waits for a medium to be chosen.</summary>
    public Action<SceneObjectRecord>? queryUserSelectObjectCallback { get; private set; }

    /// <summary>The page from which somebody asked.</summary>
    private TimebaseScreenType? askedFrom;

    /// <summary>
    /// AddNew makes the same test for an empty page and a silent server, so change both together or
    /// the button does something other than it says.
    /// </summary>
    internal override string? AddTerm => TimebaseManager.UploadHandler is null ? null : IsEmpty && IsServerSilent ? "Button.TryAgain" : "Editor.AddMedia";

    protected override string SearchTerm => "Editor.Media.Search";

    protected override (string Icon, string Title, string Text) EmptyTerms
    {
        get
        {
            // This case comes first because IsServerSilent is false without a handler, and the
            // page would then be called merely empty.
            if (UploadDownloadManager.GetCMSHandler() is null) return ("server-off", "Editor.Media.NoServer", "Editor.Media.NoServer.Hint");
            return IsServerSilent
                ? ("cloud-off", "Editor.Media.NoAnswer", "Editor.Media.NoAnswer.Hint")
                : ("image-plus", "Editor.Media.Empty", "Editor.Media.Empty.Hint");
        }
    }

    protected override (string Icon, string Title, string Text) NothingFoundTerms
    {
        get
        {
            // A sound has no place in a room.
            if (filterListTypeDropdown!.Value == (int)ObjectAssetType.Audio + 1 && !Editor.isAssigningAudioFile)
                return ("music", "Editor.Media.Sounds", "Editor.Media.Sounds.Hint");
            return filterListInput.Text == "" ? ("image-plus", "Editor.Media.NoneOfKind", "Editor.Media.NoneOfKind.Hint") : base.NothingFoundTerms;
        }
    }

    protected override IReadOnlyList<ListOrder> Orders => [ListOrder.ByName];

    /// <summary>
    /// "All" takes place 0, so each kind stands one place after its enum value.
    /// FilterByTypePredicate and NothingFoundTerms count on that shift.
    /// </summary>
    protected override IReadOnlyList<string> TypeTerms => [.. KindNames.Select(name => "AdminUI.FilterObjectType." + name)];

    protected override bool OpensEntries => false;

    protected override float Gap => 60;

    /// <summary>
    /// A list 1440 wide gives 1500 with the added gap, so two cards fit across. Each is 1500 / 2 -
    /// 60 = 690 wide, its picture 690 * 0.66 = 455.4 high, and the whole card 647.4.
    /// </summary>
    protected override float ItemHeight => (WidthOfAll / ItemsAcross(WidthOfAll) - Gap) * PictureShape + ObjectItemCellManager.WordsHeight;

    private protected override Func<Task>? AskForNews => UploadDownloadManager.ReloadFileList;

    /// <summary>Nobody knows what it has, and nothing could be sent.</summary>
    private static bool IsServerSilent => UploadDownloadManager.GetCMSHandler() is { HasRefusedList: true };

    private static string[] KindNames => ["All", .. Enum.GetNames<ObjectAssetType>()];

    /// <summary>
    /// A row has one gap fewer than cards. With one more added, each card can be counted as its
    /// width plus a gap.
    /// </summary>
    private float WidthOfAll => scrollList.Node.Rect.Width + Gap;

    private static TimebaseManager Editor => Global.timebaseManager;

    /// <summary>A medium can be put into it.</summary>
    private static bool IsSceneOpen =>
        Global.arCalibrationManager.IsCalibrated() && Global.contentManager is { currentStation: not null, currentScene: not null };

    private static ARSceneManager Scenes => Global.arSceneManager;

    /// <summary>
    /// Opens this page to have one medium chosen. What is wanted stands in the editor's flags. Leaving the page ends the
    /// request; whoever refuses what was chosen may ask again.
    /// </summary>
    public void OpenObjectOrganizerForSelection(Action<SceneObjectRecord> onObjectSelected)
    {
        // A request made from the media page itself keeps the page stored earlier, so GoBack still
        // leads to where the first request came from.
        if (Editor.currentlyActiveScreen is { type: not TimebaseScreenType.Objects } page) askedFrom = page.type;
        Editor.GoToObjectsScreen();
        // Set after the change of page, so that no Leave on the way there can wipe out the new
        // request.
        queryUserSelectObjectCallback = onObjectSelected;
        filterListTypeDropdown!.Value = 0;
        // The editor's flags may have changed although the dropdown stood at 0 already, so the
        // list is filtered again in any case.
        RefreshFilters();
        Global.infoOverlay.ShowTerm("Editor.ChooseMedium", onShowComplete: id => hint = id, timeout: HintSeconds);
    }

    /// <summary>Pictures that nobody shows any more may go.</summary>
    public void ClearSceneObjectReferences()
    {
        foreach (var item in items) item.sceneObject.Dispose();
    }

    /// <summary>Brings what its author has just sent into view, and says what to do with it.</summary>
    internal async Task ShowSent(MediumToSend medium)
    {
        // The name comes from what was sent, which may be a renamed copy, since the server's list
        // knows the medium by that name.
        string name = Path.GetFileName(medium.Path);
        filterListTypeDropdown!.Value = 0;
        await ShowNew(IsSent);
        Global.CreatePopup("CMS.Upload.Success.Title", UseOf(medium, isShown: Shown.Any(IsSent)), new PromptButton("Button.OK"), Icon.Lumavo);

        bool IsSent(ObjectItemData item) => item.IsOwn && item.FileName == name;
    }

    internal void Take(ObjectItemCellManager card, ObjectItemData medium)
    {
        if (queryUserSelectObjectCallback is { } choose)
        {
            // Cleared before the call: whoever refuses the medium may ask again from inside the
            // callback, and clearing afterwards would erase that new request.
            queryUserSelectObjectCallback = null;
            choose(medium.sceneObject);
        }
        else if (!isPlacing && !(Global.settings.requireLogin && Global.userManager.isResettingDatabase)) Place(card, medium).Forget();
    }

    /// <summary>Back to where a medium was asked for, with none.</summary>
    internal override bool GoBack()
    {
        // Both are tested because Leave clears the callback but not askedFrom, which may be left
        // from an earlier request.
        if (queryUserSelectObjectCallback is null || askedFrom is not { } page) return false;
        Editor.GoToScreen(page);
        return true;
    }

    /// <summary>Nothing that is chosen later may reach whoever asked before.</summary>
    internal override void Leave()
    {
        Global.infoOverlay.RemoveToast(hint);
        queryUserSelectObjectCallback = null;
        // Next time all media are there again.
        if (Editor.EndAssigning()) RefreshFilters();
    }

    protected override async Task<IReadOnlyList<ObjectItemData>> InitItemList()
    {
        ClearSceneObjectReferences();
        var catalogue = await UploadDownloadManager.LoadAllAssets();
        var users = Global.userManager;
        // Null means no limit. Where a login is required, everybody but a master login is limited,
        // also when the user's preferences are missing.
        string? limitedTo = Global.settings.requireLogin && users.currentUserPrefs is not { isMasterLogin: true } ? UserManager.CurrentLogin : null;
        // The sorting runs in Work.Run. A catalogue without a result gives an empty list.
        return items = await Work.Run(() => MediaSorting.Sort(catalogue.Result?.assets ?? [], limitedTo, users.CurrentUserHasPermissionForPath));
    }

    internal override void AddNew()
    {
        if (IsEmpty && IsServerSilent) Renew().Forget();
        else Editor.UploadObject();
    }

    private protected override void BuildNotice(Node under) => notice = ServerNotice.Build(under, () => Renew().Forget());

    private protected override void ShowNotice(bool isBusy) => notice.Show(IsServerSilent, isBusy);

    protected override TimebaseItem<ObjectItemData> BuildItem(Node node) => ObjectItemCellManager.Build(node);

    /// <summary>
    /// A width of 2300 gives 3.1 and so three cards; 700 gives 0.95, rounds to one and is raised to
    /// two.
    /// </summary>
    protected override int ItemsAcross(float width) => Math.Max(2, (int)MathF.Round(width / CardWidth));

    protected override string SortByNamePredicate(ObjectItemData item) => item.description;

    protected override bool FilterByStringPredicate(ObjectItemData item, string filterString) =>
        item.title.Contains(filterString, StringComparison.OrdinalIgnoreCase)
        || item.assetAddress.Contains(filterString, StringComparison.OrdinalIgnoreCase)
        || item.FileName.Contains(filterString, StringComparison.OrdinalIgnoreCase);

    /// <summary>
    /// Both conditions must hold: the kind picked in the dropdown, where 0 lets all through, and
    /// what the editor's flags allow.
    /// </summary>
    protected override bool FilterByTypePredicate(ObjectItemData item, int filterType) =>
        (filterType == 0 || (int)item.type == filterType - 1) && Editor.Fits(item.type);

    private string UseOf(MediumToSend medium, bool isShown)
    {
        // The request comes first, but only if the new medium is in view; otherwise the author
        // would be told to choose something that the list doesn't offer.
        if (queryUserSelectObjectCallback is not null && isShown) return "Editor.ChooseMedium";
        if (medium.IsSound) return "CMS.Upload.Success.Sound";
        return IsSceneOpen ? "CMS.Upload.Success.Message" : "CMS.Upload.Success.NoScene";
    }

    private async Task Place(ObjectItemCellManager card, ObjectItemData medium)
    {
        if (!IsSceneOpen)
        {
            Global.CreatePopup("Popup.Error.Title", "Popup.Error.UncalibratedARObjectStation", new PromptButton("Button.Okay"), Icon.Warning);
            return;
        }
        // Set before the first await, so a second tap during the download finds it true.
        isPlacing = true;
        try
        {
            Global.editToolbar.Show(true);
            // Null means that nothing was placed; the editor then stays open for another try.
            if (await Scenes.DownloadAndPlaceObject(medium.sceneObject, share => card.ShowProgress(medium, share)) != null) Editor.Show(false);
        }
        finally
        {
            isPlacing = false;
            // A share of 1 takes the shade away, also after a failure. ShowProgress itself checks
            // that the card still shows this medium.
            card.ShowProgress(medium, 1);
        }
    }
}
