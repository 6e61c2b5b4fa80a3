/*
 * Shows the engine's shaders one by one on small bodies, in two cards. Build pairs a caption with
 * a function that fills an empty body node; Show passes that function to the stage, which returns
 * a texture for the sample's image. The helpers split the work: some make a material and set its
 * properties, others put a mesh with that material under the body. Samples that need several nodes
 * or world positions have a method of their own. One stage serves both cards.
 */
using System.Numerics;
using Lumavo.Engine;

namespace Lumavo.Gallery.Pages;

/// <summary>Every shader on a small body of its own.</summary>
public static class MaterialsPage
{
    /// <summary>
    /// Used for the sample on the page and for the texture asked of the stage, so the picture isn't
    /// stretched.
    /// </summary>
    private const int Side = 300;

    private static readonly Colour Terracotta = Colour.Hex("#C8431F"), Teal = Colour.Hex("#0E6F73"), Sand = Colour.Hex("#E0B050");

    public static void Build(Node page, Look look)
    {
        var stage = new Stage(page, look);
        Show(page, look, stage, "Light and colour",
            ("Lit, matte", body => Ball(body, Lit(Terracotta))),
            ("Lit, glossy", body => Ball(body, Lit(Teal, roughness: 0.3f))),
            ("Lit, metal", body => Ball(body, Lit(Sand, roughness: 0.25f, metallic: 1))),
            ("Lit, glowing", body => Ball(body, Glowing())),
            ("Unlit", body => Ball(body, new Material("Unlit") { MainColour = Teal })),
            ("Particle", body => Flat(body, With("Particle", "_MainTex", Patterns.Spark()))),
            ("MapMarker", body => Ball(body, Marker())),
            ("ShadowFloor", Shaded),
            ("Wallpaper", body => Box(body, With("Wallpaper", "_Main", Patterns.Tiles()))),
            ("Dome", body => Ball(body, With("Dome", "_MainTex", Patterns.Landscape()))));
        Show(page, look, stage, "Pictures, films and lines",
            ("Picture", body => Flat(body, Tinted("Picture", Colour.White.WithAlpha(0.8f)))),
            ("PictureCutout", body => Flat(body, With("PictureCutout", "_MainTex", Patterns.Spark()))),
            ("Video", body => Flat(body, Tinted("Video", Colour.White))),
            ("VideoAlphaPacked", body => Flat(body, With("VideoAlphaPacked", "_MainTex", Patterns.Packed()))),
            ("Puzzle", body => Flat(body, With("Puzzle", "_Tex", Patterns.Landscape()))),
            ("Text", body => body.Add(new WorldText { Text = "Lumavo\nنور · אור", Size = 0.34f, Colour = Terracotta })),
            ("Spline", Way),
            ("SimpleStencil", body => Ball(body, Stencilled())),
            ("Portal", Portal),
            ("Outline", Outlined));
    }

    private static void Show(Node page, Look look, Stage stage, string title, params (string Name, Action<Node> Make)[] samples)
    {
        var shelf = page.Card(look, title).Shelf(48);
        // The texture is requested once, while the page is built; make receives the node to
        // furnish.
        foreach (var (name, make) in samples)
            shelf.Sample(look, name, Side, Side).Add(new RawImage { Texture = stage.Film(name, Side, Side, make), Radii = new(42) });
    }

    /// <summary>
    /// The defaults give a matte, non-metal surface, so callers name just what differs. Properties
    /// are set by strings that must match the shader's own names.
    /// </summary>
    private static Material Lit(Colour colour, float roughness = 1, float metallic = 0)
    {
        var material = new Material("Lit") { MainColour = colour };
        material.Set("_Roughness", roughness);
        material.Set("_Metallic", metallic);
        return material;
    }

    /// <summary>
    /// Starts from a matte grey and sets both the emission keyword and its colour.
    /// </summary>
    private static Material Glowing()
    {
        var material = Lit(Colour.Hex("#3A4752"));
        material.SetKeyword("_EMISSION");
        material.Set("_EmissionColor", Colour.Hex("#E0801F"));
        return material;
    }

    private static Material Marker()
    {
        var material = new Material("MapMarker") { MainColour = Terracotta };
        material.Set("_OutlineStrength", 0.8f);
        return material;
    }

