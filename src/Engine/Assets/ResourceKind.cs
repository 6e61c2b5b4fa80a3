/*
 * Ties each loadable type to the extensions it may have and to two readers, one immediate and one
 * asynchronous. Resources calls Of with the type asked for, searches by Extensions and then runs
 * Read or ReadLater; OfFile goes the other way, from an extension to a type. The kinds are static
 * fields built once, and what they read is kept by Resources, not here.
 */
using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>How one kind of resource is read, at once and away from the main thread.</summary>
internal sealed record ResourceKind(string[] Extensions, Func<string, Type, object> Read, Func<string, Type, Action<float>?, CancellationToken, Task<object>> ReadLater)
{
    public static readonly string[] Video = [".mp4", ".m4v", ".mov", ".webm", ".mkv"];

    /// <summary>
    /// Static fields are set from top to bottom, so this list and Video must stay above the kinds
    /// that take them, or those would hold null.
    /// </summary>
    private static readonly string[] Pictures = [".png", ".jpg", ".jpeg", ".webp"];

    /// <summary>
    /// A bundle yields only its first template. Progress is passed on for glTF files alone; for the
    /// rest the caller hears just the 0 and 1 that Resources reports itself.
    /// </summary>
    private static readonly ResourceKind Template = new([".glb", ".gltf", ".bundle"],
        (file, _) => IsBundle(file) ? ContentBundle.OpenNow(file).Templates[0] : Gltf.ImportNow(File.ReadAllBytes(file), NameOf(file)),
        async (file, _, progress, token) =>
        {
            if (IsBundle(file)) return (await ContentBundle.Open(file, token)).Templates[0];
            return await Gltf.Import(await Work.Run(() => File.ReadAllBytes(file), token), NameOf(file), progress, token);
        });

    private static readonly ResourceKind Sound = new([".wav", ".ogg", ".mp3", ".aiff", ".aif", ".m4a", ".aac"],
        (file, _) => AudioClip.DecodeNow(File.ReadAllBytes(file), NameOf(file)),
        async (file, _, _, token) => await AudioClip.Load(file, token));

    /// <summary>
    /// Engine.Texture is spelled out because the plain name would mean this field.
    /// </summary>
    private static readonly ResourceKind Texture = new(Pictures,
        (file, _) => PictureNow(File.ReadAllBytes(file)),
        async (file, _, _, token) => await Engine.Texture.Load(file, token: token));

    private static readonly ResourceKind Sprite = new(Pictures,
        (file, _) => new Sprite(PictureNow(File.ReadAllBytes(file))),
        async (file, _, _, token) => new Sprite(await Engine.Texture.Load(file, token: token)));

    /// <summary>
    /// Only name and path are handed over, so ReadLater answers with a finished task and Resources
    /// never lists it as on the way.
    /// </summary>
    private static readonly ResourceKind Clip = new(Video,
        (file, _) => new VideoClip(NameOf(file), file),
        (file, _, _, _) => Task.FromResult<object>(new VideoClip(NameOf(file), file)));

    private static readonly ResourceKind Text = new([".txt", ".json", ".geojson", ".csv", ".md", ".xml", ".html"],
        (file, _) => File.ReadAllText(file),
        async (file, _, _, token) => await Work.Run(() => File.ReadAllText(file), token));

    /// <summary>
    /// Only the reading of the text goes to Work.Run; parsing and OnLoaded follow after the await.
    /// </summary>
    private static readonly ResourceKind Configuration = new([".json"],
        (file, type) => Configure(File.ReadAllText(file), type),
        async (file, type, _, token) => Configure(await Work.Run(() => File.ReadAllText(file), token), type));

    public static ResourceKind Of(Type type)
    {
        if (type == typeof(Template)) return Template;
        if (type == typeof(AudioClip)) return Sound;
        if (type == typeof(Texture)) return Texture;
        if (type == typeof(Sprite)) return Sprite;
        if (type == typeof(VideoClip)) return Clip;
        if (type == typeof(string)) return Text;
        // Derived settings types match here, whereas the kinds above need the exact type.
        // Resources first calls Of outside its try block, so an unsupported type throws to the
        // caller instead of being logged.
        if (type.IsAssignableTo(typeof(ConfigurationObject))) return Configuration;
        throw new ArgumentException($"There are no resources of the kind {type.Name}.");
    }

    public static Texture PictureNow(byte[] file) => new(ImageFiles.Decode(file, int.MaxValue), mipmaps: false);

    /// <summary>What a file is loaded as; none for files of no kind.</summary>
    public static Type? OfFile(string file)
    {
        // The first match wins, whatever the case of the extension: "a.PNG" is a Texture, never a
        // Sprite, and "a.json" is a string, never a ConfigurationObject.
        foreach (var type in (Type[])[typeof(Template), typeof(AudioClip), typeof(Texture), typeof(VideoClip), typeof(string)])
            if (Of(type).Extensions.Contains(Path.GetExtension(file), StringComparer.OrdinalIgnoreCase)) return type;
        return null;
    }

    private static bool IsBundle(string file) => file.EndsWith(".bundle", StringComparison.OrdinalIgnoreCase);

    private static string NameOf(string file) => Path.GetFileNameWithoutExtension(file);

    private static object Configure(string text, Type type)
    {
        // The message is short because Resources puts it behind "The resource ... can't be used:"
        // in the log.
        var configuration = (ConfigurationObject)(Json.Read(text, type) ?? throw new InvalidDataException("it is empty"));
        configuration.OnLoaded();
        return configuration;
    }
}
