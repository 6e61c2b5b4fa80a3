using System.Runtime;
using Lumavo.Engine;
using Newtonsoft.Json.Linq;

namespace Lumavo.Desktop.Script;

/// <summary>How long the main thread worked on its frames, and how much of that the compiler took.</summary>
public sealed class FrameRecord
{
    /// <summary>Longer ones are seen as a hitch at 60 pictures a second.</summary>
    private const double Smooth = 16;

    private readonly List<double> costs = [];
    private TimeSpan compiled = JitInfo.GetCompilationTime(currentThread: true);

    public void Note() => costs.Add(Host.FrameCost);

    /// <summary>Tells and begins anew.</summary>
    public JObject Take()
    {
        var now = JitInfo.GetCompilationTime(currentThread: true);
        var told = new JObject
        {
            ["frames"] = costs.Count,
            ["longest ms"] = Math.Round(costs.DefaultIfEmpty().Max(), 1),
            ["over 16 ms"] = costs.Count(cost => cost > Smooth),
            ["compiling ms"] = Math.Round((now - compiled).TotalMilliseconds, 1),
        };
        costs.Clear();
        compiled = now;
        return told;
    }
}
