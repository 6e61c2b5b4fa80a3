/*
 * Renders small scenes offscreen and compares single pixels with the colour expected there. A test
 * builds its scene with Put, Plain and View, draws it by stepping the Host or by a direct render
 * call, and gets the target back through Read for AssertPixel to sample. View sets the scale that
 * the pixel numbers in its tests rest on. Pure unlit colours make a wrong pixel tell which object
 * won.
 */
using System.Numerics;
using SkiaSharp;

namespace Lumavo.Engine.Tests.Rendering;

/// <summary>Draws small scenes for real and looks at some pixels.</summary>
public sealed class PictureTests() : HostTest(new HostOptions { Mode = HostMode.Offscreen })
{
    private static readonly Colour Red = new(1, 0, 0), Green = new(0, 1, 0), Blue = new(0, 0, 1);

    private static Node Put(string name, Mesh mesh, Material material, Vector3 at)
    {
        var node = new Node(name) { Position = at };
        node.Add(new MeshRenderer { Mesh = mesh, SharedMaterial = material });
        return node;
    }

    private static Material Plain(Colour colour, int queue = 2000) => new("Unlit") { MainColour = colour, Queue = queue };

    // HalfHeight 1 on 64 pixels makes 32 pixels to a unit, so x lands on pixel 32 + 32 * x, and y
    // likewise from the bottom: 0.5 becomes 48, -0.5 becomes 16. The camera looks along positive z
    // from the origin, and without perspective distance shifts nothing sideways.
    private static (Camera, RenderTexture) View(int samples = 1)
    {
        var target = new RenderTexture(64, 64, samples);
        return (new Node("Camera").Add(new Camera { Target = target, Orthographic = true, HalfHeight = 1, Background = Blue }), target);
    }

    private static void AssertPixel(Colour expected, Texture picture, int x, int y)
    {
        var found = picture.GetPixel(x, y);
        // The worst of the four channels decides, alpha included; 0.02 is about five steps of a
        // byte.
        var apart = Vector4.Abs((Vector4)expected - found);
        Assert.True(Math.Max(Math.Max(apart.X, apart.Y), Math.Max(apart.Z, apart.W)) < 0.02f, $"({x}, {y}) is {found}, not {expected}.");
    }

    [Fact]
    public void Pixels_start_at_the_bottom_left_and_only_fronts_are_seen()
    {
        var (_, target) = View();
        Put("Upper right", Mesh.Quad(), Plain(Red), new(0.5f, 0.5f, 2));
        Put("Turned away", Mesh.Quad(), Plain(Green), new(-0.5f, 0.5f, 2)).LocalAngles = new(0, 180, 0);
        var mirrored = Put("Mirrored", Mesh.Quad(), Plain(Green), new(-0.5f, -0.5f, 2));
        // A scale of -1 reverses the winding of the triangles. The renderer has to allow for that,
        // or this quad would be culled like the one turned away above it.
        mirrored.LocalScale = new(-1, 1, 1);

        Host.Step(0.1);
        var picture = target.Read();
        AssertPixel(Red, picture, 48, 48);
        AssertPixel(Blue, picture, 16, 48);
        AssertPixel(Green, picture, 16, 16);
        AssertPixel(Blue, picture, 48, 16);
    }

    [Fact]
    public void What_is_destroyed_leaves_the_GPU_though_no_picture_is_taken()
    {
        RenderTexture lasting = new(64, 64), passing = new(64, 64);
        // This copy and the step bring whatever lasts into being before the count is taken, so the
        // later rise comes from the second target.
        Graphics.Blit(lasting, lasting);
        Host.Step(0.1);
        int before = Graphics.CountObjects();
        Graphics.Blit(lasting, passing);
        Assert.True(Graphics.CountObjects() > before);

        passing.DestroyNow();
        Host.Step(0.1);
        Assert.Equal(before, Graphics.CountObjects());
    }

    [Fact]
    public void Queues_above_2500_are_drawn_in_their_order_then_from_back_to_front()
    {
        var (_, target) = View();
        Put("Near but early", Mesh.Quad(), Plain(Red, 3000), new(-0.5f, 0, 1));
        // Queue 3001 follows 3000, so green covers the nearer red; the red quad must not keep it
        // out by depth.
        Put("Far but late", Mesh.Quad(), Plain(Green, 3001), new(-0.5f, 0, 2));
        Put("Near", Mesh.Quad(), Plain(Red, 3000), new(0.5f, 0, 1));
        // With equal queues distance decides: the far green is drawn first, the near red over it.
        Put("Far", Mesh.Quad(), Plain(Green, 3000), new(0.5f, 0, 2));

        Host.Step(0.1);
        var picture = target.Read();
        AssertPixel(Green, picture, 16, 32);
        AssertPixel(Red, picture, 48, 32);
    }

