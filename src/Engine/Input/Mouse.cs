using System.Numerics;

namespace Lumavo.Engine;

/// <summary>What the desktop's mouse does beside being a finger: its right button looks round in the simulated place.</summary>
public static class Mouse
{
    static Mouse() => Host.OnReset(() =>
    {
        Place = Look = Waiting = default;
        IsLooking = false;
    });

    /// <summary>In pixels of the device's screen, also beside it.</summary>
    public static Vector2 Place { get; internal set; }

    public static bool IsLooking { get; internal set; }

    /// <summary>Movement in this frame while the right button is held, in screen pixels.</summary>
    public static Vector2 Look { get; private set; }

    internal static Vector2 Waiting { get; set; }

    internal static void Begin()
    {
        Look = Waiting;
        Waiting = default;
    }
}
