using System.Globalization;
using System.Numerics;
using System.Text;
using Lumavo.Engine;
using Lumavo.Simulation.Places;
using Lumavo.Simulation.Town;
using Lumavo.Simulation.Visit;
using NetTopologySuite.Geometries;

namespace Lumavo.Simulation.Phone;

/// <summary>Recognises rooms as a trained eye would: by what of each is in the picture. Of large ones it knows the parts.</summary>
internal sealed class RoomClassifier(TownModel town, Sight sight)
{
    private const float TellEvery = 0.5f, Furthest = 30;
    private const int Across = 8, Up = 5, Told = 3;

    /// <summary>Square metres from which a room looks different from one end to the other.</summary>
    private const double Large = 80;

    /// <summary>Less of a room than this isn't recognised.</summary>
    private const float LeastShare = 0.04f;

    /// <summary>Nobody is ever quite sure.</summary>
    private const float Surest = 0.97f;

    private readonly Room[] rooms = [.. town.Place.Plan.Of(PlanKind.Room).Where(room => !string.IsNullOrEmpty(room.Name)).Select(room => new Room(room))];
    private readonly Dictionary<string, int> seen = [];
    private readonly StringBuilder message = new();
    private float sinceTold;

    private sealed class Room(PlanFeature room)
    {
        private readonly Vector2[] ring = Ground.Rings(room.Shape).First();
        private readonly Envelope box = room.Shape.EnvelopeInternal;
        private readonly string[] parts = room.Shape.Area < Large
            ? [room.Name!]
            : [.. new[] { "left", "eingang", "middle", "back", "right" }.Select(part => room.Name + part)];

        public bool Holds(Vector2 at) => Planar.Inside(ring, at);

        /// <summary>The outer thirds, and between them what lies at the front, in the middle and at the back.</summary>
        public string PartAt(Vector2 at)
        {
            if (parts.Length == 1) return parts[0];
            var (across, along) = ((at.X - box.MinX) / box.Width, (at.Y - box.MinY) / box.Height);
            if (across is < 1 / 3.0 or > 2 / 3.0) return parts[across < 0.5 ? 0 : 4];
            return parts[1 + (int)Math.Clamp(along * 3, 0, 2)];
        }
    }

    /// <param name="lens">None while the camera sees nothing.</param>
    public void Step(Lens? lens, float delta)
    {
        sinceTold += delta;
        if (sinceTold < TellEvery || !ImageClassifier.IsWanted) return;
        sinceTold = 0;
        seen.Clear();
        if (lens is { } open) Look(open);
        ImageClassifier.Tell(Describe());
    }

    /// <summary>A few dozen lines of sight through the picture; each ends in some room, or outside.</summary>
    private void Look(Lens lens)
    {
        for (var line = 0; line < Across * Up; line++)
        {
            var ray = lens.Through((line % Across + 0.5f) / Across, (line / Across + 0.5f) / Up);
            var at = EndOf(ray).Flat();
            if (Array.Find(rooms, room => room.Holds(at)) is not { } room) continue;
            var label = room.PartAt(at);
            seen[label] = seen.GetValueOrDefault(label) + 1;
        }
    }

    /// <summary>Ceilings stop no line of sight, so one that rises ends where it would meet the ceiling.</summary>
    private Vector3 EndOf(Ray ray)
    {
        const float ceiling = 2.7f, beforeWall = 0.15f;
        var reach = ray.Direction.Y > 0.01f ? Math.Min(Furthest, Math.Max(0, ceiling - ray.Origin.Y) / ray.Direction.Y) : Furthest;
        return ray.At((sight.Look(ray, reach)?.Distance ?? reach) - beforeWall);
    }

    private string Describe()
    {
        message.Clear();
        foreach (var (label, lines) in seen.OrderByDescending(pair => pair.Value).ThenBy(pair => pair.Key, StringComparer.Ordinal).Take(Told))
        {
            var share = lines / (float)(Across * Up);
            if (share < LeastShare) continue;
            message.Append(message.Length > 0 ? ";" : "").Append(label).Append(',').Append((share * Surest).ToString("0.00", CultureInfo.InvariantCulture));
        }
        return message.Length > 0 ? message.ToString() : ImageClassifier.Nothing;
    }
}
