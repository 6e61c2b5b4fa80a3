using System.Numerics;

/// <summary>What lies on the floor while a façade is put up: the pattern that goes before it, and the dots of the floor that is known.</summary>
internal static class FloorPattern
{
    private const float Radius = 1.1f, Line = 0.045f, InnerRadius = 0.72f, InnerLine = 0.03f, Arm = 0.17f, Lift = 0.015f;
    private const int Corners = 72, Dash = 3;

    /// <summary>A ring, a dashed one in it, and a cross in the middle.</summary>
    public static Mesh Shape()
    {
        var points = new List<Vector3>();
        var triangles = new List<int>();
        for (int i = 0; i < Corners; i++)
        {
            Arc(i, Radius, Line);
            if (i / Dash % 2 == 0) Arc(i, InnerRadius, InnerLine);
        }
        Quad(new(-Arm, 0, -InnerLine / 2), new(-Arm, 0, InnerLine / 2), new(Arm, 0, InnerLine / 2), new(Arm, 0, -InnerLine / 2));
        Quad(new(-InnerLine / 2, 0, -Arm), new(-InnerLine / 2, 0, Arm), new(InnerLine / 2, 0, Arm), new(InnerLine / 2, 0, -Arm));
        var mesh = new Mesh { Name = "Stone Pattern", Positions = [.. points], Parts = [[.. triangles]] };
        mesh.MakeNormals();
        mesh.Apply();
        return mesh;

        void Arc(int corner, float radius, float width)
        {
            var (from, to) = (At(corner), At(corner + 1));
            Quad(from * (radius - width), from * radius, to * radius, to * (radius - width));
        }

        void Quad(params ReadOnlySpan<Vector3> corners)
        {
            int first = points.Count;
            foreach (var corner in corners) points.Add(corner + Vector3.UnitY * Lift);
            triangles.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
        }

        static Vector3 At(int corner)
        {
            var (sine, cosine) = MathF.SinCos(corner * MathF.Tau / Corners);
            return new(sine, 0, cosine);
        }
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
            sheet.Visible = changed.Alignment == ArPlaneAlignment.HorizontalUp && changed.MergedInto is null && changed.TryFill(sheet.Mesh!);
            if (!sheet.Visible) return;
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
            pixels.AsSpan(i * 4, 3).Fill(255);
            pixels[i * 4 + 3] = (byte)(225 * Math.Clamp(DotRadius - away + 0.5f, 0, 1));
        }
        texture.SetBytes(pixels);
        texture.Apply();
        return texture;
    }
}
