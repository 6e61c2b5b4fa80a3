using System.Numerics;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.Engine;

/// <summary>What <c>bundle.json</c> says. Values of the wrong kind are left out with a warning, and the rest stands.</summary>
internal sealed record BundleDescription : ClosedEntry
{
    protected override string Part => "bundle";

    public int Format { get; init; }

    /// <summary>What its author counts; the program doesn't ask.</summary>
    public string Version { get; init; } = "";

    /// <summary>Ids of root nodes; the first is the one delivered.</summary>
    public List<string> Templates { get; init; } = [];

    public Dictionary<string, AssetEntry> Assets { get; init; } = [];
    public Dictionary<string, MaterialEntry> Materials { get; init; } = [];
    public Dictionary<string, ControllerEntry> Controllers { get; init; } = [];
    public Dictionary<string, JToken> Tweens { get; init; } = [];
    public Dictionary<string, JToken> Timelines { get; init; } = [];
    public List<NodeEntry> Nodes { get; init; } = [];

    public static BundleDescription Read(string text, BundleFaults faults)
    {
        using var reader = new JsonTextReader(new StringReader(text)) { MaxDepth = 64 };
        var serializer = JsonSerializer.Create(new JsonSerializerSettings
        {
            Converters = [new VectorConverter(), new EntryConverter(faults), new TokenConverter()],
            Error = (_, problem) =>
            {
                faults.Tell(problem.ErrorContext.Error is JsonSerializationException { LineNumber: > 0 } error ? error.LineNumber : 0,
                    $"{problem.ErrorContext.Path} is wrong: {problem.ErrorContext.Error.Message}");
                problem.ErrorContext.Handled = true;
            },
        });
        var data = JObject.Load(reader);
        foreach (var value in data.Descendants().Where(token => token.Type == JTokenType.Null).ToArray()) (value.Parent as JProperty ?? value).Remove();
        var endless = data.Descendants().Where(token => !IsFinite(token, faults)).Select(token => token.Ancestors().OfType<JProperty>().First());
        foreach (var value in endless.Distinct().ToArray()) value.Remove();
        return data.ToObject<BundleDescription>(serializer) ?? throw new InvalidDataException("its description is empty");
    }

    /// <summary>What is no number, or too large for one, would spread through every pose that it touches.</summary>
    private static bool IsFinite(JToken token, BundleFaults faults)
    {
        if (token.Type is not (JTokenType.Float or JTokenType.Integer) || float.IsFinite((float)token)) return true;
        faults.Tell(token, $"{token.Path} is no finite number and left out.");
        return false;
    }
}

/// <summary>A part of the description that knows its line.</summary>
internal abstract record BundleEntry
{
    [JsonIgnore]
    public int Line { get; set; }
}

/// <summary>A part in which nothing else can stand than what it knows.</summary>
internal abstract record ClosedEntry : BundleEntry
{
    /// <summary>What authors call it.</summary>
    protected abstract string Part { get; }

    [JsonExtensionData]
    public Dictionary<string, JToken> Unknown { get; init; } = [];

    /// <summary>Else a slip of the pen would leave the usual value, and nobody would know why.</summary>
    public void TellUnknown(BundleFaults faults)
    {
        var names = GetType().GetProperties().Select(property => ContentTable.SmallFirst(property.Name)).Except(["line", "unknown"]);
        foreach (var (name, value) in Unknown) faults.Tell(value, $"A {Part} has no \"{name}\".{BundleFaults.Offer(name, names)}");
    }
}

internal sealed record AssetEntry : BundleEntry
{
    public string File { get; init; } = "";
    public string Kind { get; init; } = "";
}

internal sealed record MaterialEntry : ClosedEntry
{
    protected override string Part => "material";

    public string Shader { get; init; } = "Lit";
    public int? Queue { get; init; }
    public List<string> Keywords { get; init; } = [];
    public Dictionary<string, JToken> Properties { get; init; } = [];
}

internal sealed record ControllerEntry : ClosedEntry
{
    protected override string Part => "controller";

