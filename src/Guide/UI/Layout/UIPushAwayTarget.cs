namespace Lumavo.UI;

/// <summary>Floats above whatever stands at the foot of the screen, and rises with it.</summary>
public sealed class UIPushAwayTarget : Component, IUiComponent
{
    private float rest;

    /// <summary>In units, between the two.</summary>
    public float padding { get; init; } = 50;

    protected override void OnCreated() => rest = Node.Rect.Anchored.Y;

    protected override void OnLateUpdate()
    {
        if (Node.Above<Canvas>() is not { } canvas || Node.Parent is not { } parent) return;
        float scale = canvas.ScaleFactor;
        Span<System.Numerics.Vector3> corners = stackalloc System.Numerics.Vector3[4];
        Node.Rect.GetWorldCorners(corners);
        float foot = KeepsToastsAbove.HeightBetween(corners[0].X, corners[2].X);
        parent.Rect.GetWorldCorners(corners);
        float below = (foot - corners[0].Y) / scale + padding + Node.Rect.Height * Node.Rect.Pivot.Y;
        Node.Rect.Anchored = Node.Rect.Anchored with { Y = Math.Max(rest, foot > 0 ? below : rest) };
    }
}
