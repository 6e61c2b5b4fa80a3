/*
 * Polls the group while the device is a guide's, and opens or closes it to match the slider. Each
 * Poll takes the counts from the multipeer manager, has UpdateGuestCounter turn them into one
 * sentence, colour and status, and lets a lost connection speak over that. Only then does it
 * compare the wish, more than 0 expected guests, with whether the manager runs. FollowPersona
 * starts and stops the polling together with the view.
 */
using System.Globalization;

namespace Lumavo.UI;

/// <summary>Tells the guide how many guests are there and how far they are. The group is open while guests are expected.</summary>
public sealed partial class GuideIndicatorController(MultipeerManager multipeerManager) : Component
{
    private const double BetweenPolls = 0.5, Patience = 8;

    public static readonly Colour
        lumavoRed = Colour.Hex("#FF0000"), lumavoOrange = Colour.Hex("#FF8811"), lumavoBlue = Colour.Hex("#00B0FF"),
        lumavoGreen = Colour.Hex("#1BC739"), lumavoBlack = Colour.Hex("#0B0B09");

    private Timer? poll;
    /// <summary>
    /// The last time there was a connection or none was needed; SayIfCutOff measures its patience
    /// from here.
    /// </summary>
    private double lastJoined;

    /// <summary>Raised at every poll with what holds then.</summary>
    public Wired<ConnectionStatus> guestStatusEvent = new();

    /// <summary>
    /// As of the last poll. Poll must fill these before it calls UpdateGuestCounter, which reads
    /// the fields and doesn't ask the manager.
    /// </summary>
    public int calibratedPeerCount, connectedPeerCount;

    public bool allPeersHaveDownloadedContent;

    /// <summary>
    /// Copied from the slider by UpdateGuestCounter, so it can lag behind GetExpectedGuests, which
    /// reads the slider itself.
    /// </summary>
    public int expectedGuestsCount { get; set; }

    /// <summary>
    /// The slider takes whole numbers only, so the cast loses nothing.
    /// </summary>
    public int GetExpectedGuests() => (int)guestSlider.Value;

    public void SetExpectedGuests(int i) => guestSlider.Value = i;

    public void UpdateSliderKnobText() => sliderKnobText.Text = guestSlider.Value.ToString(CultureInfo.InvariantCulture);

    protected override void OnStarted()
    {
        UserManager.OnPersonaChanged += FollowPersona;
        FollowPersona(UserManager.CurrentPersona);
    }

    protected override void OnDestroyed()
    {
        UserManager.OnPersonaChanged -= FollowPersona;
        poll?.Abort();
    }

    private void FollowPersona(Persona persona)
    {
        // Aborted first whatever the persona, so a second guide in a row doesn't leave two polls
        // running.
        poll?.Abort();
        view.Active = persona is Guide && Global.Instance.settings.useMultipeerGuideSync;
        if (view.Active) poll = Timers.Every(0, BetweenPolls, Poll, real: true);
    }

    private void Poll()
    {
        connectedPeerCount = multipeerManager.GetConnectedPeerCount();
        calibratedPeerCount = multipeerManager.GetCalibratedPeerCount();
        allPeersHaveDownloadedContent = multipeerManager.GetAllPeersHaveDownloadedContent(connectedPeerCount);
        UpdateGuestCounter();
        // Comes after the counter, whose sentence it may replace, and before ShowGuests, which
        // settles whether icon or number is seen.
        SayIfCutOff();
        ShowGuests();
        // If opening fails, isRunning stays false and the next poll tries again. When both agree,
        // nothing happens.
        bool isExpecting = GetExpectedGuests() > 0, isOpen = multipeerManager.isRunning;
        if (isExpecting && !isOpen) OpenGroup();
        else if (isOpen && !isExpecting) CloseGroup();
    }

    private void OpenGroup()
    {
        multipeerManager.Initialize(silent: false);
        // Initialize may leave the manager stopped, so the group begins only if it runs.
        if (multipeerManager.isRunning) Global.Instance.guideModeController.BeginGroup();
    }

    private void CloseGroup()
    {
        multipeerManager.Deinitialize(silent: false);
        Global.Instance.guideModeController.EndGroup();
    }

    /// <summary>Without a line to the others no guest can come.</summary>
    private void SayIfCutOff()
    {
        // Moves along while no one is expected or this device has a peer ID, so the wait of 8
        // starts when the connection is lost, or first needed.
        if (GetExpectedGuests() == 0 || multipeerManager.connectionPeerId != "") lastJoined = Clock.RealTime;
        if (Clock.RealTime - lastJoined < Patience) return;
        headerText.Text = Global.Instance.GetTermTranslationOrTerm("GuideUI.NoConnection");
        // Doesn't go through Say, so listeners keep the status that the counts gave.
        ShowMark(lumavoRed);
    }

    /// <summary>What holds further down goes over what was said before.</summary>
    public void UpdateGuestCounter()
    {
        int expected = expectedGuestsCount = GetExpectedGuests(), connected = connectedPeerCount, calibrated = calibratedPeerCount;
        buttonText.Text = "";
        if (connected < expected)
        {
            int missing = expected - connected;
            Say(lumavoRed, missing > 1 ? "GuideUI.NotConnectedGuestsPlural" : "GuideUI.NotConnectedGuestSingular", ConnectionStatus.missingGuests, missing);
            // Written after Say, with the minus sign: 5 expected and 3 connected show -2 in the
            // disc.
            buttonText.Text = string.Create(CultureInfo.InvariantCulture, $"-{missing}");
        }
        if (expected < connected && connected != calibrated) Say(lumavoOrange, "GuideUI.Warning.SetCorrectNbrGuests", ConnectionStatus.incorrectGuestNumber);
        if (connected == expected)
        {
            // With 4 expected, 4 connected and 3 calibrated, 1 is reported as not scanned. Content
            // is looked at only when all have calibrated.
            if (calibrated < connected) Say(lumavoBlue, "GuideUI.MissingGuestsNotScanned", ConnectionStatus.guestsNotScanned, connected - calibrated);
            else if (allPeersHaveDownloadedContent) Say(lumavoGreen, "GuideUI.AllGuestsReady", ConnectionStatus.allGuestsReady);
            else Say(lumavoOrange, "GuideUI.NotAllContentDownloaded", ConnectionStatus.notAllContentDownloaded);
        }
        // Must come last: with 0 expected and 0 connected the block above has already spoken.
        // Listeners then hear two statuses in one poll, and the later one holds.
        if (expected == 0) Say(lumavoBlack, "GuideUI.TimeGuestsCounterToZero", ConnectionStatus.noGuestsSet);
    }

    private void Say(Colour colour, string term, ConnectionStatus status, int missing = 0)
    {
        // Terms without the placeholder pass through unchanged, so their callers leave the number
        // out.
        headerText.Text = Global.Instance.GetTermTranslationOrTerm(term)
            .Replace("{missingGuests}", missing.ToString(CultureInfo.InvariantCulture), StringComparison.Ordinal);
        indicatorButton.Colour = indicatorHeader.Colour = colour;
        // Needs the new sentence in headerText, since it copies it to the card.
        ShowMark(colour);
        guestStatusEvent.Raise(status);
    }
}
