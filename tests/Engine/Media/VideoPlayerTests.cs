/*
 * Plays short films through VideoPlayer on the stepped host and checks which events it raises, in
 * what order, and what time, frame and picture it shows. Player() builds the player on a node and
 * hooks its events to the diary, so a test starts it, runs the host for a while or until an entry
 * appears, and compares the diary. The tests about decoders put shell scripts in the place of
 * ffmpeg and ffprobe through OtherDecoders, which sets the static Ffmpeg.Folder and must be
 * disposed of so that later tests find the real programs.
 */
namespace Lumavo.Engine.Tests;

public sealed class VideoPlayerTests : HostTest
{
    private readonly List<string> diary = [];

    /// <summary>
    /// Inside this class the name File means this method, so the framework's class has to be
    /// written out as System.IO.File.
    /// </summary>
    private static string File(string name) => Path.Combine(AppContext.BaseDirectory, "Files", name);

    /// <summary>A player of 20 numbered pictures in two seconds that writes down its events.</summary>
    private VideoPlayer Player(string name = "clip.mp4")
    {
        var player = new Node("Screen").Add(new VideoPlayer { Url = File(name), TellsFrames = true });
        player.Prepared += _ => diary.Add("prepared");
        player.Started += _ => diary.Add("started");
        // A frame is written down as its bare number, so that entries which begin with a digit can
        // be counted as frames.
        player.FrameReady += (_, frame) => diary.Add($"{frame}");
        player.EndReached += _ => diary.Add("end");
        player.Failed += (_, _) => diary.Add("failed");
        return player;
    }

    [Fact]
    public void Every_picture_comes_once_in_order()
    {
        var player = Player();
        // Before anything has been decoded, the frame is -1 and there is no texture.
        Assert.Equal((-1, null), (player.Frame, player.Texture));
        player.Play();
        Assert.True(Host.RunUntil(() => diary.Contains("end")));

        Assert.Equal(["prepared", "started", .. Enumerable.Range(0, 20).Select(i => $"{i}"), "end"], diary);
        // After the end the player stands on the last picture: 20 pictures count from 0, so that
        // is 19.
        Assert.Equal((false, 19), (player.IsPlaying, player.Frame));
        Assert.Equal((64, 48), (player.Texture!.Width, player.Texture.Height));
    }

    [Fact]
    public void Pausing_inside_a_frame_notice_keeps_that_frame()
    {
        var player = Player();
        // This handler is added after the one in Player(), so "7" is already in the diary when the
        // pause begins.
        player.FrameReady += (sender, frame) => { if (frame == 7) sender.Pause(); };
        player.Play();
        Host.Run(2);
        Assert.Equal((true, 7, "7"), (player.IsPaused, player.Frame, diary[^1]));

        player.Play();
        Assert.True(Host.RunUntil(() => diary.Contains("end")));
        // Twenty numbers in all mean that going on neither repeats frame 7 nor leaves one out.
        Assert.Equal(20, diary.Count(entry => char.IsDigit(entry[0])));
    }

    /// <summary>
    /// A picture lasts 0.1 seconds, and the one that has begun is shown: 1.25 falls into 1.2 to
    /// 1.3, which is frame 12.
    /// </summary>
    [Theory]
    [InlineData(1.25, 12)]
    [InlineData(0.4, 4)]
    [InlineData(1.9, 19)]
    public void A_paused_player_shows_where_it_was_sent(double time, long frame)
    {
        var player = Player();
        player.Prepare();
        Assert.True(Host.RunUntil(() => player.IsPrepared));
        player.Time = time;
        // The new place shows after a moment of running, though the player is not playing.
        Host.Run(0.1);
        Assert.Equal((time, frame, false), (player.Time, player.Frame, player.IsPlaying));
    }

