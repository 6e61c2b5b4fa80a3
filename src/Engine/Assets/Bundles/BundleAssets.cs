/*
 * Turns the decoded contents of a BundleFiles into engine objects, and answers by id and type what
 * the bundle's content refers to. The constructor builds textures, models, materials and
 * controllers in that order, because materials look up textures and controllers look up the
 * animations of models. Sprites, plain meshes, video clips and records are made only when Find is
 * asked for them. Find is also handed to ContentValues.Read as the resolver, so that values can
 * refer to other ids. Mistakes in materials and states go to Faults, and something usable stands
 * in for them. Destroy ends the textures, materials, models, sounds and plain shapes.
 */
using System.Numerics;
using Lumavo.Engine.Rendering;
using Newtonsoft.Json.Linq;

namespace Lumavo.Engine;

/// <summary>What the nodes of a bundle share: pictures, sounds, materials, models, animation controllers, records.</summary>
internal sealed class BundleAssets
{
    /// <summary>Plain shapes of 1 m that need no model.</summary>
    public static readonly Dictionary<string, Func<Mesh>> PlainShapes = new()
    {
        ["quad"] = Mesh.Quad,
        ["plane"] = () => Mesh.Plane(1, 1),
        ["box"] = () => Mesh.Box(Vector3.One),
        ["ball"] = () => Mesh.Sphere(0.5f, 32),
    };

    private readonly BundleFiles files;
    /// <summary>
    /// The same texture can stand here under several ids.
    /// </summary>
    private readonly Dictionary<string, Texture> textures = [];
    private readonly Dictionary<string, Material> materials = [];
    private readonly Dictionary<string, AnimationController> controllers = [];
    /// <summary>
    /// Only plain shapes that were asked for; meshes of models stay with their models.
    /// </summary>
    private readonly Dictionary<string, Mesh> shapes = [];

    public BundleAssets(BundleFiles files)
    {
        this.files = files;
        // The key is the pixel array itself, not its content. When "wood" and "floor" name the
        // same file with the same kind, BundleFiles gives both the same image, so both get one
        // texture, named after whichever id comes first.
        var shared = new Dictionary<object, Texture>(ReferenceEqualityComparer.Instance);
        foreach (var (id, asset) in files.Assets)
            if (asset is DecodedImage image)
                textures[id] = shared.GetValueOrDefault(image.Pixels) ?? (shared[image.Pixels] = new Texture(image, mipmaps: true) { Name = id });
        // The textures keep the order of Pictures, which has one entry for each image of the
        // model.
        foreach (var (name, model) in files.Models)
            Models[name] = new GltfTemplate(model.Model, [.. model.Pictures.Select(picture => new Texture(picture, mipmaps: true))]);
        foreach (var (id, material) in files.Description.Materials) materials[id] = MakeMaterial(id, material);
        foreach (var (id, controller) in files.Description.Controllers) controllers[id] = MakeController(controller);
    }

    public BundleFaults Faults => files.Faults;

    public Dictionary<string, GltfTemplate> Models { get; } = [];

    /// <summary>Whatever has a name of its own, for authors who look for it.</summary>
    public IEnumerable<string> Names => files.Assets.Keys.Concat(materials.Keys).Concat(controllers.Keys)
        .Concat(files.Description.Tweens.Keys).Concat(files.Description.Timelines.Keys);

    /// <summary>Names that mean something only where such a thing is wanted.</summary>
    public IEnumerable<string> NamesOnlyOf(Type type) => type == typeof(Mesh) ? PlainShapes.Keys : type == typeof(AnimationClip) ? ClipNames : [];

    /// <summary>
    /// In the form that Clip takes apart. It reads Models when enumerated, so it is complete only
    /// once the constructor has filled them.
    /// </summary>
    private IEnumerable<string> ClipNames => Models.SelectMany(model => model.Value.Clips.Select(known => $"{model.Key}#{known.Name}"));

    public IEnumerable<string> MaterialNames => materials.Keys;

    public Material? Material(string id) => materials.GetValueOrDefault(id);

    /// <summary>What an id stands for, as that type; null when there is none.</summary>
    public object? Find(string id, Type type)
    {
        // Types are compared exactly, so a type derived from one of these falls through to the
        // records at the end.
        if (type == typeof(Texture)) return textures.GetValueOrDefault(id);
        // Each call makes another sprite over the shared texture; none is kept here.
        if (type == typeof(Sprite)) return textures.TryGetValue(id, out var texture) ? new Sprite(texture) : null;
        if (type == typeof(Material)) return Material(id);
        if (type == typeof(Mesh)) return Shape(id);
        if (type == typeof(AnimationController)) return controllers.GetValueOrDefault(id);
        if (type == typeof(AnimationClip)) return Clip(id);
        // The clip is named after the id without its extension, "intro" for "intro.mp4". Its path
        // lies in the folder that BundleFiles.Dispose deletes, so the files must outlive the clip.
        if (type == typeof(VideoClip)) return files.Assets.GetValueOrDefault(id) is string path ? new VideoClip(Path.GetFileNameWithoutExtension(id), path) : null;
        if (type == typeof(AudioClip) || type == typeof(string)) return files.Assets.GetValueOrDefault(id) is { } asset && asset.GetType() == type ? asset : null;
        // A tween hides a timeline of the same id. The record is read for the type asked for at
        // each call, and ids inside it come back to this method.
        var record = files.Description.Tweens.GetValueOrDefault(id) ?? files.Description.Timelines.GetValueOrDefault(id);
        return record == null ? null : ContentValues.Read(record, type, Find);
    }

