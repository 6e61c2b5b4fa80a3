/*
 * Takes a photo or a film when the capture button is pressed. Press ends a running film or else
 * asks for the microphone if a film needs it, counts down if the settings say so, and begins the
 * capture. _cooldown shuts the button from that press on; the timer of FinishCapture or
 * StopWaiting opens it again, so a new way out of a capture must reach one of them. OnUpdate ends
 * films that grow too long or break. What was taken goes on to Deliver or DeliverFilm.
 */
namespace Lumavo.Vedir;

// From the press to the picture.
public sealed partial class VedirViewController
{
    private const float LongestFilm = 60, PauseAfterCapture = 2;
    private const int CountdownFrom = 10, LastCounts = 3, PicturesPerSecond = 30;

    /// <summary>
    /// Must stay sorted from large to small, since the search takes the first size that fits.
    /// </summary>
    private static readonly (int Width, int Height)[] VideoSizes =
        [(1920, 1080), (1280, 720), (960, 540), (640, 480), (480, 360), (320, 240), (240, 180), (160, 120)];

    private CancellationTokenSource waiting = new();
    private Timer? pause;
    private bool _cooldown, isDoingCountdown, wasTold;
    /// <summary>
    /// The orientation setting from before the film, given back by EndFilm.
    /// </summary>
    private ScreenOrientation heldBefore;

    /// <summary>The largest known size that a screen can fill; (0, 0) when it is smaller than all.</summary>
    public static (float Width, float Height) DetermineAppropriateVideoResolution(int screenWidth, int screenHeight)
    {
        bool isUpright = screenHeight >= screenWidth;
        foreach (var size in VideoSizes)
        {
            var (width, height) = isUpright ? (size.Height, size.Width) : size;
            if (width <= screenWidth && height <= screenHeight) return (width, height);
        }
        return (0, 0);
    }

    /// <summary>That size in the screen's own shape.</summary>
    public static (int Width, int Height) VideoSize(int screenWidth, int screenHeight)
    {
        var (width, height) = DetermineAppropriateVideoResolution(screenWidth, screenHeight);
        // The short side stays as listed and the long one follows the screen: 1170 by 2532 finds
        // 1080 by 1920, becomes 1080 by 2337, and ends as 1080 by 2336 once both are made even.
        if (width > height) width = height * screenWidth / screenHeight;
        else height = width * screenHeight / screenWidth;
        // Colours are kept for two by two pixels.
        return ((int)width & ~1, (int)height & ~1);
    }

    public void OnCaptureButton() => Press().Forget();

    protected override void OnUpdate()
    {
        if (!_mediaCapture.isRecordingVideo) return;
        ShowFilmTime(_mediaCapture.RecordedSeconds);
        if (_mediaCapture.HasLostMicrophone && !wasTold)
        {
            wasTold = true;
            Tell("VedirUI.MicrophoneLost", "mic-off");
        }
        if (_mediaCapture.RecordedSeconds >= LongestFilm || _mediaCapture.IsRecordingBroken) EndFilm(keeps: true);
    }

    private async Task Press()
    {
        // Has to come before the check of _cooldown, which is still set from the press that began
        // this film.
        if (_mediaCapture.isRecordingVideo)
        {
            OnCaptureStarted.Raise();
            EndFilm(keeps: true, atAnyTime: false);
            return;
        }
        if (isDoingCountdown || _cooldown || !isVisible || galleryGroup.isVisible || _vedirMode == VedirMode.Loop) return;
        _cooldown = true;
        // Taken before the first await: StopWaiting puts a new source in place, and a token read
        // later would not know that this press was called off.
        var closed = waiting.Token;
        try
        {
            // Whoever has just refused reads first what that means.
            bool isFirstFilm = _vedirMode == VedirMode.Video && Permissions.StateOf(DevicePermission.Microphone) == PermissionState.NotAsked;
            bool hearsRoom = _vedirMode == VedirMode.Video && await IsAllowed(DevicePermission.Microphone, "VedirUI.NoMicrophone");
            // Only the refusal just given calls the film off; with an older one the film is
            // recorded without the room's sound.
            if (isFirstFilm && !hearsRoom) throw new OperationCanceledException();
            if (Settings.useVedirCountdownBeforeCapture) await CountDown(closed);
            // The view may have closed during the question about the microphone, and without a
            // countdown nothing else has looked at the token yet.
            closed.ThrowIfCancellationRequested();
            OnCaptureStarted.Raise();
            if (_vedirMode == VedirMode.Video) BeginFilm(hearsRoom);
            else await TakePhoto(closed);
        }
        catch (OperationCanceledException)
        {
            FinishCapture();
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            FinishCapture();
            TellLoss(new Capture(isFilm: _vedirMode == VedirMode.Video), fault);
        }
    }

