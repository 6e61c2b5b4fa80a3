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
    /// <summary>In seconds.</summary>
    private const double Patience = 0.25;

    private readonly Gpu gpu;
    private readonly TownModel town;
    private readonly Eye eye;
    private readonly (int Width, int Height) size;
    private IEnumerator<Task>? steps;
    private PlaceBuffers? buffers;
    private bool isSettled;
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

    /// <summary>Whether the next step should wait for a frame in which nothing moves; not for ever, though.</summary>
    public bool WantsRest => isSettled && !IsDone && Clock.RealTime < lastStep + Patience;

    /// <summary>Takes the next step, unless the last one still runs.</summary>
    public void GoOn()
    {
        if (steps?.Current is not { IsCompleted: false }) Take();
    }

    public void Finish()
    {
        while (!IsDone) Take();
    }

    /// <summary>The town is left, perhaps before anybody saw it.</summary>
    public void Close()
    {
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
        var scenery = building.Result;
        IEnumerator<bool>? pieces = null;
        bool isMore = true, isBeside = Uploads.AreBeside;
        yield return Uploads.Run(beside =>
        {
            Painter = new TownPainter(gpu.Gl, town, scenery, gpu.IsSoftware);
            Painter.Settle();
            pieces = Painter.Fill(scenery).GetEnumerator();
        });
        while (isMore) yield return Uploads.Run(_ => isMore = pieces!.MoveNext());
        isMore = true;
        while (isMore) yield return Uploads.Run(_ => isMore = Painter!.Shade(eye, scenery.Light));

        isMore = isBeside;
        if (isBeside) yield return Uploads.Run(beside => pieces = Rehearse(beside, isFirst: true).GetEnumerator());
        while (isMore) yield return Uploads.Run(_ => isMore = pieces!.MoveNext());
        if (isBeside) yield return Uploads.Run(beside => buffers = PlaceBuffers.Of(beside.Gl, size.Width, size.Height, isSmooth: true));
        yield return Uploads.Run(_ => Painter!.Leave());

        OnOwn(Painter!.Settle);
        if (buffers != null) OnOwn(() => Target = new PlaceTarget(gpu, buffers));
        isSettled = true;
        if (Host.IsStepped) yield break;
        pieces = Rehearse(gpu, isFirst: false).GetEnumerator();
        for (isMore = true; isMore; OnOwn(() => isMore = pieces.MoveNext())) yield return Task.CompletedTask;
    }

    /// <summary>
    /// Draws next to nothing in each way in which the town will be seen. Drivers build much of what they need only when something is first
    /// drawn so: that takes long at first, and little where another thread has done it before.
    /// </summary>
    private IEnumerable<bool> Rehearse(Gpu gpu, bool isFirst)
    {
        const int size = 30; // no power of two, like nearly all windows
        foreach (var isSmooth in gpu.IsSoftware ? new[] { true, false } : [true])
        {
            using var seen = new PlaceTarget(gpu, size, size, isSmooth);
            using var seenByEyes = new GpuTarget(gpu, size, size, isSmooth);
            yield return true;
            for (var act = 0; act < Painter!.Acts * 3; act++)
            {
                gpu.Forget();
                if (act % 3 == 2) seenByEyes.Bind();
                else seen.Bind(withMetres: act % 3 == 1);
                Painter.Rehearse(act / 3, eye, isFirst);
                yield return true;
            }
            seen.Finish(withMetres: true);
            gpu.Forget();
            seenByEyes.Finish();
            yield return true;
        }
    }

    private void OnOwn(Action draw)
    {
        var before = gpu.Target;
        gpu.NoScissor();
        draw();
        gpu.Forget();
        gpu.Target = before;
    }
}