    [Fact]
    public void Something_above_the_floor_throws_its_shadow_on_it()
    {
        var (camera, target) = View(samples: 4);
        camera.Node.WorldPose = new(new(0, 5, 0), Angles.ToRotation(90, 0, 0));
        // The angles send the light along positive x and down at the same rate. The box centre at
        // (-0.5, 0.5) therefore throws its shadow around x = 0, from -0.4 to 0.4, and pixel 56
        // near x = 0.75 stays in the sun.
        new Node("Sun") { LocalAngles = new(45, 90, 0) }.Add(new SunLight { ShadowStrength = 1 });
        Ambient.Colour = Colour.Black;
        Put("Floor", Mesh.Plane(5, 5), new Material("Lit"), default);
        Put("Box", Mesh.Box(new(0.4f)), new Material("Lit"), new(-0.5f, 0.5f, 0));

        Host.Step(0.1);
        var picture = target.Read();
        Assert.True(picture.GetPixel(32, 32).R < 0.05f, "The middle lies in the box's shadow.");
        Assert.True(picture.GetPixel(56, 32).R > 0.7f, "Beside it the sun shines.");
    }

    [Fact]
    public void A_preview_shows_an_inactive_node_fitted_on_nothing()
    {
        var node = Put("Box", Mesh.Box(new(20, 20, 20)), Plain(Red), new(100, 0, 0));
        Put("Beside", Mesh.Box(new(20, 20, 20)), Plain(Green), new(125, 0, 0));
        node.Active = false;
        // What it hides, and a world behind a portal, would make it small.
        var hidden = Put("Hidden", Mesh.Box(new(20, 20, 20)), Plain(Green), new(90, 0, 0));
        hidden.SetParent(node, keepWorldPose: true);
        hidden.Active = false;
        // The red box spans 90 to 110 on x. Counting in Hidden (80 to 100) or World (-100 to 100)
        // would widen the fit, and red would no longer reach pixels 1 and 30.
        Put("World", Mesh.Box(new(200, 200, 200)), new("PortalWorld"), default).SetParent(node, keepWorldPose: true);

        var picture = Preview.Render(node, Vector3.UnitZ, 32, readable: true);
        AssertPixel(Red, picture, 1, 1);
        AssertPixel(Red, picture, 30, 30);
        var round = Preview.Render(Put("Ball", Mesh.Sphere(1), Plain(Green), default), Vector3.UnitZ, 32, readable: true);
        AssertPixel(Colour.Clear, round, 1, 1);
        AssertPixel(Green, round, 16, 16);
    }

    [Fact]
    public void Copying_keeps_the_rows_in_their_order()
    {
        var red = new Texture(2, 2);
        // The bottom row comes first: two red pixels, then two green. Stretched to ten rows, red
        // fills 0 to 4 and green 5 to 9.
        red.SetBytes([255, 0, 0, 255, 255, 0, 0, 255, 0, 255, 0, 255, 0, 255, 0, 255]);
        red.Filter = TextureFilter.Nearest;
        red.Apply();
        var target = new RenderTexture(10, 10);
        Graphics.Blit(red, target);
        var picture = target.Read();
        AssertPixel(Red, picture, 5, 1);
        AssertPixel(Green, picture, 5, 8);
    }

    [Fact]
    public void What_the_camera_filmed_nearer_hides_what_stands_behind_it()
    {
        var (camera, target) = View();
        camera.Orthographic = false;
        Put("Behind", Mesh.Quad(), Plain(Red), new(0, 0, 0.75f)).LocalScale = new(4);
        var metres = new Texture(2, 1) { Filter = TextureFilter.Nearest };
        // The red channel is read as metres: 128 of 255 is about 0.5 on the left, 255 is 1 on the
        // right. The quad at 0.75 lies between, so it is hidden on the left alone.
        metres.SetBytes([128, 0, 0, 255, 255, 0, 0, 255]);
        var film = new Texture(1, 1);
        film.SetBytes([0, 0, 255, 255]);
        var material = new Material("CameraImage") { MainTexture = film };
        material.Set("_EnvironmentDepth", metres);
        camera.BackgroundPass = material;

        Host.Step(0.1);
        AssertPixel(Red, target.Read(), 16, 32);

        material.SetKeyword("ENVIRONMENT_DEPTH");
        Host.Step(0.1);
        var picture = target.Read();
        AssertPixel(Blue, picture, 16, 32);
        AssertPixel(Red, picture, 48, 32);

        Shader.SetGlobal("ca_saturation", 0f);
        Host.Step(0.1);
        // Without saturation pure blue turns into a grey of its luminance, which is 0.0722 by the
        // Rec. 709 weights.
        AssertPixel(new(0.0722f, 0.0722f, 0.0722f), target.Read(), 16, 32);
    }

