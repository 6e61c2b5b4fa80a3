using System.Numerics;

namespace Lumavo.UI.GuideMode.EditTools.CameraAdjustment;

/// <summary>Colour grading of the camera picture.</summary>
public sealed class CameraAdjustment
{
    public string? name;
    public Vector3 color;
    public List<CameraAdjustmentProperty>? properties;
    public bool canBeDeleted = true;
}

/// <summary>One adjusted value of the camera picture.</summary>
public sealed class CameraAdjustmentProperty
{
    /// <summary>The global shader value that it sets.</summary>
    public string? shaderProperty;

    public int componentType;
    public float value1, value2, value3, value4;
    public int numberOfPropertiesInPreset;
}
