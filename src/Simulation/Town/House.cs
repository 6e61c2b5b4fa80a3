using System.Numerics;
using Lumavo.Simulation.Places;

namespace Lumavo.Simulation.Town;

/// <summary>How an edge of a building meets its surroundings.</summary>
public enum Side { Street, Yard, Neighbour }

/// <summary>Raises one building from its outline: walls with windows and doors, a plinth, a roof.</summary>
public sealed class House
{
    private const float Depth = 0.14f;
    private const float Plinth = 0.5f;

    private readonly PlanFeature plan;
    private readonly Vector2[] corners;
    private readonly Side[] sides;
    private readonly float ground;
    private readonly int seed;
    private readonly Rgb wall;
    private readonly Rgb trim;
    private readonly Rgb tiles;
    private readonly Rgb accent;
    private readonly int front;
    private readonly bool[] eaves;
    private readonly Roof roof;
    private readonly bool shop;
    private readonly bool shutters;

    private Shape shape = new();
    private bool fine;

    /// <param name="corners">The outline, anticlockwise on the map and without a dent.</param>
    public House(PlanFeature plan, Vector2[] corners, Side[] sides, float ground)
    {
        (this.plan, this.corners, this.sides, this.ground) = (plan, corners, sides, ground);
        seed = Chance.Seed(corners[0]);
        wall = Rgb.ParseOr(plan.WallColour, Chance.Pick(seed, 1, Palette.Walls));
        tiles = plan.RoofColour == "slate" ? Palette.Slate : Rgb.ParseOr(plan.RoofColour, Palette.RedTiles);
        tiles *= Chance.Between(seed, 2, 0.93f, 1.06f);
        trim = Palette.Frame.Mix(wall, 0.25f);
        accent = Chance.Pick(seed, 3, Palette.Doors);
        front = FindFront();
        eaves = FindEaves();
        shutters = plan.Style == null && Chance.Of(seed, 5) < 0.22f;
        shop = plan.Style == null && sides[front] == Side.Street && plan.Height > 6 && Chance.Of(seed, 4) < 0.3f;
        roof = new Roof(corners, eaves, [.. sides.Select(s => s == Side.Neighbour)], plan.Height, Pitch());
    }

    private float Pitch() => plan.Roof switch
    {
        RoofKind.Spire => 4.2f,
        RoofKind.Hip => 0.85f,
        _ => Chance.Between(seed, 6, 0.88f, 1.12f),
    };

    /// <param name="fine">With reveals, bars, sills and steps; without them it is meant to be seen from afar.</param>
    public Shape Build(bool fine)
    {
        (shape, this.fine) = (new Shape(), fine);
        for (var i = 0; i < corners.Length; i++) BuildSide(i);

        var lifted = new Shape();
        roof.Build(lifted, tiles, trim * 0.96f);
        if (plan.Roof != RoofKind.Spire && plan.Style is not ("church" or "shed")) BuildChimney(lifted);
        if (plan.Roof == RoofKind.Gable && plan.Style == null) BuildDormers(lifted);
        if (plan.Roof == RoofKind.Spire) BuildWeathercock(lifted);
        foreach (ref readonly var v in lifted.Vertices) shape.Add(v with { Position = v.Position + new Vector3(0, ground, 0) });
        var offset = shape.Vertices.Length - lifted.Vertices.Length;
        for (var i = 0; i < lifted.Indices.Length; i += 3)
            shape.Join(lifted.Indices[i] + offset, lifted.Indices[i + 1] + offset, lifted.Indices[i + 2] + offset);
        return shape;
    }

    private int FindFront()
    {
        var best = 0;
        for (var i = 1; i < corners.Length; i++)
        {
            if (Score(i) > Score(best)) best = i;
        }
        return best;

        float Score(int i) => (sides[i] == Side.Street ? 1000 : sides[i] == Side.Yard ? 500 : 0) + Length(i);
    }

