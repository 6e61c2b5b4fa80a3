using System.Numerics;

namespace Lumavo.Engine.Rendering;

/// <summary>Names of shader values and their numbers, the same for the whole run.</summary>
internal static class PropertyNames
{
    private static readonly Dictionary<string, int> Ids = [];

    public static readonly int Colour = Id("_Color"), MainTexture = Id("_MainTex"), Mode = Id("_Mode");
    private static readonly int BaseColour = Id("_BaseColor");

    public static int Id(string name)
    {
        lock (Ids)
        {
            if (!Ids.TryGetValue(name, out int id)) Ids[name] = id = Ids.Count + 1;
            return id;
        }
    }

    /// <summary>Where a value is kept: no shader has both names of the main colour, so they share a place and outlive a change of shader.</summary>
    public static int Slot(int id) => id == BaseColour ? Colour : id;

    public static int Slot(string name) => Slot(Id(name));
}

/// <summary>Values by name. Numbers, vectors, textures and matrices of one name stand apart, as shaders differ in what they take.</summary>
internal sealed class PropertyValues
{
    private readonly List<(int Id, float Value)> numbers = [];
    private readonly List<(int Id, Vector4 Value)> vectors = [];
    private readonly List<(int Id, Texture? Value)> textures = [];
    private readonly List<(int Id, Matrix4x4 Value)> matrices = [];

    /// <summary>Grows with every change.</summary>
    public int Version { get; private set; }

    /// <summary>Grows when one of the textures shows something new.</summary>
    public int TextureVersion
    {
        get
        {
            int version = 0;
            foreach (var (_, texture) in textures) version += texture?.Version ?? 0;
            return version;
        }
    }

    public bool Find(int id, out float value) => Find(numbers, id, out value);
    public bool Find(int id, out Vector4 value) => Find(vectors, id, out value);
    public bool Find(int id, out Texture? value) => Find(textures, id, out value);
    public bool Find(int id, out Matrix4x4 value) => Find(matrices, id, out value);

    public void Set(int id, float value) => Set(numbers, id, value);
    public void Set(int id, Vector4 value) => Set(vectors, id, value);
    public void Set(int id, Texture? value) => Set(textures, id, value);
    public void Set(int id, in Matrix4x4 value) => Set(matrices, id, value);

    public void CopyFrom(PropertyValues other)
    {
        Clear();
        numbers.AddRange(other.numbers);
        vectors.AddRange(other.vectors);
        textures.AddRange(other.textures);
        matrices.AddRange(other.matrices);
    }

    public void Clear()
    {
        numbers.Clear();
        vectors.Clear();
        textures.Clear();
        matrices.Clear();
        Version++;
    }

    private static bool Find<T>(List<(int Id, T Value)> values, int id, out T value)
    {
        foreach (var entry in values)
            if (entry.Id == id)
            {
                value = entry.Value;
                return true;
            }
        value = default!;
        return false;
    }

    private void Set<T>(List<(int Id, T Value)> values, int id, T value)
    {
        for (int i = 0; i < values.Count; i++)
        {
            if (values[i].Id != id) continue;
            if (EqualityComparer<T>.Default.Equals(values[i].Value, value)) return;
            values[i] = (id, value);
            Version++;
            return;
        }
        values.Add((id, value));
        Version++;
    }
}