    public List<StateEntry> States { get; init; } = [];
    public List<TransitionEntry> Transitions { get; init; } = [];
}

internal sealed record StateEntry : ClosedEntry
{
    protected override string Part => "state";

    public string Name { get; init; } = "";

    /// <summary>Model and animation, such as "door.glb#Open"; without one the state stands still.</summary>
    public string Clip { get; init; } = "";

    public float Speed { get; init; } = 1;
    public bool Loops { get; init; }
}

internal sealed record TransitionEntry : ClosedEntry
{
    protected override string Part => "transition";

    public string From { get; init; } = "*";
    public string To { get; init; } = "";
    public string? Parameter { get; init; }
    public float Above { get; init; } = 0.5f;
    public bool Reversed { get; init; }
    public bool AtEnd { get; init; }
    public float Blend { get; init; } = 0.15f;
}

internal sealed record NodeEntry : ClosedEntry
{
    protected override string Part => "node";

    public string Id { get; init; } = "";
    public string Parent { get; init; } = "";
    public string? Name { get; init; }
    public bool Active { get; init; } = true;
    public string Tag { get; init; } = "";
    public string Layer { get; init; } = "Default";
    public Vector3 Position { get; init; }

    /// <summary>In degrees.</summary>
    public Vector3 Rotation { get; init; }

    public Vector3 Scale { get; init; } = Vector3.One;

    /// <summary>Makes it a UI node; its position counts instead of the node's.</summary>
    public RectEntry? Rect { get; init; }

    public string? Model { get; init; }

    /// <summary>Materials of the bundle by the names of those in the model that they replace.</summary>
    public Dictionary<string, string> Materials { get; init; } = [];

    public List<ComponentEntry> Components { get; init; } = [];
}

internal sealed record RectEntry : ClosedEntry
{
    protected override string Part => "rect";

    private static readonly Vector2 Middle = new(0.5f);

    public Vector2 AnchorMin { get; init; } = Middle;
    public Vector2 AnchorMax { get; init; } = Middle;
    public Vector2 Pivot { get; init; } = Middle;
    public Vector2 Position { get; init; }
    public Vector2 SizeDelta { get; init; }
}

internal sealed record ComponentEntry : BundleEntry
{
    public string Id { get; init; } = "";
    public string Type { get; init; } = "";
    public bool Enabled { get; init; } = true;
    public Dictionary<string, JToken> Settings { get; init; } = [];
    public Dictionary<string, JToken> Events { get; init; } = [];

    /// <summary>The short form: settings and events beside the type.</summary>
    [JsonExtensionData]
    public Dictionary<string, JToken> Beside { get; init; } = [];

    /// <summary>Settings and events alike; the component's class knows which is which.</summary>
    public IEnumerable<KeyValuePair<string, JToken>> Members => Settings.Concat(Events).Concat(Beside);
}

internal sealed class EntryConverter(BundleFaults faults) : JsonConverter
{
    public override bool CanWrite => false;

    public override bool CanConvert(Type type) => type.IsSubclassOf(typeof(BundleEntry));

    public override object? ReadJson(JsonReader reader, Type type, object? existing, JsonSerializer serializer)
    {
        var line = reader is IJsonLineInfo info ? info.LineNumber : 0;
        if (reader.TokenType != JsonToken.StartObject) throw new JsonSerializationException("expected {…}", reader.Path, line, 0, null);
        var entry = (BundleEntry)Activator.CreateInstance(type)!;
        entry.Line = line;
        serializer.Populate(reader, entry);
        if (entry is ClosedEntry closed) closed.TellUnknown(faults);
        return entry;
    }

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer) => throw new NotSupportedException();
}

/// <summary>Values that are read later keep their lines.</summary>
internal sealed class TokenConverter : JsonConverter<JToken>
{
    public override bool CanWrite => false;

    public override JToken? ReadJson(JsonReader reader, Type type, JToken? existing, bool hasExisting, JsonSerializer serializer) => JToken.ReadFrom(reader);

    public override void WriteJson(JsonWriter writer, JToken? value, JsonSerializer serializer) => throw new NotSupportedException();
}
