using System.Globalization;
using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>Films what the cameras show on the screen, without the canvases that lie over it, for as long as it really takes.</summary>
public sealed class Recorder
{
    /// <summary>What a film's name ends with until it is whole.</summary>
    public const string InPieces = ".pieces";

    /// <summary>An ffmpeg that writes nothing for so many seconds was ended as well.</summary>
    private const double LongestSilence = 10;

    private readonly FilmPlan plan;
    private readonly FilmWriter film;
    private readonly (int Width, int Height) size;
    private readonly double started = Clock.RealTime;
    private FilmCamera? camera;

    /// <summary>The place in the film that was filled last.</summary>
    private long taken = -1;

    static Recorder() => Host.OnReset(() => Current?.Abort());

    private Recorder(FilmPlan plan)
    {
        this.plan = plan;
        // Where the window shows the screen smaller than the film shall be, there is nothing more to see.
        var (_, _, width, height) = Desk.DevicePlace;
        size = Drawing.Gpu is null ? (16, 16) : width < plan.Width ? (width, height) : (plan.Width, plan.Height);
        film = new FilmWriter(plan, size.Width, size.Height);
        Drawing.PresentAgain();
    }

    private static ReadOnlySpan<byte> EndOfPieces => "mfro"u8;

    /// <summary>The film that is being taken; there is one at most.</summary>
    public static Recorder? Current { get; private set; }

    /// <summary>Seconds so far.</summary>
    public double Length => Clock.RealTime - started;

    /// <summary>The film can't go on; stop it, and see what there is of it.</summary>
    public bool IsBroken => film.Done.IsCompleted;

    /// <summary>The microphone was pulled out; since then the film has the device's own sound.</summary>
    public bool HasLostMicrophone => film.HasLostMicrophone;

    /// <summary>Taken so far.</summary>
    internal int Pictures { get; private set; }

    /// <summary>The next picture is due.</summary>
    internal bool IsDue => !IsBroken && taken <= Now;

    /// <summary>The film's place for this moment. A picture may come one place too early: on a busy machine they come unevenly.</summary>
    private long Now => (long)Math.Floor(Length * plan.PicturesPerSecond + 0.01);

    /// <summary>Answers the time of the next free place.</summary>
    private double TakePlace()
    {
        taken = Math.Max(taken + 1, Now);
        return (double)taken / plan.PicturesPerSecond;
    }

    public static Recorder Start(FilmPlan plan)
    {
        if (Current is not null) throw new InvalidOperationException("A film is being taken already.");
        return Current = new Recorder(plan);
    }

    /// <summary>
    /// Ends the film. The answer, its file, comes from a worker, also while the program sleeps; an <see cref="IOException"/>
    /// says why there is none.
    /// </summary>
    public Task<string> Stop()
    {
        if (Current != this) throw new InvalidOperationException("The film has ended already.");
        camera?.Deliver(film);
        double length = Length;
        film.Complete(length);
        End();
        return Task.Run(() => Finish(length));
    }

    /// <summary>Ends without a film.</summary>
    public void Abort()
    {
        if (Current != this) return;
        film.Abort();
        End();
    }

    /// <summary>
    /// Finishes a film whose program was ended; for workers. Answers its path, or none when it ended in its first moments: then
    /// nothing is left of it. An <see cref="IOException"/> says why it has to wait.
    /// </summary>
    public static string? FinishLeftOver(string pieces)
    {
        // ffmpeg was not ended, and may still write what it had got.
        while (!IsWritten(pieces) && DateTime.UtcNow - File.GetLastWriteTimeUtc(pieces) is { TotalSeconds: > 0 and < LongestSilence }) Thread.Sleep(100);
        string film = pieces[..^InPieces.Length];
        if (!VideoPicture.IsThere(pieces))
        {
            File.Delete(pieces);
            return null;
        }
        Settle(pieces, film, double.PositiveInfinity);
        return film;
    }

    /// <summary>The screen's cameras have drawn, and nothing lies over them yet.</summary>
    internal void Take(Gpu gpu, GpuTarget screen, Passes passes)
    {
        if (!IsDue) return;
        camera ??= new FilmCamera(gpu, plan, size.Width, size.Height);
        if (!camera.HasRoom) return;
        Pictures++;
        camera.Take(screen, passes, TakePlace());
    }

    /// <summary>At the beginning of each frame's drawing; without a GPU the film is black.</summary>
    internal static void Step()
    {
        if (Current is not { } film) return;
        if (film.camera is { } camera) camera.Deliver(film.film);
        else if (Drawing.Gpu is null && film.IsDue) film.TakeNothing();
    }

    private void TakeNothing()
    {
        if (film.Rent() is not { } picture) return;
        picture.Time = TakePlace();
        film.Add(picture);
    }

    private void End()
    {
        camera?.Dispose();
        Current = null;
    }

    private async Task<string> Finish(double length)
    {
        var fault = await film.Done;
        if (!File.Exists(plan.Pieces) || new FileInfo(plan.Pieces).Length == 0) throw Nothing();
        if (fault is not null) Log.Warning($"A film ended early: {fault.Message}");
        try
        {
            Settle(plan.Pieces, plan.Path, length);
        }
        catch (IOException reason)
        {
            if (!VideoPicture.IsThere(plan.Pieces)) throw Nothing();
            Log.Warning($"A film stays as it was taken: {reason.Message}");
            File.Move(plan.Pieces, plan.Path, overwrite: true);
        }
        return plan.Path;

        IOException Nothing()
        {
            if (File.Exists(plan.Pieces)) File.Delete(plan.Pieces);
            return new($"There is no film: {fault?.Message ?? "it was too short"}", fault);
        }
    }

    /// <summary>Makes one of the pieces, with their index in front, so that browsers can begin before they have all of it.</summary>
    private static void Settle(string pieces, string film, double length)
    {
        string[] until = double.IsFinite(length) ? ["-t", length.ToString("0.000", CultureInfo.InvariantCulture)] : [];
        using (var settled = new ArrivingFile(film))
        {
            try
            {
                string[] arguments = ["-v", "error", "-nostdin", "-abort_on", "empty_output", "-i", pieces, "-c", "copy", .. until];
                using var program = FfmpegProcess.Start("ffmpeg", [.. arguments, "-movflags", "+faststart", "-f", "mp4", "-y", settled.PathNow]);
                program.Finish();
            }
            catch (FfmpegException fault)
            {
                throw new IOException(fault.Message, fault);
            }
            settled.Finish();
        }
        File.Delete(pieces);
    }

    /// <summary>The last thing in such a file is the length of its index, after a name.</summary>
    private static bool IsWritten(string pieces)
    {
        using var file = new FileStream(pieces, FileMode.Open, FileAccess.Read, FileShare.ReadWrite);
        if (file.Length < EndOfPieces.Length + 8) return false;
        file.Seek(-EndOfPieces.Length - 8, SeekOrigin.End);
        Span<byte> end = stackalloc byte[EndOfPieces.Length];
        file.ReadExactly(end);
        return end.SequenceEqual(EndOfPieces);
    }
}
