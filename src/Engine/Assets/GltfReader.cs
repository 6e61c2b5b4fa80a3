/*
 * Turns the bytes of a glTF or GLB file into one GltfModel. The static Read first checks the bare
 * JSON and refuses packed or too deeply nested files, then lets SharpGLTF parse the bytes, and a
 * reader made for this one file fills the model. Surfaces, nodes, meshes and clips are read in
 * that order; meshes, bones and animation paths are found through the node numbers that AddNodes
 * hands out, so nodes must come before them. Positions, rotations and matrices pass through the
 * Turn methods on their way in, which keeps them in the same axes when they are multiplied.
 */
using System.Numerics;
using System.Text;
using Newtonsoft.Json.Linq;
using SharpGLTF.Schema2;
using SharpGLTF.Validation;
using Source = SharpGLTF.Schema2;

namespace Lumavo.Engine;

/// <summary>Reads glTF and GLB files and turns them into left-handed axes by negating x. Runs on a worker.</summary>
internal sealed class GltfReader
{
    /// <summary>
    /// Counts for the whole model, not for one mesh; MakeMesh adds up and compares before it copies
    /// any points.
    /// </summary>
    private const int MostVertices = 10_000_000;
    private const int DeepestNode = 256;
    private const uint BinaryMark = 0x46546C67;

    private readonly GltfModel model;
    private readonly Action<float> progress;
    private readonly CancellationToken stop;
    /// <summary>
    /// Place of each node in the model's list. A node that is missing here lies outside the chosen
    /// scene, which is how meshes, skins and animations for it are recognised and passed over.
    /// </summary>
    private readonly Dictionary<Source.Node, int> numbers = [];
    /// <summary>
    /// The skin is part of the key because AddSkin moves the points to suit it, so one mesh under
    /// two skins gives two different results.
    /// </summary>
    private readonly Dictionary<(Source.Mesh, Skin?), (Mesh, Matrix4x4[])> meshes = [];
    private readonly Dictionary<Source.Image, int> images = [];
    private int vertices;

    private GltfReader(string name, Action<float> progress, CancellationToken stop)
    {
        model = new GltfModel { Name = name };
        this.progress = progress;
        this.stop = stop;
    }

    /// <summary>Throws <see cref="InvalidDataException"/> with a reason when the file is not sound.</summary>
    public static GltfModel Read(byte[] file, string name, Action<float> progress, CancellationToken stop)
    {
        try
        {
            // These checks work on the JSON alone and must stay ahead of Parse, so that a packed
            // file gets a reason people can act on.
            var description = Description(file);
            RefusePackings(description);
            RefuseDepths(description);
            var reader = new GltfReader(name, progress, stop);
            reader.Read(Parse(file));
            return reader.model;
        }
        catch (Exception error) when (error is not (InvalidDataException or OperationCanceledException))
        {
            // Library and JSON errors become InvalidDataException, so callers need to catch only
            // that; a cancelled read passes the filter and still looks cancelled.
            throw new InvalidDataException("The model is damaged: " + error.Message, error);
        }
    }

    private static ModelRoot Parse(byte[] file)
    {
        var settings = new ReadSettings { Validation = ValidationMode.Strict };
        if (IsBinary(file)) return ModelRoot.ParseGLB(file, settings);
        // A text file may name buffers or pictures lying beside it. The library asks for them
        // through this callback, and only the bytes in hand can be read, so asking ends the import
        // with the name of the file it wanted.
        return ReadContext
            .Create(path => throw new InvalidDataException($"The model needs the file \"{path}\" beside it; only whole ones can be read."))
            .ReadTextSchema2(new MemoryStream(file, writable: false));
    }

    /// <summary>
    /// Twenty bytes are the GLB header of 12 and the first chunk's length and type of 8. The length
    /// test comes first, so the later reads at 0 and 12 stay inside the array.
    /// </summary>
    private static bool IsBinary(byte[] file) => file.Length >= 20 && BitConverter.ToUInt32(file) == BinaryMark;

