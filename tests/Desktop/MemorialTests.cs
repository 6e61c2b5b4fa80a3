/*
 * Visits the memorial of the memoriva edition and checks its candles: their number, the order in
 * which they grow, and the visitor's own. The constructor brings the visit to the page that offers
 * AR, and from there Enter and Leave go in and out as often as a test needs. The number of candles
 * is handed in over the host channel, and the same channel is listened to for the visitor's own
 * candle being counted.
 */
using Lumavo.Engine;
using Lumavo.General;

namespace Lumavo.Desktop.Tests;

public sealed class MemorialTests : IDisposable
{
    private readonly Visit visit = Visit.Start(edition: "memoriva");
    /// <summary>
    /// Raised by each message to the host that contains "addcounter". The test class is created
    /// anew for each test, so it starts at zero.
    /// </summary>
    private int counted;

    public MemorialTests()
    {
        visit.WaitFor("See it in AR");
        visit.Wait(1);
        Visit.AllowEverything();
        HostChannel.Sent += text => counted += text.Contains("addcounter") ? 1 : 0;
    }

    /// <summary>
    /// Looked up at each use, because entering again may bring another field.
    /// </summary>
    private static CandleDistribution Field => Scenes.Find<CandleDistribution>()!;

    public void Dispose() => visit.Dispose();

    [Fact]
    public void Everybody_has_a_candle_and_all_of_them_leave_nothing_to_the_garbage_collector()
    {
        foreach (int count in new[] { 0, 1, 6, 60 })
        {
            Enter(count);
            visit.Wait(6);
            Assert.Equal(count, Candles().Count);
            // The largest round stays open, so that the garbage is measured with 60 candles
            // burning.
            if (count < 60) Leave();
        }
        Assert.Equal(0, FrameGarbage.Usual());
        Leave();
        Assert.Null(Scenes.Find<CandleFadeIn>());
    }

    [Fact]
    public void They_grow_as_a_wave_from_the_stone()
    {
        Enter(45);
        visit.Wait(1.1);
        var candles = Candles();
        var stone = Scenes.Find<PanelsManager>()!.Node.Position;
        // The wait before this must catch the wave half way: Max and Min throw on an empty
        // sequence, so some candles must have grown and some still be at scale 0. The farthest
        // grown one may lie at most 0.8 beyond the nearest one waiting.
        float grown = candles.Where(candle => candle.LocalScale.X > 0).Max(candle => System.Numerics.Vector3.Distance(candle.Position, stone));
        float waiting = candles.Where(candle => candle.LocalScale.X == 0).Min(candle => System.Numerics.Vector3.Distance(candle.Position, stone));
        // Each comes a frame later than the one before.
        Assert.True(grown < waiting + 0.8f, $"One {grown} m away has grown, one {waiting} m away waits.");
        visit.Wait(4);
        Assert.All(Candles(), candle => Assert.InRange(candle.LocalScale.X, 0.2f, 0.29f));
    }

    [Fact]
    public void A_candle_in_the_hand_is_lost_on_the_way_out_and_one_set_down_counts_once()
    {
        Enter(5);
        visit.Tap("Light a candle");
        visit.Wait(0.2);
        // The way out lies over the ground before the stone now, yet whoever takes it lights nothing.
        visit.Do("look 215 55");
        Leave();
        Assert.Null(Scenes.Find<MoveTowards>());
        Assert.Equal(0, counted);

        Enter(5);
        visit.Tap("Light a candle");
        visit.Wait(0.2);
        // One of these taps sets the candle down. The others fall on the same spot and must not
        // count it again.
        for (int i = 0; i < 3; i++)
        {
            visit.Do("tap 640 560");
            visit.Wait(0.5);
        }
        Assert.Equal(1, counted);
        visit.Wait(3);
        var own = Scenes.Find<MoveTowards>()!;
        // The candle has to stand level with the field, to within 0.01.
        Assert.Equal(0, own.Node.Position.Y - Field.Node.Position.Y, 0.01f);
    }

    /// <summary>
    /// Children of the candle parent without a CandleFadeIn are left out of the count.
    /// </summary>
    private static List<Node> Candles() => [.. Field.candleParent!.Children.Where(child => child.Get<CandleFadeIn>() is not null)];

    private void Leave()
    {
        visit.Tap("Button.x");
        visit.Wait(1);
    }

    /// <summary>
    /// The count is sent after the tap that opens the memorial and before the stone is laid down.
    /// The floor must be swept before "Lay it down here" is waited for, and the short wait at the
    /// end leaves the candles still growing, which the wave test relies on.
    /// </summary>
    private void Enter(int candles)
    {
        visit.Tap("Hanna Feldt/Words/Foot/See");
        HostChannel.Call("SetCondolencesCount", $"{candles}");
        visit.SweepFloor();
        visit.Do("look 200 30");
        visit.WaitFor("Lay it down here", 20);
        visit.Tap("Lay it down here");
        visit.Wait(0.3);
    }
}
