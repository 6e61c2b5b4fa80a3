namespace Lumavo.AR;

internal static class Hint
{
    /// <summary>A few words on the camera's picture, just wide enough for them; their place is up to the caller.</summary>
    public static Node Build(Node under, string term)
    {
        var chip = under.Chip(term).Node.Parent!;
        chip.Get<RoundedImage>()!.Colour = Theme.Colour("SurfaceColor");
        chip.Add(new SizeFitter { Horizontal = Fit.Preferred, Vertical = Fit.Preferred });
        chip.Add(new Shadow { Softness = 42, Offset = new(0, -12), Colour = Colour.Black.WithAlpha(0.14f) });
        return chip;
    }
}
