using System.Numerics;
using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>Frosted glass: shows softly what the screen holds behind it. The colour tints it. The global value <c>_BlurDisabled</c> clears all such glass.</summary>
public sealed class BlurPanel : Graphic
{
    public Corners Radii { get; set => Change(ref field, value); }

    internal override Corners Shape => Radii;

    internal override Texture? Source => BlurredScreen.Texture;

    internal override Rectangle SourcePart
    {
        get
        {
            Span<Vector3> corners = stackalloc Vector3[4];
            Node.Rect.GetWorldCorners(corners);
            Vector2 low = new(corners[0].X, corners[0].Y), high = new(corners[2].X, corners[2].Y);
            return new(low.X / Screen.Width, low.Y / Screen.Height, (high.X - low.X) / Screen.Width, (high.Y - low.Y) / Screen.Height);
        }
    }
}
