/*
 * Shows how exactly the place and the direction are known. Build puts the nodes together, and
 * Follow sets the source and the targets, clears what an earlier search left and shows the card.
 * From then on OnUpdate reads the camera's two errors and gives each to its Measure, which sets a
 * number and a bar and answers the share reached. The share of the place also shrinks the disc.
 * Until Follow was called there is no source, and OnUpdate does nothing.
 */
using System.Numerics;

namespace Lumavo.AR;

/// <summary>Tells where to look while the place on earth is found, and how exactly it is known. A disc shrinks into the ring that it has to fit.</summary>
public sealed class LocatingCard : AbstractViewController
{
    /// <summary>
    /// The disc ends at the size of the ring, as OnUpdate scales it down to RingSize / DiscSize,
    /// which is 96 / 192 or one half.
    /// </summary>
    private const float TabletWidth = 1260, PhoneWidth = 984, Margin = 48, Gap = 42, DiscSize = 192, RingSize = 96, DotSize = 36, BarHeight = 12;

    /// <summary>What a measure needs for both, and what parts it from the other one.</summary>
    private const float NameAndNumber = 250, Between = 36;

    /// <summary>Metres and degrees at which a bar is empty.</summary>
    private const double EmptyPlace = 8, EmptyDirection = 25;

    private Node disc = null!;
    private Measure place = null!, direction = null!;
    private ArEarth? earth;
    private AccuracyMeasurement wanted;

    public static LocatingCard Build(Node ar)
    {
        var canvas = ar.Screen("Locating Canvas", CanvasOrder.Camera);
        var view = canvas.Child("Locating");
        view.Rect.Fill();
        float width = MobileDeviceInfo.GetDeviceType() == MobileDeviceInfo.MobileDeviceType.Tablet ? TabletWidth : PhoneWidth;
        // What is left for the words beside the sign: three gaps go to the card's padding on both
        // sides and the space between sign and words. A phone has 984 - 192 - 126 = 666, a tablet
        // 942.
        float room = width - DiscSize - 3 * Gap;
        var card = view.Safe().Card("Card", padding: (int)Gap);
        card.Rect.Pin(0.5f, 0, width, 100, 0, Margin);
        card.Add(new SizeFitter { Vertical = Fit.Preferred });
        card.Add(new UIPushAway());
        var row = card.Row("Content", Gap);

        var sign = row.Sized("Sign", DiscSize, DiscSize);
        Round("Outside", DiscSize, Theme.Colour("PositionColor").WithAlpha(0.14f));
        var disc = Round("Disc", DiscSize, Theme.Colour("PositionColor").WithAlpha(0.22f));
        Round("Ring", RingSize, Colour.Clear).Add(new Border { Colour = Theme.Colour("WayColor"), Width = 6 });
        Round("Dot", DotSize, Theme.Colour("PositionColor")).Add(new Border { Colour = Colour.White, Width = 6 });

        var words = row.Column("Words", 12);
        // The same number as minimum and preferred width, because the measures work out their own
        // widths from it.
        words.Add(new LayoutElement { PreferredWidth = room, MinimumWidth = room });
        words.Say("Body", "Locating.Title").Weight = 700;
        words.Say("Caption", "Locating.Message", "SecondInkColor");
        var measures = words.Row("Measures", Between, new Padding(0, 0, 12, 0));
        // Lets the second measure move below the first when each of them asks for the whole room.
        measures.Get<HorizontalLayout>()!.Wraps = true;
        return view.Add(new LocatingCard
        {
            disc = disc, place = new(measures, "Locating.Place", room), direction = new(measures, "Locating.Direction", room), disableViewNameLogging = true,
        });

        Node Round(string name, float size, Colour colour)
        {
            var node = sign.Child(name);
            node.Rect.Pin(0.5f, 0.5f, size, size);
            node.Add(new RoundedImage { Colour = colour, Radii = new(size / 2), TakesTouches = false });
            return node;
        }
    }

