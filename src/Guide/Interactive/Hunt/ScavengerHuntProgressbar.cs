/*
 * Writes the hunt's finds, time and score into texts and a bar, and decides which page the button
 * leads to. ResetUI sets the starting state; ResetAndShow and ResetAndHide both pass through it
 * and attach to or let go of the capture view's events. During a game, callers push numbers in
 * through the Update methods, and AnimatePuzzleIcon makes the icon beat. At the end
 * ShowCongratulationMessage replaces the tutorial's address in _currentURL with the win page's.
 * That field changes through SetPage, which also hides the button when the address is empty.
 */
using System.Globalization;

namespace Lumavo.UI.ScavengerHunt;

/// <summary>
/// What a hunt shows over the camera's picture: finds and time, how straight one looks at the next piece, and the pages that
/// explain the game and celebrate its end.
/// </summary>
public sealed partial class ScavengerHuntProgressbar : AbstractViewController
{
    private const string _tutorialPreferenceKey = "ScavengerHuntTutorial";
    private const string WinAddress = "{0}?user={1}&station={2}&time={3}&special={4}";
    private const float SmallIcon = 70, LargeIcon = 80;

    public string gameSettingsButtonTextTerm = "ScavengerHunt.Help", buttonWinTerm = "ScavengerHunt.Result";
    public string dontShowAgainTextTerm = "ScavengerHunt.NotAgain", dontShowAgainCloseButtonTextTerm = "ScavengerHunt.Start";

    /// <summary>Their translations are the pages' addresses, so each language can have its own.</summary>
    public string tutorialURLTerm = "ScavengerHunt.Help.Page", winURLTerm = "ScavengerHunt.Win.Page";

    /// <summary>
    /// ShowWords compares these two to choose between the result and the notice of a missing page,
    /// so winPage must be set before the win page opens.
    /// </summary>
    private string _currentURL = "", winPage = "";
    /// <summary>
    /// The beat that is running. Its presence also keeps a second one from starting, until Rest
    /// sets it back to null.
    /// </summary>
    private Tween? _tweener;

    private static Global Global => Global.Instance;

    /// <summary>Where the button leads; empty without a page.</summary>
    internal string CurrentPage => _currentURL;

    public void ResetUI()
    {
        CloseWebView();
        UpdateSpecialItemText(0);
        UpdateProgress(0, 0, 0);
        scoreText.Node.Parent!.Active = false;
        UpdateSettingsText(Global.GetTermTranslationOrEmpty(gameSettingsButtonTextTerm));
        ShowOnButton("circle-question-mark");
        SetPage(Global.GetTermTranslationOrEmpty(tutorialURLTerm));
    }

    public void ResetAndShow(bool showTutorial)
    {
        Show();
        ResetUI();
        gameSettingsButton.Interactable = true;
        MakeRoomForCapture();
        FollowCapture(true);
        bool isKnown = Preferences.GetInt(_tutorialPreferenceKey) != 0;
        showAgainToggle.IsEnabled = isKnown;
        // An open page closes when a popup appears, so the tutorial isn't opened while one is
        // already there.
        if (isKnown || Global.genericPopup.currentlyActive) return;
        if (_currentURL.Length > 0 && showTutorial) ShowWebView(_currentURL);
    }

    public void ResetAndHide()
    {
        ResetUI();
        Hide();
        gameSettingsButton.Interactable = false;
        FollowCapture(false);
    }

    /// <summary>
    /// Percent runs from 0 to 100. The bar takes the nearest value in that range, so 150 fills it,
    /// but the text and the cuts change only for a percent in range and a total above zero. A call
    /// with zeros therefore just empties the bar.
    /// </summary>
    public void UpdateProgress(int puzzleFoundNumber, int totalAmountOfPuzzlePieces, float progressInPercent)
    {
        MoveBar(Math.Clamp(progressInPercent, 0, 100) / 100);
        if (progressInPercent is < 0 or > 100 || totalAmountOfPuzzlePieces <= 0) return;
        CutBar(totalAmountOfPuzzlePieces);
        puzzleAmountText.Text = $"{puzzleFoundNumber}/{totalAmountOfPuzzlePieces}";
    }

    public void UpdateSpecialItemText(int pieceNumber)
    {
        // Zero is shown, unlike in UpdateScoreText; a negative number leaves the text as it is.
        if (pieceNumber >= 0) specialScoreText.Text = Invariant(pieceNumber);
    }

    public void UpdateScoreText(int score)
    {
        // ResetUI hides the score's row, and the first score above zero brings it up if HasRoom
        // allows.
        if (score <= 0) return;
        scoreText.Text = Invariant(score);
        scoreText.Node.Parent!.Active = HasRoom;
    }

    /// <summary>Minutes and whole seconds; a countdown may run on below zero.</summary>
    public void UpdateTimeText(float time) => SetTimeText(Minutes(time));

