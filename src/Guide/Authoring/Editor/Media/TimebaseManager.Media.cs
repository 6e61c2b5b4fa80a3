/*
 * Sends media from the device to the server, deletes the author's own there, and holds the flags
 * that narrow the page of media while somebody chooses. UploadObject asks for a source, SendChoice
 * prepares and sends the file, and ShowUploaded brings it into the list. ToggleContextMenu leads
 * through AskBeforeDeleting to Delete, which calls TakeOut once the server has agreed. Sending and
 * deleting each have a flag against a second start, and both report to loadingBar.
 */
namespace Lumavo.UI.GuideMode.Timebase;

// What authors add to the media from their device, and take away again.
public sealed partial class TimebaseManager
{
    private static readonly string[] MediaTypes = ["image/*", "video/*", "audio/*"];

    /// <summary>
    /// Each is set before the work begins and reset in a finally block, so a failure can't block
    /// the next try.
    /// </summary>
    private bool _isUploadingFile, _isDeletingFile;

    public ContextMenuBehaviour contextMenu => Global.contextMenu;

    /// <summary>Somebody chooses a medium of one kind; the page of media offers nothing else meanwhile.</summary>
    public bool isAssigningObject, isAssigningAudioFile, isAssigningVideoFile, isAssigningNoARObject, isAssigningStationThumbnail;

    /// <summary>What is on its way to the server, or from it.</summary>
    internal MediaProgress loadingBar { get; private set; } = null!;

    /// <summary>
    /// The first handler that supports uploads, or null. ObjectOrganizer shows no button for adding
    /// when it is null.
    /// </summary>
    internal static IUploadDownloadHandler? UploadHandler => UploadDownloadManager.handlers.Find(handler => handler.GetSupportedFeatures().supportsUpload);

    /// <summary>Asks for a picture, film or sound of this device and sends it.</summary>
    public void UploadObject()
    {
        if (Picker.IsOpen || _isUploadingFile) return;
        PromptButton[] choices =
        [
            new("CMS.Upload.Gallery", () => SendChoice(Picker.FromAlbum(MediaTypes)).Forget()),
            new("CMS.Upload.Files", () => SendChoice(Picker.FromFiles(MediaTypes)).Forget()),
            new($"<b>{Global.GetTermTranslationOrTerm("AdminUI.Cancel")}</b>"),
        ];
        Global.CreatePopup("CMS.Upload.Title", "CMS.Upload.SelectType", choices, Icon.Lumavo);
    }

    /// <summary>Deletes a file of the content server, if it is the author's own.</summary>
    public void DeleteObject(string objectId)
    {
        // Delete runs up to its first await before this returns, so the flag is already set when a
        // second call comes.
        if (!_isDeletingFile) Delete(objectId).Forget();
    }

    /// <summary>What can be done with a medium of the author's own.</summary>
    public void ToggleContextMenu(SceneObjectRecord objectRecord)
    {
        if (contextMenu.IsOpen) contextMenu.HideContextMenu();
        contextMenu.Heading = under => MediumHeading.Build(under, objectRecord);
        contextMenu.ShowContextMenu([new("ContextMenu.DeleteObject", Icon.Trashcan, () => AskBeforeDeleting(objectRecord))]);
    }

    /// <summary>Whether whoever chooses a medium can use one of this kind.</summary>
    internal bool Fits(ObjectAssetType type)
    {
        // This works both ways: sounds are refused unless a sound is wanted, and everything else
        // is refused when one is. With no flag set, pictures, films and models pass, but sounds
        // don't.
        if (isAssigningAudioFile != (type == ObjectAssetType.Audio)) return false;
        if (isAssigningVideoFile && type != ObjectAssetType.Video) return false;
        if (isAssigningStationThumbnail && type != ObjectAssetType.Image) return false;
        return !isAssigningNoARObject || type != ObjectAssetType.Prefab;
    }

    /// <summary>Answers whether somebody was choosing.</summary>
    internal bool EndAssigning()
    {
        // Read before the flags are cleared; the caller filters its list again only if one of them
        // was set.
        bool wasAssigning = isAssigningObject || isAssigningAudioFile || isAssigningVideoFile || isAssigningNoARObject || isAssigningStationThumbnail;
        isAssigningObject = isAssigningAudioFile = isAssigningVideoFile = isAssigningNoARObject = isAssigningStationThumbnail = false;
        return wasAssigning;
    }

    private void AskBeforeDeleting(SceneObjectRecord record)
    {
        // The record's address serves as the id by which Delete looks up the server's entry and
        // TakeOut finds the records.
        PromptButton[] answers = [new("Button.Yes", () => DeleteObject(record.GetPathFromAssetType())), new("Button.No")];
        Global.CreatePopup("Popup.ConfirmObjectDeletion.Title", "Popup.ConfirmObjectDeletion.Message", answers, Icon.Warning);
    }