    private bool[] FindEaves()
    {
        var all = corners.Select(_ => true).ToArray();
        if (plan.Roof != RoofKind.Gable || corners.Length != 4) return all;
        var along = front % 2;
        if (plan.GableToStreet) along = 1 - along;
        return [.. corners.Select((_, i) => i % 2 == along)];
    }

    private float Length(int edge) => (corners[(edge + 1) % corners.Length] - corners[edge]).Length();

    private void BuildSide(int edge)
    {
        var facade = new Facade(shape, corners[edge], corners[(edge + 1) % corners.Length], ground);
        if (sides[edge] == Side.Neighbour) facade.Panel(0, 0, facade.Length, plan.Height, wall * 0.94f);
        else BuildOpenSide(facade, edge);
        if (!eaves[edge]) BuildGable(facade, edge);
    }

    private void BuildOpenSide(Facade facade, int edge)
    {
        if (plan.Style == "tower")
        {
            BuildTowerSide(facade);
            return;
        }
        var storeys = plan.Style is "church" or "shed" ? 1 : Math.Max(1, (int)MathF.Round((plan.Height - 0.3f) / 3f));
        var storey = (plan.Height - 0.25f) / storeys;
        var spacing = plan.Style == "church" ? 4.2f : sides[edge] == Side.Street ? Chance.Between(seed, 7, 2.25f, 2.75f) : 3.2f;
        var bays = Math.Max(1, (int)((facade.Length - 0.7f) / spacing));
        var door = edge == front ? (int)(Chance.Of(seed, 8) * bays) : -1;
        for (var level = 0; level < storeys; level++)
        {
            var bottom = level * storey;
            if (level == 0 && shop && edge == front) BuildShop(facade, storey);
            else BuildStorey(facade, bottom, bottom + storey, bays, level == 0 ? door : -1, edge);
        }
        facade.Panel(0, storeys * storey, facade.Length, plan.Height, trim);
        if (!fine) return;
        facade.Block(0, plan.Height - 0.34f, facade.Length, plan.Height - 0.12f, 0.1f, trim);
        if (storeys > 1 && sides[edge] == Side.Street && Chance.Of(seed, 9) < 0.6f)
            facade.Block(0, storey - 0.08f, facade.Length, storey + 0.06f, 0.05f, trim.Mix(wall, 0.35f));
    }

    private void BuildStorey(Facade facade, float bottom, float top, int bays, int door, int edge)
    {
        var church = plan.Style == "church";
        var width = church ? 1.5f : plan.Style == "shed" ? 0.9f : Chance.Between(seed, 10, 0.98f, 1.16f);
        var sill = bottom + (church ? 2.2f : plan.Style == "shed" ? 1.7f : bottom == 0 ? 1.05f : 0.82f);
        var head = church ? top - 1.6f : Math.Min(top - 0.42f, sill + (plan.Style == "shed" ? 0.8f : 1.62f));
        var pitch = facade.Length / bays;
        var paint = bottom == 0 ? wall : wall.Mix(Palette.Frame, 0.04f);

        facade.Panel(0, Math.Max(bottom, bottom == 0 ? Plinth : 0), facade.Length, sill, paint, outwards: 0);
        facade.Panel(0, head, facade.Length, top, paint);
        if (bottom == 0) BuildPlinth(facade, door < 0 ? null : (door + 0.5f) * pitch);

        var at = 0f;
        for (var bay = 0; bay < bays; bay++)
        {
            var middle = (bay + 0.5f) * pitch;
            facade.Panel(at, sill, middle - width / 2, head, paint);
            if (bay == door) BuildDoor(facade, middle, width, sill, head, paint);
            else BuildWindow(facade, middle - width / 2, sill, middle + width / 2, head, sides[edge] == Side.Street);
            at = middle + width / 2;
        }
        facade.Panel(at, sill, facade.Length, head, paint);
    }

