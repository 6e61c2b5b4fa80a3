/*
 * Draws particles without remembering any: number n is born at n / PerSecond seconds of
 * Clock.Time, and its place, size and colour follow from its number and age. For each view Collect
 * lets Lay write the living ones as squares into the corners array, uploads that stretch and adds
 * it to the draw list. The arrays are reused, so what Lay wrote holds only until the next call.
 * Life and PerSecond keep the settings within what the arrays can hold.
 */
using System.Numerics;
using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>Smoke, sparks, snow: small pictures that rise from the node one after another, and face the viewer. Where each is follows from the time alone.</summary>
[Content("ParticleRenderer")]
public sealed class ParticleRenderer : Renderer
{
    private const int Most = 500;

    private readonly Vertex[] corners = new Vertex[Most * 4];
    private readonly int[] triangles = new int[Most * 6];
    private GpuMesh? mesh;

    public ParticleRenderer()
    {
        CastsShadow = false;
        // The pattern is the same for any content, so it is written once: square 1 gets 4, 5, 6,
        // 4, 6, 7. Collect uploads as much of it as there are squares.
        for (int i = 0; i < Most; i++)
            new ReadOnlySpan<int>([i * 4, i * 4 + 1, i * 4 + 2, i * 4, i * 4 + 2, i * 4 + 3]).CopyTo(triangles.AsSpan(i * 6));
    }

    /// <summary>How many a second.</summary>
    [Setting] public float Rate { get; set; } = 10;

    /// <summary>Seconds that each lasts.</summary>
    [Setting] public float Lifetime { get; set; } = 3;

    /// <summary>Metres a second, in the node's directions.</summary>
    [Setting] public Vector3 Velocity { get; set; } = new(0, 0.5f, 0);

    /// <summary>Metres from their line at which the oldest may be.</summary>
    [Setting] public float Spread { get; set; } = 0.2f;

    /// <summary>Metres across, for the youngest and the oldest.</summary>
    [Setting] public Vector2 Size { get; set; } = new(0.1f, 0.4f);

    [Setting] public Colour StartColour { get; set; } = Colour.White;
    [Setting] public Colour EndColour { get; set; } = Colour.Clear;

    public override Bounds LocalBounds
    {
        get
        {
            var end = Velocity * Life;
            // Room on all sides for the drift and for a square turned any way. The defaults give
            // an end of (0, 1.5, 0) and room of 0.6, so y runs from -0.6 to 2.1.
            var room = new Vector3(MathF.Abs(Spread) + MathF.Max(Size.X, Size.Y));
            return Bounds.FromMinMax(Vector3.Min(Vector3.Zero, end) - room, Vector3.Max(Vector3.Zero, end) + room);
        }
    }

    /// <summary>
    /// Changes with the clock, since the picture does so even when no setting is touched.
    /// </summary>
    internal override int ContentVersion => Clock.Time.GetHashCode();

    private float Life => Math.Clamp(Lifetime, 0.01f, 60);

    /// <summary>
    /// No more than Most may live at once: a life of 3 seconds allows about 166 a second. Zero or a
    /// negative rate gives 0, and Lay then draws nothing.
    /// </summary>
    private float PerSecond => Math.Clamp(Rate, 0, Most / Life);

    internal override void Collect(DrawList list, Gpu gpu, in View view)
    {
        int count = Lay(view);
        if (count == 0) return;
        if (mesh is null || mesh.Gpu != gpu) mesh = new GpuMesh(gpu);
        mesh.Upload(corners.AsSpan(0, count * 4), triangles.AsSpan(0, count * 6), changesOften: true);
        // The matrix is the identity because Lay has already put the corners into world space.
        list.Add(mesh, 0, count * 6, SharedMaterial.OrNull() ?? DefaultMaterials.Plain, Matrix4x4.Identity, WorldBounds.Centre, Overrides);
    }

    private int Lay(in View view)
    {
        if (PerSecond <= 0) return 0;
        // Looking almost straight up or down, the cross product with y would be close to zero and
        // have no steady direction, so z takes its place.
        var right = Vector3.Normalize(Vector3.Cross(MathF.Abs(view.Forward.Y) > 0.99f ? Vector3.UnitZ : Vector3.UnitY, view.Forward));
        var up = Vector3.Cross(view.Forward, right);
        var world = Node.WorldMatrix;
        long newest = (long)(Clock.Time * PerSecond);
        int count = 0;
        // From the youngest back to the first that is too old: at 10 seconds with the default
        // settings, numbers 100 down to 71 are laid, and 70 has age 1 and ends the loop.
        for (long number = newest; number >= 0 && count < Most; number--)
        {
            // The subtraction is done in double, as float would grow too coarse for it when the
            // clock has run long. Age goes from 0 to 1.
            float age = (float)(Clock.Time - number / (double)PerSecond) / Life;
            if (age >= 1) break;
            // The node's present matrix applies to old particles too, so the whole trail moves
            // with the node.
            var at = Vector3.Transform(Velocity * (age * Life) + Drift(number) * (Spread * age), world);
            float half = float.Lerp(Size.X, Size.Y, age) * Node.WorldScale.X / 2;
            uint colour = Vertex.Pack(Colour.Mix(StartColour, EndColour, age));
            for (int corner = 0; corner < 4; corner++)
            {
                // The corners go lower left, upper left, upper right, lower right, as the
                // triangles expect.
                int u = corner is 2 or 3 ? 1 : 0, v = corner is 1 or 2 ? 1 : 0;
                corners[count * 4 + corner] = new Vertex
                {
                    Position = at + (right * (u * 2 - 1) + up * (v * 2 - 1)) * half,
                    Normal = Vector3.UnitY, Uv = new(u, v), Colour = colour,
                };
            }
            count++;
        }
        return count;
    }

    /// <summary>The same for the same one, so that it flies straight on.</summary>
    private static Vector3 Drift(long number)
    {
        var (sin, cos) = Math.SinCos(number * 2.399963);
        float height = (float)(number * 0.618034 % 1) * 2 - 1;
        // x and z lie on a circle of radius 1 and y stays within 0.6 of zero, so no axis exceeds
        // the Spread that LocalBounds allows for.
        return new((float)cos, height * 0.6f, (float)sin);
    }
}
