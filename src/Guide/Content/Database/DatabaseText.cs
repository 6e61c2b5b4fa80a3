using System.Reflection;
using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace Lumavo.General.Database;

/// <summary>The database as JSON text. All of it may run on a worker.</summary>
internal static class DatabaseText
{
    private static readonly JsonSerializerSettings Settings = new()
    {
        ContractResolver = new RecordContracts(),
        Converters = Json.Settings.Converters,
        Formatting = Formatting.Indented,
        ReferenceLoopHandling = ReferenceLoopHandling.Ignore,
        DateParseHandling = DateParseHandling.None,
    };

    public static string Write(DataRoot root) => JsonConvert.SerializeObject(root, Settings);

    /// <summary>Whether two records, or parts of them, would be stored alike.</summary>
    public static bool AreSame(object one, object other) => JsonConvert.SerializeObject(one, Settings) == JsonConvert.SerializeObject(other, Settings);

    /// <summary>Throws for a text that is no database.</summary>
    public static DataRoot Read(string text) =>
        JsonConvert.DeserializeObject<DataRoot>(text, Settings) ?? throw new JsonSerializationException("The text is empty.");

    /// <summary>Also refuses JSON of another kind, which would read as a tour with nothing in it.</summary>
    public static DataRoot ReadFile(string text)
    {
        var root = Read(text);
        bool isOther = text.Contains('"') && !text.Contains("\"stations\"", StringComparison.OrdinalIgnoreCase);
        return isOther ? throw new JsonSerializationException("There are no stations in it.") : root;
    }

    /// <summary>Where reading ended, or 1 when the whole is wrong.</summary>
    public static int LineOf(JsonException error) => Math.Max(1, error switch
    {
        JsonReaderException broken => broken.LineNumber,
        JsonSerializationException wrong => wrong.LineNumber,
        _ => 1,
    });

    /// <summary>Adds to the usual contracts what foreign and large files need.</summary>
    private sealed class RecordContracts : DefaultContractResolver
    {
        public RecordContracts() => NamingStrategy = new CamelCaseNamingStrategy(processDictionaryKeys: true, overrideSpecifiedNames: true);

        /// <summary>A null among records was one before somebody edited the file by hand.</summary>
        protected override JsonArrayContract CreateArrayContract(Type type)
        {
            var contract = base.CreateArrayContract(type);
            contract.OnDeserializedCallbacks.Add((made, _) =>
            {
                if (made is not System.Collections.IList { IsFixedSize: false } list) return;
                for (int i = list.Count - 1; i >= 0; i--)
                    if (list[i] is null) list.RemoveAt(i);
            });
            return contract;
        }

        protected override JsonProperty CreateProperty(MemberInfo member, MemberSerialization serialization)
        {
            var property = base.CreateProperty(member, serialization);
            if (member is not FieldInfo field) return property;

            // A null where a record always has a list, a text or a part leaves the record's own, empty one.
            // Each field gets a context of its own, for tours are read and written by several workers at once.
            if (!field.FieldType.IsValueType && new NullabilityInfoContext().Create(field).WriteState == NullabilityState.NotNull)
                property.NullValueHandling = NullValueHandling.Ignore;

            if (field.FieldType == typeof(string) && field.Name.EndsWith("Term", StringComparison.Ordinal)) property.Converter = new Key();
            if (field.FieldType == typeof(List<SceneRecord>) && field.DeclaringType == typeof(StationRecord))
                property.Converter = new IdsOnly<SceneRecord>("sceneID", id => new SceneRecord { sceneID = id });
            if (field.FieldType == typeof(List<StationRecord>) && field.DeclaringType == typeof(TourRecord))
                property.Converter = new IdsOnly<StationRecord>("stationID", id => new StationRecord { stationID = id });
            return property;
        }
    }

    /// <summary>Where a key has no text it is shown itself, so it must be short enough for that.</summary>
    private sealed class Key : JsonConverter<string>
    {
        private const int Longest = 1000;

        public override bool CanWrite => false;

        public override string? ReadJson(JsonReader reader, Type type, string? existing, bool hasExisting, JsonSerializer serializer)
        {
            string? key = reader.Value as string;
            if (key is not { Length: > Longest }) return key ?? existing;
            Log.Warning($"A text at {reader.Path} is too long; only its beginning is kept.");
            return key[..Longest];
        }

        public override void WriteJson(JsonWriter writer, string? value, JsonSerializer serializer) => throw new NotSupportedException();
    }

    /// <summary>
    /// Reads a list of records that stands in full elsewhere in the text: their ids are enough to find them there,
    /// and passing over the rest saves most of the work.
    /// </summary>
    private sealed class IdsOnly<T>(string key, Func<string, T> create) : JsonConverter<List<T>>
    {
        public override bool CanWrite => false;

        public override List<T> ReadJson(JsonReader reader, Type type, List<T>? existing, bool hasExisting, JsonSerializer serializer)
        {
            var records = existing ?? [];
            if (reader.TokenType == JsonToken.Null) return records;
            if (reader.TokenType != JsonToken.StartArray) throw new JsonSerializationException($"A list was expected at {reader.Path}.");
            while (reader.Read() && reader.TokenType != JsonToken.EndArray)
                if (reader.TokenType == JsonToken.StartObject) records.Add(create(ReadId(reader)));
                else reader.Skip();
            return records;
        }

        public override void WriteJson(JsonWriter writer, List<T>? value, JsonSerializer serializer) => throw new NotSupportedException();

        private string ReadId(JsonReader reader)
        {
            string id = "";
            while (reader.Read() && reader.TokenType != JsonToken.EndObject)
                if (string.Equals((string?)reader.Value, key, StringComparison.OrdinalIgnoreCase)) id = reader.ReadAsString() ?? "";
                else reader.Skip();
            return id;
        }
    }
}