    private void BuildPlinth(Facade facade, float? door)
    {
        var stone = wall.Mix(Palette.DarkStone, 0.55f) * 0.9f;
        if (!fine)
        {
            facade.Panel(0, -0.4f, facade.Length, Plinth, stone);
            return;
        }
        if (door is not { } middle)
        {
            facade.Block(0, -0.4f, facade.Length, Plinth, 0.05f, stone);
            return;
        }
        facade.Block(0, -0.4f, middle - 0.62f, Plinth, 0.05f, stone);
        facade.Block(middle + 0.62f, -0.4f, facade.Length, Plinth, 0.05f, stone);
        facade.Panel(middle - 0.62f, -0.4f, middle + 0.62f, Plinth, stone);
    }

    private void BuildWindow(Facade facade, float left, float bottom, float right, float top, bool street)
    {
        var glass = Palette.Pane * Chance.Between(seed, (int)(left * 17 + bottom * 31), 0.86f, 1.1f);
        if (!fine)
        {
            facade.Ring(left, bottom, right, top, 0.1f, trim);
            facade.Panel(left + 0.1f, bottom + 0.1f, right - 0.1f, top - 0.1f, glass, Stuff.Glass);
            return;
        }
        facade.Reveal(left, bottom, right, top, Depth, trim);
        facade.Ring(left, bottom, right, top, 0.075f, Palette.Frame, -Depth);
        facade.Panel(left + 0.075f, bottom + 0.075f, right - 0.075f, top - 0.075f, glass, Stuff.Glass, -Depth - 0.02f);
        var middle = (left + right) / 2;
        var bar = bottom + (top - bottom) * 0.64f;
        facade.Panel(middle - 0.025f, bottom + 0.07f, middle + 0.025f, top - 0.07f, Palette.Frame, outwards: -Depth + 0.01f);
        facade.Panel(left + 0.07f, bar - 0.022f, right - 0.07f, bar + 0.022f, Palette.Frame, outwards: -Depth + 0.01f);
        if (!street) return;
        facade.Block(left - 0.08f, bottom - 0.09f, right + 0.08f, bottom, 0.1f, trim);
        facade.Block(left - 0.07f, top, right + 0.07f, top + 0.13f, 0.035f, trim);
        if (shutters)
        {
            facade.Block(left - 0.5f, bottom, left - 0.08f, top, 0.04f, accent);
            facade.Block(right + 0.08f, bottom, right + 0.5f, top, 0.04f, accent);
        }
        else if (bottom > 2 && Chance.Of(seed, (int)(left * 7 + bottom * 3)) < 0.1f)
        {
            BuildFlowers(facade, left, right, bottom);
        }
    }

    private void BuildFlowers(Facade facade, float left, float right, float bottom)
    {
        facade.Block(left, bottom, right, bottom + 0.16f, 0.22f, Palette.DarkTimber);
        for (var s = left + 0.12f; s < right - 0.05f; s += 0.2f)
        {
            var bloom = Chance.Pick(seed, (int)(s * 50), Palette.Awnings);
            shape.Ball(facade.At(s, bottom + 0.24f, 0.14f), new Vector3(0.13f, 0.12f, 0.12f), 3, Palette.Crowns[0], bloom);
        }
    }

    private void BuildDoor(Facade facade, float middle, float width, float sill, float head, Rgb paint)
    {
        const float half = 0.52f;
        var top = Math.Max(head, 2.4f);
        facade.Panel(middle - width / 2, sill, middle - half, head, paint);
        facade.Panel(middle + half, sill, middle + width / 2, head, paint);
        if (!fine)
        {
            facade.Panel(middle - half, 0, middle + half, head, accent, outwards: 0.06f);
            return;
        }
        facade.Block(middle - half - 0.13f, 0, middle - half, top + 0.04f, 0.09f, trim);
        facade.Block(middle + half, 0, middle + half + 0.13f, top + 0.04f, 0.09f, trim);
        facade.Block(middle - half - 0.2f, top, middle + half + 0.2f, top + 0.17f, 0.16f, trim);
        facade.Panel(middle - half, 0.14f, middle + half, 2.05f, accent, outwards: 0.055f);
        facade.Panel(middle - half, 2.05f, middle + half, 2.12f, trim, outwards: 0.07f);
        facade.Panel(middle - half, 2.12f, middle + half, top, Palette.Pane, Stuff.Glass, 0.055f);
        foreach (var (bottom, upper) in new[] { (0.3f, 0.95f), (1.08f, 1.9f) })
        {
            facade.Panel(middle - half + 0.12f, bottom, middle - 0.05f, upper, accent * 0.82f, outwards: 0.06f);
            facade.Panel(middle + 0.05f, bottom, middle + half - 0.12f, upper, accent * 0.82f, outwards: 0.06f);
        }
        facade.Block(middle + half - 0.1f, 1.0f, middle + half - 0.05f, 1.12f, 0.11f, Rgb.Parse("#D9B866"));
        facade.Block(middle - half - 0.2f, -0.2f, middle + half + 0.2f, 0.14f, 0.42f, Palette.Stone);
    }

