using System.Diagnostics;

namespace Lumavo.Engine;

/// <summary>A picture on its way into a film.</summary>
internal sealed class FilmPicture(int size)
{
    public byte[] Pixels { get; } = new byte[size];
    public double Time { get; set; }
}

/// <summary>Hands pictures and sound to ffmpeg, on a thread of its own. Pictures are used again, so that filming needs no new memory.</summary>
internal sealed class FilmWriter
{
    private const int MostPictures = 6;
    private static readonly TimeSpan SoundInterval = TimeSpan.FromMilliseconds(40);

    private readonly FilmPlan plan;
    private readonly int width, height;
    private readonly Queue<FilmPicture> waiting = new(MostPictures);
    private readonly Stack<FilmPicture> free = new(MostPictures);
    private readonly CancellationTokenSource stop = new();
    private readonly long started = Stopwatch.GetTimestamp();
    private readonly TaskCompletionSource<Exception?> done = new(TaskCreationOptions.RunContinuationsAsynchronously);
    private volatile FilmSound? sound;
    private int made;
    private double? end;

    /// <param name="width">Of the pictures that come, whatever the film's own size.</param>
    public FilmWriter(FilmPlan plan, int width, int height)
    {
        (this.plan, this.width, this.height) = (plan, width, height);
        new Thread(Run) { IsBackground = true, Name = "Film" }.Start();
    }

    public bool HasLostMicrophone => sound is { HasLostMicrophone: true };

    /// <summary>Ends when the last byte is written, or with what went wrong before; the file holds what came until then.</summary>
    public Task<Exception?> Done => done.Task;

    /// <summary>A picture to fill; none while ffmpeg can't keep up. Programs that are driven step by step wait instead.</summary>
    public FilmPicture? Rent()
    {
        lock (waiting)
        {
            while (free.Count == 0 && made == MostPictures)
            {
                if (!Host.IsStepped || done.Task.IsCompleted) return null;
                Monitor.Wait(waiting, 20);
            }
            if (free.TryPop(out var used)) return used;
            made++;
        }
        return new FilmPicture(width * height * 4);
    }

    public void Add(FilmPicture picture)
    {
        lock (waiting)
        {
            waiting.Enqueue(picture);
            Monitor.PulseAll(waiting);
        }
    }

    /// <summary>The film ends at that time, with the last picture.</summary>
    public void Complete(double at)
    {
        lock (waiting)
        {
            end = at;
            Monitor.PulseAll(waiting);
        }
    }

    /// <summary>Ends without a film.</summary>
    public void Abort() => stop.Cancel();

    private void Run()
    {
        Exception? fault = null;
        try
        {
            // Whatever is thrown out of this thread ends the program, also where the file can't be deleted.
            try { Write(); }
            finally { if (stop.IsCancellationRequested) File.Delete(plan.Pieces); }
        }
        catch (Exception reason)
        {
            fault = reason;
        }
        done.SetResult(fault);
        lock (waiting) Monitor.PulseAll(waiting);
    }

    private void Write()
    {
        using var sound = this.sound = new FilmSound(new Microphone(plan.HearsRoom));
        using var program = FfmpegProcess.Start("ffmpeg", plan.Arguments, stop.Token);
        try
        {
            Write(new MatroskaWriter(program.Input, width, height), sound);
            program.Input.Close();
        }
        catch (IOException) when (!stop.IsCancellationRequested)
        {
            // ffmpeg no longer listens; it says itself why.
        }
        program.Finish();
    }

    private void Write(MatroskaWriter film, FilmSound sound)
    {
        FilmPicture? last = null;
        while (!IsOver(out var next))
        {
            if (!Host.IsStepped) sound.WriteTo(film, Stopwatch.GetElapsedTime(started).TotalSeconds);
            if (next is null) continue;
            if (Host.IsStepped) sound.WriteTo(film, next.Time);
            film.AddPicture(next.Time, next.Pixels);
            if (last is not null) GiveBack(last);
            last = next;
        }
        // The last picture stands until the end.
        if (last?.Time < end) film.AddPicture(end!.Value, last.Pixels);
        sound.Finish(film, end!.Value);
    }

    /// <summary>Waits for the next picture, but no longer than the sound can.</summary>
    private bool IsOver(out FilmPicture? next)
    {
        lock (waiting)
        {
            if (waiting.Count == 0 && end is null) Monitor.Wait(waiting, SoundInterval);
            stop.Token.ThrowIfCancellationRequested();
            return !waiting.TryDequeue(out next) && end is not null;
        }
    }

    private void GiveBack(FilmPicture picture)
    {
        lock (waiting)
        {
            free.Push(picture);
            Monitor.PulseAll(waiting);
        }
    }
}
