using System.Collections;
using System.Numerics;

namespace Lumavo.General;

/// <summary>Sets down a small candle for everybody who has lit one, in bent rows before the stone.</summary>
public sealed class CandleDistribution : Component
{
    /// <summary>The first row begins this far before its own place.</summary>
    private const float Ahead = 0.3f;

    /// <summary>More couldn't be told apart, nor paid for.</summary>
    private const int Most = 2000;

    public int numberOfCandles;
    public Vector3 direction = Vector3.UnitZ;
    public readonly List<Vector3> candlePositions = [];
    public Template? candleTemplate;
    public Node? candleParent;

    /// <summary>Between these lies the size of each.</summary>
    public float candleMinHeight = 0.015f, candleMaxHeight = 0.035f;

    /// <summary>Metres from row to row, and from one candle to the next but one.</summary>
    public float spacing = 0.25f;

    /// <summary>Each further row has two more.</summary>
    public int initialRowWidth = 5;

    /// <summary>How far the ends of a row stay behind.</summary>
    public float bend = 0.05f;

    /// <summary>Nobody sets a candle down exactly in line.</summary>
    public float displacement = 0.1f;

    private Routine? candlePlacementRun;

    private static ARCalibrationManager Calibration => Global.Instance.arCalibrationManager;

    protected override void OnStarted()
    {
        Calibration.OnCalibrationSuccess += Begin;
        AppStatus.Instance!.OnARStateUpdated += OnARStateUpdated;
        if (Calibration.IsCalibrated()) Begin();
    }

    protected override void OnDestroyed()
    {
        Tweens.Kill(Node);
        candlePlacementRun?.Stop();
        if (!Global.isInstantiated) return;
        Calibration.OnCalibrationSuccess -= Begin;
        AppStatus.Instance!.OnARStateUpdated -= OnARStateUpdated;
    }

    /// <summary>Where the candles stand in the world.</summary>
    internal void Lay(int count, Random chance)
    {
        numberOfCandles = count = Math.Min(count, Most);
        candlePositions.Clear();
        if (candlePositions.Capacity < count) candlePositions.Capacity = count;
        direction = candleParent?.Forward ?? Vector3.UnitZ;
        var side = Vector3.Cross(Vector3.UnitY, direction);
        var start = Node.Position + Ahead * Node.Forward - (initialRowWidth % 2 == 0 ? spacing : 0) * Vector3.UnitX;
        var cursor = start;
        int row = 0, width = initialRowWidth, place = 1;
        bool isRight = true;
        while (candlePositions.Count < count)
        {
            float x = Scatter(), z = Scatter();
            candlePositions.Add(cursor + new Vector3(x, 0, z));
            int before = place++;
            if (place > width)
            {
                (place, before) = (1, 0);
                row++;
                width += 2;
            }
            float step = Math.Clamp(bend * spacing * place * (1 + place / width), 0, bend);
            float across = isRight ? spacing * place : -spacing * before, back = isRight ? step * place : step * (place - 1.5f);
            cursor = start + side * across + direction * (spacing * row - back);
            isRight = !isRight;
        }

        float Scatter() => (chance.NextSingle() * 2 - 1) * displacement;
    }

    private void Begin()
    {
        candlePlacementRun?.Stop();
        candlePlacementRun = StartRoutine(Place());
    }

    /// <summary>One a frame, so that hundreds hold nobody up.</summary>
    private IEnumerator Place()
    {
        yield return null;
        Lay(FlutterManager.CurrentMemorivaCondolencesCounter, Random.Shared);
        if (candleParent is not { } parent || candleTemplate is not { } template) yield break;
        foreach (var old in parent.Children.ToArray())
        {
            if (!old.Exists() || old == Node) continue;
            yield return null;
            if (!Calibration.IsCalibrated()) yield break;
            old.Destroy();
        }
        foreach (var position in candlePositions)
        {
            yield return null;
            if (!Calibration.IsCalibrated()) yield break;
            template.Create(parent, setup: candle => SetDown(candle, parent, position));
        }
    }

    /// <summary>In the parent's own axes, for the candle takes its size when it comes to life.</summary>
    private void SetDown(Node candle, Node parent, Vector3 position)
    {
        candle.LocalPosition = parent.ToLocal(position) with { Y = 0 };
        candle.LocalRotation = Quaternion.Inverse(parent.Rotation);
        candle.LocalScale = new(float.Lerp(candleMinHeight, candleMaxHeight, Random.Shared.NextSingle()));
    }

    private void OnARStateUpdated(AppStatus.ARState old, AppStatus.ARState now)
    {
        if (now != AppStatus.ARState.init) return;
        candlePlacementRun?.Stop();
        if (!candleParent.Exists()) return;
        foreach (var candle in candleParent.Children.ToArray())
            if (candle != Node) candle.DestroyNow();
    }
}
