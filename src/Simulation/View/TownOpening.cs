using System.Diagnostics;
using Lumavo.Engine;
using Lumavo.Engine.Rendering;
using Lumavo.Simulation.Town;

namespace Lumavo.Simulation.View;

/// <summary>
/// Makes a town ready to be drawn, so that not even its first picture is late. What takes long is done beside the frames. The rest comes
/// in small steps while nothing moves, or with every frame once somebody waits for it.
/// </summary>
internal sealed class TownOpening
{
    /// <summary>Seconds without rest after which a step is taken all the same.</summary>
    private const double Patience = 0.25;

    /// <summary>Of a frame, for as many steps as that suffices for; the second while somebody waits.</summary>
    private const double Usual = 4, Hurried = 9;

    /// <summary>How a town is seen: by the phone, by the phone with distances, by the visitor's own eyes.</summary>
    private const int Looks = 3, WithMetres = 1, ByEyes = 2;

    private readonly Gpu gpu;
    private readonly TownModel town;
    private readonly Eye eye;
    private readonly (int Width, int Height) size;
    private IEnumerator<Task>? steps;
    private PlaceBuffers? buffers;
    private bool isSettled, isLong;
    private volatile bool isClosed, isHurried, isForEyes;
    private double lastStep;

    /// <param name="eye">From where the town will probably be seen first.</param>
    /// <param name="size">That of the first picture.</param>
    public TownOpening(Gpu gpu, TownModel town, Task<Scenery> scenery, Eye eye, (int, int) size)
    {
        (this.gpu, this.town, this.eye, this.size) = (gpu, town, eye, size);
        steps = Steps(scenery).GetEnumerator();
    }

    public TownPainter? Painter { get; private set; }

    /// <summary>For the first picture, if there was time to make one.</summary>
    public PlaceTarget? Target { get; private set; }

    public bool IsDone => steps == null;

    /// <summary>Whether the next step should wait for a frame in which nothing moves; if it is short, not for ever.</summary>
    public bool WantsRest => isSettled && !IsDone && !isHurried && (isLong || Clock.RealTime < lastStep + Patience);

    /// <summary>Takes some of the next steps, unless the last one still runs.</summary>
    public void GoOn()
    {
        long started = Stopwatch.GetTimestamp();
        while (steps is { Current: not { IsCompleted: false } })
        {
            Take();
            if (isLong || Stopwatch.GetElapsedTime(started).TotalMilliseconds > (isHurried ? Hurried : Usual)) return;
        }
    }

    /// <summary>Somebody waits, and gets only what this look at the town needs.</summary>
    public void Hurry(bool forEyes) => (isForEyes, isHurried) = (forEyes, true);

    public void Finish()
    {
        while (!IsDone) Take();
    }

    /// <summary>The town is left, perhaps before anybody saw it.</summary>
    public void Close()
    {
        isClosed = true;
        steps?.Dispose();
        if (isSettled) Clear();
        else Uploads.Run(_ => Clear()).Forget();
    }

    private void Take()
    {
        steps!.Current?.GetAwaiter().GetResult();
        if (!steps.MoveNext()) steps = null;
        lastStep = Clock.RealTime;
    }

    private void Clear()
    {
        Painter?.Leave();
        Painter?.Dispose();
        if (Target == null) buffers?.Delete(gpu.Gl);
    }

    /// <summary>Each ends by itself; the next may begin then.</summary>
    private IEnumerable<Task> Steps(Task<Scenery> building)
    {
        yield return building;
        if (Uploads.AreBeside) yield return Uploads.Run(beside => WhileOpen(Make(beside, building.Result, isBeside: true)));
        else foreach (var _ in Uploads.BetweenFrames(own => Make(own, building.Result, isBeside: false))) yield return Task.CompletedTask;
        foreach (var _ in Uploads.BetweenFrames(own => TakeOver(own, building.Result.Light))) yield return Task.CompletedTask;
    }

    private IEnumerable<bool> WhileOpen(IEnumerable<bool> work)
    {
        using var steps = work.GetEnumerator();
        while (!isClosed && steps.MoveNext()) yield return true;
    }

    /// <summary>All that any thread can do.</summary>
    private IEnumerable<bool> Make(Gpu own, Scenery scenery, bool isBeside)
    {
        Painter = new TownPainter(gpu, town, scenery);
        Painter.Settle();
        yield return true;
        foreach (var step in Painter.Fill(scenery)) yield return step;
        while (Painter.Shade(eye, scenery.Light)) yield return true;
        if (isBeside)
        {
            if (!TownPrograms.On(gpu).AreRehearsed)
                foreach (var step in Rehearse(own, isFirst: true)) yield return step;
            buffers = PlaceBuffers.Of(own.Gl, size.Width, size.Height, isSmooth: true);
        }
        Painter.Leave();
    }

    /// <summary>What is left for the thread that draws the frames.</summary>
    private IEnumerable<bool> TakeOver(Gpu own, Daylight light)
    {
        Painter!.Settle();
        isSettled = true;
        if (Host.IsStepped) yield break;
        if (buffers != null) Target = new PlaceTarget(own, buffers);
        yield return true;
        if (TownPrograms.On(gpu).AreRehearsed) yield break;
        Painter.ShadeAnew();
        while (Painter.Shade(eye, light)) yield return true;
        foreach (var step in Rehearse(own, isFirst: false)) yield return step;
        TownPrograms.On(gpu).AreRehearsed = !isHurried;
    }

    /// <summary>
    /// Draws next to nothing in each way in which the town will be seen. Drivers build much of what they need only when something is first
    /// drawn so: that takes long at first, and little where another thread has done it before.
    /// </summary>
    private IEnumerable<bool> Rehearse(Gpu gpu, bool isFirst)
    {
        const int size = 30; // no power of two, like nearly all windows
        foreach (var isSmooth in gpu.IsSoftware ? new[] { false, true } : [true])
        {
            if (isHurried && !isSmooth) continue;
            using var seen = new PlaceTarget(gpu, size, size, isSmooth);
            using var seenByEyes = new GpuTarget(gpu, size, size, isSmooth);
            yield return true;
            for (var act = 0; act < Painter!.Acts * Looks; act++)
            {
                var look = act % Looks;
                if (isHurried && (look == ByEyes) != isForEyes) continue;
                gpu.Forget();
                if (look == ByEyes) seenByEyes.Bind();
                else seen.Bind(look == WithMetres);
                Painter.Rehearse(act / Looks, eye, isFirst);
                yield return true;
            }
            if (!isSmooth) continue;
            // Smoothing uses programs of the driver's own, which every thread has to build.
            isLong = true;
            yield return true;
            seen.Finish(withMetres: false);
            yield return true;
            seen.Finish(withMetres: true);
            isLong = false;
            gpu.Forget();
            seenByEyes.Finish();
            yield return true;
        }
    }
}
