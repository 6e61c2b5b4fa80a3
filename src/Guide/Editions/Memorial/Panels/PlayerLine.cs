/*
 * Lays out the player for one voice and ties its parts to a single AudioSource. PlaysAndPauses
 * starts and holds that source from the button, while AudioController reads it to fill the line
 * and write the times. Player returns the source without a clip, which the caller has to set.
 */
using System.Numerics;

namespace Lumavo.General;

/// <summary>A button, a line that fills while a voice plays, and below it the times. The line is the player that all else stands on.</summary>
internal static class PlayerLine
{
    private const float Thickness = 0.016f, ButtonSize = 0.22f, Between = 0.06f;

    /// <summary>The source's own first child is the button's icon.</summary>
    public static AudioSource Player(this Node under, float width, float y)
    {
        // A width of 1.42 leaves 1.42 - 0.22 - 0.06 = 1.14 for the line. It moves right by (1.42 -
        // 1.14) / 2 = 0.14, which makes room for the button on its left.
        float length = width - ButtonSize - Between;
        var player = under.Field("Player", length, Thickness, (width - length) / 2, y);
        var line = player.Add(new RoundedImage
        {
            Colour = Theme.Colour("AccentColor"), Radii = new(Thickness / 2),
            FillKind = FillKind.Horizontal, Fill = 0, TakesTouches = false,
        });
        var story = player.Field("Story", ButtonSize, ButtonSize, -(length + ButtonSize) / 2 - Between, 0);
        var source = story.Add(new AudioSource());
        story.Round("play", "Memoriva.Play", "AccentColor", "PrimaryButtonForegroundColor");
        var icon = story.Children[0].Get<IconImage>()!;
        icon.IsFilled = true;
        // Added after Round, because PlaysAndPauses looks for the Button just once, in OnCreated.
        story.Add(new PlaysAndPauses { source = source, icon = icon });
        player.Field("Track", length, Thickness).Add(new RoundedImage
        {
            Colour = Theme.Colour("ViewForegroundColor").WithAlpha(0.12f), Radii = new(Thickness / 2), TakesTouches = false,
        });
        story.Add(new AudioController { AS = source, FillImage = line, CurrentTime = Time("Time", TextAlign.Start), TotalTime = Time("Length", TextAlign.End) });
        return source;

        Label Time(string name, TextAlign align)
        {
            var label = player.Field(name, length, 0.08f, 0, -0.07f).Letters("Caption", "ThirdInkColor");
            label.Align = align;
            return label;
        }
    }
}