    /// <summary>Completes when all of it can be drawn without delay.</summary>
    public Task Upload() => Task.WhenAll(textures.Values.Select(texture => Uploads.Finish(texture)).Concat(Models.Values.Select(model => model.Upload())));

    /// <summary>
    /// Sounds are destroyed here although BundleFiles decoded them, since its Dispose removes only
    /// unpacked videos. Sprites and meshes handed out from models aren't tracked here.
    /// </summary>
    public void Destroy()
    {
        foreach (var texture in textures.Values) texture.Destroy();
        foreach (var material in materials.Values) material.Destroy();
        foreach (var clip in files.Assets.Values.OfType<AudioClip>()) clip.Destroy();
        foreach (var model in Models.Values) model.Destroy();
        foreach (var shape in shapes.Values) shape.Destroy();
    }

    /// <summary>"door.glb#Open" is the animation "Open" of that model.</summary>
    private AnimationClip? Clip(string address)
    {
        // Splits at the first # only, so "door.glb#Open#2" means the animation "Open#2". Without a
        // # there is one part and the answer is null; of several animations with one name the
        // first counts.
        var parts = address.Split('#', 2);
        return parts.Length == 2 && Models.TryGetValue(parts[0], out var model) ? model.Clips.FirstOrDefault(clip => clip.Name == parts[1]) : null;
    }

    /// <summary>A plain one, or "door.glb#Leaf" for the mesh of that part of a model.</summary>
    private Mesh? Shape(string address)
    {
        // Plain shapes are made at the first request and then shared, so whoever changes one
        // changes it for all its users. A plain name is tried before an address within a model.
        if (shapes.TryGetValue(address, out var known)) return known;
        if (PlainShapes.TryGetValue(address, out var make)) return shapes[address] = make();
        var parts = address.Split('#', 2);
        // Null also when the part exists but has no mesh.
        return parts.Length == 2 && files.Models.TryGetValue(parts[0], out var model) ? model.Model.Nodes.FirstOrDefault(node => node.Name == parts[1])?.Mesh : null;
    }

    private Material MakeMaterial(string id, MaterialEntry source)
    {
        // An unknown shader costs only a warning, and the material is built with "Lit" instead, so
        // whatever refers to its id still finds one.
        var shader = Shader.Find(source.Shader);
        if (shader == null)
        {
            Faults.Tell(source.Line,
                $"The material \"{id}\" wants the unknown shader \"{source.Shader}\"; it becomes plain.{BundleFaults.Offer(source.Shader, Shader.Names)}");
        }
        var material = new Material(shader ?? Shader.Find("Lit")!) { Name = id };
        // Without a queue in the description the material keeps the one it was made with.
        if (source.Queue is { } queue) material.Queue = queue;
        foreach (var keyword in source.Keywords) material.SetKeyword(keyword);
        // Naming the colour is enough to switch emission on. This goes by the name alone, even if
        // SetProperty then refuses the value.
        if (source.Properties.ContainsKey("_EmissionColor")) material.SetKeyword("_EMISSION");
        foreach (var (property, value) in source.Properties) SetProperty(material, property, value);
        return material;
    }

    private void SetProperty(Material material, string property, JToken value)
    {
        // Caught for each property, so one wrong value is told and the others still apply. Errors
        // that IsMistake doesn't recognise leave the constructor.
        try
        {
            // The JSON decides the type: an object or the id of a known texture gives a texture,
            // an array or any other string a colour, and the rest a number. So "wood" is a texture
            // if that id exists and is otherwise read as a colour, and 0.5 is a float.
            if (value is JObject || (value.Type == JTokenType.String && textures.ContainsKey((string)value!)))
                material.Set(property, (Texture?)ContentValues.Read(value, typeof(Texture), Find));
            else if (value is JArray or { Type: JTokenType.String }) material.Set(property, (Colour)ContentValues.Read(value, typeof(Colour), Find)!);
            else material.Set(property, (float)value);
        }
        catch (Exception error) when (ContentValues.IsMistake(error))
        {
            Faults.Tell(value, $"The material \"{material.Name}\" can't have {property} = {value}: {error.Message}");
        }
    }

    private AnimationState MakeState(StateEntry source)
    {
        var clip = Clip(source.Clip);
        // A state without an animation is allowed and stays silent; only a name that leads nowhere
        // is told. Either way the state is kept with a null clip, so transitions that name it
        // still have their state.
        if (clip == null && source.Clip.Length > 0)
            Faults.Tell(source.Line, $"The state \"{source.Name}\" wants the unknown animation \"{source.Clip}\".{BundleFaults.Offer(source.Clip, ClipNames)}");
        return new AnimationState(source.Name, clip, source.Speed, source.Loops);
    }

    private AnimationController MakeController(ControllerEntry source) => new(
        [.. source.States.Select(MakeState)],
        [.. source.Transitions.Select(way => new AnimationTransition(way.From, way.To, way.Parameter, way.Above, way.AtEnd, way.Blend) { IsReversed = way.Reversed })]);
}
