/*
 * Collects triangles as a list of corners and a list of indices into it, three to a triangle. Flat
 * parts go through Fan, which relies on the caller's corner order, while Post and Ball leave the
 * order to JoinFacing, which reads it from the normals. The bodies add their own corners and index
 * them from the count before they began, so they can be built one after another and joined with
 * Append. Alongside are the colours, and Chance, which derives repeatable numbers from a seed and
 * a salt.
 */
using System.Globalization;
using System.Numerics;
using System.Runtime.InteropServices;

namespace Lumavo.Simulation.Town;

/// <summary>What a surface is made of; it decides about pattern and gloss.</summary>
public enum Stuff : byte { Matte, Glass, Slabs, Cobbles, Grass, Gravel, Planks, Tiles, Leaves, Light, Water, Masonry }

/// <summary>One corner of a triangle: where, facing where, which colour, made of what.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 4)]
public readonly record struct Vertex(Vector3 Position, Vector3 Normal, Rgb Colour, Stuff Stuff);

/// <summary>An sRGB colour of three bytes.</summary>
public readonly record struct Rgb(byte R, byte G, byte B)
{
    /// <param name="hex">Six digits after a '#'.</param>
    public static Rgb Parse(string hex)
    {
        // The length is checked first, so short forms such as "#FFF" are refused too.
        if (hex.Length != 7 || hex[0] != '#' || !uint.TryParse(hex.AsSpan(1), NumberStyles.AllowHexSpecifier, null, out var value))
            throw new FormatException($"\"{hex}\" is not a colour like #E9DCC6.");
        // Each cast keeps only the lowest byte, which splits 0xE9DCC6 into E9, DC and C6.
        return new Rgb((byte)(value >> 16), (byte)(value >> 8), (byte)value);
    }

    /// <summary>None where nothing is written.</summary>
    public static Rgb? ParseOptional(string? hex) => string.IsNullOrWhiteSpace(hex) ? null : Parse(hex);

    /// <summary>
    /// Factors above 1 brighten until a channel is full: 200 * 1.5 stops at 255. Fractions are cut
    /// off, so 255 * 0.5 gives 127.
    /// </summary>
    public static Rgb operator *(Rgb c, float factor) => new(Scale(c.R, factor), Scale(c.G, factor), Scale(c.B, factor));

    public Rgb Mix(Rgb other, float share) => new(Blend(R, other.R, share), Blend(G, other.G, share), Blend(B, other.B, share));

    private static byte Scale(byte value, float factor) => (byte)Math.Clamp(value * factor, 0, 255);

    private static byte Blend(byte a, byte b, float share) => (byte)Math.Clamp(a + (b - a) * share, 0, 255);
}

/// <summary>A growing list of triangles; front sides are clockwise as seen.</summary>
public sealed class Shape
{
    private readonly List<Vertex> vertices = [];
    private readonly List<int> indices = [];

    /// <summary>
    /// A view into the list's own storage. Adding corners may move that storage, so fetch the span
    /// again afterwards.
    /// </summary>
    public ReadOnlySpan<Vertex> Vertices => CollectionsMarshal.AsSpan(vertices);
    public ReadOnlySpan<int> Indices => CollectionsMarshal.AsSpan(indices);

    public (Vector3 Min, Vector3 Max) Bounds
    {
        get
        {
            // Starts inside out so that the first corner sets both ends; an empty shape returns
            // these starting values, with Min above Max.
            var (min, max) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
            foreach (var v in Vertices) (min, max) = (Vector3.Min(min, v.Position), Vector3.Max(max, v.Position));
            return (min, max);
        }
    }

    public int Add(Vertex vertex)
    {
        vertices.Add(vertex);
        return vertices.Count - 1;
    }

    public void Replace(int index, Vertex vertex) => vertices[index] = vertex;

    public void Lift(Range corners, float metres)
    {
        // Works by reference on the list's storage, because Vertex is a value and a plain loop
        // variable would change only a copy.
        foreach (ref var v in CollectionsMarshal.AsSpan(vertices)[corners]) v = v with { Position = v.Position + new Vector3(0, metres, 0) };
    }

    public void Join(int a, int b, int c)
    {
        indices.Add(a);
        indices.Add(b);
        indices.Add(c);
    }

    /// <summary>A flat polygon without dents.</summary>
    public void Fan(ReadOnlySpan<Vector3> corners, Rgb colour, Stuff stuff = Stuff.Matte)
    {
        if (corners.Length < 3) return;
        Fan(corners, FacingOf(corners), colour, stuff);
    }

