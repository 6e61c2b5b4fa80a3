using System.Numerics;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.Engine;

/// <summary>What <c>bundle.json</c> says. Values of the wrong kind are left out with a warning, and the rest stands.</summary>
internal sealed record BundleDescription
{
    public int Format { get; init; }

    /// <summary>Ids of root nodes; the first is the one delivered.</summary>
    public List<string> Templates { get; init; } = [];

    public Dictionary<string, AssetEntry> Assets { get; init; } = [];
    public Dictionary<string, MaterialEntry> Materials { get; init; } = [];
    public Dictionary<string, ControllerEntry> Controllers { get; init; } = [];
    public Dictionary<string, JToken> Tweens { get; init; } = [];
    public Dictionary<string, JToken> Timelines { get; init; } = [];
    public List<NodeEntry> Nodes { get; init; } = [];

    public static BundleDescription Read(string text)
    {
        using var reader = new JsonTextReader(new StringReader(text)) { MaxDepth = 64 };
        var serializer = JsonSerializer.Create(new JsonSerializerSettings
        {
            Converters = [new VectorConverter()],
            Error = (_, problem) =>
            {
                Log.Warning($"A bundle's description is wrong at {problem.ErrorContext.Path}: {problem.ErrorContext.Error.Message}");
                problem.ErrorContext.Handled = true;
            },
        });
        var data = JObject.Load(reader);
        foreach (var nothing in data.Descendants().Where(token => token.Type == JTokenType.Null).ToArray())
            (nothing.Parent as JProperty ?? nothing).Remove();
        return data.ToObject<BundleDescription>(serializer) ?? throw new InvalidDataException("its description is empty");
    }
}

internal sealed record AssetEntry
{
    public string File { get; init; } = "";
    public string Kind { get; init; } = "";
}

internal sealed record MaterialEntry
{
    public string Shader { get; init; } = "Lit";
    public int? Queue { get; init; }
    public List<string> Keywords { get; init; } = [];
    public Dictionary<string, JToken> Properties { get; init; } = [];
}

internal sealed record ControllerEntry
{
    public List<StateEntry> States { get; init; } = [];
    public List<TransitionEntry> Transitions { get; init; } = [];
}

internal sealed record StateEntry
{
    public string Name { get; init; } = "";

    /// <summary>Model and animation, such as "door.glb#Open".</summary>
    public string Clip { get; init; } = "";

    public float Speed { get; init; } = 1;
    public bool Loops { get; init; }
}

internal sealed record TransitionEntry
{
    public string From { get; init; } = "*";
    public string To { get; init; } = "";
    public string? Parameter { get; init; }
    public float Above { get; init; } = 0.5f;
    public bool Reversed { get; init; }
    public bool AtEnd { get; init; }
    public float Blend { get; init; } = 0.15f;
}

internal sealed record NodeEntry
{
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

internal sealed record RectEntry
{
    private static readonly Vector2 Middle = new(0.5f);

    public Vector2 AnchorMin { get; init; } = Middle;
    public Vector2 AnchorMax { get; init; } = Middle;
    public Vector2 Pivot { get; init; } = Middle;
    public Vector2 Position { get; init; }
    public Vector2 SizeDelta { get; init; }
}

internal sealed record ComponentEntry
{
    public string Id { get; init; } = "";
    public string Type { get; init; } = "";
    public bool Enabled { get; init; } = true;
    public Dictionary<string, JToken> Settings { get; init; } = [];
    public Dictionary<string, List<WiringEntry>> Events { get; init; } = [];
}

internal sealed record WiringEntry
{
    /// <summary>Id of a node or component, or name of a service.</summary>
    public string Target { get; init; } = "";

    /// <summary>Operation with its parameter type, such as "Play(string)".</summary>
    public string Call { get; init; } = "";

    /// <summary>Hands over the event's argument instead of the value.</summary>
    public bool Pass { get; init; }

    public JToken? Value { get; init; }
}
