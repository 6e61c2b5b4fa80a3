using System.Numerics;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.Engine;

/// <summary>Rotations as x, y, z, w and as angles in degrees; when both are read, the angles win.</summary>
public sealed class RotationConverter : JsonConverter<Quaternion>
{
    public override void WriteJson(JsonWriter writer, Quaternion value, JsonSerializer serializer)
    {
        writer.WriteStartObject();
        foreach (var (name, part) in new[] { ("x", value.X), ("y", value.Y), ("z", value.Z), ("w", value.W) })
        {
            writer.WritePropertyName(name);
            writer.WriteValue(part);
        }
        writer.WritePropertyName("eulerAngles");
        VectorConverter.Write(writer, new Vector4(Angles.From(value), 0), 3, []);
        writer.WriteEndObject();
    }

    public override Quaternion ReadJson(JsonReader reader, Type objectType, Quaternion existingValue, bool hasExistingValue, JsonSerializer serializer)
    {
        if (reader.TokenType == JsonToken.Null) return default;
        var data = JObject.Load(reader);
        var rotation = new Quaternion(Part("x"), Part("y"), Part("z"), Part("w"));
        if (data["eulerAngles"] is not JObject written) return rotation;

        // Angles that say the same change nothing, so that what was read is written as it stood.
        var angles = written.ToObject<Vector3>(serializer);
        return angles == Angles.From(rotation) ? rotation : Angles.ToRotation(angles);

        float Part(string name) => VectorConverter.Number(data, name);
    }
}
