using System.Numerics;

namespace Lumavo.UI.GuideMode.EditTools.CameraAdjustment;

/// <summary>Kept colours: a tap gives them to the scene, and a finger that rests offers to delete them.</summary>
public sealed class CameraPresetScript(CameraAdjustment preset, Graphic ring, TextGraphic label) : Component, IUiComponent
{
    private const float Width = 186, SwatchSize = 114, Ring = 9;

    private static readonly Colour NoColour = new(0.425f, 0.425f, 0.425f, 0.85f);

    private static Global Global => Global.Instance;

    private static CameraAdjustmentController Colours => Global.cameraAdjustmentController;

    /// <param name="changed">The names on this device are others now.</param>
    public static void Build(Node under, CameraAdjustment preset, Action changed)
    {
        var colour = preset.color.LengthSquared() < 1e-10f ? NoColour : new Colour(preset.color.X, preset.color.Y, preset.color.Z);
        var (node, ring, label) = BuildSwatch(under, preset.name!, colour);
        if (preset.canBeDeleted) label.Text = preset.name!;
        else label.SetTerm("Edit.Colours.Neutral");
        node.Add(new CameraPresetScript(preset, ring, label));
        LongPress.Build(node.Add(new Button()), () => Colours.Apply(preset), () => OfferDeletion(preset, changed));
    }

    /// <summary>The last one in the row keeps the present colours.</summary>
    public static void BuildNew(Node under, Action click)
    {
        var (node, _, label) = BuildSwatch(under, "Button.KeepColours", Theme.Colour("QuietFillColor"));
        node.FindNode("Swatch")!.Picture("plus", 54, Theme.Colour(ColorName.ViewForegroundColor)).Node.Rect.Pin(0.5f, 0.5f, 54, 54);
        label.SetTerm("Edit.Colours.Keep");
        node.Add(new Button()).Click += click;
    }

    protected override void OnEnabled()
    {
        Colours.OnColoursChanged += Show;
        Show();
    }

    protected override void OnDisabled() => Colours.OnColoursChanged -= Show;

    /// <summary>A ring tells which colours the scene has.</summary>
    private void Show()
    {
        var own = preset.Complete();
        bool isChosen = Colours.Values.TrueForAll(value => own.Exists(value.IsSame));
        ring.Node.Active = isChosen;
        label.Weight = isChosen ? 600 : 400;
    }

    private static void OfferDeletion(CameraAdjustment preset, Action changed)
    {
        if (!preset.canBeDeleted) return;
        Global.CreatePopup("Popup.CameraPreset.ConfirmDeletion", "Popup.Warning.ActionCannotBeUndone", [new("Button.Yes", Delete), new("Button.No")]);

        void Delete()
        {
            KeptColours.Remove(preset.name!);
            changed();
        }
    }

    private static (Node Node, Graphic Ring, Label Label) BuildSwatch(Node under, string name, Colour colour)
    {
        var node = under.Column(name, 12, new Padding(6, 0), Alignment.UpperCentre);
        node.Add(new LayoutElement { MinimumWidth = Width, PreferredWidth = Width });
        node.Add(new TouchSurface());
        var place = node.Sized("Swatch", SwatchSize + 4 * Ring, SwatchSize + 4 * Ring);
        var ring = place.Child("Ring");
        ring.Rect.Fill();
        var line = ring.Add(new RoundedImage { Colour = Theme.Colour(ColorName.ViewForegroundColor), Radii = new(SwatchSize), TakesTouches = false });
        var gap = ring.Child("Gap");
        gap.Rect.Fill(Ring);
        gap.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(SwatchSize), TakesTouches = false });
        var swatch = place.Child("Colour");
        swatch.Rect.Pin(0.5f, 0.5f, SwatchSize, SwatchSize);
        swatch.Add(new RoundedImage { Radii = new(SwatchSize / 2), TakesTouches = false });
        swatch.Add(new Gradient { From = colour, To = Colour.Mix(colour, Colour.Black, 0.18f).WithAlpha(colour.A) });
        ring.Active = false;
        var label = node.Write("Caption");
        (label.Align, label.Wraps, label.Shortens) = (TextAlign.Centre, false, true);
        return (node, line, label);
    }
}
