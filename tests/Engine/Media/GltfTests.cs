/*
 * Imports small glTF models from memory and checks what becomes of their axes, size, materials,
 * bones, clips and texture coordinates, and how damaged or unsupported files are refused. Import
 * runs the host until the asynchronous import has ended and returns either a template or the
 * error, so tests can examine both without catching anything. Most checks then call Create on the
 * template and look at the nodes it makes; variants of the model are made by altering the text or
 * bytes of the door files.
 */
using System.Numerics;
using System.Text;
using Newtonsoft.Json.Linq;

namespace Lumavo.Engine.Tests;

public sealed class GltfTests : HostTest
{
    private static byte[] File(string name) => System.IO.File.ReadAllBytes(Path.Combine(AppContext.BaseDirectory, "Files", name));

    private static (Template? Template, Exception? Error) Import(byte[] file, CancellationToken stop = default)
    {
        // The default value, both parts null, stands for "not ended yet". An ended import sets one
        // part, which is what the loop below waits for.
        var result = default((Template?, Exception?));
        async void Load()
        {
            try { result = (await Gltf.Import(file, "Door", token: stop), null); }
            catch (Exception error) { result = (null, error); }
        }
        Load();
        Assert.True(Host.RunUntil(() => result != default));
        return result;
    }

    [Theory]
    [InlineData("door.gltf")]
    [InlineData("door.glb")]
    public void A_model_comes_in_the_engine_s_axes_one_metre_large(string file)
    {
        var model = Import(File(file)).Template!.Create();
        var leaf = model.FindNode("Leaf")!;
        var renderer = leaf.Get<MeshRenderer>()!;

        // In the file: x from 1 to 3, z at 3, and a tree from x 0 to 0.5 that is 2 high; so 3 wide and 3 deep.
        Assert.Equal((1, 1 / 3f), (model.LocalScale.X, model.Children[0].LocalScale.X));
        // The file's x is mirrored and everything is divided by 3: x from 1 to 3 becomes −1 to
        // −1/3, z 3 becomes 1, and the upper edge at 1 becomes 1/3.
        var bounds = renderer.WorldBounds;
        Assert.Equal(0, Vector3.Distance(new(-1, 0, 1), bounds.Min), 1e-5f);
        Assert.Equal(0, Vector3.Distance(new(-1 / 3f, 1 / 3f, 1), bounds.Max), 1e-5f);

        // The front looked towards +z and still does.
        leaf.Add(new MeshCollider());
        // The leaf stands at z = 1 and both rays cross it at x −0.5, y 0.1. Only the ray that
        // comes from +z meets the front; the other meets the back and must find nothing.
        Assert.NotNull(Collisions.Nearest(new Ray(new(-0.5f, 0.1f, 5), -Vector3.UnitZ)));
        Assert.Null(Collisions.Nearest(new Ray(new(-0.5f, 0.1f, -5), Vector3.UnitZ)));
        Assert.All(renderer.Mesh!.Normals, normal => Assert.Equal(Vector3.UnitZ, normal));
    }

    [Fact]
    public void Materials_pictures_and_transparency_come_along()
    {
        var material = Import(File("door.glb")).Template!.Create().FindNode("Leaf")!.Get<MeshRenderer>()!.SharedMaterial!;

        Assert.Equal(("Oak", 3000), (material.Name, material.Queue));
        Assert.Equal(0.5f, material.MainColour.R, 0.001f);
        Assert.Equal(0.5f, material.MainColour.A, 0.001f);
        Assert.Equal((0.25f, 0.75f), (material.GetFloat("_Metallic"), material.GetFloat("_Roughness")));
        Assert.Equal(new Colour(0, 0, 1), material.MainTexture!.GetPixel(0, 0));
    }

    [Fact]
    public void Bones_bend_the_skin_and_clips_move_the_bones()
    {
        var model = Import(File("door.glb")).Template!.Create();
        // Undoes the shrinking to one metre, so that the points below can be given in the file's
        // own measures.
        model.Children[0].LocalScale = Vector3.One;
        var skin = model.Find<SkinnedRenderer>()!;
        // Follows one corner of the skin by hand: the bind pose takes it into the bone's space and
        // the bone's world matrix takes it out again. Vectors are rows here, so the product is
        // read from left to right. The one bone counts in full, whatever weights the mesh holds.
        Vector3 Top()
        {
            var (point, bone) = (skin.Mesh!.Positions[2], skin.Mesh.Joints[2].B);
            return Vector3.Transform(point, skin.BindPoses[bone] * skin.Bones[bone].WorldMatrix);
        }
        Assert.Equal(0, Vector3.Distance(new(-0.5f, 2, 0), Top()), 1e-5f);

        var player = model.Find<AnimationPlayer>()!;
        Assert.Equal("Open", player.Clip!.Name);
        // A looping clip would start over, and the pose after 1.2 seconds would not be its last
        // one.
        player.Loops = false;
        Host.Run(1.2);
        Assert.Equal(0, Vector3.Distance(new(-3.5f, 2, 0), Top()), 1e-4f);
        // A quarter turn backwards, −90 degrees, reads as 270.
        Assert.Equal(270, model.FindNode("Leaf")!.LocalAngles.Y, 0.01f);
    }

