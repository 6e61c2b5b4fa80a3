/*
 * Shows a capture on the gallery page and sees to it that its file is kept, sent or put down.
 * Present turns to the page and LetGo leaves it; shown is the capture on the page, or null. Photos
 * arrive through Deliver, films through DeliverFilm, and what is picked from the album through
 * Pick. These run on while the user may have gone elsewhere, so after an await they compare shown
 * with their own capture before they rely on the page.
 */
namespace Lumavo.Vedir;

// What was taken: on the page, in the album, small in the corner.
public sealed partial class VedirViewController
{
    private const int SmallPictureSide = 360, LargestPickedSide = 4096;

    private Capture? shown;
    private float previousBackButtonAlpha = 1;

    /// <summary>The album's pictures and films; what is picked is shown and never changed.</summary>
    public void OpenGallery() => Pick().Forget();

    /// <summary>A tap on the film.</summary>
    public void ToggleVideo()
    {
        if (shown is not { IsFilm: true }) return;
        if (galleryGroup.IsVideoPlaying()) galleryGroup.PauseVideo();
        else if (galleryGroup.videoPlayer.Url != shown.File) galleryGroup.SetVideo(shown.File!, galleryGroup.AspectRatio); // it has gone into the album meanwhile
        else galleryGroup.PlayVideo();
        playButton.Active = !galleryGroup.IsVideoPlaying();
    }

    /// <summary>Voices and films in the place make way for it.</summary>
    private void PlayFilm(string file, float aspectRatio)
    {
        MediaManager.Instance?.OnPauseTriggered.Raise(Id);
        galleryGroup.SetVideo(file, aspectRatio);
    }

    private void ShowCamera()
    {
        LetGo();
        captureGroup.Enable();
    }

    /// <summary>Turns to the gallery page.</summary>
    private void Present(Capture capture)
    {
        // Comes first so that the capture before is seen to and the back button has its old alpha
        // again; otherwise the 1 set for the gallery would be saved below as the value to return
        // to.
        LetGo();
        shown = capture;
        captureGroup.Disable();
        galleryGroup.Enable();
        previousBackButtonAlpha = backButton.Alpha;
        backButton.Alpha = 1;
        playButton.Active = false;
        ShowSharing();
    }

    /// <summary>Leaves the gallery page. Only what somebody could take along as a code is removed.</summary>
    private void LetGo()
    {
        // With no page to leave, going on would give the back button an alpha saved at some
        // earlier time.
        if (!galleryGroup.isVisible && shown is null) return;
        var capture = shown;
        shown = null;
        galleryGroup.Disable();
        galleryGroup.Clear();
        backButton.Alpha = previousBackButtonAlpha;
        ShowCode(null);
        // A photo still being written has no file yet and is left to Deliver, which carries on
        // without the page.
        if (capture is { IsInAlbum: false, IsSending: false, File: not null }) LeaveBehind(capture).Forget();
    }

    private async Task LeaveBehind(Capture capture)
    {
        string file = capture.File!;
        // The code has been shown, so the local file may go. Any other capture is kept, or put
        // down while the album is closed to it.
        if (capture.WasCodeShown) await Work.Run(() => File.Delete(file));
        else if (CaptureFolder.MayKeep) await Keep(capture);
        else CaptureFolder.PutDown(file);
    }

    /// <summary>A photo is written while it is already seen.</summary>
    private async Task Deliver(Capture capture, Task<string> file)
    {
        try
        {
            capture.File = await file;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            TellLoss(capture, fault);
            return;
        }
        // Present called this already, but the photo had no file then.
        ShowSharing();
        await SendOrKeep(capture);
        await AssignThumbnailGalleryPreview(capture);
    }

    /// <summary>A film goes into the album by the worker that finishes it, for the program may sleep by then.</summary>
    private async Task DeliverFilm(Capture capture, Task<string> film, bool shows)
    {
        // A film that is to be shown and uploaded doesn't go into the album here; SendOrKeep
        // decides about it below.
        bool keepsAtOnce = CaptureFolder.MayKeep && !(shows && Settings.automaticallyUploadMixiesAndOfferQRCode);
        Exception? refusal = null;
        try
        {
            capture.File = await Work.Run(async () =>
            {
                // Set before the album is tried: if Keep throws, File still names the finished
                // film, which can then be shown, and TellLoss doesn't report it as never made.
                capture.File = await film;
                return keepsAtOnce ? CaptureFolder.Keep(capture.File) : capture.File;
            });
            capture.IsInAlbum = keepsAtOnce;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            refusal = fault;
        }
        // What only the album refused can be seen all the same.
        if (shows && capture.File is { } file && isVisible && !_mediaCapture.isRecordingVideo)
        {
            // Has to precede SendOrKeep, which uploads only the capture that is shown.
            Present(capture);
            PlayFilm(file, capture.AspectRatio);
        }
        if (refusal is not null) TellLoss(capture, refusal);
        else if (keepsAtOnce) Tell("VedirUI.SavedToGallery", "image-down");
        else await SendOrKeep(capture);
        await AssignThumbnailGalleryPreview(capture);
    }

    private Task SendOrKeep(Capture capture) =>
        Settings.automaticallyUploadMixiesAndOfferQRCode && shown == capture ? UploadVedirAndShowQRCode(capture) : AskAndKeep(capture);

    /// <summary>
    /// After a refusal a capture still on the page is left as it is, because LetGo will deal with
    /// it; one that has left the page has to be put down here.
    /// </summary>
    private async Task AskAndKeep(Capture capture)
    {
        if (await IsAllowed(DevicePermission.AlbumWrite, "VedirUI.NoAlbum")) await Keep(capture);
        else if (shown != capture) CaptureFolder.PutDown(capture.File!);
    }