    /// <summary>
    /// Corners must run clockwise as seen from the front and have no dents, as all triangles start
    /// at the first one: five corners make three triangles. Each fan has corners of its own, so
    /// neighbouring faces keep separate normals and a sharp edge.
    /// </summary>
    public void Fan(ReadOnlySpan<Vector3> corners, Vector3 normal, Rgb colour, Stuff stuff = Stuff.Matte)
    {
        var first = vertices.Count;
        foreach (var corner in corners) vertices.Add(new Vertex(corner, normal, colour, stuff));
        for (var i = 2; i < corners.Length; i++) Join(first, first + i - 1, first + i);
    }

    public void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Rgb colour, Stuff stuff = Stuff.Matte) =>
        Fan([a, b, c, d], colour, stuff);

    /// <summary>A box standing on its base, turned about the vertical; without its underside.</summary>
    public void Box(Vector3 foot, Vector3 size, float heading, Rgb colour, Stuff stuff = Stuff.Matte)
    {
        // Heading is in degrees; at 0 the width lies along x and the depth along z, and a growing
        // heading turns the front from z towards x.
        var (sin, cos) = MathF.SinCos(heading * MathF.PI / 180);
        var right = new Vector3(cos, 0, -sin) * (size.X / 2);
        var ahead = new Vector3(sin, 0, cos) * (size.Z / 2);
        var up = new Vector3(0, size.Y, 0);
        Vector3 a = foot - right - ahead, b = foot + right - ahead, c = foot + right + ahead, d = foot - right + ahead;
        Quad(a, a + up, b + up, b, colour, stuff);
        Quad(b, b + up, c + up, c, colour, stuff);
        Quad(c, c + up, d + up, d, colour, stuff);
        Quad(d, d + up, a + up, a, colour, stuff);
        Quad(a + up, d + up, c + up, b + up, colour, stuff);
    }

    /// <summary>A round post whose radius may change towards the top; smooth on its side.</summary>
    public void Post(Vector3 foot, Vector3 top, float radiusBelow, float radiusAbove, int sides, Rgb colour, Stuff stuff = Stuff.Matte, bool closed = true)
    {
        var axis = Vector3.Normalize(top - foot);
        // Any direction across the axis will do, but the helper must not be parallel to it, or the
        // cross product vanishes. Nearly upright posts therefore use z instead of y. Foot and top
        // must differ for there to be an axis.
        var side = Vector3.Normalize(Vector3.Cross(MathF.Abs(axis.Y) > 0.9f ? Vector3.UnitZ : Vector3.UnitY, axis));
        var other = Vector3.Cross(axis, side);
        var first = vertices.Count;
        // Goes one step beyond the last side and repeats the first pair of corners, so that the
        // loop below can reach at + 3 without wrapping round: six sides make 14 corners.
        for (var i = 0; i <= sides; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / sides);
            var out_ = side * cos + other * sin;
            vertices.Add(new Vertex(foot + out_ * radiusBelow, out_, colour, stuff));
            vertices.Add(new Vertex(top + out_ * radiusAbove, out_, colour, stuff));
        }
        for (var i = 0; i < sides; i++)
        {
            var at = first + i * 2;
            JoinFacing(at, at + 1, at + 3);
            JoinFacing(at, at + 3, at + 2);
        }
        // A post that ends in a point needs no lid. The underside is left open in every case.
        if (!closed || radiusAbove < 0.001f) return;
        // The lid gets new corners because its normals point along the axis, not outwards; shared
        // ones would shade the rim as if it were round.
        var lid = vertices.Count;
        for (var i = 0; i < sides; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / sides);
            vertices.Add(new Vertex(top + (side * cos + other * sin) * radiusAbove, axis, colour, stuff));
        }
        for (var i = 2; i < sides; i++) JoinFacing(lid, lid + i - 1, lid + i);
    }

    /// <summary>A roundish body: a ball that is stretched and a little uneven.</summary>
    public void Ball(Vector3 centre, Vector3 radius, int rings, Rgb below, Rgb above, Stuff stuff = Stuff.Matte, float uneven = 0, int seed = 0)
    {
        var sectors = rings * 2;
        var first = vertices.Count;
        for (var ring = 0; ring <= rings; ring++)
        {
            // Rings run from the lower pole at -90° to the upper at +90°; rise is the height on
            // the unit ball and run the radius of the ring.
            var (rise, run) = MathF.SinCos((ring / (float)rings - 0.5f) * MathF.PI);
            for (var sector = 0; sector <= sectors; sector++)
            {
                var (sin, cos) = MathF.SinCos(sector % sectors * MathF.Tau / sectors);
                var out_ = new Vector3(cos * run, rise, sin * run);
                // Corners that coincide must draw the same chance, or the skin would tear. The
                // last sector therefore wraps to the first, and each pole uses one salt for all
                // its copies. With uneven 0.1 the factor lies between 0.9 and 1.1.
                var bump = 1 + uneven * Chance.Signed(seed, ring is 0 ? 0 : ring == rings ? 1 : ring * 37 + sector % sectors);
                // On a stretched ball the normal leans towards the shorter axis, hence division by
                // the radius where the position multiplies. No radius may be 0.
                var normal = Vector3.Normalize(out_ / radius);
                vertices.Add(new Vertex(centre + out_ * radius * bump, normal, below.Mix(above, rise * 0.5f + 0.5f), stuff));
            }
        }
        for (var ring = 0; ring < rings; ring++)
        {
            for (var sector = 0; sector < sectors; sector++)
            {
                var at = first + ring * (sectors + 1) + sector;
                // At the poles one of the two triangles would have two corners in the same spot,
                // so it is left out. Four rings give 48 triangles instead of 64.
                if (ring > 0) JoinFacing(at, at + 1, at + sectors + 2);
                if (ring < rings - 1) JoinFacing(at, at + sectors + 2, at + sectors + 1);
            }
        }
    }

    public void Append(Shape other)
    {
        var offset = vertices.Count;
        vertices.AddRange(other.Vertices);
        // The other shape's indices count from its own first corner and have to be shifted behind
        // those already here.
        foreach (var index in other.Indices) indices.Add(index + offset);
    }

    /// <summary>Joins three corners so that the triangle faces the way its normals do.</summary>
    public void JoinFacing(int a, int b, int c)
    {
        Vertex va = vertices[a], vb = vertices[b], vc = vertices[c];
        var facing = Vector3.Cross(vb.Position - va.Position, vc.Position - va.Position);
        // The cross product points out of the front side; if it opposes the sum of the normals,
        // swapping two corners turns the triangle round.
        if (Vector3.Dot(facing, va.Normal + vb.Normal + vc.Normal) >= 0) Join(a, b, c);
        else Join(a, c, b);
    }

    private static Vector3 FacingOf(ReadOnlySpan<Vector3> corners)
    {
        var sum = Vector3.Zero;
        // Adding up the triangles of the fan lets a few corners in one line pass without spoiling
        // the direction. A polygon with practically no area counts as facing up.
        for (var i = 2; i < corners.Length; i++) sum += Vector3.Cross(corners[i - 1] - corners[0], corners[i] - corners[0]);
        return sum.LengthSquared() > 1e-12f ? Vector3.Normalize(sum) : Vector3.UnitY;
    }
}

