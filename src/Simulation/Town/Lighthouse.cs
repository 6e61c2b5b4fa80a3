/*
 * Stacks round posts on the centre of the outline to form a lighthouse. Build makes the foot and
 * the tapering striped tower, then passes the absolute height of its top to BuildGallery, which
 * sets the deck, railing, lantern and dome on it. BuildOpenings gets the same taper function as
 * the stripes, so doors and windows follow the wall inwards. Heights include the ground from the
 * start, so nothing is lifted afterwards.
 */
using System.Numerics;
using Lumavo.Simulation.Places;

namespace Lumavo.Simulation.Town;

/// <summary>A round tower with a gallery, a lantern and a small dome.</summary>
public static class Lighthouse
{
    public static Shape Build(PlanFeature plan, Vector2[] corners, float ground)
    {
        var shape = new Shape();
        var centre = corners.Aggregate(Vector2.Zero, (sum, c) => sum + c) / corners.Length;
        // The farthest corner sets the radius, so the round tower reaches the outline's corners.
        var radius = corners.Max(c => (c - centre).Length());
        var (white, red) = (Palette.Frame, plan.WallColour ?? Palette.RedTiles);
        // A wall colour this high in red, white among them, gives way to a fixed red, so that the
        // stripes stay visible beside the white ones.
        if (red.R > 220) red = Rgb.Parse("#B5483A");
        var bands = plan.Height > 10 ? 5 : 2;
        float top = plan.Height, slim = radius * 0.66f;

        shape.Post(centre.Up(ground - 0.5f), centre.Up(ground + 0.7f), radius * 1.12f, radius * 1.06f, 20, Palette.DarkStone);
        for (var i = 0; i < bands; i++)
        {
            float a = i / (float)bands, b = (i + 1) / (float)bands;
            // One band's upper radius is the next one's lower, so the wall runs on without steps.
            // With radius 3 it narrows to 2.49 halfway and 1.98 at the top.
            shape.Post(centre.Up(ground + a * top), centre.Up(ground + b * top), Radius(a), Radius(b), 20, i % 2 == 0 ? white : red, closed: false);
        }
        BuildGallery(shape, centre, ground + top, slim);
        // Towers of 10 or less stay without door and windows.
        if (plan.Height > 10) BuildOpenings(shape, centre, ground, top, Radius);
        return shape;

        float Radius(float share) => radius + (slim - radius) * share;
    }

    private static void BuildGallery(Shape shape, Vector2 centre, float top, float slim)
    {
        var glass = slim * 0.62f;
        shape.Post(centre.Up(top - 0.5f), centre.Up(top), slim, slim * 1.35f, 20, Palette.Iron);
        shape.Post(centre.Up(top), centre.Up(top + 0.12f), slim * 1.4f, slim * 1.4f, 20, Palette.Iron);
        for (var i = 0; i < 14; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 14);
            var at = centre + new Vector2(cos, sin) * slim * 1.34f;
            shape.Post(at.Up(top), at.Up(top + 1), 0.03f, 0.03f, 4, Palette.Iron, closed: false);
            // The rail runs from this post to the next; after the last one the angle is a full
            // turn, which closes the ring.
            var (sin2, cos2) = MathF.SinCos((i + 1) * MathF.Tau / 14);
            var next = centre + new Vector2(cos2, sin2) * slim * 1.34f;
            shape.Post(at.Up(top + 1), next.Up(top + 1), 0.035f, 0.035f, 4, Palette.Iron, closed: false);
        }
        // From here each part starts at the height where the one below ends: 0.6, 2.3, 2.45.
        shape.Post(centre.Up(top), centre.Up(top + 0.6f), glass * 1.05f, glass * 1.05f, 16, Palette.Frame);
        shape.Post(centre.Up(top + 0.6f), centre.Up(top + 2.3f), glass, glass, 12, Palette.Lamplight, Stuff.Light);
        shape.Post(centre.Up(top + 2.3f), centre.Up(top + 2.45f), glass * 1.25f, glass * 1.25f, 16, Palette.Iron);
        shape.Post(centre.Up(top + 2.45f), centre.Up(top + 3.5f), glass * 1.15f, 0.08f, 16, Rgb.Parse("#A64B3C"));
        shape.Ball(centre.Up(top + 3.6f), new Vector3(0.17f), 3, Palette.Iron, Palette.Iron);
    }

    private static void BuildOpenings(Shape shape, Vector2 centre, float ground, float top, Func<float, float> radius)
    {
        foreach (var (share, heading, width, height, colour) in new[]
        {
            (0.0f, -2.2f, 1.1f, 2.2f, Palette.Doors[1]), (0.33f, -2.2f, 0.7f, 1.2f, Palette.Pane),
            (0.55f, 0.6f, 0.7f, 1.2f, Palette.Pane), (0.74f, -2.2f, 0.7f, 1.2f, Palette.Pane),
        })
        {
            var (sin, cos) = MathF.SinCos(heading);
            var out_ = new Vector2(cos, sin);
            // The centre lies 0.35 inside the wall at that height, so the box stays rooted in the
            // curve and only its face shows.
            var at = centre + out_ * (radius(share) - 0.35f);
            var turn = MathF.Atan2(out_.X, out_.Y) * 180 / MathF.PI;
            shape.Box(at.Up(ground + share * top), new Vector3(width + 0.3f, height + 0.15f, 0.84f), turn, Palette.Stone);
            // This box is 0.06 deeper than the stone surround, so its face stands in front instead
            // of sharing a plane.
            shape.Box(at.Up(ground + share * top), new Vector3(width, height, 0.9f), turn, colour);
        }
    }
}
