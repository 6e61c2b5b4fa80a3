namespace Lumavo.UI.Panels.POIPanel;

// In a group tour: how many have arrived at the scene, or that the others are still on their way.
public sealed partial class PoiBehaviour
{
    private const float BelowTop = 240;

    private IconImage? groupModeUserIndicatorImage;
    private RichLabel? groupModeUserIndicatorText;

    private Node? groupModeUserIndicator;

    public void SetGroupModeUserIndicatorActive(bool state)
    {
        if (state && groupModeUserIndicator is null) BuildIndicator();
        if (groupModeUserIndicator is not null) groupModeUserIndicator.Active = state;
    }

    /// <summary>Takes a term or the text itself; one that begins at the left asks for patience.</summary>
    public void SetGroupModeUserIndicatorText(string text, bool leftAligned)
    {
        if (groupModeUserIndicator is null) BuildIndicator();
        groupModeUserIndicatorText!.SetTerm(text);
        groupModeUserIndicatorImage!.Name = leftAligned ? "hourglass" : "users";
    }

    private void BuildIndicator()
    {
        groupModeUserIndicator = Node.Parent!.Screen("Group Canvas", CanvasOrder.Views).Safe()
            .Row("Group", spacing: 24, padding: new Padding(48, 30), alignment: Alignment.MiddleCentre);
        groupModeUserIndicator.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(60), TakesTouches = false });
        groupModeUserIndicator.Add(new SizeFitter { Horizontal = Fit.Preferred, Vertical = Fit.Preferred });
        groupModeUserIndicator.Rect.Pin(0.5f, 1, 0, 0, 0, -BelowTop);
        groupModeUserIndicatorImage = groupModeUserIndicator.Picture("users", 54, Theme.Colour(ColorName.ViewForegroundColor));
        groupModeUserIndicatorText = groupModeUserIndicator.Say("Label", "");
        groupModeUserIndicatorText.Wraps = false;
        groupModeUserIndicator.Active = false;
    }
}