    private static JObject Description(byte[] file)
    {
        if (!IsBinary(file)) return JObject.Parse(Encoding.UTF8.GetString(file));
        var length = BitConverter.ToUInt32(file, 12);
        // IsBinary has made sure that the right side isn't negative. Passing this test also means
        // that the length fits an int, which the cast below relies on.
        if (length > file.Length - 20) throw new InvalidDataException("The model was cut off.");
        return JObject.Parse(Encoding.UTF8.GetString(file, 20, (int)length));
    }

    private static void RefusePackings(JObject description)
    {
        // Only required extensions count: a file that merely uses one of these and offers plain
        // data as well goes on to the parser. When several are required, the first one is named.
        var packings = description["extensionsRequired"]?.Values<string>().Where(name => name is
            "KHR_draco_mesh_compression" or "EXT_meshopt_compression" or "KHR_texture_basisu").ToArray() ?? [];
        if (packings.Length == 0) return;
        var packing = packings[0] switch
        {
            "KHR_draco_mesh_compression" => "Draco compression",
            "EXT_meshopt_compression" => "meshopt compression",
            _ => "Basis Universal pictures",
        };
        throw new InvalidDataException($"The model uses {packing}, which can't be read; export it without.");
    }

    /// <summary>Looks before the library does, which follows nodes however deep they go.</summary>
    private static void RefuseDepths(JObject description)
    {
        var nodes = description["nodes"] as JArray ?? [];
        // Turns the child lists round into one parent per node, with -1 at the top. Child numbers
        // outside the list are skipped here, as this method judges nothing but depth.
        var parents = Enumerable.Repeat(-1, nodes.Count).ToArray();
        for (var i = 0; i < nodes.Count; i++)
            foreach (var child in nodes[i]["children"]?.Values<int>() ?? [])
                if (child >= 0 && child < parents.Length) parents[child] = i;

        for (var i = 0; i < parents.Length; i++)
        {
            // Climbs from each node to its top without recursion. A chain of 256 nodes passes and
            // one of 257 throws; nodes that form a ring never reach -1, so they run over the limit
            // and are refused too.
            var depth = 0;
            for (var node = i; node >= 0; node = parents[node])
                if (++depth > DeepestNode) throw new InvalidDataException("The model's nodes are nested too deeply.");
        }
    }

    private void Read(ModelRoot file)
    {
        // Surfaces are added in the file's own order, so a material's LogicalIndex is also its
        // number in the model's list; AddMesh depends on that.
        foreach (var material in file.LogicalMaterials) model.Surfaces.Add(ReadSurface(material));
        var scene = file.DefaultScene ?? file.LogicalScenes.FirstOrDefault() ?? throw new InvalidDataException("The model has no scene.");
        AddNodes(scene.VisualChildren, -1);
        AddMeshes(file);
        foreach (var animation in file.LogicalAnimations) model.Clips.Add(ReadClip(animation));
    }

    private void AddNodes(IEnumerable<Source.Node> siblings, int parent)
    {
        var taken = new HashSet<string>();
        foreach (var node in siblings)
        {
            var name = string.IsNullOrEmpty(node.Name) ? $"Node {node.LogicalIndex}" : node.Name.Replace('/', '_');
            // Animations find nodes by name, so a name already used by a sibling gets the node's
            // index: a second "Arm" with index 7 becomes "Arm 7". The slash is replaced above
            // because PathOf uses it between names.
            if (!taken.Add(name)) taken.Add(name += $" {node.LogicalIndex}");
            var pose = node.LocalTransform.GetDecomposed();
            // The number is taken just before the node is added and before its children are
            // visited, which puts parents ahead of children. Scale isn't turned below, since
            // mirroring x leaves a scale along the axes as it is.
            numbers[node] = model.Nodes.Count;
            model.Nodes.Add(new GltfNode(name, parent, Turn(pose.Translation), Turn(pose.Rotation), pose.Scale));
            AddNodes(node.VisualChildren, numbers[node]);
        }
    }

