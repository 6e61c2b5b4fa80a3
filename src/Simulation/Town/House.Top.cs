/*
 * Adds what rises above the walls. Gables and their attic windows are built along with their side,
 * on a facade that already carries the ground height. Chimney, dormers and weathercock follow the
 * roof and take their heights from roof.HeightAt without the ground, because Build lifts all
 * vertices added since the roof began in one go. Code moved from one group to the other must
 * change how it counts height.
 */
using System.Numerics;

namespace Lumavo.Simulation.Town;

public sealed partial class House
{
    private void BuildGable(Facade facade, int edge)
    {
        var profile = roof.Profile(edge);
        for (var i = 1; i < profile.Count; i++)
        {
            Vector2 p = profile[i - 1], q = profile[i];
            Vector3[] corners = [facade.At(p.X, plan.Height), facade.At(p.X, p.Y), facade.At(q.X, q.Y), facade.At(q.X, plan.Height)];
            // One strip per profile segment, from the wall's top up to the roof line. The normal
            // is given outright, so it does not depend on the corners, two of which coincide where
            // the profile touches the wall's top.
            shape.Fan(corners, new Vector3(facade.Outward.X, 0, facade.Outward.Y), wall);
        }
        // A gable against a neighbour is still closed with wall but gets no windows; fewer than
        // three points form no peak.
        if (sides[edge] == Side.Neighbour || profile.Count < 3) return;
        var peak = profile.MaxBy(p => p.Y);
        if (peak.Y - plan.Height > 2.6f) BuildAtticWindows(facade, peak, plan.Height + 0.55f);
    }

    private void BuildAtticWindows(Facade facade, Vector2 peak, float sill)
    {
        // A peak more than 2.6 above the wall gets one window, more than 3.6 a pair. The small
        // upper one needs 3.2 above the sill, which is 3.75 above the wall.
        var wide = peak.Y - plan.Height > 3.6f;
        foreach (var middle in wide ? [peak.X - 0.95f, peak.X + 0.95f] : new[] { peak.X })
        {
            facade.Block(middle - 0.48f, sill - 0.1f, middle + 0.48f, sill + 1.32f, 0.03f, trim);
            facade.Panel(middle - 0.37f, sill, middle + 0.37f, sill + 1.2f, Palette.Pane, Stuff.Glass, 0.035f);
            facade.Panel(middle - 0.025f, sill, middle + 0.025f, sill + 1.2f, Palette.Frame, outwards: 0.045f);
        }
        if (!wide || peak.Y - sill < 3.2f) return;
        facade.Block(peak.X - 0.3f, sill + 1.95f, peak.X + 0.3f, sill + 2.6f, 0.03f, trim);
        facade.Panel(peak.X - 0.2f, sill + 2.05f, peak.X + 0.2f, sill + 2.5f, Palette.Pane, Stuff.Glass, 0.035f);
    }

    private void BuildChimney()
    {
        var centre = corners.Aggregate(Vector2.Zero, (sum, c) => sum + c) / corners.Length;
        var beside = (front + 1) % corners.Length;
        var edge = (corners[beside] + corners[(beside + 1) % corners.Length]) / 2;
        // The chimney stands 22 % of the way from the middle of the side next to the front towards
        // the centre.
        var at = Vector2.Lerp(edge, centre, 0.22f);
        var top = roof.HeightAt(at);
        var along = corners[(front + 1) % corners.Length] - corners[front];
        var heading = MathF.Atan2(along.X, along.Y) * 180 / MathF.PI;
        var brick = Chance.Of(seed, 13) < 0.5f ? Palette.RedTiles * 0.92f : wall * 0.9f;
        // The shaft starts 0.9 below the roof surface, so that no gap opens under it on the slope,
        // and ends at top + 1, where the cap begins.
        shape.Box(at.Up(top - 0.9f), new Vector3(0.95f, 1.9f, 0.62f), heading, brick);
        shape.Box(at.Up(top + 1), new Vector3(1.1f, 0.14f, 0.76f), heading, Palette.Stone);
        if (!fine) return;
        foreach (var aside in new[] { -0.24f, 0.24f })
        {
            var pot = at + Planar.Right(Vector2.Normalize(along)) * aside;
            shape.Post(pot.Up(top + 1.14f), pot.Up(top + 1.5f), 0.12f, 0.1f, 6, Palette.RedTiles);
        }
    }

