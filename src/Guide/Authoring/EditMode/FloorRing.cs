/*
 * Draws a flat ring under the picked thing to show where the current tool takes it. OnCreated
 * builds both meshes once, at radius 1, through Shape. OnLateUpdate chooses between them by the
 * state of ObjectManipulation, or hides the ring when neither fits. LieUnder sizes and places it,
 * but only when the thing's PoseVersion differs from the one last seen.
 */
using System.Numerics;

namespace Lumavo.UI.GuideMode;

/// <summary>Lies on the floor round the picked thing, and shows where a finger takes it: arrows along the floor, an arc that turns it.</summary>
public sealed class FloorRing : Component
{
    /// <summary>
    /// All but Lift are shares of the ring's outer radius, so they grow with its scale; Lift is
    /// added unscaled to the height.
    /// </summary>
    private const float Inner = 0.9f, ArrowFrom = 1.14f, ArrowTo = 1.45f, ArrowWidth = 0.2f, Lift = 0.015f;
    private const float Smallest = 0.45f, Largest = 2.5f, Room = 1.15f;
    private const int Corners = 64;

    private Mesh arrows = null!, arc = null!;
    private MeshRenderer drawing = null!;
    private int seenPose = -1;

    private static Global Global => Global.Instance;

    private static ObjectManipulation Hand => Global.objectManipulation;

    /// <summary>
    /// Only ways that stay level with the floor have a shape; null hides the ring.
    /// </summary>
    private static Mesh? ShapeFor(HandTool tool, FloorRing ring) => tool switch
    {
        HandTool.Move when Hand.Moving == MoveMode.AlongFloor => ring.arrows,
        HandTool.Turn when Hand.Turning == TurnMode.RoundItself => ring.arc,
        _ => null,
    };

    protected override void OnCreated()
    {
        arrows = Shape("Arrows", [0, 0.25f, 0.5f, 0.75f]);
        // 48 of the 64 steps end the arc at share 0.75, where its head sits, so the two numbers
        // must change together.
        arc = Shape("Arc", [0.75f], Corners * 3 / 4, turnsAlong: true);
        drawing = Node.Child("Ring").Add(new MeshRenderer
        {
            SharedMaterial = new Material("Unlit") { MainColour = Colour.White.WithAlpha(0.95f), Queue = 2950 }, CastsShadow = false,
        });
        drawing.Node.Active = false;
    }

    protected override void OnDestroyed()
    {
        arrows.Destroy();
        arc.Destroy();
    }

    protected override void OnLateUpdate()
    {
        var shape = Hand is { selectedObject: not null, pickedUpObject: false } ? ShapeFor(Hand.Tool, this) : null;
        drawing.Node.Active = shape != null;
        if (shape == null || Hand.selectedObject is not { } thing || PlaceCamera.Current is not { } camera) return;
        drawing.Mesh = shape;
        // Set before the pose check, because the camera can turn while the thing rests. Taking
        // only its Y angle keeps the ring level.
        drawing.Node.Rotation = Angles.ToRotation(0, Angles.From(camera.Node.Rotation).Y, 0);
        if (thing.PoseVersion == seenPose) return;
        seenPose = thing.PoseVersion;
        LieUnder(thing);
    }

    /// <summary>Where no floor is known, at the thing's own foot.</summary>
    private void LieUnder(Node thing)
    {
        var (reach, foot) = (Smallest, thing.Position.Y);
        if (Hand.selectedObjectType == SceneObjectType.Object && (thing.Find<TimedSurfaceBehaviour>()?.Surface ?? thing.Find<Renderer>()) is { } shape)
        {
            reach = MathF.Max(shape.WorldBounds.Extents.X, shape.WorldBounds.Extents.Z) * Room;
            foot = shape.WorldBounds.Min.Y;
        }
        // A thing 1 wide and 0.4 deep has extents 0.5 and 0.2, which gives 0.5 * 1.15 = 0.575. One
        // 6 wide would give 3.45 and is held to 2.5.
        drawing.Node.LocalScale = new(Math.Clamp(reach, Smallest, Largest));
        drawing.Node.Position = thing.Position with { Y = (Global.arCalibrationManager.FloorAt(thing.Position) ?? foot) + Lift };
    }

    /// <summary>A ring of radius 1, or as much of it as has these corners, with heads at the given shares of the round.</summary>
    internal static Mesh Shape(string name, float[] heads, int corners = Corners, bool turnsAlong = false)
    {
        var points = new List<Vector3>();
        var triangles = new List<int>();
        // Runs one past the last step, since 64 steps need 65 pairs of points; the last pair only
        // closes the band and starts no triangles.
        for (int i = 0; i <= corners; i++)
        {
            var rim = At((float)i / Corners);
            points.Add(rim * Inner);
            points.Add(rim);
            if (i < corners) triangles.AddRange([2 * i, 2 * i + 1, 2 * i + 3, 2 * i, 2 * i + 3, 2 * i + 2]);
        }
        foreach (float share in heads)
        {
            var away = At(share);
            var aside = new Vector3(away.Z, 0, -away.X);
            int first = points.Count;
            points.AddRange(turnsAlong
                ? [away * (1 - ArrowWidth), away + aside * (ArrowTo - ArrowFrom), away * (1 + ArrowWidth)]
                : [away * ArrowFrom - aside * ArrowWidth, away * ArrowTo, away * ArrowFrom + aside * ArrowWidth]);
            // The two kinds of head wind opposite ways, so each triangle is given in both orders.
            triangles.AddRange([first, first + 1, first + 2, first, first + 2, first + 1]);
        }
        var mesh = new Mesh { Name = name, Positions = [.. points], Parts = [[.. triangles]] };
        mesh.MakeNormals();
        mesh.Apply();
        return mesh;

        static Vector3 At(float share)
        {
            var (sine, cosine) = MathF.SinCos(share * MathF.Tau);
            return new(sine, 0, cosine);
        }
    }
}