    private void AddMeshes(ModelRoot file)
    {
        var carriers = file.LogicalNodes.Where(node => node.Mesh != null && numbers.ContainsKey(node)).ToArray();
        for (var i = 0; i < carriers.Length; i++)
        {
            stop.ThrowIfCancellationRequested();
            progress((float)i / carriers.Length);
            AddMesh(carriers[i]);
        }
        // Bounds are still null only if AddMesh turned away every carrier. A model without any
        // mesh, perhaps just animations, has no carriers and is accepted.
        if (carriers.Length > 0 && model.Bounds == null) throw new InvalidDataException("The model has only lines or points, and no surface to show.");
    }

    /// <summary>Loose edges and outlines may have meshes of their own, which aren't shown.</summary>
    private void AddMesh(Source.Node carrier)
    {
        if (!Triangles(carrier.Mesh).Any()) return;
        // A skin is used only if all its joints are in the chosen scene; otherwise the mesh is
        // treated as a rigid one on its own node.
        var skin = carrier.Skin?.JointsCount > 0 && carrier.Skin.Joints.All(numbers.ContainsKey) ? carrier.Skin : null;
        if (!meshes.TryGetValue((carrier.Mesh, skin), out var made)) meshes[(carrier.Mesh, skin)] = made = MakeMesh(carrier.Mesh, skin);
        var (mesh, bindPoses) = made;
        // Uses the same filter as MakeMesh, so surface i belongs to part i of the mesh. -1 stands
        // for a part without a material.
        var surfaces = Triangles(carrier.Mesh).Select(part => part.Material?.LogicalIndex ?? -1).ToArray();
        if (skin == null)
        {
            var number = numbers[carrier];
            model.Nodes[number] = model.Nodes[number] with { Mesh = mesh, Surfaces = surfaces };
            // The world matrix brings the mesh's bounds into the space of the model's root, where
            // those of all nodes can be joined.
            Include(mesh.Bounds.Transform(Turn(carrier.WorldMatrix)));
            return;
        }
        var bones = skin.Joints.Select(joint => numbers[joint]).ToArray();
        var name = $"{model.Nodes[numbers[carrier]].Name} (skin)";
        // The skinned mesh gets a node of its own at the root, without any pose, because its bones
        // alone place it and the carrier's pose must not be added. Appending it leaves the numbers
        // given out earlier valid.
        model.Nodes.Add(new GltfNode(name, -1, Vector3.Zero, Quaternion.Identity, Vector3.One)
        {
            Mesh = mesh, Surfaces = surfaces, Bones = bones, BindPoses = bindPoses,
        });
        // No matrix is needed here: AddSkin has already moved the points to their place at rest.
        Include(mesh.Bounds);
    }

    private void Include(Bounds bounds) => model.Bounds = model.Bounds?.Union(bounds) ?? bounds;

    private static IEnumerable<MeshPrimitive> Triangles(Source.Mesh mesh) => mesh.Primitives.Where(part =>
        part.DrawPrimitiveType is PrimitiveType.TRIANGLES or PrimitiveType.TRIANGLE_STRIP or PrimitiveType.TRIANGLE_FAN && part.GetVertexAccessor("POSITION") != null);