    private static Material Stencilled()
    {
        var material = new Material("SimpleStencil");
        material.Set("_TintColorValue", Teal);
        material.Set("_MainTex", Patterns.Tiles());
        return material;
    }

    /// <summary>
    /// The texture's property name is a parameter because the shaders differ: "_MainTex" for most
    /// here, "_Main" for Wallpaper, "_Tex" for Puzzle.
    /// </summary>
    private static Material With(string shader, string name, Texture texture)
    {
        var material = new Material(shader);
        material.Set(name, texture);
        return material;
    }

    /// <summary>
    /// Builds on With, so the landscape pattern is already in place when the tint is added.
    /// </summary>
    private static Material Tinted(string shader, Colour tint)
    {
        var material = With(shader, "_MainTex", Patterns.Landscape());
        material.Set("_TintColor", tint);
        return material;
    }

    /// <summary>
    /// Gives the mesh a child node of its own and returns it, so callers can turn, move or scale
    /// the mesh without touching the body.
    /// </summary>
    private static Node Solid(Node body, string name, Mesh mesh, Material material)
    {
        var node = body.Child(name);
        node.Add(new MeshRenderer { Mesh = mesh, SharedMaterial = material });
        return node;
    }

    private static void Ball(Node body, Material material) => Solid(body, "Ball", Mesh.Sphere(0.62f, 48), material);

    /// <summary>
    /// Turned about two axes, so that the box shows several faces instead of one flat square.
    /// </summary>
    private static void Box(Node body, Material material) =>
        Solid(body, "Box", Mesh.Box(Vector3.One), material).LocalAngles = new(20, 35, 0);

    private static void Flat(Node body, Material material) => Solid(body, "Picture", Mesh.Quad(), material).LocalScale = new(1.4f);

    /// <summary>
    /// The shader under show is on the floor; the lit box above it is there to cast the shadow. It
    /// turns about the upright axis alone, so its underside stays level.
    /// </summary>
    private static void Shaded(Node body)
    {
        Solid(body, "Floor", Mesh.Plane(3, 3), new Material("ShadowFloor")).LocalPosition = new(0, -0.6f, 0);
        Solid(body, "Box", Mesh.Box(new(0.6f)), Lit(Terracotta)).LocalAngles = new(0, 30, 0);
    }

    private static void Way(Node body)
    {
        var material = new Material("Spline") { MainColour = Teal };
        // The shader gets its two ends in world space, whereas the line's points below are local.
        // The ends are converted once, so the body must already stand in its place when this runs.
        var start = body.ToWorld(new(-0.9f, -0.6f, 0));
        var end = body.ToWorld(new(0.9f, 0.6f, 0));
        material.Set("_startNodePosition", new Vector4(start, 0));
        material.Set("_endNodePosition", new Vector4(end, 0));
        material.Set("_FadeIn", 1f);
        var line = new LineRenderer { InWorldSpace = false, Width = 0.12f, SharedMaterial = material };
        // Forty-one points along half a sine wave. i = 0 gives (-0.9, -0.6), i = 20 the middle (0,
        // 0) and i = 40 (0.9, 0.6), so the curve meets the two ends given to the shader. Change
        // the range here and the ends must change too.
        for (int i = 0; i <= 40; i++) line.Points.Add(new(-0.9f + i * 0.045f, MathF.Sin((i - 20) * MathF.PI / 40) * 0.6f, 0));
        body.Add(line);
    }

    /// <summary>
    /// Two shaders work as a pair: one on the opening, which is moved to z = -0.8, the other on the
    /// world, which stays at the body's centre.
    /// </summary>
    private static void Portal(Node body)
    {
        Solid(body, "Opening", Mesh.Quad(), new Material("PortalSurface")).LocalPosition = new(0, 0, -0.8f);
        Solid(body, "World", Mesh.Sphere(0.8f, 48), new Material("PortalWorld") { MainColour = Sand });
    }

    private static void Outlined(Node body)
    {
        Solid(body, "Box", Mesh.Box(new(0.8f)), Lit(Teal)).LocalAngles = new(20, 35, 0);
        // Sits on the body and not on the box, which is a child of it.
        body.Add(new Outline { Width = 9, Colour = Terracotta });
    }
}
