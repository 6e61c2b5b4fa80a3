using System.Numerics;

namespace Lumavo.General;

/// <summary>
/// Old façades, put up where they stood: scenes of their own, which the host opens without the rest of the guide. A splash and
/// a film lead to the choice of a place, and the choice to the place itself.
/// </summary>
public static partial class FacadeScenes
{
    /// <summary>Where the host begins.</summary>
    public const string Start = "Memoriva Splash";

    public const string Manager = "Anchor Manager", Choice = "Select Anchor";

    private const float ShadedShare = 0.68f;

    private const string Place = "Anchor Placement";

    /// <summary>Call it right after the main scene's definition: the place is known by its position among the scenes.</summary>
    public static void Define(Edition edition)
    {
        if (Resources.KindOf("Localization/English") is null) return;
        SQLConfig.header = SettingAddress.Resolve(edition.Configuration.anchorFormAddress) ?? "";
        Scenes.Define(Place, BuildPlace);
        Scenes.Define(Start, BuildStart);
        Scenes.Define(Manager, static scene =>
        {
            // The choice takes a moment to build.
            scene.Screen("Canvas", CanvasOrder.Views).Filling("Ground").Add(new Image { Colour = Theme.Colour(ColorName.ViewBackgroundColor) });
            scene.Root("Anchor Manager").Add(new AnchorManager());
            scene.Root("Anchor To Look").Add(new AnchorToLook());
            scene.Root("Load Scene").Add(new LoadScene());
        });
        Scenes.Define(Choice, BuildChoice);
    }

    private static Node Screen(this Scene scene, string name, CanvasOrder order)
    {
        if (Scenes.Find<DetectDeviceOrientationChange>() is null) scene.Root("Orientation").Add(new DetectDeviceOrientationChange());
        var canvas = scene.Root(name);
        canvas.Add(new Canvas { SortOrder = (int)order });
        return canvas.SizedForDevice();
    }

    private static Node Filling(this Node under, string name, bool visible = true)
    {
        var node = under.Child(name);
        node.Rect.Fill();
        node.Active = visible;
        return node;
    }

    /// <summary>Words at the foot of a picture stand on a soft dark ground.</summary>
    private static Node ShadeFoot(this Node under, string name)
    {
        var shade = under.Child(name);
        shade.Rect.Fill().Anchor(Vector2.Zero, new(1, ShadedShare));
        var dark = Theme.Colour(ColorName.OnboardingBackgroundColor);
        shade.Add(new Image { TakesTouches = false });
        shade.Add(new Gradient { From = dark.WithAlpha(0), To = dark });
        return shade;
    }

    private static RichLabel Tell(this Node under, string textClass, string key, string? colour = null) => under.Say(textClass, key, colour).FromTable();

    private static Button FromTable(this Button button)
    {
        button.Node.Find<RichLabel>(includeInactive: true)!.FromTable();
        return button;
    }

    private static RichLabel FromTable(this RichLabel label)
    {
        label.Node.Add(new LocalizeVardu { localizationKey = label.Text });
        return label;
    }
}
