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

    private readonly Dictionary<string, Print> prints = town.Place.Boards
        .GroupBy(b => b.Marker)
        .ToDictionary(g => g.Key, g => new Print(town.PrintOf(g.First())));

    private readonly List<ArImageReading> readings = [];

    private sealed class Print(PrintPlace place)
    {
        public PrintPlace Place { get; } = place;
        public float Seen { get; set; }
        public bool IsKnown { get; set; }
        public bool WasTold { get; set; }

        /// <summary>+y out of the print, +z to its top.</summary>
        public Pose Pose { get; } = new(place.Centre, Angles.Look(Vector3.UnitY, place.Facing));
    }

    public void Forget()
    {
        foreach (var print in prints.Values) (print.Seen, print.IsKnown, print.WasTold) = (0, false, false);
    }

    /// <summary>Once for each picture of the camera; the list holds until the next one.</summary>
    public List<ArImageReading> Look(Lens lens, SessionSpace space, ArImageLibrary library, float delta)
    {
        readings.Clear();
        for (var i = 0; i < library.Images.Count; i++)
        {
            var wanted = library.Images[i];
            if (!prints.TryGetValue(wanted.Name, out var print)) continue;
            var visible = IsVisible(print, lens);
            print.Seen = visible ? print.Seen + delta : 0;
            if (print.Seen >= PatienceSeconds) print.IsKnown = true;
            if (!print.IsKnown || !visible && !print.WasTold) continue;
            readings.Add(new ArImageReading(wanted.Name, space.ToSession(print.Pose), visible ? ArTrackingState.Tracking : ArTrackingState.Limited));
            print.WasTold = visible;
        }
        return readings;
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
        var tall = MathF.Abs(lens.Project(place.Centre + up).Y - lens.Project(place.Centre - up).Y);
        return tall >= LeastShare && sight.IsOpen(eye, place.Centre + place.Facing * 0.1f);
    }
}