    public void SetTimeText(string timeText) => this.timeText.Text = timeText;

    public void UpdateSettingsText(string text) => settingsText.Text = text;

    /// <summary>Icon and screen's edge beat once, faster and stronger the straighter the visitor looks at a piece.</summary>
    /// <param name="dot">1 looks straight at it, 0 past it, -1 away.</param>
    public void AnimatePuzzleIcon(float dot, bool animateIcon, bool animateVignette)
    {
        if (!animateIcon && !animateVignette) return;
        // A dot of 1 gives a beat of 0.3 at full strength, 0.5 gives 0.7 at half strength, and 0
        // or less gives no strength.
        float beat = Math.Clamp(1.2f - dot, 0.3f, 2), strength = Math.Clamp(dot, 0, 1);
        if (beat > 1.5f && _tweener != null) vignette.Alpha = 0;
        // Calls during a beat are dropped, so frequent calls don't restart it.
        if (strength == 0 || _tweener != null) return;

        // Time for one way, growing or shrinking: a dot of 1 gives 0.3 * 0.24 * 2 = 0.144 seconds,
        // 0.5 gives 0.7 * 0.24 * 1.5 = 0.252.
        float seconds = beat * 0.48f / 2 * (strength + 1);
        // The way back takes the place of the way out in _tweener, so the field stays set until
        // Rest ends the whole beat.
        _tweener = Tweens.Between(SmallIcon, LargeIcon, seconds, Beat).WhenDone(() =>
            _tweener = Tweens.Between(LargeIcon, SmallIcon, seconds, Beat).WhenDone(Rest));

        void Beat(float size)
        {
            if (animateIcon) puzzleIcon.Rect.SizeDelta = new(size);
            if (animateVignette) vignette.Alpha = (size - SmallIcon) / (LargeIcon - SmallIcon) * strength;
        }
    }

    /// <summary>Opens the win page, to which the button leads from now on.</summary>
    public void ShowCongratulationMessage(float time, int specialPieces)
    {
        // Text and icon change even without a win page; the button then keeps the address it had.
        UpdateSettingsText(Global.GetTermTranslationOrEmpty(buttonWinTerm));
        ShowOnButton("trophy");
        if (Global.GetTermTranslationOrEmpty(winURLTerm) is not { Length: > 0 } page) return;
        (wonTimeText.Text, wonStarsText.Text) = (Minutes(time), Invariant(specialPieces));
        string user = Global.databaseManager.LastLogin.Split('@')[0], station = Global.contentManager.currentStation?.stationID ?? "";
        // A closing slash is cut because the question mark follows directly. The time is written
        // in Localisation.Culture and may hold a comma, which escaping turns into %2C, so 12.5 can
        // become 12%2C5.
        winPage = string.Format(CultureInfo.InvariantCulture, WinAddress, page.EndsWith('/') ? page[..^1] : page,
            Uri.EscapeDataString(user), Uri.EscapeDataString(station), Uri.EscapeDataString(time.ToString(Localisation.Culture)), specialPieces);
        SetPage(winPage);
        ShowWebView(_currentURL);
    }

    protected override void OnDisabled()
    {
        UpdateSpecialItemText(0);
        UpdateProgress(0, 0, 0);
        Rest();
        FollowCapture(false);
    }

    /// <summary>
    /// Drops fractions and writes the sign separately: -75.9 gives 75 seconds and reads -01:15.
    /// Minutes don't roll over into hours, so 3725 reads 62:05.
    /// </summary>
    private static string Minutes(float time)
    {
        int seconds = (int)Math.Abs(time);
        return $"{(time < 0 ? "-" : "")}{seconds / 60:00}:{seconds % 60:00}";
    }

    private static string Invariant(int number) => number.ToString(CultureInfo.InvariantCulture);

    private void ShowOnButton(string icon) => gameSettingsButton.Node.Find<IconImage>(includeInactive: true)!.Name = icon;

    private void SetPage(string address)
    {
        _currentURL = address;
        gameSettingsButton.Node.Active = address.Length > 0;
    }

    private void Rest()
    {
        _tweener?.Kill();
        _tweener = null;
        vignette.Alpha = 0;
        puzzleIcon.Rect.SizeDelta = new(SmallIcon);
    }

    /// <summary>Nobody wants the game in the picture.</summary>
    private void FollowCapture(bool follows)
    {
        if (!Global.isInstantiated || Global.vedirViewController is not { IsDestroyed: false } capture) return;
        // Taking both handlers off first keeps repeated calls from adding them twice; removing one
        // that isn't there does nothing.
        capture.OnViewWillBecomeVisible -= Hide;
        capture.OnViewWillBecomeInvisible -= Show;
        if (!follows) return;
        capture.OnViewWillBecomeVisible += Hide;
        capture.OnViewWillBecomeInvisible += Show;
    }
}