    /// <summary>Asked for twice, it is done once.</summary>
    private Task Keep(Capture capture) => capture.IsInAlbum || capture.File is null ? Task.CompletedTask : capture.Keeping ??= Keep(capture, capture.File);

    private async Task Keep(Capture capture, string file)
    {
        try
        {
            // The file's place changes with this, so whoever plays the film compares its address
            // with File again.
            capture.File = await Work.Run(() => CaptureFolder.Keep(file));
            capture.IsInAlbum = true;
            Tell("VedirUI.SavedToGallery", "image-down");
            ShowSharing();
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            TellLoss(capture, fault);
        }
        // After a failure IsInAlbum is still false, and clearing this lets a later call try again.
        capture.Keeping = null;
    }

    /// <summary>Once pictures may be kept, those that had to wait follow.</summary>
    private void KeepWhatWaited(DevicePermission changed)
    {
        if (changed != DevicePermission.AlbumWrite || !CaptureFolder.MayKeep) return;
        // The capture on the page has not been put down, so it needs its own call beside the
        // leftovers.
        if (shown is { IsSending: false } capture) Keep(capture).Forget();
        CaptureFolder.KeepLeftovers().Forget();
    }

    /// <summary>The last two captures lie small in the corner and lead to the album.</summary>
    private async Task AssignThumbnailGalleryPreview(Capture capture)
    {
        if (!Settings.allowOpeningGalleryFromVedirPreview || capture.File is not { } file) return;
        // Made before the corner is touched, so a failure leaves the two older pictures there.
        if (await SmallPictureOf(file) is not { } picture) return;
        // With A first and B second, a new C destroys B, moves A to second and takes the first
        // place. A's texture only changes hands and must not be destroyed.
        secondThumbnail.Texture?.Destroy();
        secondThumbnail.Texture = firstThumbnail.Texture;
        firstThumbnail.Texture = picture;
        foreach (var small in new[] { firstThumbnail, secondThumbnail })
        {
            small.Node.Active = small.Texture is not null;
            if (small.Texture is { } texture) small.Part = SquareOf(texture);
        }
    }

    private async Task<Texture?> SmallPictureOf(string file)
    {
        try
        {
            return await Album.SmallPicture(file, SmallPictureSide, Alive);
        }
        catch (Exception fault) when (fault is InvalidDataException or IOException)
        {
            Log.Warning($"A capture has no small picture: {fault.Message}");
            return null;
        }
    }

    /// <summary>From the picture's lower left corner.</summary>
    private static Rectangle SquareOf(Texture texture)
    {
        // The part is given in fractions of the texture: 1080 by 1920 yields a width of 1 and a
        // height of 0.5625.
        float side = Math.Min(texture.Width, texture.Height);
        return new(0, 0, side / texture.Width, side / texture.Height);
    }

    private async Task Pick()
    {
        // The right is asked for last, so nobody is asked while the picker is open or the corner
        // is still empty.
        if (Picker.IsOpen || firstThumbnail.Texture is null || !await IsAllowed(DevicePermission.AlbumRead, "VedirUI.NoPictures")) return;
        if (await Picker.FromAlbum() is not { } file || !isVisible) return;
        // Marked as in the album already, which keeps LetGo and Keep from moving or deleting the
        // user's own file.
        var capture = new Capture(isFilm: Mime.Fits(Mime.OfExtension(file), ["video/*"])) { File = file, IsInAlbum = true };
        if (capture.IsFilm)
        {
            Present(capture);
            PlayFilm(file, Screen.Width / (float)Screen.Height);
            return;
        }
        try
        {
            // Loaded before the page turns, so a picture that can't be read leaves the camera page
            // as it was.
            var picture = await Texture.Load(file, LargestPickedSide, Alive);
            Present(capture);
            galleryGroup.SetPreviewImage(picture);
        }
        catch (Exception fault) when (fault is InvalidDataException or IOException or UnauthorizedAccessException)
        {
            Log.Warning($"A picked picture can't be shown: {fault.Message}");
            Tell("VedirUI.CantBeShown", "image-off");
        }
    }

    private void TellLoss(Capture capture, Exception fault)
    {
        Log.Warning($"A {(capture.IsFilm ? "film" : "photo")} wasn't kept: {fault.Message}");
        bool isFull = Outcome.Of(fault).Status == UploadDownloadHandlerStatus.OutOfDiskSpace || fault.Message.Contains("No space left", StringComparison.Ordinal);
        // A full disk is named first, whatever was lost. Otherwise a film without a file was never
        // finished, while one with a file only failed to be stored.
        Tell(isFull ? "VedirUI.DiskFull" : capture is { IsFilm: true, File: null } ? "VedirUI.NoFilm" : "VedirUI.NotSaved", "triangle-alert");
    }

    /// <summary>It may have gone into the album while the player was opening it.</summary>
    private async Task FindFilmAgain(VideoPlayer player)
    {
        if (shown is not { IsFilm: true } film) return;
        if (film.Keeping is { } move) await move;
        // Another capture may have come onto the page during the wait, and its player must be left
        // alone.
        if (shown != film || film.File is not { } file) return;
        // A different address means that the film has moved and is worth opening again; with the
        // same one a second try would fail alike, so the user is told.
        if (player.Url != file) galleryGroup.SetVideo(file, galleryGroup.AspectRatio);
        else Tell("VedirUI.CantBeShown", "triangle-alert");
    }
}