    [Fact]
    public void Two_copies_have_nodes_of_their_own_and_share_the_mesh()
    {
        var template = Import(File("door.glb")).Template!;
        var (one, two) = (template.Create(), template.Create());
        Assert.NotSame(one.FindNode("Leaf"), two.FindNode("Leaf"));
        Assert.Same(one.Find<MeshRenderer>()!.Mesh, two.Find<MeshRenderer>()!.Mesh);
    }

    [Fact]
    public void Pictures_lie_where_the_material_moves_them()
    {
        // The replacements hang on the exact spelling and line breaks of door.gltf. If the text is
        // not found, Replace changes nothing and the coordinates below come out unmoved.
        var moved = Encoding.UTF8.GetString(File("door.gltf"))
            .Replace("\"index\": 0\n", "\"index\": 0,\"extensions\":{\"KHR_texture_transform\":{\"offset\":[0.5,0],\"scale\":[2,1]}}\n")
            .Replace("\"asset\"", "\"extensionsUsed\":[\"KHR_texture_transform\"],\"asset\"");
        var mesh = Import(Encoding.UTF8.GetBytes(moved)).Template!.Create().FindNode("Leaf")!.Get<MeshRenderer>()!.Mesh!;
        // The scale comes before the offset: u 0 becomes 0.5, and u 1 becomes 2 × 1 + 0.5 = 2.5.
        // The result is found in the mesh's own coordinates.
        Assert.Equal([new Vector2(0.5f, 0), new Vector2(2.5f, 0), new Vector2(2.5f, 1), new Vector2(0.5f, 1)], mesh.Uvs);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(3)]
    public void Loose_edges_and_points_are_passed_over_and_a_model_of_nothing_else_is_refused_with_that_reason(int mode)
    {
        var file = JObject.Parse(Encoding.UTF8.GetString(File("door.gltf")));
        // With changes the one shared document, so the order counts: after With(0) only the first
        // mesh is loose, after With(1) both are and nothing solid is left.
        var model = Import(With(0)).Template!.Create();
        Assert.Null(model.FindNode("Leaf")!.Get<MeshRenderer>());
        // Without the leaf only the tree, 2 high, sets the size, hence a scale of 1/2 in place of
        // 1/3.
        Assert.Equal(0.5f, model.Children[0].LocalScale.X);
        Assert.NotNull(model.Find<SkinnedRenderer>());
        Assert.Contains("only lines or points", Import(With(1)).Error!.Message);

        byte[] With(int mesh)
        {
            file["meshes"]![mesh]!["primitives"]![0]!["mode"] = mode;
            return Encoding.UTF8.GetBytes(file.ToString());
        }
    }

    [Fact]
    public void Packed_models_are_refused_by_name()
    {
        var text = Encoding.UTF8.GetString(File("door.gltf")).Replace("\"asset\"", "\"extensionsRequired\":[\"KHR_draco_mesh_compression\"],\"asset\"");
        Assert.Contains("Draco", Import(Encoding.UTF8.GetBytes(text)).Error!.Message);
    }

    [Fact]
    public void Damaged_models_fail_and_nothing_else_does()
    {
        // The fixed seed makes each round's damage the same in every run, so the round number in a
        // failure message is enough to find it again.
        var random = new Random(5);
        for (var round = 0; round < 200; round++)
        {
            var file = File("door.glb");
            if (round % 4 == 0) file = file[..random.Next(file.Length)];
            // The length is checked because the cut above may leave no bytes at all, and writing
            // into an empty array would throw in the test itself. Rounds such as 7 or 14, neither
            // cut nor altered, import the whole file.
            for (var i = 0; i < round % 7 && file.Length > 0; i++) file[random.Next(file.Length)] = (byte)random.Next(256);
            var (template, error) = Import(file);
            // Damage may go unnoticed or give InvalidDataException; an error of another type fails
            // the test.
            Assert.True(template != null || error is InvalidDataException, $"{round}: {error}");
            template?.Create().DestroyNow();
        }
    }

    [Fact]
    public void Endlessly_nested_nodes_are_refused()
    {
        // Node 0 holds node 1, node 1 holds node 2 and so on to the empty node 10,000, one chain
        // of 10,001 nodes.
        var nodes = string.Join(",", Enumerable.Range(1, 10_000).Select(i => $"{{\"children\":[{i}]}}"));
        var text = $"{{\"asset\":{{\"version\":\"2.0\"}},\"scenes\":[{{\"nodes\":[0]}}],\"nodes\":[{nodes},{{}}]}}";
        Assert.IsType<InvalidDataException>(Import(Encoding.UTF8.GetBytes(text)).Error);
    }

    [Fact]
    public void An_import_can_be_given_up()
    {
        using var stop = new CancellationTokenSource();
        stop.Cancel();
        // Types derived from OperationCanceledException, such as TaskCanceledException, count as
        // well.
        Assert.IsAssignableFrom<OperationCanceledException>(Import(File("door.glb"), stop.Token).Error);
    }
}
