namespace Lumavo.Engine;

/// <summary>Float parameters by name for the sources of this group; "pitch" = 1 / rate keeps a voice's pitch.</summary>
public sealed class MixerGroup(string name)
{
    private const string PitchName = "pitch", VolumeName = "volume";

    public string Name { get; } = name;

    internal float Pitch { get; private set; } = 1;
    internal float Volume { get; private set; } = 1;

    /// <summary>False for unknown names.</summary>
    public bool Set(string parameter, float value)
    {
        if (!float.IsFinite(value)) return false;
        switch (parameter)
        {
            case PitchName:
                Pitch = Math.Clamp(value, 0.25f, 4);
                return true;
            case VolumeName:
                Volume = Math.Clamp(value, 0, 4);
                return true;
            default:
                return false;
        }
    }

    public float? Get(string parameter) => parameter switch
    {
        PitchName => Pitch,
        VolumeName => Volume,
        _ => null,
    };
}
