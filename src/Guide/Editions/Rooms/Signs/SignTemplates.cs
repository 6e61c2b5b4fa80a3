/*
 * Describes the two kinds of node that hang in the house, each a world canvas with its look and
 * the components that move, turn and fade it. MavrenSignageManager creates the signs and fills in
 * their titles, and RoomTrackingBehaviour creates the hallway markers and places both.
 */
namespace Lumavo.General;

/// <summary>What signs and hallway markers look like.</summary>
internal static class SignTemplates
{
    /// <summary>
    /// Interface units per metre: the root is scaled by 1/840, so a marker of 132 units is about
    /// 0.16 m wide.
    /// </summary>
    private const float Metre = 840, Density = 1;

    /// <summary>White words on ink, as wide as they need.</summary>
    public static readonly Template Sign = Template.Of("Sign", root =>
    {
        root.LocalScale = new(1 / Metre);
        root.Add(new Canvas { Kind = CanvasKind.World, Density = Density });
        root.Add(new HorizontalLayout { Padding = new(48, 48, 30, 33), Alignment = Alignment.MiddleCentre });
        root.Add(new SizeFitter { Horizontal = Fit.Preferred, Vertical = Fit.Preferred });
        root.Add(new RoundedImage { Colour = Theme.Colour(ColorName.ViewForegroundColor), Radii = new(36), TakesTouches = false });
        // TitlesOf finds the text by this node name; under another one the sign would get neither
        // title nor translation.
        var title = root.Child(MavrenSignageManager.TitleNode);
        title.Add(new Label { Font = "Inter Display", Weight = 700, Size = 66, Tracking = -1, Colour = Theme.Colour("SurfaceColor"), Wraps = false, TakesTouches = false });
        root.Add(new MavrenSignageBehaviour());
        root.Add(new ReadFromBothSides());
        // The inner Add hands back the group whose alpha SeenNearby fades.
        root.Add(new SeenNearby(root.Add(new CanvasGroup { BlocksInput = false })));
    });

    /// <summary>A teal disc with steps: here the way goes on.</summary>
    public static readonly Template Hallway = Template.Of("Hallway marker", root =>
    {
        const float size = 132, icon = 78;
        root.LocalScale = new(1 / Metre);
        root.Add(new Canvas { Kind = CanvasKind.World, Density = Density });
        // Nothing fits this canvas to its content, so its size is fixed; half of it as radius
        // makes the disc.
        root.Rect.SizeDelta = new(size);
        root.Add(new RoundedImage { Colour = Theme.Colour("WayColor"), Radii = new(size / 2), TakesTouches = false });
        var steps = root.Child("Steps");
        steps.Rect.Pin(0.5f, 0.5f, icon, icon);
        steps.Add(new IconImage { Name = "footprints", Colour = Colour.White, TakesTouches = false });
        root.Add(new HallwayOffset());
        root.Add(new TurnToVisitor());
        root.Add(new SeenNearby(root.Add(new CanvasGroup { BlocksInput = false })));
    });
}
