/*
 * Lays the path anew from the cached camera and target positions, which must be set first.
 * LayNodes finds the floor below the visitor, turns the nodes, spreads them towards the target and
 * then puts the marker at the end node's height; UpdateMaterial hands both ends to the shader and
 * moves the stripes. Each node remembers its own floor height between frames.
 */
using System.Numerics;

namespace Lumavo.AR;

// The nodes that bend the path, from the visitor's feet to the target.
public sealed partial class GuidingSplineManager
{
    private const float AboveFloor = 0.1f, StraightMetres = 5, MetresToFullWave = 20;

    private static readonly int StartNode = Shader.PropertyId("_startNodePosition"), EndNode = Shader.PropertyId("_endNodePosition");
    private static readonly int StripeOffset = Shader.PropertyId("_StripeOffset");

    /// <summary>Of the path at each node; the ground may rise or fall on the way.</summary>
    private readonly float[] heights = [.. Enumerable.Repeat(-1.5f, NodeCount)];

    /// <summary>
    /// While this holds, places, heights and turns take their goals at once instead of easing, so
    /// that a hidden or growing path doesn't trail in from where it lay before.
    /// </summary>
    private bool IsSettled => isAnimating || IsHidden || IsFadedOut();

    private void LayNodes()
    {
        int last = nodes.Length - 1;
        var start = OnFloor(0, cachedCameraPosition);
        var back = (start - cachedTargetPosition) with { Y = 0 };
        float metres = back.Length();
        back = Unit(back);
        // Comes before the nodes are placed, because the wave below shifts them along their Right;
        // it therefore works with the positions of the last frame.
        TurnNodes();

        Approach(nodes[0], start, 3);
        float step = metres / last;
        // Straight up to 5 m, full sway from 25 m on. At 15 m wave is 0.5, so a node strays at
        // most half a metre to the side.
        float wave = Math.Clamp((metres - StraightMetres) / MetresToFullWave, 0, 1);
        for (int i = 1; i < last; i++)
            Approach(nodes[i], OnFloor(i, start - back * (step * i) + nodes[i].Right * (wave * MathF.Sin(5 * i))), 24);
        // Close by, the end rests on its floor; but a new target's path mustn't end at the old one.
        bool rests = metres <= StraightMetres && hasUpdatedPositionSinceTargetChanged;
        nodes[last].Position = OnFloor(last, rests ? nodes[last].Position : cachedTargetPosition);

        PlaceMarker(nodes[last].Position.Y);
        if (!hasUpdatedPositionSinceTargetChanged) _settling ??= Timers.After(1, () => hasUpdatedPositionSinceTargetChanged = true);
    }

    /// <summary>
    /// Sets the place's height from the node's remembered one, which eases towards the floor by 2 *
    /// Delta a frame. Where no floor is known, the last height stays.
    /// </summary>
    private Vector3 OnFloor(int node, Vector3 place)
    {
        if (Calibration?.FloorAt(place) is { } floor)
            heights[node] = IsSettled ? floor + AboveFloor : float.Lerp(heights[node], floor + AboveFloor, Math.Min(2 * Clock.Delta, 1));
        return place with { Y = heights[node] };
    }

    /// <summary>Each node looks back to the one before it.</summary>
    private void TurnNodes()
    {
        // The yaw follows the line from the next node to this one, so the last node has none to
        // take and keeps its angles.
        for (int i = 0; i < nodes.Length - 1; i++)
        {
            var way = nodes[i].Position - nodes[i + 1].Position;
            float yaw = way.X == 0 && way.Z == 0 ? 0 : float.RadiansToDegrees(MathF.Atan2(way.X, way.Z));
            var angles = nodes[i].LocalAngles;
            float turn = Angles.Difference(angles.Y, yaw) * (IsSettled ? 1 : Math.Min(5 * Clock.Delta, 1));
            nodes[i].LocalAngles = angles with { Y = angles.Y + turn };
        }
    }

    private void Approach(Node node, Vector3 place, float speed) =>
        node.Position = IsSettled ? place : Vector3.Lerp(node.Position, place, Math.Min(speed * Clock.Delta, 1));

    /// <summary>It lies at the target and faces what stands in the scene.</summary>
    private void PlaceMarker(float height)
    {
        var place = cachedTargetPosition with { Y = height };
        var facing = SceneCentre() - place;
        if (facing.X != 0 || facing.Z != 0) marker.Node.Rotation = Angles.Look(facing with { Y = 0 }, Vector3.UnitY);
        marker.Node.Position = place;
    }

    private Vector3 SceneCentre()
    {
        // Without a scene of at least two children the marker faces the visitor instead.
        if (Global.Instance.arSceneManager.currentARSceneGO.OrNull() is not { Children.Count: > 1 } scene) return cachedCameraPosition;
        Vector3 min = new(float.MaxValue), max = new(float.MinValue);
        for (int i = 0; i < scene.Children.Count; i++)
        {
            if (scene.Children[i].Name == ARSceneManager.NavigationTargetName) continue;
            min = Vector3.Min(min, scene.Children[i].Position);
            max = Vector3.Max(max, scene.Children[i].Position);
        }
        // The middle of the box around the children, not their average: at x = 0, 1 and 5 it gives
        // 2.5.
        return (min + max) / 2;
    }

    private void UpdateMaterial()
    {
        material.Set(StartNode, new Vector4(nodes[0].Position + _direction, 0));
        material.Set(EndNode, new Vector4(cachedTargetPosition, 0));
        // A full round takes 1 / 0.35, about 2.9 seconds. The remainder keeps the offset below 1,
        // so it doesn't lose precision as time goes on.
        material.Set(StripeOffset, (material.GetFloat(StripeOffset) + StripeSpeed * Clock.Delta) % 1);
    }
}