    public void Follow(ArEarth measured, AccuracyMeasurement target)
    {
        (earth, wanted) = (measured, target);
        // Without this the card would show the numbers and bars of the last search until new ones
        // arrive.
        place.Forget();
        direction.Forget();
        disc.LocalScale = Vector3.One;
        Show();
    }

    protected override void OnUpdate()
    {
        // The pose is used only while earth tracking is enabled; otherwise the last numbers stay
        // as they are.
        if (earth is not { State: ArEarthState.Enabled, CameraPose: var camera } || !isVisible) return;
        float share = place.Show(camera.HorizontalAccuracy, wanted.targetHorizontalAccuracy, EmptyPlace, CurrentLocationManager.FormatDistance);
        direction.Show(camera.YawAccuracy, wanted.targetYawAccuracy, EmptyDirection, static degrees => degrees.ToString("0°", Localisation.Culture));
        // Only the place moves the disc. At a share of 2/3 the scale is 1 - 0.5 * 2/3, about 0.67,
        // so the disc measures 128.
        disc.LocalScale = new(float.Lerp(1, RingSize / DiscSize, share));
    }

    /// <summary>A name, a number, and a bar that is full once that is exact enough.</summary>
    private sealed class Measure
    {
        private readonly TextGraphic number;
        private readonly Node fill;
        /// <summary>
        /// The last value shown, rounded to one decimal, or NaN when nothing has been written yet.
        /// </summary>
        private double said;

        /// <summary>Two stand beside each other as long as both names have room there.</summary>
        public Measure(Node under, string term, float room)
        {
            var column = under.Column(term, 12);
            var place = column.Add(new LayoutElement());
            // Half of the room less the space between: 315 on a phone, 453 on a tablet.
            float half = (room - Between) / 2;
            // At a factor of 1 a measure needs 250 and both fit side by side. At 1.5 it needs 375:
            // too much for the phone's 315, so each takes a whole line, while a tablet's 453 still
            // holds it.
            column.Add(new LetterWatch(letters => place.MinimumWidth = place.PreferredWidth = letters * NameAndNumber > half ? room : half));
            var line = column.Row("Line", 12);
            var name = line.Say("Caption", term, "SecondInkColor");
            (name.Wraps, name.Shortens) = (false, true);
            name.Node.Add(new LayoutElement { FlexibleWidth = 1, GivesWay = true });
            number = line.Say("Caption", "");
            (number.Align, number.Weight, number.Wraps) = (TextAlign.End, 600, false);
            var track = column.Sized("Track", float.NaN, BarHeight);
            track.Add(new RoundedImage { Colour = Theme.Colour("LineColor"), Radii = new(BarHeight / 2), TakesTouches = false });
            fill = track.Child("Fill");
            fill.Rect.InReadingOrder();
            fill.Add(new RoundedImage { Colour = Theme.Colour("WayColor"), Radii = new(BarHeight / 2), TakesTouches = false });
        }

        public void Forget()
        {
            (number.Text, said) = ("", double.NaN);
            // As wide as it is high, which with radii of half the height leaves a round dot, the
            // least that Show draws too.
            fill.Rect.Pin(0, 0.5f, BarHeight, BarHeight);
        }

        /// <summary>The share that is reached. Errors shrink by halves, so the bar does, too.</summary>
        public float Show(double value, double target, double empty, Func<double, string> write)
        {
            // With 8 m for empty and a target of 1 m, 4 m gives 1/3, 2 m gives 2/3 and 1 m gives
            // 1. Larger errors than 8 m stay at 0, smaller ones than the target at 1.
            float share = (float)Math.Clamp(Math.Log(empty / value) / Math.Log(empty / target), 0, 1);
            fill.Rect.Pin(0, 0.5f, MathF.Max(BarHeight, fill.Parent!.Rect.Width * share), BarHeight);
            double rounded = Math.Round(value, 1);
            // Text is written only when the first decimal changes, not in every frame. NaN differs
            // from every number, so the first value after Forget is always written.
            if (rounded != said) number.Text = write(value);
            said = rounded;
            return share;
        }
    }
}