    [Fact]
    public void Loops_go_on_at_the_start_and_tell_each_end()
    {
        var player = Player();
        player.Loops = true;
        player.Play();
        Assert.True(Host.RunUntil(() => diary.Count(entry => entry == "end") == 2));
        // After the second end the third round begins. Within 0.35 seconds it shows the pictures
        // of 0, 0.1, 0.2 and 0.3, so the last entry is "3".
        Host.Run(0.35);
        Assert.Equal("3", diary[^1]);
        Assert.Equal(1, diary.Count(entry => entry == "started"));
    }

    [Fact]
    public void Stopping_returns_to_the_start_and_keeps_the_picture()
    {
        var player = Player();
        player.Play();
        Host.Run(0.5);
        var picture = player.Texture;
        player.Stop();
        Assert.Equal((0, false, false), (player.Time, player.IsPrepared, player.IsPlaying));
        Assert.Same(picture, player.Texture);

        // On an inactive node Play has no effect, even after the node's player has run before.
        player.Node.Active = false;
        player.Play();
        Host.Run(0.2);
        Assert.False(player.IsPlaying);
    }

    [Fact]
    public void A_long_pause_costs_nothing_and_the_film_goes_on_where_it_was()
    {
        var player = Player();
        player.Play();
        Host.Run(0.8);
        player.Pause();
        // Both are read after the pause, as what the player must still show 11 seconds later and
        // where it must go on.
        var (time, frame) = (player.Time, player.Frame);
        Host.Run(11);
        Assert.Equal((time, frame, true), (player.Time, player.Frame, player.IsPaused));
        diary.Clear();

        player.Play();
        Assert.True(Host.RunUntil(() => diary.Contains("end")));
        // Going on after so long tells the current frame once more, unlike after the short pause
        // above. From frame 8, for instance, the diary holds 8 to 19 and then the end.
        Assert.Equal([.. Enumerable.Range((int)frame, 20 - (int)frame).Select(i => $"{i}"), "end"], diary);
    }

    [Theory]
    [InlineData("late-pictures.mp4", 0, 7)]
    [InlineData("long-sound.mp4", 3, 8)]
    public void A_film_goes_on_where_it_has_only_sound(string name, double from, double to)
    {
        var player = Player(name);
        player.Prepare();
        Assert.True(Host.RunUntil(() => player.IsPrepared));
        // The place is set once the film is prepared. The run then has to carry the time past a
        // stretch without pictures, so the time can't hang on new frames.
        player.Time = from;
        player.Play();
        Assert.True(Host.RunUntil(() => player.Time > to));
    }

    [Fact]
    public void Secrets_in_addresses_are_not_told()
    {
        var player = Player();
        player.Url = "http://127.0.0.1:9/film.mp4?access_token=secret";
        player.Failed += (_, reason) => diary.Add(reason);
        player.Play();
        // One failure makes two entries: "failed" from Player() and then the reason, as handlers
        // run in the order they were added. Waiting for the second makes the last entry the
        // reason.
        Assert.True(Host.RunUntil(() => diary.Count > 1));
        Assert.Contains("127.0.0.1:9/film.mp4", diary[^1]);
        Assert.DoesNotContain("secret", diary[^1]);
    }

    [Theory]
    [InlineData("missing.mp4")]
    [InlineData("tone.ogg")]
    public void What_cannot_be_played_tells_why(string name)
    {
        var player = Player(name);
        player.Play();
        Assert.True(Host.RunUntil(() => diary.Count > 0, 5));
        Assert.Equal(["failed"], diary);
    }

