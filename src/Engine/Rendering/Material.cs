/*
 * Holds a shader with the values, keywords and queue to draw it with. Names are turned into
 * property numbers and then into slots, under which values are stored. Reading tries the
 * material's own values, then the global ones, then the shader's default where the type has one.
 * Setters raise a version, and Look compares it to decide whether the draw state and features must
 * be worked out again. Once the material is destroyed, its setters for values, shader, queue,
 * presence and keywords do nothing.
 */
using System.Numerics;
using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>A shader with its values. Unset ones come from the global values, then from the shader.</summary>
public sealed class Material : EngineObject
{
    private readonly HashSet<string> keywords = [];
    /// <summary>
    /// Null as long as nobody has set it; Queue then follows from the mode and the shader.
    /// </summary>
    private int? queue;
    /// <summary>
    /// knownChanges is the sum for which Look last filled state and features; -1 stands for none
    /// yet.
    /// </summary>
    private int changes, knownChanges = -1;
    private DrawState state;
    private ShaderFeatures features;

    public Material(string shader) : this(Shader.Find(shader) ?? throw new ArgumentException($"There is no shader \"{shader}\".")) { }

    public Material(Shader shader) => Shader = shader;

    /// <summary>A copy with the same values.</summary>
    public Material(Material other) : this(other.Shader)
    {
        Name = other.Name;
        // Copies the field, not the property: a queue that was never set must go on following the
        // copy's own mode.
        queue = other.queue;
        Presence = other.Presence;
        keywords.UnionWith(other.keywords);
        Values.CopyFrom(other.Values);
    }

    public string Name { get; set; } = "";

    /// <summary>Changing it keeps the values.</summary>
    public Shader Shader
    {
        get;
        set
        {
            // Assigning the same shader again still counts as a change, unlike with Queue and
            // Presence.
            if (IsDestroyed) return;
            field = value;
            changes++;
        }
    }

    /// <summary>Up to 2500 opaque, above from back to front.</summary>
    public int Queue
    {
        // A queue that was set wins over the mode. Otherwise mode 2 or more gives 3000, exactly 1
        // gives 2450, and the rest, such as 0, takes the shader's queue.
        get => queue ?? GetFloat(PropertyNames.Mode) switch { >= 2 => 3000, 1 => 2450, _ => Shader.Definition.Queue };
        set
        {
            if (IsDestroyed || queue == value) return;
            queue = value;
            changes++;
        }
    }

    /// <summary>
    /// How far it has faded in, 0 to 1. Whoever shows and hides a whole scene sets it; the alpha of the colours stays with
    /// whoever owns the thing, and both multiply.
    /// </summary>
    public float Presence
    {
        get;
        set
        {
            if (IsDestroyed || field == value) return;
            field = value;
            // Must count as a change too, or Look would keep a state worked out for the former
            // presence.
            changes++;
        }
    } = 1;

    /// <summary><c>_Color</c> or <c>_BaseColor</c>, whichever the shader has.</summary>
    public Colour MainColour { get => GetColour("_Color"); set => Set("_Color", value); }

    public Texture? MainTexture { get => GetTexture("_MainTex"); set => Set("_MainTex", value); }

    /// <summary>What is seen of it in the end.</summary>
    internal float Opacity => MainColour.A * Presence;

    /// <summary>
    /// Filled by slot, not by property number; the setters below convert first.
    /// </summary>
    internal PropertyValues Values { get; } = new();

    /// <summary>Whether a driver has met it.</summary>
    internal bool WasDrawn { get; set; }

    /// <summary>Grows with every change of values, keywords, shader or queue.</summary>
    internal int Version => changes + Values.Version;

    /// <summary>
    /// The overloads by name look up the number on each call, so code that runs often does better
    /// to keep the number.
    /// </summary>
    public bool Has(string property) => Has(PropertyNames.Id(property));
    public float GetFloat(string property) => GetFloat(PropertyNames.Id(property));
    public int GetInt(string property) => GetInt(PropertyNames.Id(property));
    public Colour GetColour(string property) => GetColour(PropertyNames.Id(property));
    public Vector4 GetVector(string property) => GetVector(PropertyNames.Id(property));
    public Matrix4x4 GetMatrix(string property) => GetMatrix(PropertyNames.Id(property));
    public Texture? GetTexture(string property) => GetTexture(PropertyNames.Id(property));

