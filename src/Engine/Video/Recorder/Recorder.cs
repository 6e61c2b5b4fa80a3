using System.Globalization;
using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>Films what the cameras show on the screen, without the canvases that lie over it, for as long as it really takes.</summary>
public sealed class Recorder
{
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
    /// Makes one piece of a film that was taken piece by piece, with its index in front, so that browsers can begin before they
    /// have all of it. For workers; where that fails, an <see cref="IOException"/> says why, and the file is as it was.
    /// </summary>
    public static void Settle(string file, double length = double.PositiveInfinity)
    {
        string settled = Path.ChangeExtension(file, ".settled.mp4");
        string[] until = double.IsFinite(length) ? ["-t", length.ToString("0.000", CultureInfo.InvariantCulture)] : [];
        try
        {
            string[] arguments = ["-v", "error", "-nostdin", "-i", file, "-c", "copy", .. until, "-movflags", "+faststart", "-y", settled];
            using (var program = FfmpegProcess.Start("ffmpeg", arguments)) program.Finish();
            File.Move(settled, file, overwrite: true);
        }
        catch (FfmpegException fault)
        {
            throw new IOException(fault.Message, fault);
        }
        finally
        {
            File.Delete(settled);
        }
    }

    /// <summary>The same for a film whose program was ended: ffmpeg was not, and may still write what it had got.</summary>
    public static void SettleLeftOver(string file)
    {
        while (DateTime.UtcNow - File.GetLastWriteTimeUtc(file) is { TotalSeconds: > 0 and < 2 }) Thread.Sleep(100);
        Settle(file);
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
        if (!File.Exists(plan.Path) || new FileInfo(plan.Path).Length == 0) throw new IOException($"There is no film: {fault?.Message ?? "it was too short"}", fault);
        if (fault is not null) Log.Warning($"A film ended early: {fault.Message}");
        try
        {
            Settle(plan.Path, length);
        }
        catch (IOException reason)
        {
            Log.Warning($"A film stays as it was taken: {reason.Message}");
        }
        return plan.Path;
    }
}
