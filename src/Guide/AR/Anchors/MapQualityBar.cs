/*
 * Draws one direction of the fan round an anchor: an upright rod with a rim, which grows and
 * changes colour once somebody has looked from its side. Build makes the node, two materials of
 * its own and, if there are none yet, the two meshes that the bars share. MapQualityIndicator then
 * sets IsVisited and QualityState, whose setters start the tweens, and adds up Weight to judge the
 * whole fan.
 */
using System.Numerics;

namespace Lumavo.AR.CloudAnchors;

/// <summary>A stroke beside an anchor for one direction: white until somebody looks from there, then as good as the camera knows the place.</summary>
public sealed class MapQualityBar : Component
{
    private const float Height = 0.085f, Radius = 0.015f, Rim = 0.004f;
    private const float Unseen = 0.62f, SecondsToGrow = 0.35f, SecondsToColour = 0.5f;
    private const int Corners = 16;

    /// <summary>What a direction counts at each quality.</summary>
    private static readonly float[] Weights = [0.1f, 0.5f, 1];

    /// <summary>
    /// Shared by the bars, so OnDestroyed leaves them alone and destroys the materials only. After
    /// a host reset the next Build makes new ones.
    /// </summary>
    private static Mesh? body, rim;

    public Colour InitialColor = Colour.White, LowQualityColor = Colour.Hex("#C8431F"),
        MediumQualityColor = Colour.Hex("#E5B64A"), HighQualityColor = Colour.Hex("#0E6F73");

    private Material paint = null!, edge = null!;
    private Tween? colouring;

    static MapQualityBar() => Host.OnReset(() => body = rim = null);

    /// <summary>Somebody has looked at the anchor from here.</summary>
    public bool IsVisited
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Node.ScaleTo(value ? 1 : Unseen, SecondsToGrow).Eased(Ease.OutBack);
            // Needed even when the quality stays 0: the QualityState setter returns early on an
            // equal value, so without this a visited bar of insufficient quality would stay white.
            Recolour();
        }
    }

    /// <summary>0 insufficient, 1 sufficient, 2 good.</summary>
    public int QualityState
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Recolour();
        }
    }

    /// <summary>
    /// A visited bar counts 0.1, 0.5 or 1 for the states 0, 1 and 2. One that is unvisited, or has
    /// a state outside the table, counts 0.
    /// </summary>
    public float Weight => IsVisited && QualityState >= 0 && QualityState < Weights.Length ? Weights[QualityState] : 0;

    public static MapQualityBar Build(Node under, Vector3 at)
    {
        var node = under.Child("Direction");
        (node.Position, node.LocalScale) = (at, new(Unseen));
        var bar = new MapQualityBar { paint = new Material("Unlit"), edge = new Material("Unlit") };
        bar.paint.MainColour = bar.InitialColor;
        node.Add(new MeshRenderer { Mesh = body ??= Capsule(Radius, Height, isInsideOut: false), SharedMaterial = bar.paint });
        node.Child("Rim").Add(new MeshRenderer
        {
            Mesh = rim ??= Capsule(Radius + Rim, Height + 2 * Rim, isInsideOut: true), SharedMaterial = bar.edge, CastsShadow = false,
        });
        return node.Add(bar);
    }

    public void SetAlpha(float alpha) => paint.Presence = edge.Presence = alpha;

    protected override void OnDestroyed()
    {
        colouring?.Kill();
        paint.Destroy();
        edge.Destroy();
    }

    private void Recolour()
    {
        // Both setters may come here within one frame; the older tween has to stop, or two would
        // write the same colour.
        colouring?.Kill();
        var colour = !IsVisited ? InitialColor : QualityState switch { 2 => HighQualityColor, 1 => MediumQualityColor, _ => LowQualityColor };
        colouring = paint.ColourTo("_Color", colour, SecondsToColour);
    }

    /// <summary>An upright rod with round ends. Turned inside out only its far side is drawn, which makes it the rim of a smaller one.</summary>
    private static Mesh Capsule(float radius, float height, bool isInsideOut)
    {
        const int half = Corners / 4;
        var points = new List<Vector3>();
        var triangles = new List<int>();
        for (int ring = 0; ring <= 2 * half + 1; ring++)
        {
            bool isAbove = ring > half;
            // Rings 0 to 4 make the lower cap and 5 to 9 the upper one. The extra 1 gives rings 4
            // and 5 the same angle 0, so that the straight side lies between them.
            var (rise, reach) = MathF.SinCos((ring - half - (isAbove ? 1 : 0)) * MathF.PI / 2 / half);
            float middle = isAbove ? height / 2 - radius : radius - height / 2;
            for (int i = 0; i <= Corners; i++)
            {
                var (across, ahead) = MathF.SinCos(MathF.Tau * i / Corners);
                // The rod stands on its origin: a height of 0.085 with a radius of 0.015 puts ring
                // 0 at 0, ring 4 at 0.015, ring 5 at 0.07 and ring 9 at 0.085.
                points.Add(new(across * reach * radius, height / 2 + middle + rise * radius, ahead * reach * radius));
                if (ring == 0 || i == 0) continue;
                // A ring has 17 points, the last upon the first to close the round, so the point
                // below is 17 back. Swapping two corners of a triangle turns its face the other
                // way.
                int here = points.Count - 1, below = here - Corners - 1;
                triangles.AddRange(isInsideOut ? [below - 1, here, below, below - 1, here - 1, here] : [below - 1, below, here, below - 1, here, here - 1]);
            }
        }
        var mesh = new Mesh { Name = "Direction", Positions = [.. points], Parts = [[.. triangles]] };
        mesh.MakeNormals();
        mesh.Apply();
        return mesh;
    }
}
