/*
 * Checks how voices are loaded, resumed, skipped, sped up and replaced, and when the greeting may
 * speak. After Begin a test mostly calls Hear to load a clip, presses play through Audio, lets
 * time pass with Host.Run and reads the position and state from Source. Both are shared through
 * Global, as are the settings and the language that some tests change midway. Loading ends during
 * later frames, so nothing can be read straight after a request.
 */
namespace Lumavo.Tests.Station;

public sealed class AudioGuideTests : StationTest
{
    private static AudioManager Audio => Global.audioManager;

    private static AudioSource Source => Global.mainAudioSource;

    /// <summary>
    /// Loads a voice without starting it. The result begins as null, so a callback that does not
    /// come within half a second fails the test just as a refusal does.
    /// </summary>
    private static void Hear(string name)
    {
        bool? isLoaded = null;
        Audio.LoadAudioFromAddress($"sounds/{name}", success => isLoaded = success);
        Host.Run(0.5);
        Assert.Equal(true, isLoaded);
    }

    [Fact]
    public void Every_voice_goes_on_where_it_was_left()
    {
        Begin();
        Hear("001-en");
        Audio.OnAudioPlayButton();
        Host.Run(3);
        Assert.Equal(3, Source.Time, 0.3f);

        Hear("002-en");
        Assert.False(Audio.isAudioStarted);
        Assert.Equal(0, Source.Time);
        Hear("001-en");
        // Coming back to the first voice restores its 3 seconds but leaves it silent until
        // somebody presses play.
        Assert.Equal(3, Source.Time, 0.3f);
        Assert.False(Source.IsPlaying);
    }

    [Fact]
    public void Loading_the_voice_that_speaks_does_not_interrupt_it()
    {
        Begin();
        Hear("001-en");
        Audio.OnAudioPlayButton();
        Host.Run(1);
        Hear("001-en");
        Assert.True(Source.IsPlaying);
        // One second before the second load and half a second inside Hear make about 1.5; a voice
        // started anew would stand at about 0.5.
        Assert.True(Source.Time > 1);
    }

    [Fact]
    public void A_story_is_told_on_when_the_device_is_turned_but_not_in_a_language_without_its_voice()
    {
        Begin("103");
        Touch("Skip the introduction");
        Global.previewPanelController.ShowPreviewedStation(null);
        Host.Run(1);
        Audio.OnAudioPlayButton();
        Host.Run(1);
        Screen.Hold(ScreenOrientation.Portrait);
        Host.Run(1);
        // About two seconds have been played by now. A voice that began again when the device was
        // turned would have reached only about one, hence the limit of 1.5.
        Assert.True(Source is { IsPlaying: true, Time: > 1.5f });
        Localisation.CurrentLanguage = "ar";
        Host.Run(1);
        Assert.False(Source.IsPlaying);
    }

    [Fact]
    public void The_introduction_gives_a_story_on_the_map_its_voice_back()
    {
        Begin("103");
        Global.previewPanelController.ShowPreviewedStation(null);
        Global.settingsViewController.ShowOnboarding();
        Host.Run(1);
        Touch("Choose a language and start");
        Touch("Continue");
        Host.Run(2);
        Touch("Open the map");
        Host.Run(3);
        // The clip must be that of the story at 103, not of the introduction, and it must wait to
        // be started.
        Assert.Equal((VoiceState.Paused, "010-en"), (Audio.State, Source.Clip?.Name));
    }

    /// <summary>A positive step goes back; one that reaches the end rewinds and rests.</summary>
    [Theory]
    [InlineData(4, 10, 0, true)]
    [InlineData(10, 10, 0, true)]
    [InlineData(12, 10, 2, true)]
    [InlineData(2, -10, 12, true)]
    [InlineData(-5, -10, 0, false)]
    [InlineData(-10, -10, 0, false)]
    public void Steps_stay_within_the_voice(float from, float step, float to, bool goesOn)
    {
        Begin();
        Hear("001-en");
        Audio.PlayAudio();
        // A negative start counts from the clip's end: -5 stands five seconds before it. The step
        // of -10 then runs past the end, so the voice returns to 0 and stops, whereas 4 with a
        // step of 10 is held at 0 and plays on.
        Source.Time = from < 0 ? Source.Clip!.Length + from : from;
        Audio.SkipSeconds(step);
        Assert.Equal(to, Source.Time, 0.05f);
        Assert.Equal(goesOn, Source.IsPlaying);
    }

