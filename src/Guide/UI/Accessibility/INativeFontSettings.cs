namespace _Lumavo.Scripts.General.NativeFontSettings;

/// <summary>How the device's owner wants to read.</summary>
public interface INativeFontSettings
{
    bool GetIsBold();

    float GetFontScale();
}

public sealed class NativeFontSettingsAndroid : INativeFontSettings
{
    public bool GetIsBold() => Device.BoldText || Device.HighContrastText;

    public float GetFontScale() => Device.FontScale;
}

/// <summary>These devices don't tell: texts stay as designed. Nothing here creates it.</summary>
public sealed class NativeFontSettingsiOS : INativeFontSettings
{
    public bool GetIsBold() => false;

    public float GetFontScale() => 1;
}