    private async Task SendChoice(Task<string?> choice)
    {
        // The flag is tested again because another upload may have begun while the picker was
        // open. A null or empty path means that nothing was chosen.
        if (await choice is not { Length: > 0 } path || _isUploadingFile) return;
        // MediumToSend checks films by the boxes of an MP4 file, so other kinds are turned away
        // before any work is done.
        if (MediumToSend.KindOf(path) == "video" && !path.EndsWith(".mp4", StringComparison.OrdinalIgnoreCase))
        {
            Global.CreatePopup("Popup.Error.Title", "Popup.Error.VideoNotMp4", new PromptButton("Button.Okay"), Icon.Warning);
            return;
        }
        _isUploadingFile = true;
        loadingBar.Show(Path.GetFileName(path), "Media.OnItsWay");
        try
        {
            // A copy made for sending lasts until the end of this block. Both the upload and
            // ShowSent need its path, so it mustn't be disposed of earlier.
            using var medium = await MediumToSend.Prepare(path);
            loadingBar.Picture = medium.SmallPicture;
            // Without a handler a failure takes the place of the server's answer, so both cases
            // are told in the same way below.
            var sent = UploadHandler is { } handler
                ? await handler.UploadAsset(medium.Path, null, share => loadingBar.Share = share)
                : Outcome.Failure(UploadDownloadHandlerStatus.GenericError, "No source of media takes uploads");
            if (sent.IsSuccess) await ShowUploaded(medium);
            else
            {
                bool isUnsupported = sent.Status == UploadDownloadHandlerStatus.UnsupportedFileType;
                TellFailure(isUnsupported ? "CMS.Upload.Failure.UnsupportedFile" : "CMS.Upload.Failure.Generic", sent.Message);
            }
        }
        catch (Exception error) when (error is InvalidDataException or IOException or UnauthorizedAccessException)
        {
            // Preparing may write a copy, so a full disk can show up here; it gets its own message
            // before the general ones. Exceptions of other types pass on to the caller, after the
            // finally block.
            if (Outcome.Of(error).Status == UploadDownloadHandlerStatus.OutOfDiskSpace) ContentPopups.ShowDiskIsFull();
            else TellFailure(error is InvalidDataException ? "CMS.Upload.Failure.Damaged" : "CMS.Upload.Failure.CantRead", error.Message);
        }
        finally
        {
            _isUploadingFile = false;
            loadingBar.Hide();
        }

        static void TellFailure(string term, string reason)
        {
            Logger.LogToConsole($"A medium wasn't sent: {reason}");
            Global.CreatePopup("CMS.Upload.Failure.Title", term, new PromptButton("Button.OK"), Icon.Lumavo);
        }
    }

    /// <summary>It stands in the list before its author reads that it is there.</summary>
    private static async Task ShowUploaded(MediumToSend medium)
    {
        var page = Global.objectOrganizer;
        page.isDirty = true;
        // The server's list is fetched first, or ShowSent would look for the medium in an old one.
        // Whether the page is open is asked afterwards, since the author may have left it
        // meanwhile.
        await UploadDownloadManager.ReloadFileList();
        if (page.IsOpen()) await page.ShowSent(medium);
    }

    /// <summary>The medium leaves the tour and what stands before its author. No step back may bring it again.</summary>
    private static void TakeOut(string address)
    {
        // The scenes' records lead to the nodes, so the nodes go first and RemoveMedium comes
        // last. A record without a node that can be found is passed over here.
        foreach (var record in Global.databaseManager.scenes.SelectMany(scene => scene.objects).Where(record => record.GetPathFromAssetType() == address))
            if (EditedThings.Find(record.objectID, SceneObjectType.Object) is { } node) Global.objectManipulation.TakeAway(node);
        UndoRedoController.Instance!.undoRedoStack.Reset();
        Global.databaseManager.RemoveMedium(address);
    }

    private async Task Delete(string address)
    {
        _isDeletingFile = true;
        var server = UploadDownloadManager.GetCMSHandler();
        var entry = server?.FindAssetListEntryForUuid(address) ?? new();
        loadingBar.Show(entry.name, "Media.BeingDeleted");
        try
        {
            // The menu is offered for own media, but ownership is tested again here, by the path
            // in the server's list. Without a login nothing counts as own.
            bool isOwn = UserManager.CurrentLogin is { Length: > 0 } login && MediaFolders.OwnerOf(entry.path) == login;
            var deleted = isOwn
                ? await server!.DeleteAsset(address, share => loadingBar.Share = share)
                : Outcome.Failure(UploadDownloadHandlerStatus.PermissionDenied, "This medium isn't the author's own");
            if (deleted.IsSuccess)
            {
                // This happens only after the server has deleted the file; after a failure the
                // tour keeps the medium. The list is renewed last, when records and thumbnails are
                // gone.
                TakeOut(address);
                await SceneObjectRecord.ForgetThumbnails(address);
                await Global.objectOrganizer.Renew();
            }
            else Logger.LogToConsole($"A medium wasn't deleted: {deleted.Message}");
            string outcome = deleted.IsSuccess ? "CMS.Deletion.Success" : "CMS.Deletion.Failure";
            Global.CreatePopup($"{outcome}.Title", deleted.IsSuccess ? $"{outcome}.Message" : $"{outcome}.Generic", new PromptButton("Button.OK"), Icon.Lumavo);
        }
        finally
        {
            _isDeletingFile = false;
            loadingBar.Hide();
        }
    }
}
