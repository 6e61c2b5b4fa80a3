namespace Lumavo.AR.SceneObjects;

/// <summary>Shows the video of a scene's object over the whole screen. What a guide opens and closes there, the guests see too.</summary>
/// <param name="owner">Its record names the object on all devices.</param>
/// <param name="open">Asks the owner to open it here, as a guest.</param>
/// <param name="closed">The screen is free again.</param>
public sealed class SharedFullscreen(AbstractSceneObjectBehaviour owner, Action open, Action closed) : IDisposable
{
    private const double BetweenStarts = 0.1;

    public bool IsOpen { get; private set; }

    private static FullscreenMediaController Viewer => Global.Instance.fullscreenMediaViewController;

    public void Listen()
    {
        if (MultipeerManager.Instance is not { } bus) return;
        bus.AddCommandListener(TourCommandType.showFullscreenARVideo, Follow);
        bus.FilmsAskedFor += TellWhoComesLate;
    }

    public void Dispose()
    {
        Viewer.OnViewWillBecomeInvisible -= Close;
        if (!MultipeerManager.isInstantiated || MultipeerManager.Instance is not { } bus) return;
        bus.RemoveCommandListener(TourCommandType.showFullscreenARVideo, Follow);
        bus.FilmsAskedFor -= TellWhoComesLate;
    }

    /// <summary>False when it is open already, or nothing could be shown.</summary>
    /// <param name="plays">The video goes on there, though it has hardly begun.</param>
    public bool Open(SyncedVideoPlayerHandler? handler, bool plays = false)
    {
        if (IsOpen || !owner.IsActiveAndEnabled || Viewer is not { } viewer || handler == null) return false;
        IsOpen = true;
        if (UserManager.CurrentPersona is not Guest) viewer.OnViewWillBecomeInvisible += Close;
        viewer.Show();
        HandOver(viewer, handler, plays || handler.IsPlaying()).Forget();
        TellGuests(isOpen: true);
        return true;
    }

    private async Task HandOver(FullscreenMediaController viewer, SyncedVideoPlayerHandler handler, bool plays)
    {
        var player = handler.GetVideoPlayer;
        while (!player.IsPrepared)
        {
            player.Play();
            await Clock.Delay(BetweenStarts, token: owner.Alive);
        }
        if (!plays) player.Pause();
        if (IsOpen) viewer.SetMedia(handler);
    }

    private void Close()
    {
        TellGuests(isOpen: false);
        IsOpen = false;
        Viewer.OnViewWillBecomeInvisible -= Close;
        closed();
    }

    /// <summary>An object that is still being built has nothing to tell.</summary>
    private void TellGuests(bool isOpen, string peer = "")
    {
        if (UserManager.CurrentPersona is Guide && owner.ObjectRecord is { } record)
            MultipeerManager.Instance?.SendSyncedCommand(TourCommandType.showFullscreenARVideo, new(record.objectID, 0, isOpen ? 1 : 0), toPeer: peer);
    }

    private void TellWhoComesLate(string peer) => TellGuests(IsOpen, peer);

    private void Follow(TourCommandData command)
    {
        if (command.param.stringParam != owner.ObjectRecord?.objectID || UserManager.CurrentPersona is not Guest) return;
        if (command.param.numParam == 1)
        {
            open();
            return;
        }
        if (!IsOpen) return;
        Viewer.Hide();
        IsOpen = false;
    }
}