    public void Set(string property, float value) => Set(PropertyNames.Id(property), value);
    /// <summary>
    /// Stored as a float, which is exact for whole numbers up to 16,777,216; 16,777,217 reads back
    /// one lower.
    /// </summary>
    public void SetInt(string property, int value) => Set(PropertyNames.Id(property), (float)value);
    public void Set(string property, Colour value) => Set(PropertyNames.Id(property), value);
    public void Set(string property, Vector4 value) => Set(PropertyNames.Id(property), value);
    public void Set(string property, Matrix4x4 value) => Set(PropertyNames.Id(property), value);
    public void Set(string property, Texture? value) => Set(PropertyNames.Id(property), value);

    // By the number of a name, see Shader.PropertyId.
    public bool Has(int property) =>
        Shader.Definition.Find(property) is not null || Shader.Definition.TakesBaseColour && PropertyNames.Slot(property) == PropertyNames.Colour;

    /// <summary>
    /// A single number has its default in X of the shader's vector.
    /// </summary>
    public float GetFloat(int property) =>
        Find(property, out float value) ? value : DefaultOf(property).X;

    /// <summary>
    /// Cuts off towards zero: 2.9 gives 2.
    /// </summary>
    public int GetInt(int property) => (int)GetFloat(property);

    public Colour GetColour(int property) => (Colour)GetVector(property);

    public Vector4 GetVector(int property) =>
        Find(property, out Vector4 value) ? value : DefaultOf(property);

    /// <summary>
    /// Matrices have no default from the shader; an unset one is the identity.
    /// </summary>
    public Matrix4x4 GetMatrix(int property)
    {
        int slot = PropertyNames.Slot(property);
        return Values.Find(slot, out Matrix4x4 value) || Shader.Globals.Find(slot, out value) ? value : Matrix4x4.Identity;
    }

    public Texture? GetTexture(int property)
    {
        int slot = PropertyNames.Slot(property);
        // The shader's default plays no part here: null comes back if neither the material nor the
        // global values have a texture.
        return Values.Find(slot, out Texture? value) || Shader.Globals.Find(slot, out value) ? value.OrNull() : null;
    }

    public void Set(int property, float value)
    {
        if (!IsDestroyed) Values.Set(PropertyNames.Slot(property), value);
    }

    public void Set(int property, Colour value) => Set(property, (Vector4)value);

    public void Set(int property, Vector4 value)
    {
        if (!IsDestroyed) Values.Set(PropertyNames.Slot(property), value);
    }

    public void Set(int property, Matrix4x4 value)
    {
        if (!IsDestroyed) Values.Set(PropertyNames.Slot(property), value);
    }

    public void Set(int property, Texture? value)
    {
        if (!IsDestroyed) Values.Set(PropertyNames.Slot(property), value);
    }

    /// <summary>
    /// Goes through KnownKeyword as SetKeyword does, so both compare the same form of the word.
    /// </summary>
    public bool HasKeyword(string keyword) => keywords.Contains(Shader.KnownKeyword(keyword));

    public void SetKeyword(string keyword, bool on = true)
    {
        if (IsDestroyed) return;
        var known = Shader.KnownKeyword(keyword);
        // Add and Remove return true only if the set changed, so repeating a setting doesn't make
        // Look start over.
        if (on ? keywords.Add(known) : keywords.Remove(known)) changes++;
    }

    /// <summary>How to draw it, worked out anew only after changes.</summary>
    internal (DrawState State, ShaderFeatures Features) Look()
    {
        // A changed global value makes each material work out its look again. The sum tells
        // changes apart only while no count goes down, as a rise in one could then hide a fall in
        // another.
        int now = Version + Shader.Globals.Version;
        if (knownChanges != now)
        {
            knownChanges = now;
            // Both read the material itself, so whatever they depend on has to raise one of the
            // counts, or the old look stays.
            state = Shader.Definition.State(this);
            features = MaterialFeatures.Of(this, keywords);
        }
        return (state, features);
    }

    private bool Find(int property, out float value)
    {
        int slot = PropertyNames.Slot(property);
        return Values.Find(slot, out value) || Shader.Globals.Find(slot, out value);
    }

    private bool Find(int property, out Vector4 value)
    {
        int slot = PropertyNames.Slot(property);
        // The material's own value hides the global one, which is asked only if the first search
        // finds nothing.
        return Values.Find(slot, out value) || Shader.Globals.Find(slot, out value);
    }

    private Vector4 DefaultOf(int property)
    {
        var definition = Shader.Definition;
        // Shaders that take the base colour are searched by slot, others by the number as given. A
        // property the shader doesn't have yields zeros, so GetFloat returns 0 for it.
        if (definition.TakesBaseColour) property = PropertyNames.Slot(property);
        return definition.Find(property)?.Default ?? default;
    }
}