    private void BuildShop(Facade facade, float top)
    {
        var colour = Chance.Pick(seed, 11, Palette.Awnings);
        var board = accent.Mix(wall, 0.15f);
        var doorLeft = Chance.Of(seed, 12) < 0.5f ? 0.45f : facade.Length - 1.55f;
        float left = doorLeft < 1 ? doorLeft + 1.45f : 0.45f, right = doorLeft < 1 ? facade.Length - 0.45f : doorLeft - 0.35f;
        var glassTop = Math.Min(2.45f, top - 0.75f);

        facade.Panel(0, glassTop, facade.Length, top, wall);
        facade.Panel(0, 0, facade.Length, 0.6f, board * 0.8f);
        facade.Panel(0, 0.6f, Math.Min(left, doorLeft), glassTop, board);
        facade.Panel(Math.Max(right, doorLeft + 1.1f), 0.6f, facade.Length, glassTop, board);
        facade.Panel(Math.Min(right, doorLeft + 1.1f), 0.6f, Math.Max(left, doorLeft), glassTop, board);

        facade.Panel(left, 0.6f, right, glassTop, Palette.Pane * 1.1f, Stuff.Glass, fine ? -0.08f : 0);
        facade.Panel(doorLeft, 0.05f, doorLeft + 1.1f, glassTop, accent, outwards: 0.02f);
        facade.Panel(doorLeft + 0.18f, 0.85f, doorLeft + 0.92f, glassTop - 0.2f, Palette.Pane, Stuff.Glass, 0.03f);
        if (!fine)
        {
            facade.Panel(0.2f, glassTop + 0.1f, facade.Length - 0.2f, top - 0.2f, board, outwards: 0.05f);
            return;
        }
        facade.Reveal(left, 0.6f, right, glassTop, 0.08f, board);
        var panes = Math.Max(2, (int)((right - left) / 1.3f));
        for (var i = 1; i < panes; i++)
        {
            var s = left + (right - left) * i / panes;
            facade.Block(s - 0.035f, 0.6f, s + 0.035f, glassTop, 0.01f, board, -0.08f);
        }
        BuildDisplay(facade, left, right);
        facade.Block(0.15f, glassTop + 0.06f, facade.Length - 0.15f, top - 0.2f, 0.09f, board);
        facade.Block(0.15f, top - 0.2f, facade.Length - 0.15f, top - 0.12f, 0.16f, trim);
        BuildAwning(facade, left - 0.15f, right + 0.15f, glassTop + 0.1f, colour);
    }

    /// <summary>A few goods in the shop window.</summary>
    private void BuildDisplay(Facade facade, float left, float right)
    {
        facade.Block(left, 0.6f, right, 0.72f, -0.01f, Palette.Timber, -0.075f);
        for (var s = left + 0.18f; s < right - 0.3f; s += Chance.Between(seed, (int)(s * 10), 0.34f, 0.62f))
        {
            var height = Chance.Between(seed, (int)(s * 17), 0.16f, 0.52f);
            facade.Block(s, 0.72f, s + Chance.Between(seed, (int)(s * 23), 0.14f, 0.3f), 0.72f + height, -0.03f, Chance.Pick(seed, (int)(s * 29), Palette.Coats), -0.075f);
        }
    }