    /// <summary>
    /// The decoder is missing, ends without a picture, is killed, as by a machine that has no memory left (at its start, and in the midst
    /// of a number and of a picture), gives up, or writes without end what is no film.
    /// </summary>
    [Theory]
    [InlineData(null, VideoFault.NoDecoder, "is ffmpeg installed?")]
    [InlineData("exit 0", VideoFault.Source, "there is no picture in it")]
    [InlineData("kill -9 $$", VideoFault.Interrupted, "ffmpeg ended early")]
    [InlineData("ffmpeg \"$@\" 2>/dev/null | head -c 4; kill -9 $$", VideoFault.Interrupted, "ffmpeg ended early")]
    [InlineData("ffmpeg \"$@\" 2>/dev/null | head -c 30000; kill -9 $$", VideoFault.Interrupted, "ffmpeg ended early")]
    [InlineData("ffmpeg \"$@\" 2>/dev/null | head -c 30000; echo a broken film >&2; exit 1", VideoFault.Source, "a broken film")]
    [InlineData("cat /dev/zero", VideoFault.Source, "can't be read")]
    public void Without_a_decoder_there_is_an_error_and_the_program_goes_on(string? decoder, VideoFault fault, string reason)
    {
        // The ffprobe script hands over to the real program, so the facts of the film are read as
        // usual and what goes wrong comes from the decoder. With null neither script exists.
        using var decoders = new OtherDecoders(decoder, "exec ffprobe \"$@\"");
        // Films that ran before are known.
        var player = Player();
        player.Url = Path.Combine(decoders.Folder, "new.mp4");
        System.IO.File.Copy(File("clip.mp4"), player.Url);
        player.Failed += (_, why) => diary.Add(why);
        player.Play();
        Assert.True(Host.RunUntil(() => diary.Contains("failed")));
        // What a decoder wrote to its error output turns up in the reason, as "a broken film"
        // does.
        Assert.Contains(reason, diary[^1]);
        Assert.Equal(fault, player.Fault);
    }

    /// <summary>When a server breaks off in the middle, the decoder complains, but ends as if that were the whole film.</summary>
    [Theory]
    [InlineData("-t 1", "echo Input/output error >&2", "failed")]
    [InlineData("", "echo one damaged picture >&2", "end")]
    [InlineData("-t 1", "", "end")]
    public void A_film_that_the_network_cut_off_has_not_ended(string length, string complaint, string last)
    {
        // Both scripts ignore what they are asked for and use this film, so the web address below
        // is not fetched. The probe tells the full two seconds even where "-t 1" lets the decoder
        // write one.
        string film = File("clip.mp4");
        using var decoders = new OtherDecoders(
            $"ffmpeg -v error {length} -i '{film}' -c:v rawvideo -pix_fmt yuv420p -c:a pcm_s16le -ar {Mixer.Frequency} -ac 2 -f matroska pipe:1\n{complaint}",
            $"exec ffprobe -v error -print_format json -show_format -show_streams '{film}'");
        var player = Player();
        player.Url = "http://127.0.0.1:9/film.mp4";
        player.Play();
        Assert.True(Host.RunUntil(() => diary.Contains("end") || diary.Contains("failed")));
        // It takes both signs to make a failure: a film that ends too early and a complaint. A
        // complaint over a film of full length, or a short film without one, counts as an ordinary
        // end.
        Assert.Equal(last, diary[^1]);
        // One second holds the pictures 0 to 9, so even the short film is shown up to where it
        // breaks off.
        Assert.Contains("9", diary);
    }

    /// <summary>Has these scripts run instead of ffmpeg and ffprobe; none of them is there without the first.</summary>
    private sealed class OtherDecoders : IDisposable
    {
        public OtherDecoders(string? ffmpeg, string ffprobe)
        {
            // The property below has its value before this body runs, so the folder exists by now.
            Ffmpeg.Folder = Folder;
            if (ffmpeg == null) return;
            Write("ffmpeg", ffmpeg);
            Write("ffprobe", ffprobe);
        }

        public string Folder { get; } = Directory.CreateTempSubdirectory("lumavo-test").FullName;

        public void Dispose()
        {
            // The setting is static and would outlast this object, so it stops pointing at the
            // folder before the folder is deleted.
            Ffmpeg.Folder = "";
            Directory.Delete(Folder, recursive: true);
        }

        private void Write(string program, string script)
        {
            var path = Path.Combine(Folder, program);
            System.IO.File.WriteAllText(path, "#!/bin/sh\n" + script);
            // A new file may not be run on Unix until it is marked so. Windows has no such modes,
            // and the call would throw there.
            if (!OperatingSystem.IsWindows()) System.IO.File.SetUnixFileMode(path, UnixFileMode.UserRead | UnixFileMode.UserExecute);
        }
    }
}