/// <summary>Chance that is the same every time: numbers drawn from where and what a thing is.</summary>
public static class Chance
{
    /// <returns>A number from 0 up to 1.</returns>
    public static float Of(int seed, int salt)
    {
        // Relies on unsigned products wrapping round on overflow. Changing any constant or shift
        // changes every number drawn, and with it whatever was chosen by them.
        var h = (uint)seed * 0x9E3779B1u + (uint)salt * 0x85EBCA77u + 0x165667B1u;
        h = (h ^ (h >> 15)) * 0x2C1B3C6Du;
        h = (h ^ (h >> 12)) * 0x297A2D39u;
        return (h ^ (h >> 15)) / 4294967296f;
    }

    public static float Signed(int seed, int salt) => Of(seed, salt) * 2 - 1;

    public static float Between(int seed, int salt, float least, float most) => least + (most - least) * Of(seed, salt);

    /// <summary>
    /// The fraction is cut off: 0.5 with five choices gives 2.5 and so index 2. The list must not
    /// be empty.
    /// </summary>
    public static T Pick<T>(int seed, int salt, IReadOnlyList<T> choices) => choices[(int)(Of(seed, salt) * choices.Count)];

    /// <summary>
    /// Rounds to tenths of a metre first, so x = 12.31 and x = 12.34 both count as 123 and small
    /// shifts within a step keep the seed.
    /// </summary>
    public static int Seed(Vector2 at) => (int)MathF.Round(at.X * 10) * 73856093 ^ (int)MathF.Round(at.Y * 10) * 19349663;
}
