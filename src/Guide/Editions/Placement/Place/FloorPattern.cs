/*
 * Draws the two marks that help to place a façade: the pattern that stands in for it, and the dots
 * on floors that were found. FloorPattern.Shape collects quads in three lists that grow together
 * and turns them into one mesh. DottedFloor sits on each plane made from its Template and refills
 * its sheet whenever the plane's boundary changes; all floors share one material.
 */
using System.Numerics;

/// <summary>The pattern that goes before a façade: a ring, a dashed one in it and a cross in the middle, on a ground that is a little darker than the street.</summary>
internal sealed class FloorPattern
{
    private const float Radius = 1.1f, Line = 0.06f, InnerRadius = 0.72f, InnerLine = 0.045f, Arm = 0.2f, Lift = 0.015f;
    /// <summary>
    /// Each corner spans 5 degrees, and four of them make a dash or a gap of 20, so the inner ring
    /// has nine dashes. Corners must stay a multiple of 2 * Dash for the pattern to close evenly.
    /// </summary>
    private const int Corners = 72, Dash = 4;

    private static readonly Colour Ground = Colour.Black.WithAlpha(0.16f);

    private readonly List<Vector3> points = [];
    private readonly List<Colour> colours = [];
    private readonly List<int> triangles = [];

    public static Mesh Shape()
    {
        var pattern = new FloorPattern();
        // A width equal to the radius puts the inner edge at the centre, so the arcs fill a disc.
        // It comes first, so the white lines follow it in the triangle order.
        for (int i = 0; i < Corners; i++) pattern.Arc(i, Radius, Radius, Ground);
        for (int i = 0; i < Corners; i++)
        {
            pattern.Arc(i, Radius, Line, Colour.White);
            // Corners 0 to 3 are drawn, 4 to 7 left out, 8 to 11 drawn again.
            if (i / Dash % 2 == 0) pattern.Arc(i, InnerRadius, InnerLine, Colour.White);
        }
        const float half = InnerLine / 2;
        pattern.Quad(new(-Arm, 0, -half), new(-Arm, 0, half), new(Arm, 0, half), new(Arm, 0, -half), Colour.White);
        pattern.Quad(new(-half, 0, -Arm), new(-half, 0, Arm), new(half, 0, Arm), new(half, 0, -Arm), Colour.White);
        return pattern.Finish();
    }

    private void Arc(int corner, float radius, float width, Colour colour)
    {
        var (from, to) = (At(corner), At(corner + 1));
        Quad(from * (radius - width), from * radius, to * radius, to * (radius - width), colour);
    }

    /// <summary>
    /// Corners go clockwise as seen from above, with X to the right and Z up; another order would
    /// turn the face over.
    /// </summary>
    private void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Colour colour)
    {
        int first = points.Count;
        foreach (var corner in (ReadOnlySpan<Vector3>)[a, b, c, d])
        {
            points.Add(corner + Vector3.UnitY * Lift);
            colours.Add(colour);
        }
        triangles.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
    }

    private Mesh Finish()
    {
        var mesh = new Mesh { Name = "Stone Pattern", Positions = [.. points], Uvs = new Vector2[points.Count], Colours = [.. colours], Parts = [[.. triangles]] };
        mesh.MakeNormals();
        mesh.Apply();
        return mesh;
    }

    private static Vector3 At(int corner)
    {
        var (sine, cosine) = MathF.SinCos(corner * MathF.Tau / Corners);
        return new(sine, 0, cosine);
    }
}

/// <summary>Covers a plane of the floor with small white dots; walls stay as they are.</summary>
internal sealed class DottedFloor : Component
{
    private const int TexturePixels = 64;
    private const float DotRadius = 4.5f, Spacing = 0.4f;

    private static Material? dots;

    static DottedFloor() => Host.OnReset(static () => dots = null);

    public static readonly Template Template = Template.Of("Floor", static node =>
    {
        node.Add(new ArPlane());
        node.Add(new MeshRenderer { Mesh = new Mesh(), CastsShadow = false, Visible = false });
        node.Add(new DottedFloor());
    });

    protected override void OnCreated()
    {
        var plane = Node.Get<ArPlane>()!;
        var sheet = Node.Get<MeshRenderer>()!;
        sheet.SharedMaterial = dots ??= new Material("Picture") { MainTexture = Dot(), Queue = 2940 };
        plane.BoundaryChanged += changed =>
        {
            // The mesh is filled only for an upward plane that has not been merged into another;
            // otherwise the sheet is hidden.
            sheet.Visible = changed.Alignment == ArPlaneAlignment.HorizontalUp && changed.MergedInto is null && changed.TryFill(sheet.Mesh!);
            if (!sheet.Visible) return;
            // The texture repeats once per Spacing: a coordinate of 2 becomes 5, five dots along.
            sheet.Mesh!.Uvs = [.. sheet.Mesh.Uvs.Select(static at => at / Spacing)];
            sheet.Mesh.Apply();
        };
    }

    private static Texture Dot()
    {
        var texture = new Texture(TexturePixels, TexturePixels, mipmaps: true) { Wrap = TextureWrap.Repeat };
        var pixels = new byte[TexturePixels * TexturePixels * 4];
        for (int i = 0; i < TexturePixels * TexturePixels; i++)
        {
            float away = Vector2.Distance(new(i % TexturePixels + 0.5f, i / TexturePixels + 0.5f), new(TexturePixels / 2f));
            // White even where it is clear, so that filtering doesn't darken the dot's rim.
            pixels.AsSpan(i * 4, 3).Fill(255);
            // Softens the rim over one pixel: alpha is 225 up to 4 pixels from the middle, 112 at
            // 4.5 and 0 from 5 on.
            pixels[i * 4 + 3] = (byte)(225 * Math.Clamp(DotRadius - away + 0.5f, 0, 1));
        }
        texture.SetBytes(pixels);
        texture.Apply();
        return texture;
    }
}
