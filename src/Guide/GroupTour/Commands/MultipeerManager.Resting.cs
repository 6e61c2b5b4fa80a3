namespace Lumavo.Network;

// What guests see where there is nothing to look at through the camera: a resting screen, or the film and pictures of a station without AR.
public sealed partial class MultipeerManager
{
    /// <summary>The address of what fills the screen of every device, or empty.</summary>
    private string shownMedium = "";

    private static FullscreenMediaController Viewer => Global.fullscreenMediaViewController;

    /// <summary>The guide holds its guests back, or lets them look through the camera. The screen itself listens for the command.</summary>
    /// <param name="stillShown">The medium that all look at; whoever has it already just goes on.</param>
    private void FollowIdleScreen(bool isShown, string stillShown)
    {
        if (!isShown && Global.guestWithoutCamera.StaysBehind()) return;
        bool goesOn = shownMedium != "" && shownMedium == stillShown;
        if (isShown && goesOn) return;
        if (shownMedium != "" && !goesOn) Viewer.ShowView(false);
        if (!isShown)
        {
            Global.stationVisit.Resume();
            // It is repeated for each newcomer; whoever has been here all along keeps the sheet as it is.
            if (Global.idleScreen.IsVisible()) Global.poiPanel.Show(false, false, 0);
        }
        else if (!Global.guideModeController.isTourStarted) Messages.Get<CloseARMsg>().Send();
        Global.idleScreen.ShowIdleScreen(isShown, dontFade: false, null);
    }

    /// <summary>What a station without AR has to show, as large as the screen.</summary>
    /// <param name="place">Seconds from a film's beginning.</param>
    private void ShowMedia(string address, float place)
    {
        if (address != "" && address == shownMedium)
        {
            // A film has gone on while this guest's phone was away.
            if (IsGuest) AskForMedia();
            return;
        }
        var item = Global.databaseManager.stations.SelectMany(station => station.noARObjects)
            .LastOrDefault(medium => address != "" && (medium.videoPath == address || medium.imagePath == address));
        if (item is null) return;
        Play(item, place).Forget();
        Viewer.SetTitle(item.titleTerm);
        if (shownMedium == "") Viewer.OnViewWillBecomeInvisible += ForgetMedium;
        shownMedium = address;
        Viewer.ShowView(true);
    }

    /// <summary>Who comes late to a film finds it where it is for the others, and standing still if it does for them.</summary>
    private async Task Play(SceneObjectRecord item, float place)
    {
        double begun = Clock.RealTime - place;
        await Viewer.SetMedia(item, place > 0 ? () => Clock.RealTime - begun : null);
        if (IsGuest) AskForMedia();
    }

    private static void CloseMedia()
    {
        Viewer.ShowView(false);
        Global.idleScreen.ShowIdleScreen(true, dontFade: false, null);
    }

    private void ForgetMedium()
    {
        Viewer.OnViewWillBecomeInvisible -= ForgetMedium;
        shownMedium = "";
        if (IsGuide) SendSyncedCommand(TourCommandType.showFullScreenMedia, default, dontRunOnSelf: true);
    }
}
