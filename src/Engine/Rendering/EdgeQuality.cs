namespace Lumavo.Engine.Rendering;

/// <summary>
/// Decides whether edges are smoothed. They always are, except where the processor draws and can't keep up while things move;
/// as soon as they rest, the picture is drawn once more as it should be.
/// </summary>
internal sealed class EdgeQuality(bool isSoftware)
{
    /// <summary>Milliseconds of a frame: above the first it is too slow, below the second there is room for smooth edges.</summary>
    private const double TooSlow = 30, Comfortable = 11;

    /// <summary>Frames in a row before anything changes, so that one late frame doesn't count.</summary>
    private const int Patience = 6;

    private int strain, rest;

    public bool IsSmooth { get; private set; } = true;

    /// <summary>A frame was drawn and took so long.</summary>
    public void Took(double milliseconds)
    {
        rest = 0;
        if (!isSoftware) return;
        bool isUnhappy = IsSmooth ? milliseconds > TooSlow : milliseconds < Comfortable;
        strain = isUnhappy ? strain + 1 : 0;
        if (strain >= Patience) Switch(!IsSmooth);
    }

    /// <summary>Nothing changed in this frame. True when the picture should be drawn again, smoothly.</summary>
    public bool Rests()
    {
        if (IsSmooth || ++rest < Patience) return false;
        Switch(true);
        return true;
    }

    private void Switch(bool smooth) => (IsSmooth, strain, rest) = (smooth, 0, 0);
}