    /// <summary>
    /// A skinned mesh is moved to where its first bone puts it at rest, so that its bounds are right there. Its bind
    /// poses undo the move.
    /// </summary>
    private (Mesh, Matrix4x4[]) MakeMesh(Source.Mesh source, Skin? skin)
    {
        var parts = Triangles(source).ToArray();
        var mesh = new Mesh { Name = source.Name ?? "" };
        vertices += parts.Sum(part => part.GetVertexAccessor("POSITION").Count);
        if (vertices > MostVertices) throw new InvalidDataException($"The model has more than {MostVertices:N0} points.");

        // Can't be null, because AddMesh has made sure that there is a part and Triangles lets
        // through only parts with positions.
        mesh.Positions = Gather(parts, "POSITION", accessor => accessor.AsVector3Array().Select(Turn), Vector3.Zero)!;
        mesh.Normals = Gather(parts, "NORMAL", accessor => accessor.AsVector3Array().Select(Turn), Vector3.UnitY) ?? [];
        mesh.Uvs = [.. parts.SelectMany(ReadUvs)];
        mesh.Colours = Gather(parts, "COLOR_0", accessor => accessor.AsColorArray().Select(colour => (Colour)colour), Colour.White) ?? [];
        mesh.Parts = MakeParts(parts);
        // Has to come after positions and normals are gathered, since it moves both, and before
        // MakeNormals, so that made normals follow the moved points.
        var bindPoses = skin == null ? [] : AddSkin(mesh, parts, skin);
        if (mesh.Normals.Length == 0) mesh.MakeNormals();
        mesh.Apply();
        return (mesh, bindPoses);
    }

    /// <summary>Places in the pictures, moved as the material says; the file counts from the top.</summary>
    private static IEnumerable<Vector2> ReadUvs(MeshPrimitive part)
    {
        if (part.GetVertexAccessor("TEXCOORD_0") is not { } accessor) return Enumerable.Repeat(Vector2.Zero, part.GetVertexAccessor("POSITION").Count);
        var transform = part.Material?.FindChannel("BaseColor")?.TextureTransform;
        var (scale, turn, offset) = transform == null ? (Vector2.One, 0, Vector2.Zero) : (transform.Scale, transform.Rotation, transform.Offset);
        // Scales, turns, then shifts, in the file's own coordinates; only afterwards is y flipped.
        // With scale 2 and offset (0.1, 0), (0.25, 0.1) becomes (0.6, 0.2) and then (0.6, 0.8).
        // The base colour's transform is the one used, whatever the other pictures say.
        var placing = Matrix3x2.CreateScale(scale) * Matrix3x2.CreateRotation(-turn) * Matrix3x2.CreateTranslation(offset);
        return accessor.AsVector2Array().Select(uv => Vector2.Transform(uv, placing)).Select(uv => new Vector2(uv.X, 1 - uv.Y));
    }

    private static Matrix4x4[] AddSkin(Mesh mesh, MeshPrimitive[] parts, Skin skin)
    {
        // A part without joints or weights gets joint 0 with full weight, so its points follow the
        // first bone rigidly instead of staying behind.
        mesh.Joints = Gather(parts, "JOINTS_0", accessor => accessor.AsVector4Array().Select(j => ((int)j.X, (int)j.Y, (int)j.Z, (int)j.W)), (0, 0, 0, 0))
            ?? new (int, int, int, int)[mesh.Positions.Length];
        mesh.Weights = Gather(parts, "WEIGHTS_0", accessor => accessor.AsVector4Array(), Vector4.UnitX) ?? [.. Enumerable.Repeat(Vector4.UnitX, mesh.Positions.Length)];
        if (mesh.Joints.Any(j => Math.Max(Math.Max(j.Item1, j.Item2), Math.Max(j.Item3, j.Item4)) >= skin.JointsCount))
            throw new InvalidDataException("The model names bones that it doesn't have.");

        var bindPoses = Enumerable.Range(0, skin.JointsCount).Select(i => Turn(skin.GetJoint(i).InverseBindMatrix)).ToArray();
        // Vectors stand on the left in System.Numerics, so this applies the bind pose first and
        // the bone's world pose second.
        var atRest = bindPoses[0] * Turn(skin.GetJoint(0).Joint.WorldMatrix);
        // Without an inverse the move couldn't be undone, so points and bind poses both stay as
        // they were and still match.
        if (!Matrix4x4.Invert(atRest, out var back)) return bindPoses;
        for (var i = 0; i < mesh.Positions.Length; i++) mesh.Positions[i] = Vector3.Transform(mesh.Positions[i], atRest);
        for (var i = 0; i < mesh.Normals.Length; i++) mesh.Normals[i] = Vector3.Normalize(Vector3.TransformNormal(mesh.Normals[i], atRest));
        // A moved point times back times pose equals the old point times pose, so bending gives
        // the same result as before. If atRest scales by 0.01, a point at 180 is stored at 1.8,
        // and back multiplies it by 100 again.
        return [.. bindPoses.Select(pose => back * pose)];
    }

