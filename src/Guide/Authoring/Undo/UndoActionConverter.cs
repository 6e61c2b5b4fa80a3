/*
 * Turns a step into a JSON object of three properties and builds it again on the receiving device.
 * Reading makes an empty step of the given kind and fills the objects that its Values and Before
 * return, so these must hand out the step's own state for the filling to have an effect. The
 * finished step is returned only if IsSound accepts it; otherwise the answer is null.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.UI.GuideMode.UndoRedo;

/// <summary>Steps as they travel to the devices of a group: their kind's number first, then their values.</summary>
public sealed class UndoActionConverter : JsonConverter
{
    private const string TypeKey = "actionType", ValuesKey = "actionValues", BeforeKey = "previousValues";

    /// <summary>A value of a wrong kind leaves what a new step has there.</summary>
    private static readonly JsonSerializer Plain = JsonSerializer.Create(new()
    {
        Culture = System.Globalization.CultureInfo.InvariantCulture,
        NullValueHandling = NullValueHandling.Ignore,
        Error = (_, fault) => fault.ErrorContext.Handled = true,
    });

    /// <summary>Empty records have their texts, and those that have none yet show it.</summary>
    private static readonly JsonSerializer Complete = JsonSerializer.Create(new() { Culture = System.Globalization.CultureInfo.InvariantCulture });

    public override bool CanConvert(Type objectType) => true;

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer)
    {
        if (value is not UndoAction action)
        {
            writer.WriteNull();
            return;
        }
        new JObject
        {
            [TypeKey] = (int)action.Type,
            [ValuesKey] = JObject.FromObject(action.Values, Complete),
            [BeforeKey] = action.Before is { } before ? JObject.FromObject(before, Complete) : JValue.CreateNull(),
        }.WriteTo(writer);
    }

    public override object? ReadJson(JsonReader reader, Type objectType, object? existingValue, JsonSerializer serializer)
    {
        if (JToken.ReadFrom(reader) is not JObject text) return null;
        // Json.NET holds whole numbers as long. A text, a fraction, or a number below 0 or above
        // int.MaxValue therefore counts as kind 0, for which Create has no step; 5 becomes
        // ObjectTranslateAction.
        var type = text[TypeKey] is JValue { Value: long and >= 0 and <= int.MaxValue and var known } ? (ActionType)known : ActionType.UndoAction;
        if (Create(type) is not { } action)
        {
            Log.Warning($"Unknown Undo Action type: {type}");
            return null;
        }
        if (text[ValuesKey] is JObject values) Fill(action.Values, values);
        if (action.Before is { } before && text[BeforeKey] is JObject previous) Fill(before, previous);
        if (action.IsSound) return action;
        Log.Warning($"A step of another device can't be followed: {type}");
        return null;
    }

    /// <summary>
    /// Kinds 0 and 2 and numbers without a name give null, which ReadJson logs and passes on. A
    /// kind that is to travel needs its line here.
    /// </summary>
    private static UndoAction? Create(ActionType type) => type switch
    {
        ActionType.CameraAdjustment => new CameraAdjustmentUndoAction(),
        ActionType.ObjectCreateAction => new ObjectCreateAction(),
        ActionType.ObjectRemoveAction => new ObjectRemoveAction(),
        ActionType.ObjectTranslateAction => new ObjectTranslateAction(),
        ActionType.ObjectPickupAction => new ObjectPickupAction(),
        ActionType.ObjectDropAction => new ObjectDropAction(),
        _ => null,
    };

    /// <summary>
    /// Overwrites only what the JSON names and Plain can convert. The rest keeps the new step's
    /// values, which is why IsSound is asked afterwards.
    /// </summary>
    private static void Fill(object target, JObject values)
    {
        using var reader = values.CreateReader();
        Plain.Populate(reader, target);
    }
}
