/*
 * Builds the view for choosing a spot on the map, and moves the two marks that it draws there.
 * Build is the way to get a working instance: it fills the fields and ties the buttons to GoBack
 * and TakeSpot. SayFor then words the view for one place, while MarkOldSpot and Lift are called on
 * each late update to follow the map.
 */
using System.Numerics;

namespace Lumavo.UI.GuideMode.Timebase;

internal sealed partial class PlacementView
{
    private const float Margin = 48, PinSize = 190, PinHeight = 260, ButtonWidth = 960;

    private TextGraphic question = null!, number = null!;
    private Node pin = null!, oldSpot = null!;

    public static PlacementView Build(Node ui)
    {
        var canvas = ui.Screen("Placement Canvas", CanvasOrder.Views);
        var view = canvas.Child("Placement");
        view.Rect.Fill();
        var made = new PlacementView { ClosesOnBack = true };
        made.BuildOldSpot(view);
        made.BuildPin(view);
        var safe = view.Safe();
        var top = safe.Row("Top", 36, alignment: Alignment.UpperLeft);
        // Stretched along the top edge: a width of minus 96 leaves 48 free at either side, and the
        // height of 0 is left to the SizeFitter.
        top.Rect.Anchor(Vector2.UnitY, Vector2.One);
        (top.Rect.Pivot, top.Rect.SizeDelta, top.Rect.Anchored) = (new(0.5f, 1), new(-2 * Margin, 0), new(0, -Margin));
        top.Add(new SizeFitter { Vertical = Fit.Preferred });
        var chip = top.Row("Question", 0, new Padding(48, 48, 36, 36));
        chip.Add(new LayoutElement { MinimumWidth = 0 });
        chip.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(69), TakesTouches = false });
        chip.Add(new Shadow { Softness = 42, Offset = new(0, -12) });
        made.question = chip.Write("Label");
        // Takes the width that is left over, which pushes the cancel button to the far end.
        top.Child("Gap").Add(new LayoutElement { FlexibleWidth = 1 });
        top.RoundButton("x", made.GoBack).Node.Called("Button.Cancel");
        var here = safe.PrimaryButton("Editor.Placing.Here", made.TakeSpot, "check").Node;
        // At most 960 wide, less on a narrow screen: 900 units across give 900 - 96 = 804.
        here.Rect.Pin(0.5f, 0, MathF.Min(ButtonWidth, Screen.Width / Screen.UnitScale - 2 * Margin), Pieces.ButtonHeight, 0, Margin);
        return view.Add(made);
    }

    /// <summary>A drop whose tip is the middle of the map.</summary>
    private void BuildPin(Node view)
    {
        // A child of the view and not of the pin, so it stays on the ground when Lift raises the
        // pin.
        var shade = view.Child("Shade");
        shade.Rect.Pin(0.5f, 0.5f, 66, 24);
        shade.Add(new RoundedImage { Colour = Theme.Colour(ColorName.ViewForegroundColor).WithAlpha(0.35f), Radii = new(12), TakesTouches = false });
        pin = view.Child("Pin");
        pin.Rect.Pin(0.5f, 0.5f, PinSize, PinHeight);
        // With the pivot at the bottom, the tip and not the middle of the pin lies on the centre
        // that TakeSpot reads.
        pin.Rect.Pivot = new(0.5f, 0);
        pin.Rect.Anchored = Vector2.Zero;
        const float half = PinSize / 2;
        var drop = pin.Child("Drop");
        drop.Rect.Pin(0.5f, 0, PinSize, PinSize);
        drop.Rect.Pivot = new(0.5f, 0.5f);
        // Turned, the one square corner reaches down to the tip.
        drop.Rect.Anchored = new(0, half * MathF.Sqrt(2));
        // Half the diagonal of the square is 95 × 1.414, about 134, which is how far its middle
        // stands above the tip.
        drop.LocalAngles = new(0, 0, 45);
        drop.Add(new RoundedImage { Colour = Theme.Colour("AccentColor"), Radii = new(half, half, half, 0), TakesTouches = false });
        // Beside the drop and not inside it, else the number would be turned by 45 degrees too.
        var label = pin.Child("Number");
        label.Rect.Pin(0.5f, 0, PinSize, PinSize);
        (label.Rect.Pivot, label.Rect.Anchored) = (new(0.5f, 0.5f), new(0, half * MathF.Sqrt(2)));
        number = label.Say("Title", "");
        number.Node.Rect.Fill();
        (number.Colour, number.Align, number.Place) = (Colour.White, TextAlign.Centre, TextPlace.Middle);
    }

    private void BuildOldSpot(Node view)
    {
        const float size = 108;
        oldSpot = view.Child("Old Spot");
        oldSpot.Rect.Pin(0, 0, size, size);
        // Anchored at the lower left corner and held by its middle, so that MarkOldSpot can set a
        // screen position as it is.
        oldSpot.Rect.Pivot = new(0.5f, 0.5f);
        oldSpot.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor").WithAlpha(0.5f), Radii = new(size / 2), TakesTouches = false });
        oldSpot.Add(new Border { Colour = Theme.Colour("ThirdInkColor"), Width = 6, Dash = 15 });
    }

    private void SayFor(StationRecord station)
    {
        question.Text = Localisation.Translate("Editor.Placing.Title").Replace("{place}", station.GetTitle(), StringComparison.Ordinal);
        number.Text = station.GetNumber();
    }

    /// <summary>
    /// Screen pixels become canvas units: at a scale of 3, pixel 600 lies at 200.
    /// </summary>
    private void MarkOldSpot(Vector3 onScreen) => oldSpot.Rect.Anchored = new Vector2(onScreen.X, onScreen.Y) / Node.Above<Canvas>()!.ScaleFactor;

    private void Lift(bool raise)
    {
        // Called on each late update, so an unchanged state must not start the movement again.
        if (raise == isRaised) return;
        isRaised = raise;
        // A rise that is still running would pull against the fall that follows it.
        Tweens.Kill(pin);
        pin.AnchoredTo(new Vector2(0, raise ? Raised : 0), RiseSeconds);
    }
}