    /// <summary>Ten seconds to run into the picture.</summary>
    private async Task CountDown(CancellationToken closed)
    {
        isDoingCountdown = true;
        ShowControls(false);
        try
        {
            for (int count = CountdownFrom; count > 0; count--)
            {
                ShowCount(count);
                if (countdownSound is { } sound) Global.oneshotAudioSource.PlayOnce(sound, pitch: count <= LastCounts ? 1.5f : 1);
                await Clock.Delay(1, token: closed);
            }
        }
        finally
        {
            // Runs after a cancelled countdown, too, or the controls would stay hidden and further
            // presses be ignored.
            isDoingCountdown = countdownText.Node.Active = false;
            ShowControls(true);
        }
    }

    /// <summary>The shutter covers the moment that a large picture takes.</summary>
    private async Task TakePhoto(CancellationToken closed)
    {
        if (captureSound is { } sound) Global.oneshotAudioSource.PlayOnce(sound);
        await Blink(closed);
        if (Camera is not { } camera)
        {
            FinishCapture();
            return;
        }
        var photo = _mediaCapture.CapturePhoto(camera);
        var capture = new Capture(isFilm: false);
        FinishCapture();
        Global.firebaseHandler.VedirPhotoCaptureAnalytics();
        // Present empties the gallery page through LetGo, so the picture can only be set after it.
        // The file may still be in the making; Deliver waits for it.
        Present(capture);
        galleryGroup.SetPreviewImage(photo.Picture);
        Deliver(capture, photo.File).Forget();
    }

    private void BeginFilm(bool hearsRoom)
    {
        var (width, height) = VideoSize(Screen.Width, Screen.Height);
        _mediaCapture.StartVideoRecording(width, height, PicturesPerSecond, hearsRoom);
        // Turned halfway, the rest of the film would be stretched.
        (heldBefore, Screen.Orientation) = (Screen.Orientation, Screen.Shown);
        wasTold = false;
        ShowFilming(true);
    }

    /// <summary>A press in the film's first second changes nothing.</summary>
    private void EndFilm(bool keeps, bool shows = true, bool atAnyTime = true)
    {
        // Read before the orientation is given back, as the screen may turn then.
        float aspect = Screen.Width / (float)Screen.Height;
        Task<string>? file = null;
        // An aborted film leaves file null: the screen and the button are freed below, but nothing
        // is delivered. When StopVideoRecording returns null the film runs on, so nothing may be
        // undone.
        if (!keeps) _mediaCapture.Abort();
        else if ((file = _mediaCapture.StopVideoRecording(atAnyTime)) is null) return;
        Screen.Orientation = heldBefore;
        ShowFilming(false);
        FinishCapture();
        if (file is null) return;
        Global.firebaseHandler.VedirVideoCaptureAnalytics();
        DeliverFilm(new Capture(isFilm: true) { AspectRatio = aspect }, file, shows).Forget();
    }

    private void EndFilmForWantOfMemory()
    {
        if (_mediaCapture.isRecordingVideo) EndFilm(keeps: true);
    }

    /// <summary>Frees the button a moment later: who holds it a little too long doesn't want a second picture.</summary>
    private void FinishCapture()
    {
        OnCaptureFinished.Raise();
        // An earlier timer that still runs would open the button too soon for this capture.
        pause?.Abort();
        pause = Timers.After(PauseAfterCapture, () => _cooldown = false);
    }

    private void StopWaiting()
    {
        waiting.Cancel();
        waiting = new();
        pause?.Abort();
        _cooldown = false;
    }

    /// <summary>Asks when the right is needed for the first time; after a refusal says what is missing.</summary>
    private async Task<bool> IsAllowed(DevicePermission right, string missing)
    {
        bool isNew = Permissions.StateOf(right) == PermissionState.NotAsked;
        var state = isNew ? await Permissions.Ask(right) : Permissions.StateOf(right);
        if (state == PermissionState.Granted) return true;
        // A microphone refused earlier brings no overlay, as films go on without it; for the album
        // it comes up at each attempt.
        if (isNew || right != DevicePermission.Microphone) overlay.ShowOverlay(missing, iOSSettings.OpenSettings);
        return false;
    }
}
