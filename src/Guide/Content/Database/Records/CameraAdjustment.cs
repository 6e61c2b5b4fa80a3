using System.Numerics;

namespace Lumavo.UI.GuideMode.EditTools.CameraAdjustment;

/// <summary>How a value is set, and what it is for the shader; the numbers are stored.</summary>
public enum ComponentType { Slider = 0, Dropdown = 1, ColorSlider = 2, Toggle = 3 }

/// <summary>Colours for the camera's picture: those of a scene, or some that an author has kept under a name.</summary>
public sealed class CameraAdjustment
{
    public const string Brightness = "ca_brightness", Contrast = "ca_contrast", Saturation = "ca_saturation";
    public const string BlendAmount = "ca_blend_amount", Tint = "ca_tint_color", Blend = "ca_blend", Bypass = "ca_bypass_all";

    public string? name;

    /// <summary>Shown beside the name; black stands for none.</summary>
    public Vector3 color;

    /// <summary>None leaves the picture as it is.</summary>
    public List<CameraAdjustmentProperty>? properties;

    public bool canBeDeleted = true;

    /// <summary>The picture as the camera gives it.</summary>
    public static CameraAdjustment GetNeutralPreset() => new()
    {
        name = "Neutral",
        canBeDeleted = false,
        properties =
        [
            new(Brightness, ComponentType.Slider, 50),
            new(Contrast, ComponentType.Slider, 50),
            new(Saturation, ComponentType.Slider, 50),
            new(BlendAmount, ComponentType.Slider, 0),
            new(Tint, ComponentType.ColorSlider, 1) { value2 = 1, value3 = 1 },
            new(Blend, ComponentType.Dropdown, 0),
            new(Bypass, ComponentType.Toggle, 0),
        ],
    };

    /// <summary>Copies of all values in their order; those that it lacks are neutral.</summary>
    public List<CameraAdjustmentProperty> Complete() =>
        GetNeutralPreset().properties!.ConvertAll(neutral => properties?.Find(neutral.IsSoundOther) is { } own ? own.Clone() : neutral);
}

/// <summary>One value of the camera's picture.</summary>
public sealed class CameraAdjustmentProperty
{
    /// <summary>The global shader value that it sets.</summary>
    public string? shaderProperty;

    public int componentType;

    /// <summary>The value, or the red, green and blue of a colour; the fourth is that colour's place on its slider.</summary>
    public float value1, value2, value3, value4;

    /// <summary>On the last step of several that are taken back as one: how many others there are.</summary>
    public int numberOfPropertiesInPreset;

    public CameraAdjustmentProperty() { }

    public CameraAdjustmentProperty(string shaderProperty, ComponentType type, float value) =>
        (this.shaderProperty, componentType, value1) = (shaderProperty, (int)type, value);

    /// <summary>A single value, whatever it came with.</summary>
    public CameraAdjustmentProperty Clone()
    {
        var copy = (CameraAdjustmentProperty)MemberwiseClone();
        copy.numberOfPropertiesInPreset = 0;
        return copy;
    }

    public bool IsSame(CameraAdjustmentProperty other) =>
        (shaderProperty, value1, value2, value3, value4) == (other.shaderProperty, other.value1, other.value2, other.value3, other.value4);

    /// <summary>Whether the other one can take this one's place.</summary>
    internal bool IsSoundOther(CameraAdjustmentProperty? other) =>
        other is not null && other.shaderProperty == shaderProperty && other.componentType == componentType
        && float.IsFinite(other.value1 + other.value2 + other.value3 + other.value4);
}
