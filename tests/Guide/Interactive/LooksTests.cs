/*
 * Checks what changes the look of a scene: picture sliders, boards with a plain back, films for
 * several languages, wallpaper and language events. Pieces come from Take, which opens a bundle of
 * the cabinet, from PutUp, which builds one out of JSON, or are put together node by node. A test
 * then calls the piece or changes global state such as the eye or the current language, and where
 * the outcome needs time it lets Host.Run pass before it looks. The lengths of these waits belong
 * to the checks, since fades and films run on the same clock.
 */
using System.Numerics;

namespace Lumavo.Tests.Interactive;

/// <summary>
/// The last title, 1742, is valid JSON by itself, so a title must not count as stored settings
/// merely because it can be parsed.
/// </summary>
public sealed class LooksTests : InteractiveTest
{
    /// <summary>Only owners keep what they set, and a title that somebody has written is worth more.</summary>
    [Theory]
    [InlineData(null, "", false)]
    [InlineData("somebody", "", false)]
    [InlineData("keeper", "", true)]
    [InlineData("keeper", """{"postExposure": 2}""", true)]
    [InlineData("keeper", "The old lamp", false)]
    [InlineData("keeper", "1742", false)]
    public void Sliders_play_for_all_and_keep_for_the_owner(string? login, string title, bool keeps)
    {
        var desk = PutUp("""{"type": "PostVolume", "id": "look"}, {"type": "BloomDebugUIController", "volume": "look"}""").Get<BloomDebugUIController>()!;
        // The owner is "keeper", so "somebody" stands for a visitor who is logged in and still may
        // not keep anything, and null for one who isn't logged in.
        Global.databaseManager.dataRoot.login = "keeper";
        (Global.userManager.isLoggedIn, Global.userManager.currentUserPrefs) = (login != null, new() { userEmail = login ?? "" });
        var record = new SceneObjectRecord { objectID = "desk", arTitle = title };
        Await(desk.Initialize(record));
        // Bloom changes after the record was handed over and no title holds a bloom, so a 1.25 in
        // the title can have come only from SaveValues.
        desk.volume!.Bloom = 1.25f;
        desk.SaveValues();
        // A title that is no settings text and settings without a bloom both end as null here.
        Assert.Equal(keeps ? 1.25f : null, PostProcessingSettings.Read(record.arTitle)?.bloomIntensity);
        if (!keeps) Assert.Equal(title, record.arTitle);
    }

    [Fact]
    public void Whoever_walks_round_a_board_finds_its_front_as_it_was()
    {
        var board = Scene.Child("board");
        board.Add(new Canvas { Kind = CanvasKind.World });
        // One group is in sight and one was hidden beforehand; the second shows whether coming
        // back restores the former state or simply switches everything on.
        CanvasGroup words = board.Child("words").Add(new CanvasGroup()), gone = board.Child("gone").Add(new CanvasGroup { Alpha = 0, BlocksInput = false });
        board.Add(new PlainBack());
        // The eye goes to z = -2, 2 and -2 again: front, back, front. The third round is the one
        // that proves the restoring.
        foreach (int side in (int[])[-1, 1, -1])
        {
            Eye = new(0, 0, 2 * side);
            Host.Run(0.1);
            Assert.Equal((side < 0, side < 0, 0, false), (words.Alpha == 1, words.BlocksInput, gone.Alpha, gone.BlocksInput));
        }
    }

    [Fact]
    public void Another_language_brings_its_film_and_one_without_a_film_only_its_words()
    {
        var easel = Take("film");
        // The names come out in the order of this array, not of the tree, so the whole state can
        // be compared as one string.
        string Seen() => string.Join(' ', new[] { "caption-en", "caption-de", "caption-ar", "controls", "player" }.Where(name => easel.FindNode(name)!.Active));
        void Speak(string language)
        {
            Localisation.CurrentLanguage = language;
            Host.Run(0.2);
        }
        Host.Run(0.2);
        Assert.Equal("caption-en controls player", Seen());
        Speak("ar");
        // Without an Arabic film the player and its controls have to go as well, not just the
        // other captions.
        Assert.Equal("caption-ar", Seen());
        Speak("de");
        Assert.Equal("caption-de controls player", Seen());
        // The language changes while the easel is off. No time passes between switching it on and
        // looking, so it has to catch up in the very moment it becomes active.
        easel.Active = false;
        Speak("en");
        easel.Active = true;
        Assert.Equal("caption-en controls player", Seen());
    }

