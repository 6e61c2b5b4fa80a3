using System.Numerics;
using NetTopologySuite.Geometries;
using NetTopologySuite.Geometries.Utilities;

namespace Lumavo.General;

/// <summary>The rooms of the device's map as boxes in metres. Whoever stands in several of them is in the one whose middle is nearest.</summary>
internal static class RoomVolumes
{
    private const float Height = 3;

    /// <summary>A room that is longer than wide by this factor has several boxes, or its ends would belong to the neighbours.</summary>
    private const double Longest = 1.6;

    /// <summary>So much of its box a plain room fills; an angled one has a box for each part.</summary>
    private const double Fullest = 0.8, LeastPart = 0.3;

    /// <param name="Turn">Degrees about the vertical.</param>
    internal readonly record struct Volume(string Room, Vector3 Centre, Vector3 Size, float Turn);

    public static IEnumerable<Volume> Read(string geoJson, MapPoint origin)
    {
        foreach (var (kind, name, shape) in CityPlan.Shapes(geoJson))
        {
            if (kind != "room" || name.Length == 0 || shape is not Polygon) continue;
            var metres = AffineTransformation.TranslationInstance(-origin.X, -origin.Y).Scale(1 / origin.Stretch, 1 / origin.Stretch).Transform(shape);
            double turn = LongestWall(metres.Coordinates);
            var upright = AffineTransformation.RotationInstance(-turn).Transform(metres);
            var back = AffineTransformation.RotationInstance(turn);
            foreach (var part in Parts(upright))
            {
                var middle = back.Transform(part.Centre, new Coordinate());
                yield return new(
                    name, new((float)middle.X, Height / 2, (float)middle.Y), new((float)part.Width, Height, (float)part.Height),
                    (float)-double.RadiansToDegrees(turn));
            }
        }
    }

    private static IEnumerable<Envelope> Parts(Geometry room)
    {
        var whole = room.EnvelopeInternal;
        double side = Math.Min(whole.Width, whole.Height);
        bool isPlain = room.Area > whole.Area * Fullest;
        if (isPlain && Math.Max(whole.Width, whole.Height) <= side * Longest) return [whole];
        if (!isPlain) side /= 2;
        int across = (int)Math.Round(whole.Width / side), along = (int)Math.Round(whole.Height / side);
        return Enumerable.Range(0, across * along).Select(Cell).Where(cell => room.Intersection(room.Factory.ToGeometry(cell)).Area > cell.Area * LeastPart);

        Envelope Cell(int number)
        {
            double width = whole.Width / across, height = whole.Height / along;
            double x = whole.MinX + number % across * width, y = whole.MinY + number / across * height;
            return new(x, x + width, y, y + height);
        }
    }

    /// <summary>The direction of the longest wall, in radians from the east to the north.</summary>
    private static double LongestWall(Coordinate[] corners)
    {
        var (longest, direction) = (0.0, 0.0);
        for (int i = 1; i < corners.Length; i++)
        {
            double length = corners[i].Distance(corners[i - 1]);
            if (length <= longest + 0.01) continue;
            (longest, direction) = (length, Math.Atan2(corners[i].Y - corners[i - 1].Y, corners[i].X - corners[i - 1].X));
        }
        return direction;
    }
}
