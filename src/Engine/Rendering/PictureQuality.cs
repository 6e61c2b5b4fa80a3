namespace Lumavo.Engine.Rendering;

/// <summary>
/// Decides how finely moving pictures are drawn: always as they should be, except where the processor draws and can't keep up.
/// Then edges are no longer smoothed, and what costs most gets fewer pixels. At rest the picture is drawn once more as it should be.
/// </summary>
internal sealed class PictureQuality(bool isSoftware)
{
    /// <summary>Who takes one photo takes another; after so long, what they need is given back.</summary>
    public const double SecondsBetweenPhotos = 30;

    /// <summary>Milliseconds of a frame: above the first it is too slow, below the second there is room for more.</summary>
    private const double TooSlow = 30, Comfortable = 11;

    /// <summary>Frames in a row before anything changes: one late frame doesn't count, and what grows too soon shrinks again.</summary>
    private const int PatienceToShrink = 6, PatienceToGrow = 45;

    /// <summary>Frames without a change after which a picture rests.</summary>
    private const int Rest = 6;

    private static readonly float[] Shares = [1, 0.8f, 0.67f, 0.57f];

    private int level, slow, quick, still;
    private bool isAtRest;

    /// <summary>While a photo is taken, time doesn't matter.</summary>
    public bool IsForPhoto { get; set; }

    public bool IsSmooth => IsForPhoto || isAtRest || level == 0;

    /// <summary>Pixels per pixel of the screen, along each side, for pictures that cost much.</summary>
    public float Share => IsForPhoto || isAtRest ? 1 : Shares[level];

    /// <summary>Something has changed, and a frame is about to be drawn.</summary>
    public void Moves() => (isAtRest, still) = (false, 0);

    /// <summary>A frame was drawn and took so long.</summary>
    public void Took(double milliseconds)
    {
        if (!isSoftware || isAtRest) return;
        slow = milliseconds > TooSlow ? slow + 1 : 0;
        quick = milliseconds < Comfortable ? quick + 1 : 0;
        if (slow >= PatienceToShrink && level < Shares.Length - 1) Switch(level + 1);
        else if (quick >= PatienceToGrow && level > 0) Switch(level - 1);
    }

    /// <summary>Nothing changed in this frame. True when the picture should be drawn again, as it should be.</summary>
    public bool Rests()
    {
        if (IsSmooth || ++still < Rest) return false;
        return isAtRest = true;
    }

    private void Switch(int to) => (level, slow, quick) = (to, 0, 0);
}
