using System.Numerics;
using System.Runtime.InteropServices;

namespace Lumavo.AR;

/// <summary>
/// Shows the floor that the camera has found so far as a field of small white dots, while the visitor looks for it or an
/// author moves things along it.
/// </summary>
public sealed class FloorDots : Component
{
    private const float Spacing = 0.4f, Radius = 0.028f, Lift = 0.01f;
    private const float SecondsToGrow = 0.45f, SecondsToGo = 0.5f;
    private const int Most = 900, Corners = 16;

    /// <summary>When each dot was found, and how high it lies.</summary>
    private readonly Dictionary<(int X, int Z), (double Since, float Height)> dots = [];
    private readonly List<Matrix4x4> places = [];
    private Mesh? disc;
    private Material? paint;
    private float strength;

    private static Global Global => Global.Instance;

    /// <summary>Somebody moves things along the floor.</summary>
    public bool IsAskedFor
    {
        get;
        set
        {
            field = value;
            if (!value || Global.arSetupManager is not { } rig) return;
            foreach (var plane in rig.arPlaneManager.Planes)
                if (plane.Exists() && plane.MergedInto == null) Cover(plane);
        }
    }

    private bool IsWanted => IsAskedFor || Global.arCoachingOverlay.coachingIsActive;

    protected override void OnCreated()
    {
        disc = Disc();
        paint = new Material("Unlit") { MainColour = Colour.White.WithAlpha(0.9f), Queue = 2950 };
        if (Global.arSetupManager is { } rig) rig.arPlaneManagerPlanesChangedActions += Learn;
    }

    protected override void OnDestroyed()
    {
        disc?.Destroy();
        paint?.Destroy();
    }

    protected override void OnUpdate()
    {
        if (dots.Count == 0) return;
        strength = Math.Clamp(strength + Clock.Delta / (IsWanted ? SecondsToGrow : -SecondsToGo), 0, 1);
        if (strength <= 0)
        {
            dots.Clear();
            return;
        }
        places.Clear();
        foreach (var ((x, z), (since, height)) in dots)
        {
            float age = Math.Clamp((float)(Clock.Time - since) / SecondsToGrow, 0, 1);
            places.Add(Matrix4x4.CreateScale(Ease.OutBack.At(age) * strength) * Matrix4x4.CreateTranslation(x * Spacing, height + Lift, z * Spacing));
        }
        Graphics.DrawInstanced(disc!, paint!, CollectionsMarshal.AsSpan(places));
    }

    private void Learn(ArPlanesChange change)
    {
        if (!IsWanted) return;
        foreach (var plane in change.Added) Cover(plane);
        foreach (var plane in change.Updated) Cover(plane);
    }

    private void Cover(ArPlane plane)
    {
        if (plane.Alignment != ArPlaneAlignment.HorizontalUp) return;
        var (centre, reach) = (plane.Node.Position, plane.Size.Length() / 2);
        var toPlane = Quaternion.Inverse(plane.Node.Rotation);
        int firstX = Cell(centre.X - reach), lastX = Cell(centre.X + reach), firstZ = Cell(centre.Z - reach), lastZ = Cell(centre.Z + reach);
        for (int x = firstX; x <= lastX; x++)
        {
            for (int z = firstZ; z <= lastZ && dots.Count < Most; z++)
            {
                var local = Vector3.Transform(new Vector3(x * Spacing, centre.Y, z * Spacing) - centre, toPlane);
                if (!dots.ContainsKey((x, z)) && IsInside(plane.Boundary, new(local.X, local.Z))) dots[(x, z)] = (Clock.Time, centre.Y);
            }
        }
    }

    private static int Cell(float metres) => (int)MathF.Round(metres / Spacing);

    private static bool IsInside(IReadOnlyList<Vector2> corners, Vector2 at)
    {
        for (int i = 0; i < corners.Count; i++)
        {
            var (from, to) = (corners[i], corners[(i + 1) % corners.Count]);
            if ((to.X - from.X) * (at.Y - from.Y) - (to.Y - from.Y) * (at.X - from.X) > 0) return false;
        }
        return corners.Count > 2;
    }

    private static Mesh Disc()
    {
        var rim = Enumerable.Range(0, Corners).Select(i => MathF.SinCos(i * MathF.Tau / Corners)).Select(at => new Vector3(at.Sin, 0, at.Cos) * Radius);
        var mesh = new Mesh
        {
            Name = "Floor Dot",
            Positions = [Vector3.Zero, .. rim],
            Parts = [[.. Enumerable.Range(1, Corners).SelectMany(i => new[] { 0, i, i % Corners + 1 })]],
        };
        mesh.MakeNormals();
        mesh.Apply();
        return mesh;
    }
}
