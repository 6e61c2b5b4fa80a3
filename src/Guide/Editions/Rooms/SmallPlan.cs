/*
 * Draws the house from above and moves a person, a trail and a room mark over it. Build makes the
 * nodes and subscribes to HasRooms, so it has to run before the rooms are read. Draw then gathers
 * the outlines and sets scale and shown, on which ToPlan and thus everything placed on the picture
 * depends. While scale is 0, OnLateUpdate and Mark place nothing.
 */
using System.Numerics;

namespace Lumavo.General;

/// <summary>The house seen from above: where the visitor is, which way they look, and how they came.</summary>
/// <param name="above">Floats above the visitor.</param>
internal sealed class SmallPlan(RoomTrackingBehaviour plan, HouseFile house, Node above) : Component, IUiComponent
{
    public const float Width = 480, Height = 330;

    /// <summary>
    /// Rim, DotSize and PersonSize are interface units; Margin, Step and LeastMove are metres on
    /// the floor; LeastTurn is in degrees.
    /// </summary>
    private const float Rim = 12, Margin = 1.2f, Step = 0.8f, DotSize = 10, PersonSize = 54, LeastMove = 0.04f, LeastTurn = 3;
    private const int LongestTrail = 48;

    /// <summary>
    /// Used as a ring: the nodes are made once in Build, and when all 48 are in use the oldest dot
    /// moves to the newest place.
    /// </summary>
    private readonly Node[] trail = new Node[LongestTrail];
    private readonly Dictionary<string, Rectangle> outlines = [];
    private Node person = null!, room = null!, picture = null!;
    /// <summary>
    /// The part of the floor that fills the picture, in metres in the plan's own coordinates, with
    /// Z as Y.
    /// </summary>
    private Rectangle shown;
    /// <summary>
    /// NaN in lastStep means that no step has been noted yet.
    /// </summary>
    private Vector2 personAt, lastStep = new(float.NaN);
    private float heading;
    private int steps;

    /// <summary>Units of the interface per metre.</summary>
    private float scale;

