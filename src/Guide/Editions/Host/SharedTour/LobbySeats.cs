/*
 * Shows a head count as a large number inside a dotted ring of seats. Build creates all seats
 * once, and Show only writes the number and switches seats on or off, so a changing count creates
 * no nodes.
 */
using System.Numerics;
using SkiaSharp;

namespace Lumavo.General;

/// <summary>How many people are here, in a ring on which everybody has a seat; the guide's is on top.</summary>
internal sealed class LobbySeats : Component, IUiComponent
{
    /// <summary>
    /// Limits the ring, not the number: with ten people the number says 10 and eight seats are
    /// shown.
    /// </summary>
    private const int Seats = 8;
    private const float Height = 660, Ring = 480, Seat = 126, NumberSize = 240, Dot = 6;

    private TextGraphic number = null!;
    private Node ring = null!;

    public static LobbySeats Build(Node under)
    {
        var node = under.Sized("Seats", float.NaN, Height);
        var ring = node.Child("Ring");
        ring.Rect.Pin(0.5f, 0.5f, Ring, Ring);
        ring.Add(new Painting { Painter = PaintDots, TakesTouches = false });
        for (int i = 0; i < Seats; i++) AddSeat(ring, i);

        // A child of the outer node, not of the ring, because Show takes the ring's children by
        // index to be the seats.
        var number = node.Say("Display", "", nameof(ColorName.OnboardingForegroundColor));
        number.Node.Rect.Fill();
        (number.Align, number.Place, number.Size) = (TextAlign.Centre, TextPlace.Middle, NumberSize);
        return node.Add(new LobbySeats { number = number, ring = ring });
    }

    public void Show(int people)
    {
        number.Text = people.ToString(Localisation.Culture);
        // Relies on the seats having been added in order: three people switch on seats 0 to 2,
        // zero none.
        for (int i = 0; i < Seats; i++) ring.Children[i].Active = i < people;
    }

    /// <summary>Newcomers sit down to the guide's right and left in turn.</summary>
    private static void AddSeat(Node ring, int index)
    {
        // The whole-number division pairs the seats: index 0 gives 0°, 1 gives 45°, 2 gives -45°,
        // 3 gives 90°, and 7 ends at 180°, opposite the guide. Sine for x and cosine for y make 0°
        // the top and positive angles the right.
        float angle = (index + 1) / 2 * (index % 2 == 0 ? -1 : 1) * MathF.Tau / Seats;
        var seat = ring.Child("Seat");
        seat.Rect.Pin(0.5f, 0.5f, Seat, Seat, MathF.Sin(angle) * Ring / 2, MathF.Cos(angle) * Ring / 2);
        seat.Add(new RoundedImage { Colour = Theme.Colour(index == 0 ? "SurfaceColor" : "WayColor"), Radii = new(Seat / 2), TakesTouches = false });
        seat.Picture(index == 0 ? "footprints" : "user", 60, Theme.Colour(index == 0 ? "ViewForegroundColor" : "SurfaceColor")).Node.Rect.Pin(0.5f, 0.5f, 60, 60);
    }

    private static void PaintDots(SKCanvas canvas, Vector2 size)
    {
        // Dashes of almost no length become round dots through the round caps, 6 wide and about 24
        // apart. The circle has the same radius as the one the seats' centres lie on.
        using var dots = SKPathEffect.CreateDash([0.01f, 4 * Dot], 0);
        using var paint = new SKPaint
        {
            IsStroke = true, IsAntialias = true, StrokeWidth = Dot, StrokeCap = SKStrokeCap.Round, PathEffect = dots, Color = new(255, 255, 255, 150),
        };
        canvas.DrawCircle(size.X / 2, size.Y / 2, size.X / 2, paint);
    }
}