    /// <summary>Whoever listens to the screen finds only what is there.</summary>
    [Theory]
    [InlineData(false, 0)]
    [InlineData(true, 1)]
    public void A_film_pauses_when_another_one_starts_and_its_controls_stay_while_it_rests(bool isRead, float whilePlaying)
    {
        // With a screen reader on, the controls must stay at 1 during play, because faded ones
        // couldn't be found by listening; otherwise they have faded to 0 after five seconds.
        ScreenReader.IsActive = isRead;
        var film = Take("film").Get<ContentLocalization>()!;
        film.PlayVideo();
        Host.Run(1);
        Assert.True(film.videoPlayer!.IsPlaying);
        Host.Run(4);
        var controls = film.uiCanvas!.Node.Get<CanvasGroup>()!;
        Assert.Equal(whilePlaying, controls.Alpha);
        // The pause arrives through the manager's event and not by a call on this film, as it
        // would when another film starts.
        MediaManager.Instance!.OnPauseTriggered.Raise(0);
        Host.Run(4);
        Assert.Equal((false, 1), (film.videoPlayer.IsPlaying, controls.Alpha));
    }

    [Theory]
    [InlineData("stops")]
    [InlineData("speaks")]
    [InlineData("waits for its end")]
    public void A_film_that_is_over_shows_its_first_picture_and_can_be_started_again(string visitor)
    {
        var film = Take("film").Get<ContentLocalization>()!;
        var controls = film.uiCanvas!.Node.Get<CanvasGroup>()!;
        film.PlayVideo();
        Host.Run(5);
        Assert.Equal((true, false, 0), (film.videoPlayer!.IsPlaying, film.playButton!.Active, controls.Alpha));
        // Three ways to the same end. For the third the film has to be still running after 5
        // seconds and over after 5 + 10 + 4 = 19.
        if (visitor == "stops") film.StopVideo();
        else if (visitor == "speaks") Localisation.CurrentLanguage = "de";
        else Host.Run(10);
        Host.Run(4);
        Assert.Equal((false, 0, true, 1), (film.videoPlayer.IsPlaying, film.videoPlayer.Frame, film.playButton.Active, controls.Alpha));
        film.PlayVideo();
        Host.Run(1);
        Assert.Equal((true, false), (film.videoPlayer.IsPlaying, film.playButton.Active));
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(false, true)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void That_a_film_stops_is_told_once_a_run_and_never_before_it_was_played(bool hasThumbnail, bool stopsHalfWay)
    {
        // Two runs, each with a pause in it, are counted for all four pairs of thumbnail and way
        // of stopping.
        var film = Take("film").Get<ContentLocalization>()!;
        if (hasThumbnail) film.videoThumbnail = new Texture(16, 9);
        int stops = 0;
        var trigger = new VideoEventTrigger { onVideoStopped = new() };
        trigger.onVideoStopped.sceneEvent.Add(() => stops++);
        film.videoPlayer!.Node.Add(trigger);
        Host.Run(2);
        Assert.Equal(0, stops);
        foreach (int run in new[] { 1, 2 })
        {
            film.PlayVideo();
            Host.Run(2);
            film.PauseVideo();
            Host.Run(1);
            film.PlayVideo();
            Host.Run(2);
            // Pausing and going on must not count as a stop: in the first run the count is still 0
            // here, in the second still 1.
            Assert.Equal(run - 1, stops);
            if (stopsHalfWay) film.StopVideo();
            // Twelve seconds are enough for the film to end by itself. After StopVideo the same
            // wait shows that no second stop follows.
            Host.Run(12);
            Assert.Equal(run, stops);
        }
    }

    [Fact]
    public void The_buttons_of_a_film_arent_in_the_visitors_picture()
    {
        var film = Take("film").Get<ContentLocalization>()!;
        var controls = film.uiCanvas!.Node.Get<CanvasGroup>()!;
        Host.Run(1);
        Global.vedirViewController.Show();
        Host.Run(1);
        // ShowUI is called while the other view is open and must have no visible effect; once that
        // view hides, the controls return without another call.
        film.ShowUI();
        Host.Run(1);
        Assert.Equal(0, controls.Alpha);
        Global.vedirViewController.Hide();
        Host.Run(2);
        Assert.Equal(1, controls.Alpha);
    }

    [Fact]
    public void A_board_has_words_for_who_stands_before_it_and_a_plain_back()
    {
        var lantern = Take("lantern");
        var sign = lantern.FindNode("sign")!;
        // A child without a CanvasGroup counts as readable, and so does a half faded one; a single
        // group at 0 makes the sign unreadable.
        bool IsRead() => sign.Children.All(words => words.Get<CanvasGroup>() is not { Alpha: 0 });
        foreach (bool isBefore in new[] { true, false, true })
        {
            // The sign is read from the side its Forward points away from, hence -2 for standing
            // before it.
            Eye = sign.Position + sign.Forward * (isBefore ? -2 : 2);
            Host.Run(0.1);
            Assert.Equal(isBefore, IsRead());
        }
    }

    [Fact]
    public void Paper_covers_each_wall_once_also_those_found_later_and_comes_down_again()
    {
        var roll = Take("wallpaper").Get<ARGroundplaneHighlighter>()!;
        int Covers() => Scenes.FindAll<LumavoVerticalPlaneMeshVisualizer>().Count;
        SeePlane(2, 0, ArPlaneAlignment.Vertical, at: 2);
        Host.Run(0.1);
        roll.Toggle();
        Assert.Equal(1, Covers());
        // This sighting has the same first argument, 2, as the earlier one and must not get a
        // second cover; the one with 3 does. Three sightings thus give two covers, the last
        // without another Toggle.
        SeePlane(2, 0.1f, ArPlaneAlignment.Vertical, at: 2);
        SeePlane(3, 0, ArPlaneAlignment.Vertical, at: 4);
        Host.Run(0.1);
        Assert.Equal(2, Covers());
        var first = roll.highlightMaterial!.GetTexture("_Main");
        roll.SwitchWallpaper();
        Assert.NotEqual(first, roll.highlightMaterial.GetTexture("_Main"));
        roll.Toggle();
        Assert.Equal(0, Covers());
    }

    [Fact]
    public void A_list_without_wallpapers_does_no_harm()
    {
        var roll = PutUp("""{"type": "ARGroundplaneHighlighter"}""").Get<ARGroundplaneHighlighter>()!;
        // Neither call may throw on the empty list, and the highlighter stays switched on.
        roll.Toggle();
        roll.SwitchWallpaper();
        Assert.True(roll.isActive);
    }

    [Fact]
    public void Each_language_has_its_own_event_and_the_rest_share_one()
    {
        // One event is written as a plain string and the other as a list, and both forms must
        // work. Arabic isn't listed, so it gets the fallback.
        PutUp("""
            {"type": "LanguageEventTrigger", "languageEvents": [
              {"language": "German", "sceneEvent": "log.Write('Moin')"}, {"language": "Fallback", "sceneEvent": ["log.Write('Hello')"]}]}
            """);
        foreach (string language in (string[])["de", "ar"])
        {
            Localisation.CurrentLanguage = language;
            Host.Run(0.1);
        }
        // The log holds everything since the piece was put up, so the exact text also rules out a
        // call before the first change and a fallback after "Moin".
        Assert.Equal("Moin Hello ", Heard);
    }
}
