namespace Lumavo.General;

/// <summary>Movements by a share of what is left, made for sixty pictures a second, at any other rate.</summary>
public static class Sixtieths
{
    /// <summary>How much of the way this frame goes when every sixtieth of a second goes that share of what is left.</summary>
    public static float Share(float each) => 1 - MathF.Pow(1 - Math.Clamp(each, 0, 1), Clock.Delta * 60);
}
