/*
 * Tells which printed pictures of the library the simulated camera tracks. For each library name
 * Look goes through the copies that hang in the place, Follow moves each copy's state on by what
 * IsVisible finds, and the best copy goes out as one reading. The state lives in the Print objects
 * until Forget, so Look must run once for each camera picture, with the time since the last.
 */
using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation.Places;
using Lumavo.Simulation.Town;
using Lumavo.Simulation.Visit;

namespace Lumavo.Simulation.Phone;

/// <summary>Finds printed pictures when a camera could: in view, in front of everything, not too slanted, not too small.</summary>
public sealed class PrintFinder(TownModel town, Sight sight)
{
    private const float PatienceSeconds = 0.2f;
    private const float LeastShare = 0.09f;
    private static readonly float SteepestView = MathF.Cos(60 * MathF.PI / 180);

    /// <summary>By name; the same picture may hang on several boards.</summary>
    private readonly Dictionary<string, Print[]> prints = town.Place.Boards
        .GroupBy(board => board.Marker)
        .ToDictionary(copies => copies.Key, copies => copies.Select(board => new Print(town.PrintOf(board))).ToArray());

    private readonly List<ArImageReading> readings = [];

    private sealed class Print(PrintPlace place)
    {
        public PrintPlace Place { get; } = place;
        public float Seen { get; set; }
        public bool IsKnown { get; set; }

        /// <summary>As it was told last.</summary>
        public ArTrackingState Tracking { get; set; }

        /// <summary>+y out of the print, +z to its top.</summary>
        public Pose Pose { get; } = new(place.Centre, Angles.Look(Vector3.UnitY, place.Facing));
    }

    public void Forget()
    {
        foreach (var print in prints.Values.SelectMany(copies => copies)) (print.Seen, print.IsKnown, print.Tracking) = (0, false, ArTrackingState.None);
    }

    /// <summary>Once for each picture of the camera; the list holds until the next one.</summary>
    public List<ArImageReading> Look(Lens lens, SessionSpace space, ArImageLibrary library, float delta)
    {
        readings.Clear();
        for (var i = 0; i < library.Images.Count; i++)
        {
            var name = library.Images[i].Name;
            if (!prints.TryGetValue(name, out var copies)) continue;
            Print? best = null;
            foreach (var print in copies)
            {
                // Follow comes first because it must run for each copy to keep its state. A
                // tracked copy then beats a limited one, and the first tracked one stays.
                if (Follow(print, IsVisible(print, lens), delta) && best?.Tracking != ArTrackingState.Tracking) best = print;
            }
            if (best != null) readings.Add(new(name, space.ToSession(best.Pose), best.Tracking));
        }
        return readings;
    }

    /// <summary>Whether there is something to tell of it.</summary>
    private static bool Follow(Print print, bool isVisible, float delta)
    {
        // One look without it starts the 0.2 s again, but IsKnown stays, so a known print is told
        // at once when it returns.
        print.Seen = isVisible ? print.Seen + delta : 0;
        if (print.Seen >= PatienceSeconds) print.IsKnown = true;
        // Out of sight, a print is told once as Limited and then no more, because its state is no
        // longer Tracking the next time.
        if (!print.IsKnown || !isVisible && print.Tracking != ArTrackingState.Tracking) return false;
        print.Tracking = isVisible ? ArTrackingState.Tracking : ArTrackingState.Limited;
        return true;
    }

    private bool IsVisible(Print print, Lens lens)
    {
        var (eye, place) = (lens.Device.Position, print.Place);
        var towardsEye = eye - place.Centre;
        var distance = towardsEye.Length();
        if (distance > 12 || Vector3.Dot(towardsEye / distance, place.Facing) < SteepestView || !lens.Sees(place.Centre)) return false;

        var (right, up) = (place.Right * (place.Size.X / 2), Vector3.UnitY * (place.Size.Y / 2));
        var corners = 0;
        foreach (var corner in (ReadOnlySpan<Vector3>)[-right - up, right - up, right + up, up - right])
        {
            if (lens.Sees(place.Centre + corner)) corners++;
        }
        if (corners < 3) return false;
        // At 68 degrees a print 0.3 m tall, seen straight on, fills 0.11 of the picture's height
        // from 2 m and passes; from 3 m it fills 0.07 and is too small.
        var tall = MathF.Abs(lens.Project(place.Centre + up).Y - lens.Project(place.Centre - up).Y);
        // The line of sight ends 10 cm in front of the print, so the wall it hangs on doesn't
        // block it.
        return tall >= LeastShare && sight.IsOpen(eye, place.Centre + place.Facing * 0.1f);
    }
}