    private void BuildDormers()
    {
        // Dormers need the roof to slope down towards the front, which is so only when the front
        // is an eaves side.
        if (!eaves[front] || Length(front) < 8 || Chance.Of(seed, 14) > 0.55f) return;
        // The facade's ground is 0 here, since the later lift would otherwise count the ground
        // twice.
        var facade = new Facade(shape, corners[front], corners[(front + 1) % corners.Length], 0);
        var count = Length(front) > 12 ? 3 : 2;
        // Each dormer sits in the middle of its equal share: two on a front 10 long stand at 2.5
        // and 7.5.
        for (var i = 0; i < count; i++) BuildDormer(facade, facade.Length * (i + 0.5f) / count);
    }

    private void BuildDormer(Facade facade, float middle)
    {
        const float half = 0.72f, back = -0.75f, height = 1.35f;
        var foot = roof.HeightAt(facade.At(middle, 0, back).Flat());
        var pitch = Pitch();
        float top = foot + height, ridge = top + half * 0.7f;
        // Height divided by pitch is the run after which the main roof reaches that height, so
        // eaves and ridge end on its surface. At pitch 1 the eaves end at -2.1 and the ridge at
        // about -2.6. Build calls for dormers only on gable roofs, whose pitch is at least 0.88,
        // so this never divides by zero.
        float eaveEnd = back - height / pitch, ridgeEnd = back - (ridge - foot) / pitch;

        shape.Fan(
            [
                facade.At(middle - half, foot, back), facade.At(middle - half, top, back),
                facade.At(middle, ridge, back),
                facade.At(middle + half, top, back), facade.At(middle + half, foot, back),
            ],
            wall);
        facade.Ring(middle - 0.5f, foot + 0.12f, middle + 0.5f, top - 0.05f, 0.09f, Palette.Frame, back + 0.02f);
        facade.Panel(middle - 0.41f, foot + 0.21f, middle + 0.41f, top - 0.14f, Palette.Pane, Stuff.Glass, back + 0.01f);
        shape.Fan([facade.At(middle - half, top, eaveEnd), facade.At(middle - half, top, back), facade.At(middle - half, foot, back)], wall * 0.95f);
        shape.Fan([facade.At(middle + half, foot, back), facade.At(middle + half, top, back), facade.At(middle + half, top, eaveEnd)], wall * 0.95f);
        const float over = 0.14f;
        // The overhang drops by 0.7 per unit sideways, the slope from ridge to eaves, so each half
        // stays one plane.
        shape.Quad(
            facade.At(middle - half - over, top - over * 0.7f, back + over), facade.At(middle - half - over, top - over * 0.7f, eaveEnd),
            facade.At(middle, ridge, ridgeEnd), facade.At(middle, ridge, back + over),
            tiles, Stuff.Tiles);
        shape.Quad(
            facade.At(middle, ridge, back + over), facade.At(middle, ridge, ridgeEnd),
            facade.At(middle + half + over, top - over * 0.7f, eaveEnd), facade.At(middle + half + over, top - over * 0.7f, back + over),
            tiles, Stuff.Tiles);
    }

    private void BuildWeathercock()
    {
        var centre = corners.Aggregate(Vector2.Zero, (sum, c) => sum + c) / corners.Length;
        var top = roof.HeightAt(centre);
        var gold = Rgb.Parse("#D9B24C");
        // The post starts 0.4 below the tip, so that it stays rooted in the spire.
        shape.Post(centre.Up(top - 0.4f), centre.Up(top + 2), 0.06f, 0.05f, 5, Palette.Iron);
        shape.Ball(centre.Up(top + 0.35f), new Vector3(0.28f), 4, gold * 0.8f, gold);
        shape.Box(centre.Up(top + 1.6f), new Vector3(0.9f, 0.42f, 0.05f), 30, gold);
        shape.Box(centre.Up(top + 1.6f), new Vector3(0.05f, 0.42f, 0.9f), 30, gold);
    }
}