    [Fact]
    public void Many_equal_meshes_are_drawn_at_all_their_places()
    {
        var (camera, target) = View();
        // The scale is the left factor because System.Numerics uses row vectors; swapped, the
        // shifts would shrink to a fifth too. Centres from -0.75 to 0.75 fall on pixels 8, 24, 40
        // and 56, and quads 6.4 pixels wide leave (16, 16) free.
        var places = Enumerable.Range(0, 16)
            .Select(i => Matrix4x4.CreateScale(0.2f) * Matrix4x4.CreateTranslation(i % 4 * 0.5f - 0.75f, i / 4 * 0.5f - 0.75f, 1)).ToArray();
        Graphics.DrawInstanced(Mesh.Quad(), Plain(Red), places);
        camera.RenderOnce();

        var picture = target.Read();
        for (int i = 0; i < 16; i++) AssertPixel(Red, picture, 8 + i % 4 * 16, 8 + i / 4 * 16);
        AssertPixel(Blue, picture, 16, 16);
    }

    [Fact]
    public void An_unchanged_picture_is_not_drawn_again_and_a_changed_one_is()
    {
        var (camera, target) = View();
        var box = Put("Box", Mesh.Quad(), Plain(Red), new(0, 0, 1));
        Host.Step(0.1);
        target.Read();
        int drawn = target.Version;
        Host.Step(0.1);
        target.Read();
        Assert.Equal(drawn, target.Version);

        foreach (var change in new Action[]
        {
            () => box.Position = new(0.5f, 0, 1),
            () => box.Get<MeshRenderer>()!.SharedMaterial!.MainColour = Green,
            () => camera.Background = Red,
            () => box.Get<MeshRenderer>()!.Visible = false,
        })
        {
            change();
            Host.Step(0.1);
            target.Read();
            // The changes pile up, and each must cause exactly one new drawing of the picture left
            // by the one before.
            Assert.Equal(++drawn, target.Version);
        }
    }

    [Fact]
    public void A_photo_shows_what_is_there_also_after_the_phone_was_turned()
    {
        // With no Target this camera follows the screen, whose shape changes with each turn, while
        // the photo stays 64 by 64.
        var camera = new Node("Camera").Add(new Camera { Orthographic = true, HalfHeight = 1, Background = Blue });
        Put("Middle", Mesh.Quad(), Plain(Red), new(0, 0, 2));
        foreach (var held in new[] { ScreenOrientation.Portrait, ScreenOrientation.LandscapeLeft, ScreenOrientation.Portrait })
        {
            Screen.Hold(held);
            Host.Step(0.1);
            Host.Screenshot();
            var photo = new RenderTexture(64, 64);
            camera.Photograph(photo);
            var picture = photo.Read();
            AssertPixel(Red, picture, 32, 32);
            AssertPixel(Blue, picture, 2, 2);
        }
    }

    [Fact]
    public void Fine_lines_on_a_board_in_the_world_become_an_even_tone_from_afar()
    {
        var (camera, target) = View();
        camera.IsMain = true;
        var board = new Node("Board") { LocalScale = new(1 / 512f) };
        board.Add(new Canvas { Kind = CanvasKind.World });
        board.Rect.SizeDelta = new(1024);
        board.Position = new(0, 0, 2);
        using var black = new SKPaint();
        // The board is 1024 / 512 = 2 units wide and fills the view, so a pixel spans 16 board
        // units, 8 of line and 8 of gap. Their average is half blue; a single sample would hit one
        // or the other.
        board.Add(new Painting { Painter = (canvas, size) => { for (int x = 4; x < size.X; x += 16) canvas.DrawRect(x, 0, 8, size.Y, black); } });

        Host.Step(0.1);
        var picture = target.Read();
        for (int x = 20; x < 44; x++) AssertPixel(new(0, 0, 0.5f), picture, x, 32);
    }

    [Fact]
    public void A_skinned_mesh_follows_its_bones_not_its_own_node()
    {
        var (_, target) = View();
        var mesh = Mesh.Quad();
        mesh.Joints = [(0, 0, 0, 0), (1, 0, 0, 0), (1, 0, 0, 0), (0, 0, 0, 0)];
        mesh.Weights = [Vector4.UnitX, Vector4.UnitX, Vector4.UnitX, Vector4.UnitX];
        mesh.Apply();
        Node foot = new("Foot") { Position = new(0, -0.25f, 2) }, head = new("Head") { Position = new(0, 0.25f, 2) };
        // The body stands at x = 50, outside the view, so red appears only if the node's own place
        // is left out. Each bind pose undoes the resting height of its bone, which gives the
        // unbent quad.
        var skin = new Node("Body") { Position = new(50, 0, 0) }.Add(new SkinnedRenderer
        {
            Mesh = mesh, SharedMaterial = Plain(Red), Bones = [foot, head],
            BindPoses = [Matrix4x4.CreateTranslation(0, 0.25f, 0), Matrix4x4.CreateTranslation(0, -0.25f, 0)],
        });
        Host.Step(0.1);
        AssertPixel(Red, target.Read(), 32, 32);
        AssertPixel(Blue, target.Read(), 60, 46);

        // The upper edge goes along, from y = 0.5 to 0.9, and the bounds must follow the bones
        // there.
        head.Position += new Vector3(0.4f, 0.4f, 0);
        Host.Step(0.1);
        AssertPixel(Red, target.Read(), 56, 58);
        Assert.Equal(0.9f, skin.WorldBounds.Max.Y, 3);
    }
}
