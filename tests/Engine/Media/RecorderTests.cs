/*
 * Records films with Recorder while the host runs, then reads them back to check size, length and
 * sound. The tests also cover a film that cannot be written, one that is aborted, and one left in
 * pieces as if its program had been killed. All share one path in the data folder, so a film must
 * be ended or aborted before the next starts there.
 */
namespace Lumavo.Engine.Tests.Media;

public sealed class RecorderTests : HostTest
{
    /// <summary>
    /// Hides System.IO.Path within this class, which is why that is written out in full.
    /// </summary>
    private static string Path => System.IO.Path.Combine(Files.DataFolder, "film.mp4");

    [Fact]
    public void A_film_lasts_as_long_as_it_took_and_has_the_sound_of_the_device()
    {
        // Four seconds of sound, so that it lasts through the 2.5 seconds of film.
        var tone = Enumerable.Range(0, 48000 * 4).Select(i => 0.5f * MathF.Sin(i * 0.1f)).ToArray();
        new Node("Ear").Add(new AudioListener());
        new Node("Tone").Add(new AudioSource { Clip = AudioClip.FromSamples("tone", tone, 1, 48000) }).Play();
        var film = Recorder.Start(new() { Path = Path, Width = 320, Height = 180 });
        Host.Run(2.5);
        var file = Await(End(film));

        var facts = VideoInfo.Read(file, default);
        Assert.Equal((320, 180, 30.0, 1), (facts.Width, facts.Height, facts.FrameRate, facts.AudioTracks));
        Assert.InRange(facts.Length, 2.45, 2.55);
        var sound = Await(AudioClip.Load(file));
        var heard = new float[2 * 48000];
        sound.Read(heard, 12000);
        // The tone went in with a height of 0.5; the lower bound leaves room for loss in encoding.
        Assert.InRange(heard.Max(), 0.3f, 1);
    }

    [Fact]
    public void A_film_without_a_place_on_the_disk_says_so_and_the_next_one_works()
    {
        var film = Recorder.Start(new() { Path = System.IO.Path.Combine(Files.DataFolder, "missing", "film.mp4"), Width = 64, Height = 64 });
        // The folder "missing" does not exist. The film breaks while the host runs, but the error
        // itself only comes out when the film is ended.
        Assert.True(Host.RunUntil(() => film.IsBroken, 60));
        Assert.Contains("No such file", Assert.ThrowsAny<IOException>(() => Await(End(film))).Message);

        Recorder.Start(new() { Path = Path, Width = 64, Height = 64 }).Abort();
        film = Recorder.Start(new() { Path = Path, Width = 64, Height = 64 });
        Host.Run(0.5);
        Assert.True(File.Exists(Await(End(film))));
    }

    [Fact]
    public void A_film_whose_program_was_killed_is_a_film_up_to_there_or_nothing_at_all()
    {
        string pieces = Path + Recorder.InPieces;
        var film = Recorder.Start(new() { Path = Path, Width = 64, Height = 64 });
        Host.Run(3.5);
        byte[] taken = [];
        int first = -1, second = -1;
        Assert.True(Host.RunUntil(() =>
        {
            taken = File.Exists(pieces) ? File.ReadAllBytes(pieces) : [];
            first = taken.AsSpan().IndexOf("mdat"u8);
            // The search goes on behind the first "mdat". If there is no second, IndexOf gives −1
            // and second becomes first + 3, which the condition below turns down.
            second = first < 0 ? -1 : first + 4 + taken.AsSpan(first + 4).IndexOf("mdat"u8);
            return second > first + 4;
        }, 60));
        film.Abort();
        // Its writer takes the pieces away as soon as it hears of that.
        Assert.True(SpinWait.SpinUntil(() => !File.Exists(pieces), 60_000));

        // Nothing, or a first piece cut off just behind its "mdat", makes no film. Cut behind the
        // second "mdat", the first piece is whole and gives about one second.
        Assert.Null(Finish(0));
        Assert.Null(Finish(first + 8));
        Assert.Equal(Path, Finish(second + 8));
        Assert.InRange(VideoInfo.Read(Path, default).Length, 0.9, 1.2);
        Assert.Equal([Path], Directory.GetFiles(Files.DataFolder, "film*"));

        string? Finish(int length)
        {
            File.WriteAllBytes(pieces, taken[..length]);
            // Dated an hour back, so that the file does not look as if it were still being
            // written.
            File.SetLastWriteTimeUtc(pieces, DateTime.UtcNow.AddHours(-1));
            return Recorder.FinishLeftOver(pieces);
        }
    }

    private static Task<string> End(Recorder film)
    {
        // Stop is called at once on the caller's thread; only the waiting for its result goes
        // through Work.Run.
        var end = film.Stop();
        return Work.Run(() => end);
    }
}