    /// <summary>One attribute of all parts in a row; null when no part has it.</summary>
    private static T[]? Gather<T>(MeshPrimitive[] parts, string attribute, Func<Accessor, IEnumerable<T>> read, T missing) =>
        parts.All(part => part.GetVertexAccessor(attribute) == null) ? null : [.. parts.SelectMany(part =>
            part.GetVertexAccessor(attribute) is { } accessor ? read(accessor) : Enumerable.Repeat(missing, part.GetVertexAccessor("POSITION").Count))];

    /// <summary>Negating x turns triangles inside out, so two of their corners change places.</summary>
    private static List<int[]> MakeParts(MeshPrimitive[] parts)
    {
        var made = new List<int[]>();
        var first = 0;
        foreach (var part in parts)
        {
            var count = part.GetVertexAccessor("POSITION").Count;
            // Each part counts its points from 0, but the joined arrays don't, hence the shift.
            // After a first part of 100 points, triangle (0, 1, 2) becomes 100, 102, 101. Strips
            // and fans arrive here as single triangles.
            var indices = part.GetTriangleIndices().SelectMany(t => new[] { first + t.A, first + t.C, first + t.B }).ToArray();
            if (indices.Any(index => index < first || index >= first + count)) throw new InvalidDataException("The model's triangles name points that it doesn't have.");
            made.Add(indices);
            first += count;
        }
        return made;
    }

    private GltfSurface ReadSurface(Source.Material material)
    {
        var surface = new GltfSurface(material.Name ?? "")
        {
            IsUnlit = material.Unlit,
            IsDoubleSided = material.DoubleSided,
            Blend = material.Alpha switch { AlphaMode.MASK => SurfaceBlend.Cutout, AlphaMode.BLEND => SurfaceBlend.Transparent, _ => SurfaceBlend.Opaque },
            Cutoff = material.AlphaCutoff,
        };
        // Channels that the file leaves out keep the defaults of GltfSurface, and unknown ones
        // change nothing.
        foreach (var channel in material.Channels)
        {
            var image = ImageOf(channel);
            surface = channel.Key switch
            {
                "BaseColor" or "Diffuse" => surface with { Colour = ToDisplay(channel.Color), ColourImage = image },
                "MetallicRoughness" => surface with
                {
                    Metallic = Factor(channel, "MetallicFactor"), Roughness = Factor(channel, "RoughnessFactor"), MetalRoughImage = image,
                },
                "Normal" => surface with { NormalScale = Factor(channel, "NormalScale"), NormalImage = image },
                "Occlusion" => surface with { OcclusionStrength = Factor(channel, "OcclusionStrength"), OcclusionImage = image },
                "Emissive" => surface with { Glow = ToDisplay(channel.Color), GlowImage = image },
                _ => surface,
            };
        }
        return surface;
    }

    private int ImageOf(MaterialChannel channel)
    {
        if (channel.Texture?.PrimaryImage is not { } image || image.Content.IsEmpty) return -1;
        // A picture used by several channels or materials is stored once, and they share its
        // number.
        if (images.TryGetValue(image, out var number)) return number;
        model.Images.Add(image.Content.Content.ToArray());
        return images[image] = model.Images.Count - 1;
    }

    /// <summary>
    /// A parameter that is absent or isn't a float counts as 1, which leaves the picture's values
    /// unscaled.
    /// </summary>
    private static float Factor(MaterialChannel channel, string name) =>
        channel.Parameters.FirstOrDefault(parameter => parameter.Name == name)?.Value is float value ? value : 1;

