/*
 * Films a small table scene into textures and shows them on two cards. Build asks a Stage for one
 * large film, which can be circled by dragging, and for four small ones whose cameras each get a
 * colour profile from Moods. Each film is handed Lay, which furnishes the table it is given, so
 * the scene must not depend on anything shared between tables. The ship arrives later than the
 * rest, as its file is loaded while the page is already up.
 */
using System.Numerics;
using Lumavo.Engine;

namespace Lumavo.Gallery.Pages;

/// <summary>A lit scene with a model, pictures, a way, texts and shadows; and what a camera's colours do to it.</summary>
public static class ScenePage
{
    private const int Height = 900;

    private static readonly Colour Terracotta = Colour.Hex("#C8431F"), Teal = Colour.Hex("#0E6F73");

    /// <summary>
    /// The names serve as captions and as names of the films. A null profile leaves the camera
    /// without effects, for comparison.
    /// </summary>
    private static readonly (string Name, PostProfile? Profile)[] Moods =
    [
        ("As it is", null),
        ("Evening", new() { Filter = Colour.Hex("#FFC58F"), Contrast = 12, Exposure = 0.1f }),
        ("Old photograph", new() { Saturation = -90, Contrast = 18, Filter = Colour.Hex("#FBEBD2") }),
        ("Moonlight", new() { Bloom = 0.5f, BloomThreshold = 0.6f, Exposure = -0.9f, Filter = Colour.Hex("#B9CDF0") }),
    ];

    public static void Build(Node page, Look look)
    {
        // A wide screen gets a wide scene, an upright one a narrow scene; the height stays 900.
        int width = Screen.Width > Screen.Height ? 2860 : 850;
        var stage = new Stage(page, look);
        var film = stage.FilmTable("Table", width, Height, Lay, out var camera);
        var field = page.Card(look, "Drag to walk round the table").Row("Row").Field("Scene", width, Height);
        field.Add(new RawImage { Texture = film, Radii = new(42) });
        field.Add(new Orbit(camera));

        var row = page.Card(look, "A camera's colours").Shelf(48);
        foreach (var (name, profile) in Moods)
        {
            var picture = stage.FilmTable(name, 480, 300, Lay, out var eye);
            // Set after the film is made, because the camera comes out of FilmTable.
            eye.Get<Camera>()!.Effects = profile;
            row.Sample(look, name, 480, 300).Add(new RawImage { Texture = picture, Radii = new(42) });
        }
    }

    private static void Lay(Node table)
    {
        Put(table, Mesh.Plane(30, 16), new Material("Lit") { MainColour = Colour.Hex("#E9DCC6") }, default);
        // Heights are chosen so that things stand on the ground at 0: this slab is 0.12 thick with
        // its middle at 0.06, so its top is at 0.12, where the ship is put. The cube of 0.3 sits
        // at 0.15 for the same reason.
        Put(table, Mesh.Box(new(1.5f, 0.12f, 0.8f)), new Material("Lit") { MainColour = Colour.Hex("#DDB892") }, new(-0.1f, 0.06f, 0));
        AddShip(table.Child("Ship").With(new(-0.1f, 0.12f, 0), 25));

        var glossy = new Material("Lit") { MainColour = Teal };
        glossy.Set("_Roughness", 0.3f);
        Put(table, Mesh.Sphere(0.22f, 40), glossy, new(1.05f, 0.22f, -0.35f));
        Put(table, Mesh.Box(new(0.3f)), new Material("Lit") { MainColour = Terracotta }, new(-1.25f, 0.15f, -0.3f)).LocalAngles = new(0, 30, 0);

        var picture = table.Child("Picture").With(new(1.1f, 0.4f, 0.6f), 15);
        picture.Add(new SpriteRenderer { Sprite = new Sprite(Patterns.Landscape()), DrawnSize = new(0.8f, 0.8f) });
        table.Child("Title").With(new(-0.1f, 1.25f, 0.2f), 0).Add(new WorldText { Text = "The Good Intent", Size = 0.17f, Colour = Colour.Hex("#16232E") });
        AddWay(table);
    }

    /// <summary>The model comes a moment later; its place is kept.</summary>
    private static async void AddShip(Node place)
    {
        // Nobody can await an async void method, so an error has to be caught and logged here;
        // otherwise a missing or broken model could bring down the program.
        try
        {
            var file = await File.ReadAllBytesAsync(Path.Combine(AppContext.BaseDirectory, "ship.glb"));
            var ship = (await Gltf.Import(file)).Create();
            // The table may be gone by the time the file is read. The new ship has no parent yet,
            // so it would be left behind if it were not destroyed here.
            if (!place.Exists())
            {
                ship.Destroy();
                return;
            }
            // The ship drops its own pose and takes that of its place, turned by 25. The scale is
            // multiplied, which keeps whatever scale the model came with.
            ship.SetParent(place, keepWorldPose: false);
            ship.LocalScale *= 1.3f;
            // The parts come with a layer of their own; they take over that of the place so that
            // they are drawn with the rest of the table.
            foreach (var part in ship.Below()) part.Layer = place.Layer;
        }
        catch (Exception error)
        {
            Log.Exception(error);
        }
    }

    private static void AddWay(Node table)
    {
        Vector3 start = new(-1.3f, 0.02f, -0.9f), end = new(1.5f, 0.02f, -0.8f);
        var material = new Material("Spline") { MainColour = Teal };
        // The material wants the ends in world space, while the line's points stay local to the
        // table. The table must therefore stand where it will stay before this runs.
        material.Set("_startNodePosition", new Vector4(table.ToWorld(start), 0));
        material.Set("_endNodePosition", new Vector4(table.ToWorld(end), 0));
        material.Set("_FadeIn", 1f);
        material.Set("_StripeLength", 0.16f);
        var line = new LineRenderer { InWorldSpace = false, Width = 0.05f, SharedMaterial = material };
        // 31 points from start to end, pushed sideways by a sine. The offset is 0 at the start,
        // about 0.15 at i = 5 and about 0.06 at i = 30, so the line ends slightly beside the end
        // point.
        for (int i = 0; i <= 30; i++) line.Points.Add(Vector3.Lerp(start, end, i / 30f) + new Vector3(0, 0, 0.15f * MathF.Sin(i * 0.3f)));
        table.Child("Way").Add(line);
    }

    private static Node Put(Node under, Mesh mesh, Material material, Vector3 place)
    {
        var node = under.Child(mesh.Name);
        node.LocalPosition = place;
        node.Add(new MeshRenderer { Mesh = mesh, SharedMaterial = material });
        return node;
    }

    private static Node With(this Node node, Vector3 place, float turned)
    {
        node.LocalPosition = place;
        node.LocalAngles = new(0, turned, 0);
        return node;
    }
}
