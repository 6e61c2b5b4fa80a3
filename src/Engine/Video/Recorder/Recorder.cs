using System.Globalization;
using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>Films what the cameras show on the screen, without the canvases that lie over it, for as long as it really takes.</summary>
public sealed class Recorder
{
    private readonly FilmPlan plan;
    private readonly FilmWriter film;
    private readonly double started = Clock.RealTime;
    private FilmCamera? camera;
    private long taken = -1;

    static Recorder() => Host.OnReset(() => Current?.Abort());

    private Recorder(FilmPlan plan)
    {
        this.plan = plan;
        film = new FilmWriter(plan);
        Drawing.PresentAgain();
    }

    /// <summary>The film that is being taken; there is one at most.</summary>
    public static Recorder? Current { get; private set; }

    /// <summary>Seconds so far.</summary>
    public double Length => Clock.RealTime - started;

    /// <summary>The film can't go on; stop it, and see what there is of it.</summary>
    public bool IsBroken => film.Done.IsCompleted;

    /// <summary>The next picture is due.</summary>
    internal bool IsDue => !IsBroken && Due > taken;

    private long Due => (long)Math.Floor(Length * plan.PicturesPerSecond + 0.01);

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
        camera?.Deliver(film, waits: true);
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
            using (var program = FfmpegProcess.Start("ffmpeg", ["-v", "error", "-nostdin", "-i", file, "-c", "copy", .. until, "-movflags", "+faststart", "-y", settled])) program.Finish();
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

    /// <summary>The screen's cameras have drawn, and nothing lies over them yet.</summary>
    internal void Take(Gpu gpu, GpuTarget screen, Passes passes)
    {
        if (!IsDue) return;
        camera ??= new FilmCamera(gpu, plan);
        if (!camera.HasRoom) return;
        taken = Due;
        camera.Take(screen, passes, Length);
    }

    /// <summary>Each frame; without a GPU the film is black.</summary>
    internal static void Step()
    {
        if (Current is not { } film) return;
        if (film.camera is { } camera) camera.Deliver(film.film, waits: Host.IsStepped);
        else if (Drawing.Gpu is null && film.IsDue) film.TakeNothing();
    }

    private void TakeNothing()
    {
        if (film.Rent() is not { } picture) return;
        taken = Due;
        picture.Time = Length;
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