    /// <summary>The file's colours are linear, the engine's are not.</summary>
    private static Colour ToDisplay(Vector4 colour)
    {
        // The sRGB curve: straight near black, a power above. Linear 0.5 becomes about 0.735.
        // Alpha is no colour and passes unchanged.
        static float Part(float value) => value <= 0.0031308f ? value * 12.92f : 1.055f * MathF.Pow(value, 1 / 2.4f) - 0.055f;
        return new Colour(Part(colour.X), Part(colour.Y), Part(colour.Z), colour.W);
    }

    private AnimationClip ReadClip(Source.Animation animation)
    {
        var clip = new AnimationClip { Name = animation.Name ?? $"Animation {animation.LogicalIndex}", Length = animation.Duration };
        foreach (var channel in animation.Channels)
        {
            // Channels for nodes outside the scene are skipped, and those for anything but
            // position, rotation and scale, such as morph weights, give no track below.
            if (channel.TargetNode == null || !numbers.TryGetValue(channel.TargetNode, out var node)) continue;
            var track = channel.TargetNodePath switch
            {
                PropertyPath.translation => MakeTrack(channel.GetTranslationSampler(), TrackKind.Position, value => new Vector4(Turn(value), 0)),
                PropertyPath.rotation => MakeTrack(channel.GetRotationSampler(), TrackKind.Rotation, value => Turn(value).AsVector4()),
                PropertyPath.scale => MakeTrack(channel.GetScaleSampler(), TrackKind.Scale, value => new Vector4(value, 0)),
                _ => null,
            };
            if (track != null) clip.Tracks.Add(track with { Path = PathOf(node) });
        }
        return clip;
    }

    /// <summary>Curved tracks are read 30 times a second and played straight between.</summary>
    private static AnimationTrack? MakeTrack<T>(IAnimationSampler<T>? sampler, TrackKind kind, Func<T, Vector4> turn)
    {
        if (sampler == null) return null;
        if (sampler.InterpolationMode != AnimationInterpolationMode.CUBICSPLINE)
        {
            var keys = sampler.GetLinearKeys().ToArray();
            return new AnimationTrack("", kind, [.. keys.Select(key => key.Key)], [.. keys.Select(key => turn(key.Value))])
            {
                Stepped = sampler.InterpolationMode == AnimationInterpolationMode.STEP,
            };
        }
        var times = sampler.GetCubicKeys().Select(key => key.Key).ToArray();
        var curve = sampler.CreateCurveSampler();
        // Two seconds give 60 steps and so 61 keys, both ends included. A single key has no
        // duration; the lower limit of 1 then avoids dividing by zero. Beyond 100,000 steps, about
        // 55 minutes, the keys lie further apart.
        var steps = (int)Math.Clamp((times[^1] - times[0]) * 30, 1, 100_000);
        var even = Enumerable.Range(0, steps + 1).Select(i => times[0] + (times[^1] - times[0]) * i / steps).ToArray();
        return new AnimationTrack("", kind, even, [.. even.Select(time => turn(curve.GetPoint(time)))]);
    }

    /// <summary>
    /// Climbs to the top and puts each parent's name in front, as in "Hips/Spine/Head". The path
    /// starts below the node that holds the model, where GltfTemplate puts the player.
    /// </summary>
    private string PathOf(int node)
    {
        var path = model.Nodes[node].Name;
        while ((node = model.Nodes[node].Parent) >= 0) path = model.Nodes[node].Name + "/" + path;
        return path;
    }

    private static Vector3 Turn(Vector3 value) => new(-value.X, value.Y, value.Z);

    /// <summary>
    /// Mirroring x reverses turns about y and z but not about x: 90 degrees about y becomes -90.
    /// </summary>
    private static Quaternion Turn(Quaternion value) => new(value.X, -value.Y, -value.Z, value.W);

    /// <summary>
    /// The mirror is its own inverse, so turning two matrices and multiplying them equals turning
    /// their product.
    /// </summary>
    private static Matrix4x4 Turn(Matrix4x4 value)
    {
        var mirror = Matrix4x4.CreateScale(-1, 1, 1);
        return mirror * value * mirror;
    }
}
