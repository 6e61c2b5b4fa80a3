/*
 * Turns the decoded files of a bundle into engine objects that the copies of its tree share. The
 * constructor makes textures and models before materials and controllers, since a material looks
 * up textures through Find and a controller looks up animations in Models. Later, Find answers the
 * settings and wirings of each copy: it returns the shared objects, but makes sprites and records
 * anew at each call. Destroy ends the textures, materials, sounds and models for all copies at
 * once.
 */
using System.Numerics;
using Lumavo.Engine.Rendering;
using Newtonsoft.Json.Linq;

namespace Lumavo.Engine;

/// <summary>What the nodes of a bundle share: pictures, sounds, materials, models, animation controllers, records.</summary>
internal sealed class BundleAssets
{
    /// <summary>
    /// Still needed after the constructor: sounds, texts, tweens and timelines are looked up in it
    /// on demand.
    /// </summary>
    private readonly BundleFiles files;
    private readonly Dictionary<string, Texture> textures = [];
    private readonly Dictionary<string, Material> materials = [];
    private readonly Dictionary<string, AnimationController> controllers = [];

    public BundleAssets(BundleFiles files)
    {
        this.files = files;
        foreach (var (id, asset) in files.Assets)
            if (asset is DecodedImage image) textures[id] = new Texture(image, mipmaps: true) { Name = id };
        // The textures keep the order of the model's images, because the decoded pictures come as
        // a plain list without names.
        foreach (var (name, model) in files.Models)
            Models[name] = new GltfTemplate(model.Model, [.. model.Pictures.Select(picture => new Texture(picture, mipmaps: true))]);
        foreach (var (id, material) in files.Description.Materials) materials[id] = MakeMaterial(id, material);
        foreach (var (id, controller) in files.Description.Controllers) controllers[id] = MakeController(controller);
    }

    public Dictionary<string, GltfTemplate> Models { get; } = [];

    public Material? Material(string id) => materials.GetValueOrDefault(id);

    /// <summary>What an id stands for, as that type; null when there is none.</summary>
    public object? Find(string id, Type type)
    {
        if (type == typeof(Texture)) return textures.GetValueOrDefault(id);
        if (type == typeof(Sprite)) return textures.TryGetValue(id, out var texture) ? new Sprite(texture) : null;
        if (type == typeof(Material)) return Material(id);
        if (type == typeof(AnimationController)) return controllers.GetValueOrDefault(id);
        if (type == typeof(AnimationClip)) return Clip(id);
        // The kept object must have exactly the wanted type. Asked for a string, the id of a text
        // gives the text and that of a video its path, while the id of a picture gives null.
        if (type == typeof(AudioClip) || type == typeof(string)) return files.Assets.GetValueOrDefault(id) is { } asset && asset.GetType() == type ? asset : null;
        // A tween hides a timeline of the same id. Find is handed on, so a record can itself refer
        // to other things by id.
        var record = files.Description.Tweens.GetValueOrDefault(id) ?? files.Description.Timelines.GetValueOrDefault(id);
        return record == null ? null : ContentValues.Read(record, type, Find);
    }

    /// <summary>Completes when all of it can be drawn without delay.</summary>
    public Task Upload() => Task.WhenAll(textures.Values.Select(texture => Uploads.Finish(texture)).Concat(Models.Values.Select(model => model.Upload())));

    public void Destroy()
    {
        foreach (var texture in textures.Values) texture.Destroy();
        foreach (var material in materials.Values) material.Destroy();
        foreach (var clip in files.Assets.Values.OfType<AudioClip>()) clip.Destroy();
        foreach (var model in Models.Values) model.Destroy();
    }

    /// <summary>"door.glb#Open" is the animation "Open" of that model.</summary>
    private AnimationClip? Clip(string address)
    {
        // Only the first "#" separates, so "door.glb#A#B" means the animation "A#B" of door.glb.
        // An address without "#", such as the empty default, gives null.
        var parts = address.Split('#', 2);
        return parts.Length == 2 && Models.TryGetValue(parts[0], out var model) ? model.Clips.FirstOrDefault(clip => clip.Name == parts[1]) : null;
    }

    private Material MakeMaterial(string id, MaterialEntry source)
    {
        var shader = Shader.Find(source.Shader);
        if (shader == null) Log.Warning($"A bundle's material \"{id}\" wants the unknown shader \"{source.Shader}\"; it becomes plain.");
        var material = new Material(shader ?? Shader.Find("Lit")!) { Name = id };
        if (source.Queue is { } queue) material.Queue = queue;
        foreach (var keyword in source.Keywords) material.SetKeyword(keyword);
        foreach (var (property, value) in source.Properties) SetProperty(material, property, value);
        return material;
    }

    /// <summary>
    /// The kind of JSON value decides what is set: an object is read as a texture, an array or
    /// string as a colour, and whatever else is converted to a number, so 0.5 becomes a float. A
    /// mistake costs only this one property.
    /// </summary>
    private void SetProperty(Material material, string property, JToken value)
    {
        try
        {
            if (value is JObject) material.Set(property, (Texture?)ContentValues.Read(value, typeof(Texture), Find));
            else if (value is JArray or { Type: JTokenType.String }) material.Set(property, (Colour)ContentValues.Read(value, typeof(Colour), Find)!);
            else material.Set(property, (float)value);
        }
        catch (Exception error) when (ContentValues.IsMistake(error))
        {
            Log.Warning($"A bundle's material \"{material.Name}\" can't have {property} = {value}: {error.Message}");
        }
    }

    /// <summary>
    /// A state whose animation isn't found is still made, with null as its clip, so transitions to
    /// it keep their target.
    /// </summary>
    private AnimationController MakeController(ControllerEntry source) => new(
        [.. source.States.Select(state => new AnimationState(state.Name, Clip(state.Clip), state.Speed, state.Loops))],
        [.. source.Transitions.Select(way => new AnimationTransition(way.From, way.To, way.Parameter, way.Above, way.AtEnd, way.Blend) { IsReversed = way.Reversed })]);
}
