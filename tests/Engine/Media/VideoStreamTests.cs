/*
 * Checks the layer that runs ffmpeg on a film: Locate turns an address into a source or refuses
 * it, VideoInfo.Read tells the facts of a source, and VideoStream decodes it from a given second.
 * A test waits with WaitFor until decoding has come as far as a time, then fetches the picture
 * with Take, and reads IsOver and Failure for how the run went.
 */
using System.Net;
using System.Net.Sockets;

namespace Lumavo.Engine.Tests;

public class VideoStreamTests
{
    private static string Clip => VideoStream.Locate(Path.Combine(AppContext.BaseDirectory, "Files", "clip.mp4"))!;

    [Fact]
    public void A_file_tells_its_facts()
    {
        var info = VideoInfo.Read(Clip, default);

        Assert.Equal((64, 48, 10, 20, 1), (info.Width, info.Height, info.FrameRate, info.FrameCount, info.AudioTracks));
        Assert.Equal(2, info.Length, 0.05);
        Assert.Equal((1, 1), info.PixelAspect);
    }

    [Theory]
    [InlineData(0, 0.5)]
    [InlineData(1.2, 1.5)]
    [InlineData(1.2, 1.25)]
    public void A_run_from_any_second_gives_the_picture_of_each_time(double start, double time)
    {
        using var video = new VideoStream(Clip, start, audioTrack: 0);
        video.WaitFor(time);

        // The extra millisecond keeps rounding from hiding a picture that begins exactly at this
        // time.
        using var frame = video.Take(time + 0.001);

        Assert.NotNull(frame);
        // Ten pictures a second begin at whole tenths: for 1.25 the picture is that of 1.2.
        Assert.Equal(Math.Floor(time * 10) / 10, frame.Time, 0.002);
        Assert.Equal((64, 48), (frame.Width, frame.Height));
        Assert.True(frame.Brightness.ToArray().Distinct().Count() > 20);
        // A picture is handed out once, so asking again for the same time gives null.
        Assert.Null(video.Take(time + 0.001));
    }

    [Fact]
    public void The_whole_video_runs_through_with_its_sound()
    {
        using var video = new VideoStream(Clip, 0, audioTrack: 0);
        var pictures = 0;
        // One round moves on by just one picture, a millisecond after it begins. Take skips to the
        // latest picture due, so longer steps would lose some and the count would fall below 20.
        for (var time = 0.001; !video.IsOver; time += 0.1)
        {
            video.WaitFor(time);
            using var frame = video.Take(time);
            if (frame != null) pictures++;
        }

        Assert.Null(video.Failure);
        Assert.Equal(20, pictures);
        var heard = new float[Mixer.Frequency];
        video.Sound!.Read(Mixer.Frequency, heard, loop: false);
        Assert.Equal(440, Tone.Pitch(heard, Mixer.Frequency), 4.0);
    }

    [Theory]
    [InlineData("missing.mp4")]
    [InlineData("tone.wav")]
    public void What_is_no_video_fails_with_a_reason(string name)
    {
        var source = VideoStream.Locate(Path.Combine(AppContext.BaseDirectory, "Files", name))!;
        Assert.NotEmpty(Assert.ThrowsAny<Exception>(() => VideoInfo.Read(source, default)).Message);

        using var video = new VideoStream(source, 0, null);
        // The wait has to return although no picture will come, or the test would hang here.
        video.WaitFor(1);

        Assert.True(video.IsOver);
        Assert.IsType<FfmpegException>(video.Failure);
    }

    [Fact]
    public void A_playlist_in_a_file_calls_no_address()
    {
        // Port 0 lets the system choose a free one, and the playlist then names it.
        using var server = new TcpListener(IPAddress.Loopback, 0);
        server.Start();
        string list = Path.Combine(Directory.CreateTempSubdirectory("lumavo-test").FullName, "film.m3u8");
        File.WriteAllText(list, $"#EXTM3U\n#EXT-X-TARGETDURATION:2\n#EXTINF:2,\nhttp://{server.LocalEndpoint}/secret.ts\n#EXT-X-ENDLIST\n");
        using var video = new VideoStream(VideoStream.Locate(list)!, 0, null);
        video.WaitFor(1);
        Assert.NotNull(video.Failure);
        // Nothing is waiting to be accepted, so the decoder did not try to connect before it gave
        // up.
        Assert.False(server.Pending());
        Directory.Delete(Path.GetDirectoryName(list)!, recursive: true);
    }

    [Theory]
    [InlineData("rtsp://somewhere/film", null)]
    [InlineData("concat:a|b", "file:")]
    [InlineData("https://example.org/film.mp4", "https://example.org/film.mp4")]
    [InlineData("file:///films/a%20b.mp4", "file:/films/a b.mp4")]
    [InlineData("", null)]
    public void Only_files_and_web_addresses_are_opened(string address, string? source)
    {
        var located = VideoStream.Locate(address);
        // Null stands for a refused address. For the others the beginning decides: "concat:a|b"
        // becomes a file name, so ffmpeg won't take it for its own protocol of that name.
        Assert.True(source == null ? located == null : located!.StartsWith(source, StringComparison.Ordinal));
    }
}