    [Fact]
    public void After_its_end_one_press_plays_the_voice_again()
    {
        Begin();
        Hear("001-en");
        Audio.OnAudioPlayButton();
        Host.Run(0.2);
        // Leaves 0.2 seconds to play, so the voice reaches its end by itself within the next
        // second.
        Source.Time = Source.Clip!.Length - 0.2f;
        Host.Run(1);
        Assert.False(Audio.isAudioStarted);
        Audio.OnAudioPlayButton();
        Host.Run(0.2);
        Assert.True(Source.IsPlaying);
    }

    /// <summary>The player says why it is silent, and goes on asking.</summary>
    [Fact]
    public void A_voice_that_is_missing_comes_as_soon_as_it_can()
    {
        Begin();
        var warnings = new List<string>();
        // Listens before the player is built, so that its first warning is not missed.
        Log.Written += line => warnings.Add(line.Text);
        var player = PoiAudioComponent.Build(Global.poiPanel.PanelLayoutController.scrollContent, "sounds/nobody");
        Host.Run(3);
        Assert.Equal(VoiceState.Missing, Audio.State);
        Assert.Contains(player.Node.FindAll<RichLabel>(), label => label.Text == Localisation.Translate("Audio.Missing"));
        // Exactly one warning may come, although the player has been asking for three seconds.
        Assert.Single(warnings, text => text.StartsWith("\"sounds/nobody\" is missing", StringComparison.Ordinal));

        Engine.Network.IsOffline = true;
        // Seven seconds leave room for another attempt, which has to change the reason shown from
        // missing to offline.
        Host.Run(7);
        Assert.Contains(player.Node.FindAll<RichLabel>(), label => label.Text == Localisation.Translate("Audio.Offline"));
        // The player takes up a changed path by itself. This voice loads although the network is
        // still off.
        player.audioPath = "sounds/001-en";
        Host.Run(1.5);
        Assert.Equal(VoiceState.Paused, Audio.State);
    }

    /// <summary>Once on the map, in the visitor's language, and never again after the first look through the camera.</summary>
    [Fact]
    public void The_tour_greets_until_a_scene_speaks()
    {
        Begin();
        Audio.PlayIntroAudio();
        Host.Run(1);
        Assert.Equal("intro-en", Greeting());
        Localisation.CurrentLanguage = "de";
        Host.Run(1);
        Assert.Equal("intro-de", Greeting());
        Hear("001-de");
        Audio.OnAudioPlayButton();
        Host.Run(1);
        Assert.Null(Greeting());

        Global.settings.playIntroAudio = false;
        Audio.StopAllAudio();
        Audio.PlayIntroAudio();
        Host.Run(1);
        Assert.Null(Greeting());

        // Gives the clip name of a playing source under the audio manager's node, or null when
        // none plays there.
        static string? Greeting() => Audio.Node.FindAll<AudioSource>().Find(source => source.IsPlaying)?.Clip?.Name;
    }

    [Fact]
    public void A_greeting_that_comes_late_does_not_speak_into_the_camera_view()
    {
        Begin();
        Audio.PlayIntroAudio();
        // The setting is switched off after the request but before any frame runs, so it has to be
        // looked at again when the clip arrives.
        Global.settings.playIntroAudio = false;
        Host.Run(1);
        Assert.DoesNotContain(Audio.Node.FindAll<AudioSource>(), source => source.IsPlaying);
    }

    [Fact]
    public void A_voice_that_was_to_begin_by_itself_does_not_wake_the_next_scene()
    {
        Begin();
        // Autoplay is asked for while no voice has been loaded here, so the wish is still open
        // when the scene changes. It must not pass to a scene whose own autoplay is off.
        Audio.StartAudioAutoplay();
        var next = Station("101").scenes.Find(scene => scene.active && !scene.Equals(Global.contentManager.currentScene))!;
        next.autoPlayAudio = false;
        Global.contentManager.SetCurrentScene(next);
        Hear("002-en");
        Assert.False(Audio.isAudioStarted);
    }

    [Theory]
    [InlineData(0, 1, 1)]
    [InlineData(1, 1.5f, 2 / 3f)]
    [InlineData(2, 2, 0.5f)]
    [InlineData(7, 1, 1)]
    public void A_faster_voice_keeps_its_pitch(int mode, float rate, float pitch)
    {
        Begin();
        // The group's pitch undoes the rate: 1.5 times 2/3 is 1. Mode 7 stands for no speed and
        // falls back to 1.
        Audio.SetPlaybackSpeed(mode);
        Assert.Equal(rate, Source.Pitch);
        Assert.Equal(pitch, Source.Group!.Get("pitch"));
    }
}