    private void BuildAwning(Facade facade, float left, float right, float top, Rgb colour)
    {
        const float reach = 0.95f, drop = 0.34f;
        var stripes = Math.Max(2, (int)((right - left) / 0.42f));
        for (var i = 0; i < stripes; i++)
        {
            float a = left + (right - left) * i / stripes, b = left + (right - left) * (i + 1) / stripes;
            var cloth = i % 2 == 0 ? colour : Palette.Frame;
            shape.Quad(facade.At(a, top - drop, reach), facade.At(a, top, 0.1f), facade.At(b, top, 0.1f), facade.At(b, top - drop, reach), cloth);
            shape.Quad(facade.At(a, top, 0.1f), facade.At(a, top - drop, reach), facade.At(b, top - drop, reach), facade.At(b, top, 0.1f), cloth * 0.8f);
            facade.Panel(a, top - drop - 0.17f, b, top - drop, cloth * 0.95f, outwards: reach);
        }
    }

    private void BuildTowerSide(Facade facade)
    {
        facade.Panel(0, -0.4f, facade.Length, 1, wall.Mix(Palette.DarkStone, 0.5f));
        facade.Panel(0, 1, facade.Length, plan.Height, wall);
        var middle = facade.Length / 2;
        foreach (var level in new[] { 5.2f, 10.4f }) facade.Panel(middle - 0.45f, level, middle + 0.45f, level + 1.9f, Palette.Pane * 0.8f, Stuff.Glass, 0.02f);
        foreach (var s in new[] { middle - 0.95f, middle + 0.95f })
            facade.Panel(s - 0.55f, plan.Height - 3.6f, s + 0.55f, plan.Height - 1.1f, Palette.Iron, outwards: 0.02f);
        foreach (var level in new[] { 8.6f, 14.2f, plan.Height - 0.5f }) facade.Block(0, level, facade.Length, level + 0.3f, 0.14f, trim);
        BuildClock(facade, middle, 15.9f);
    }

