using System.Numerics;
using System.Runtime.InteropServices;

namespace Lumavo.AR;

/// <summary>
/// Pins that stand in the place and turn to whoever looks; behind other things they still shine through. An arrow on the
/// floor tells where each of them faces.
/// </summary>
internal sealed class PinField(string icon)
{
    private const float FootSize = 0.16f, Lift = 0.01f, ShineThrough = 0.3f;

    /// <summary>Draws only what lies behind something.</summary>
    private const int Hidden = 5;

    private readonly List<Matrix4x4> pins = [], feet = [];
    private Material? picture, shine, white;
    private Mesh? board, arrow;

    /// <summary>For this frame only.</summary>
    public void Add(Vector3 at, float heading, float height)
    {
        if (PlaceCamera.Current is not { } camera) return;
        var away = at - camera.Node.Position;
        pins.Add(Matrix4x4.CreateScale(height * PinPicture.Aspect, height, 1) * Matrix4x4.CreateTranslation(0, height / 2, 0)
            * Matrix4x4.CreateRotationY(MathF.Atan2(away.X, away.Z)) * Matrix4x4.CreateTranslation(at));
        feet.Add(Matrix4x4.CreateScale(height * FootSize) * Matrix4x4.CreateRotationY(heading * MathF.PI / 180) * Matrix4x4.CreateTranslation(at + Vector3.UnitY * Lift));
    }

    public void Draw()
    {
        if (pins.Count == 0) return;
        picture ??= new Material("Picture") { MainTexture = PinPicture.Of(icon, Theme.Colour(ColorName.ViewForegroundColor)) };
        if (shine is null)
        {
            shine = new Material(picture) { Presence = ShineThrough };
            shine.SetInt("_ZTest", Hidden);
        }
        white ??= new Material("Unlit") { Queue = 2950 };
        Graphics.DrawInstanced(arrow ??= FloorRing.Shape("Heading", [0]), white, CollectionsMarshal.AsSpan(feet));
        board ??= Mesh.Quad();
        Graphics.DrawInstanced(board, shine, CollectionsMarshal.AsSpan(pins));
        Graphics.DrawInstanced(board, picture, CollectionsMarshal.AsSpan(pins));
        pins.Clear();
        feet.Clear();
    }

    public void Destroy()
    {
        picture?.MainTexture?.Destroy();
        foreach (var part in (EngineObject?[])[picture, shine, white, board, arrow]) part?.Destroy();
    }
}
