/*
 * Finds what two hundred triggers and effects cost each frame by subtracting the cost of as many
 * components that do nothing. Run first brings the guide into the state of a visible, calibrated
 * scene, then Measure builds each set, steps it and destroys it. The guide's own work is in both
 * results and drops out of the difference.
 */
using System.Numerics;
using Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;
using Lumavo.Engine;
using Lumavo.General;

namespace Lumavo.Bench;

/// <summary>A scene full of things that watch the visitor and move, beside as many that do nothing each frame.</summary>
public static class InteractiveBench
{
    private const int Pieces = 200;

    private sealed class Idle : Component
    {
        /// <summary>
        /// The empty override is deliberate: the host has an update to call here too, so the
        /// difference holds the work of the pieces and not the mere calling.
        /// </summary>
        protected override void OnUpdate() { }
    }

    public static void Run()
    {
        using var guide = new DemoGuide();
        Host.Run(2);
        var calibration = Global.Instance.arCalibrationManager;
        calibration.IsAREnabled = true;
        calibration.didInitWithMarker = calibration.didInitWithQR = true;
        AppStatus.Instance!.arState = AppStatus.ARState.sceneVisible;
        Host.Run(3);

        var theirs = Measure(_ => new Idle());
        // The remainder gives 40 of each of five kinds. The timers are set to 1000 so that they
        // keep running: the 2000 timed steps make only some 33 seconds.
        var ours = Measure(number => (number % 5) switch
        {
            0 => new ContentTriggeredByDistance { distance = 1 },
            1 => new ContentTriggeredByLookingAt(),
            2 => new ContentTriggeredByTimer { startOnEnable = true, timeInSecounds = 1000 },
            3 => new ContentRotateBehaviour { rotationAxis = Vector3.UnitY, rotationSpeed = 90, playOnAwake = true },
            _ => new ContentTriggeredByRaycast(),
        });
        Console.WriteLine($"{Pieces} triggers and effects: {ours.Milliseconds - theirs.Milliseconds:0.000} ms a frame more than {Pieces} idle components (at most 0.1), "
            + $"{ours.BytesPerFrame - theirs.BytesPerFrame} B more");
    }

    private static Cost Measure(Func<int, Component> make)
    {
        var scene = new Node("Scene");
        for (var number = 0; number < Pieces; number++)
        {
            var node = scene.Child($"{number}");
            node.LocalPosition = new(number * 3, 0, 50);
            node.Add(make(number));
        }
        // One frame for the new components to start in, outside the measurement.
        Host.Run(1);
        // The guide's own frames vary by more than all pieces cost together: the usual frame counts, not the slowest.
        var bytes = Cost.OfFrames(() => Host.Step(1 / 60.0)).BytesPerFrame;
        // Timed in a pass of its own after the bytes, so this array is not counted among them. The
        // returned Cost joins the median of this pass with the bytes of the other.
        var times = new double[2000];
        for (var i = 0; i < times.Length; i++)
        {
            var start = Cost.OwnTime();
            Host.Step(1 / 60.0);
            times[i] = Cost.OwnTime() - start;
        }
        // Destroyed at once, or the idle pieces would still be there while the others are
        // measured.
        scene.DestroyNow();
        return new Cost(Cost.Percentile(times, 0.5), bytes);
    }
}