    private void BuildClock(Facade facade, float middle, float height)
    {
        var (rim, dial) = (new Vector3[24], new Vector3[24]);
        for (var i = 0; i < 24; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 24);
            rim[i] = facade.At(middle + sin * 1.05f, height + cos * 1.05f, 0.06f);
            dial[i] = facade.At(middle + sin * 0.92f, height + cos * 0.92f, 0.09f);
        }
        shape.Fan(rim, Palette.Iron);
        shape.Fan(dial, Palette.Frame);
        facade.Panel(middle - 0.04f, height - 0.1f, middle + 0.04f, height + 0.72f, Palette.Iron, outwards: 0.11f);
        facade.Panel(middle - 0.05f, height - 0.05f, middle + 0.5f, height + 0.05f, Palette.Iron, outwards: 0.11f);
    }

    private void BuildGable(Facade facade, int edge)
    {
        var profile = roof.Profile(edge);
        for (var i = 1; i < profile.Count; i++)
        {
            Vector2 p = profile[i - 1], q = profile[i];
            Vector3[] corners = [facade.At(p.X, plan.Height), facade.At(p.X, p.Y), facade.At(q.X, q.Y), facade.At(q.X, plan.Height)];
            shape.Fan(corners, new Vector3(facade.Outward.X, 0, facade.Outward.Y), wall);
        }
        if (sides[edge] == Side.Neighbour || profile.Count < 3) return;
        var peak = profile.MaxBy(p => p.Y);
        if (peak.Y - plan.Height > 2.6f) BuildAtticWindows(facade, peak, plan.Height + 0.55f);
    }

    private void BuildAtticWindows(Facade facade, Vector2 peak, float sill)
    {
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

    private void BuildChimney(Shape lifted)
    {
        var centre = corners.Aggregate(Vector2.Zero, (sum, c) => sum + c) / corners.Length;
        var beside = (front + 1) % corners.Length;
        var edge = (corners[beside] + corners[(beside + 1) % corners.Length]) / 2;
        var at = Vector2.Lerp(edge, centre, 0.22f);
        var top = roof.HeightAt(at);
        var along = corners[(front + 1) % corners.Length] - corners[front];
        var heading = MathF.Atan2(along.X, along.Y) * 180 / MathF.PI;
        var brick = Chance.Of(seed, 13) < 0.5f ? Palette.RedTiles * 0.92f : wall * 0.9f;
        lifted.Box(at.Up(top - 0.9f), new Vector3(0.95f, 1.9f, 0.62f), heading, brick);
        lifted.Box(at.Up(top + 1), new Vector3(1.1f, 0.14f, 0.76f), heading, Palette.Stone);
        if (!fine) return;
        foreach (var aside in new[] { -0.24f, 0.24f })
        {
            var pot = at + Planar.Right(Vector2.Normalize(along)) * aside;
            lifted.Post(pot.Up(top + 1.14f), pot.Up(top + 1.5f), 0.12f, 0.1f, 6, Palette.RedTiles);
        }
    }

    private void BuildDormers(Shape lifted)
    {
        if (!eaves[front] || Length(front) < 8 || Chance.Of(seed, 14) > 0.55f) return;
        var facade = new Facade(lifted, corners[front], corners[(front + 1) % corners.Length], 0);
        var count = Length(front) > 12 ? 3 : 2;
        for (var i = 0; i < count; i++) BuildDormer(lifted, facade, facade.Length * (i + 0.5f) / count);
    }

    private void BuildDormer(Shape lifted, Facade facade, float middle)
    {
        const float half = 0.72f, back = -0.75f, height = 1.35f;
        var foot = roof.HeightAt(facade.At(middle, 0, back).Flat());
        var pitch = Pitch();
        float top = foot + height, ridge = top + half * 0.7f;
        float eaveEnd = back - height / pitch, ridgeEnd = back - (ridge - foot) / pitch;

        lifted.Fan([facade.At(middle - half, foot, back), facade.At(middle - half, top, back), facade.At(middle, ridge, back), facade.At(middle + half, top, back), facade.At(middle + half, foot, back)], wall);
        facade.Ring(middle - 0.5f, foot + 0.12f, middle + 0.5f, top - 0.05f, 0.09f, Palette.Frame, back + 0.02f);
        facade.Panel(middle - 0.41f, foot + 0.21f, middle + 0.41f, top - 0.14f, Palette.Pane, Stuff.Glass, back + 0.01f);
        lifted.Fan([facade.At(middle - half, top, eaveEnd), facade.At(middle - half, top, back), facade.At(middle - half, foot, back)], wall * 0.95f);
        lifted.Fan([facade.At(middle + half, foot, back), facade.At(middle + half, top, back), facade.At(middle + half, top, eaveEnd)], wall * 0.95f);
        const float over = 0.14f;
        lifted.Quad(facade.At(middle - half - over, top - over * 0.7f, back + over), facade.At(middle - half - over, top - over * 0.7f, eaveEnd), facade.At(middle, ridge, ridgeEnd), facade.At(middle, ridge, back + over), tiles, Stuff.Tiles);
        lifted.Quad(facade.At(middle, ridge, back + over), facade.At(middle, ridge, ridgeEnd), facade.At(middle + half + over, top - over * 0.7f, eaveEnd), facade.At(middle + half + over, top - over * 0.7f, back + over), tiles, Stuff.Tiles);
    }

    private void BuildWeathercock(Shape lifted)
    {
        var centre = corners.Aggregate(Vector2.Zero, (sum, c) => sum + c) / corners.Length;
        var top = roof.HeightAt(centre);
        var gold = Rgb.Parse("#D9B24C");
        lifted.Post(centre.Up(top - 0.4f), centre.Up(top + 2), 0.06f, 0.05f, 5, Palette.Iron);
        lifted.Ball(centre.Up(top + 0.35f), new Vector3(0.28f), 4, gold * 0.8f, gold);
        lifted.Box(centre.Up(top + 1.6f), new Vector3(0.9f, 0.42f, 0.05f), 30, gold);
        lifted.Box(centre.Up(top + 1.6f), new Vector3(0.05f, 0.42f, 0.9f), 30, gold);
    }
}
