/*
 * Passes a source's position and forward direction to the materials of chosen renderers. OnEnabled
 * gathers the materials and starts the Follow routine if a property asks for Position or Rotation.
 * Follow looks at the source once per interval and lets Tell write what has changed. The static
 * methods stand apart from this: they set one value on a material the caller hands in, and do
 * nothing if it doesn't exist.
 */
using System.Collections;
using System.Numerics;

namespace Lumavo.General;

/// <summary>What a shader is told.</summary>
public enum PropertyType { Color, Float, Vector, Texture, Position, Rotation }

/// <summary>A shader's property with its value.</summary>
public sealed class MaterialProperty
{
    /// <summary>Such as "_endNodePosition".</summary>
    [Setting] public string propertyName = "";

    [Setting] public float value;
    /// <summary>
    /// For Position and Rotation, Tell overwrites this with what it last sent.
    /// </summary>
    [Setting] public Vector4 vector;
    [Setting] public Colour color;
    [Setting] public Texture? texture;

    /// <summary>Position and Rotation are those of the source; the others are set from code.</summary>
    [Setting] public PropertyType type;
}

/// <summary>Tells the shaders of some things where another thing is, and where it looks.</summary>
[Content("ContentMaterialPropertiesUpdater")]
public sealed class ContentMaterialPropertiesUpdater : Component
{
    /// <summary>
    /// Compared with a squared distance, so it stands for a move of 0.00001.
    /// </summary>
    private const float Moved = 1e-10f;

    /// <summary>Seconds between two looks.</summary>
    [Setting] public float updateInterval = 1;

    [Setting] public Renderer[] renderer = [];
    [Setting] public Node? sourceObject;
    [Setting] public MaterialProperty[] materialProperties = [];

    /// <summary>
    /// Gathered when the component is enabled; a change to the renderers counts from the next time.
    /// </summary>
    private Material[] _materials = [];
    private bool _isRunning;
    private Routine? runner;
    private Wait? waitForSeconds;
    private Vector3 _lastPosition, _lastForwardVector;

    public static void UpdateFloatProperty(Material? material, string property, float value)
    {
        if (material.Exists()) material.Set(property, value);
    }

    public static void UpdateVectorProperty(Material? material, string property, Vector3 value)
    {
        if (material.Exists()) material.Set(property, new Vector4(value, 0));
    }

    public static void UpdateColorProperty(Material? material, string property, Colour value)
    {
        if (material.Exists()) material.Set(property, value);
    }

    public static void UpdateTextureProperty(Material? material, string property, Texture? value)
    {
        if (material.Exists()) material.Set(property, value);
    }

    protected override void OnEnabled()
    {
        _materials = [.. renderer.Where(one => one.Exists()).SelectMany(one => one.Materials).OfType<Material>()];
        if (_isRunning || !Array.Exists(materialProperties, property => property.type is PropertyType.Position or PropertyType.Rotation)) return;
        // A negative interval counts as 0.
        waitForSeconds = Wait.Seconds(Math.Max(0, updateInterval));
        runner = StartRoutine(Follow());
    }

    protected override void OnDisabled()
    {
        if (!_isRunning) return;
        runner?.Stop();
        // Lowered here because a stopped routine doesn't reach its own last line, and OnEnabled
        // starts none while this is set.
        _isRunning = false;
    }

    private IEnumerator Follow()
    {
        _isRunning = true;
        // Ends by itself once the source is gone; enabling the component again is what starts a
        // new one.
        while (_isRunning && sourceObject.Exists())
        {
            Tell(PropertyType.Position, sourceObject.Position, ref _lastPosition);
            Tell(PropertyType.Rotation, sourceObject.Forward, ref _lastForwardVector);
            yield return waitForSeconds;
        }
        yield return null;
        _isRunning = false;
    }

    private void Tell(PropertyType type, Vector3 now, ref Vector3 last)
    {
        if (Vector3.DistanceSquared(now, last) < Moved) return;
        last = now;
        // The first property of the type is the one served. Rotation carries a direction, not
        // angles: looking along Z sends (0, 0, 1, 0).
        if (Array.Find(materialProperties, known => known.type == type) is not { } property) return;
        property.vector = new(now, 0);
        foreach (var material in _materials)
            if (material.Exists() && material.Has(property.propertyName)) material.Set(property.propertyName, property.vector);
    }
}
