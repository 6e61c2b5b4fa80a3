using System.Numerics;
using Newtonsoft.Json;

namespace Lumavo.UI.GuideMode.UndoRedo;

/// <summary>Where an edited thing stands in what holds it, how it is turned, and its size.</summary>
public sealed class ObjectManipulationValues
{
    /// <summary>Metres, degrees and parts of its size that nobody sees.</summary>
    private const float LeastWay = 0.0005f, LeastTurn = 0.05f, LeastGrowth = 0.0005f;

    /// <summary>The node's, which is the id of its record.</summary>
    public string gameObjectName = "";

    public SceneObjectType objectType = SceneObjectType.Object;
    public float posX, posY, posZ;
    public float rotX, rotY, rotZ;
    public float scale;

    /// <summary>Where a scene was on earth. What its pose says of that may be some metres off.</summary>
    private Location.GeoLocation? onEarth;

    public ObjectManipulationValues() { }

    public ObjectManipulationValues(ObjectManipulationValues other)
    {
        (gameObjectName, objectType, scale, onEarth) = (other.gameObjectName, other.objectType, other.scale, other.onEarth);
        (posX, posY, posZ, rotX, rotY, rotZ) = (other.posX, other.posY, other.posZ, other.rotX, other.rotY, other.rotZ);
    }

    [JsonIgnore] public Vector3 Position => new(posX, posY, posZ);

    [JsonIgnore] public Quaternion Rotation => Angles.ToRotation(rotX, rotY, rotZ);

    /// <summary>A peer may send anything.</summary>
    [JsonIgnore] public bool IsSound => float.IsFinite(posX + posY + posZ + rotX + rotY + rotZ + scale);

    public static ObjectManipulationValues Of(Node node)
    {
        var (place, turn) = (node.LocalPosition, node.LocalAngles);
        return new()
        {
            posX = place.X, posY = place.Y, posZ = place.Z, rotX = turn.X, rotY = turn.Y, rotZ = turn.Z, scale = node.LocalScale.X,
            onEarth = EditedThings.FindScene(node) is { } scene ? new(scene.latitude, scene.longitude) : null,
        };
    }

    public static ObjectManipulationValues Of(SceneObjectRecord record) => new()
    {
        posX = record.sceneRelX, posY = record.sceneRelY, posZ = record.sceneRelZ,
        rotX = record.orientationX, rotY = record.orientationY, rotZ = record.orientationZ, scale = record.scale,
    };

    /// <summary>Gives a scene back the spot that it had.</summary>
    internal void RestoreSpot(SceneRecord scene)
    {
        if (onEarth is { } spot) (scene.latitude, scene.longitude) = (spot.latitude, spot.longitude);
    }

    /// <summary>The same for the node of that name and kind.</summary>
    public ObjectManipulationValues Naming(string name, SceneObjectType type) => new(this) { gameObjectName = name, objectType = type };

    public ObjectManipulationValues Clone() => new(this);

    public bool IsSamePlace(ObjectManipulationValues other) =>
        Vector3.Distance(Position, other.Position) < LeastWay && Angles.Between(Rotation, other.Rotation) < LeastTurn
        && MathF.Abs(scale - other.scale) <= LeastGrowth * MathF.Abs(scale);

    public override string ToString() => FormattableString.Invariant($"p: (x:{posX} y:{posY} z:{posZ}), r: ({rotX} {rotY} {rotZ}), s: {scale}");
}