    /// <summary>Before it is seen for the first time, marks may be put on it already.</summary>
    public void Build()
    {
        Node.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(54) });
        Node.Add(new Shadow());
        picture = Node.Child("Plan");
        picture.Rect.Fill(Rim);
        picture.Add(new RawImage { Radii = new(42), TakesTouches = false, Colour = Colour.Clear });
        room = picture.Child("Room");
        room.Add(new RoundedImage { Colour = Theme.Colour("WayColor").WithAlpha(0.16f), Radii = new(6), TakesTouches = false });
        room.Add(new Border { Colour = Theme.Colour("WayColor"), Width = 6 });
        room.Active = false;
        for (int i = 0; i < LongestTrail; i++)
        {
            trail[i] = picture.Child("Step");
            trail[i].Add(new RoundedImage { Colour = Theme.Colour("WayColor"), Radii = new(DotSize / 2), TakesTouches = false });
            trail[i].Active = false;
        }
        person = picture.Child("Person");
        person.Rect.Pin(0, 0, PersonSize, PersonSize);
        // Turns about its middle, which lies on the visitor's place; the dots are shifted by half
        // their size instead.
        person.Rect.Pivot = new(0.5f);
        person.Add(new IconImage { Name = "navigation-2", IsFilled = true, Colour = Theme.Colour("PositionColor"), TakesTouches = false });
        person.Active = false;
        plan.HasRooms += Draw;
    }

    protected override void OnLateUpdate()
    {
        if (scale == 0 || !above.ActiveInTree) return;
        // In the plan's own coordinates, as the rooms are, so the picture stays right when the
        // plan is moved or turned to fit the house.
        var place = plan.Node.ToLocal(above.Position);
        var at = new Vector2(place.X, place.Z);
        // Moves below 4 cm are passed over, except that a hidden person is placed at once.
        if (!person.Active || Vector2.DistanceSquared(at, personAt) > LeastMove * LeastMove) MoveTo(at);
        if (AR.PlaceCamera.Current is { } camera) TurnTo(camera.Node.WorldAngles.Y - plan.Node.WorldAngles.Y);
    }

    /// <summary>Marks the room of that code; none for an unknown one.</summary>
    public void Mark(string code)
    {
        // Until Draw has set the scale, the mark stays hidden, as it would have no size.
        room.Active = outlines.TryGetValue(code, out var outline) && scale > 0;
        if (!room.Active) return;
        var corner = ToPlan(outline.Position);
        room.Rect.Pin(0, 0, outline.Width * scale, outline.Height * scale, corner.X, corner.Y);
    }

    /// <summary>Somebody begins anew.</summary>
    public void Forget()
    {
        // The dots are only hidden, for the ring to use again. Clearing lastStep keeps the next
        // visitor's trail from starting with a dot at the last one's place.
        foreach (var dot in trail) dot.Active = false;
        (person.Active, steps, lastStep) = (false, 0, new(float.NaN));
        Mark("");
    }

    private void MoveTo(Vector2 at)
    {
        (personAt, person.Active) = (at, true);
        person.Rect.Anchored = ToPlan(at);
        // A comparison with NaN is false, so the first call gets past this and merely notes its
        // place. From (2, 3), a move to (2.5, 3) is too short; at (2.9, 3) a dot appears at (2,
        // 3), the place that was left, not under the person.
        if (Vector2.Distance(at, lastStep) < Step) return;
        if (!float.IsNaN(lastStep.X))
        {
            var dot = trail[steps++ % LongestTrail];
            var place = ToPlan(lastStep);
            dot.Rect.Pin(0, 0, DotSize, DotSize, place.X - DotSize / 2, place.Y - DotSize / 2);
            dot.Active = true;
        }
        lastStep = at;
    }

    private void TurnTo(float degrees)
    {
        // Compared with the heading last shown, so slow turning adds up until it reaches 3
        // degrees.
        if (MathF.Abs(Angles.Difference(heading, degrees)) < LeastTurn) return;
        heading = degrees;
        // Headings grow clockwise seen from above, angles in the picture the other way.
        person.LocalAngles = new(0, 0, -degrees);
    }

    private Vector2 ToPlan(Vector2 metres) => (metres - shown.Position) * scale;

    /// <summary>Once the rooms are known; the map's own painter makes the picture.</summary>
    private async void Draw()
    {
        foreach (var box in plan.rooms) Note(box.Node);
        // A map without rooms leaves scale at 0, and the plan stays empty.
        if (outlines.Count == 0) return;
        var all = outlines.Values.Aggregate(Around);
        var size = new Vector2(Width, Height) - new Vector2(2 * Rim);
        // The tighter direction decides, so that the whole house fits. For 20 by 10 m, 456 / 22.4
        // gives 20.4 and 306 / 12.4 gives 24.7; 20.4 is taken, and the height left over is shared
        // above and below.
        scale = Math.Min(size.X / (all.Width + 2 * Margin), size.Y / (all.Height + 2 * Margin));
        var metres = size / scale;
        shown = new(all.Centre.X - metres.X / 2, all.Centre.Y - metres.Y / 2, metres.X, metres.Y);

        const float mapPixel = MapRenderer.MapPixel * MapRenderer.InterfaceUnits;
        float sharpness = Screen.UnitScale * Graphics.Sharpness;
        var (origin, colours) = (house.Origin, new MapColours(Global.Instance.settings.theme));
        var pixels = new Vector2(MathF.Ceiling(size.X * sharpness), MathF.Ceiling(size.Y * sharpness));
        // Undoes what RoomVolumes.Read did to the map's coordinates, which took off the origin and
        // divided by its stretch.
        var centre = origin + new MapPoint(all.Centre.X, all.Centre.Y) * origin.Stretch;
        var view = new GroundView(centre, mapPixel / scale * origin.Stretch, pixels, mapPixel * sharpness);
        var texture = new Texture((int)pixels.X, (int)pixels.Y) { Name = "Small plan" };
        // Registered before the await, so the texture is also released when the component ends
        // during painting.
        Alive.Register(texture.Destroy);
        await texture.Paint(canvas =>
        {
            using var painter = new GroundPainter(colours.Ground);
            painter.Paint(canvas, CityPlan.Read(plan.GeoJson, colours).SkipLast(1), view);
        }, Alive);
        var image = picture.Get<RawImage>()!;
        (image.Texture, image.Colour) = (texture, Colour.White);
    }

    /// <summary>A room may consist of several boxes.</summary>
    private void Note(Node box)
    {
        float turn = float.DegreesToRadians(box.LocalAngles.Y);
        var (sine, cosine) = (MathF.Abs(MathF.Sin(turn)), MathF.Abs(MathF.Cos(turn)));
        // The upright rectangle around a turned box: 4 by 2 m at 90 degrees becomes 2 by 4, at 30
        // degrees about 4.5 by 3.7. The absolute values keep the size positive for any turn.
        var size = new Vector2(box.LocalScale.X * cosine + box.LocalScale.Z * sine, box.LocalScale.X * sine + box.LocalScale.Z * cosine);
        var outline = new Rectangle(box.LocalPosition.X - size.X / 2, box.LocalPosition.Z - size.Y / 2, size.X, size.Y);
        outlines[box.Name] = outlines.TryGetValue(box.Name, out var known) ? Around(known, outline) : outline;
    }

    private static Rectangle Around(Rectangle a, Rectangle b)
    {
        float x = Math.Min(a.X, b.X), y = Math.Min(a.Y, b.Y);
        return new(x, y, Math.Max(a.Right, b.Right) - x, Math.Max(a.Top, b.Top) - y);
    }
}
