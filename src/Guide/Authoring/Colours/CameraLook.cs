using System.Numerics;

namespace Lumavo.UI.GuideMode.EditTools.CameraAdjustment;

/// <summary>How the camera's picture looks, as its shader reads it.</summary>
internal readonly record struct CameraLook(float Brightness, float Contrast, float Saturation, float BlendAmount, Colour Tint, int Blend)
{
    /// <summary>What is seen now. Switched off, all values are neutral.</summary>
    public static CameraLook Present => Shader.GetGlobalFloat(CameraAdjustment.Bypass) > 0.5f
        ? new(50, 50, 50, 0, Colour.White, 0)
        : new(
            Shader.GetGlobalFloat(CameraAdjustment.Brightness), Shader.GetGlobalFloat(CameraAdjustment.Contrast),
            Shader.GetGlobalFloat(CameraAdjustment.Saturation), Shader.GetGlobalFloat(CameraAdjustment.BlendAmount),
            Shader.GetGlobalColour(CameraAdjustment.Tint), Shader.GetGlobalInt(CameraAdjustment.Blend));

    public static void Show(CameraAdjustmentProperty value)
    {
        switch ((ComponentType)value.componentType)
        {
            case ComponentType.Slider or ComponentType.Toggle: Shader.SetGlobal(value.shaderProperty!, value.value1); break;
            case ComponentType.Dropdown: Shader.SetGlobalInt(value.shaderProperty!, (int)value.value1); break;
            case ComponentType.ColorSlider: Shader.SetGlobal(value.shaderProperty!, new Colour(value.value1, value.value2, value.value3)); break;
        }
    }

    public void Show()
    {
        Shader.SetGlobal(CameraAdjustment.Bypass, 0f);
        Shader.SetGlobal(CameraAdjustment.Brightness, Brightness);
        Shader.SetGlobal(CameraAdjustment.Contrast, Contrast);
        Shader.SetGlobal(CameraAdjustment.Saturation, Saturation);
        Shader.SetGlobal(CameraAdjustment.BlendAmount, BlendAmount);
        Shader.SetGlobal(CameraAdjustment.Tint, Tint);
        Shader.SetGlobalInt(CameraAdjustment.Blend, Blend);
    }

    /// <summary>What the shader makes of a colour. Shadows of things lie in the picture and have to go with it.</summary>
    public Colour Grade(Colour colour)
    {
        float light = Brightness / 50;
        var seen = light > 1 ? new(Lit(colour.R), Lit(colour.G), Lit(colour.B)) : new Vector3(colour.R, colour.G, colour.B) * light;
        seen = (seen - new Vector3(0.5f)) * (Contrast / 50) + new Vector3(0.5f);
        seen = Vector3.Clamp(Vector3.Lerp(new(Vector3.Dot(seen, new(0.2126f, 0.7152f, 0.0722f))), seen, Saturation / 50), Vector3.Zero, Vector3.One);
        seen = Vector3.Lerp(seen, Blended(seen, new(Tint.R, Tint.G, Tint.B)), BlendAmount / 100);
        return new(seen.X, seen.Y, seen.Z, colour.A);

        float Lit(float part) => 1 - MathF.Pow(1 - part, light);
    }

    private Vector3 Blended(Vector3 below, Vector3 above)
    {
        var (product, screen) = (below * above, Vector3.One - (Vector3.One - below) * (Vector3.One - above));
        return Blend switch
        {
            1 => product,
            2 => screen,
            3 => new(Over(0), Over(1), Over(2)),
            _ => above,
        };

        float Over(int part) => below[part] < 0.5f ? 2 * product[part] : 2 * screen[part] - 1;
    }

    /// <summary>On the way from one to the other. The way of blending changes only while nothing of it is seen.</summary>
    public static CameraLook Between(CameraLook from, CameraLook to, float share)
    {
        var (tint, blend, amount) = (Colour.Mix(from.Tint, to.Tint, share), to.Blend, float.Lerp(from.BlendAmount, to.BlendAmount, share));
        if (from.BlendAmount == 0) tint = to.Tint;
        else if (to.BlendAmount == 0) (tint, blend) = (from.Tint, from.Blend);
        else if (from.Blend != to.Blend)
            (tint, blend, amount) = share < 0.5f ? (from.Tint, from.Blend, from.BlendAmount * (1 - 2 * share)) : (to.Tint, to.Blend, to.BlendAmount * (2 * share - 1));
        return new(
            float.Lerp(from.Brightness, to.Brightness, share), float.Lerp(from.Contrast, to.Contrast, share),
            float.Lerp(from.Saturation, to.Saturation, share), amount, tint, blend);
    }
}
