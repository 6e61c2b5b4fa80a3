namespace Lumavo.AR;

/// <summary>A distance on a small plate that stands in the place itself, readable before sky and ground alike.</summary>
internal static class DistanceSign
{
    private const float Units = 300;

    /// <summary>Its front looks along −z.</summary>
    public static Label Build(Node sign, float metresWide)
    {
        sign.LocalScale = new(metresWide / Units);
        sign.Add(new Canvas { Kind = CanvasKind.World });
        sign.Rect.SizeDelta = new(Units, Units / 3);
        sign.Add(new RoundedImage { Colour = Theme.Colour(ColorName.NavigationTargetBackgroundColor), Radii = new(Units / 6), TakesTouches = false });
        var text = sign.Child("Text");
        text.Rect.Fill();
        return text.Add(new Label
        {
            Size = 51, Weight = 600, Align = TextAlign.Centre, Colour = Theme.Colour(ColorName.NavigationTargetForegroundColor), TakesTouches = false,
        });
    }
}
