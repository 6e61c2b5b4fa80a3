using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Something that cameras draw.</summary>
public abstract class Renderer : Component
{
    private Material?[] materials = [null];

    /// <summary>Whether it is drawn; the component stays enabled.</summary>
    public bool Visible { get; set; } = true;

    public virtual Bounds LocalBounds => default;
    public Bounds WorldBounds => LocalBounds.Transform(Node.WorldMatrix);

    public bool CastsShadow { get; set; } = true;

    /// <summary>The material of the first slot, made private at first access.</summary>
    public Material? Material
    {
        get => throw new NotImplementedException();
        set => SharedMaterial = value;
    }

    public Material? SharedMaterial { get => materials[0]; set => materials[0] = value; }

    /// <summary>One per part of the mesh.</summary>
    public Material?[] SharedMaterials { get => materials; set => materials = value.Length > 0 ? value : [null]; }

    /// <summary>Values for this renderer alone, above those of the material.</summary>
    public Material? Overrides { get; set; }

    /// <summary>Whether any camera saw it in the last frame.</summary>
    public bool IsSeen { get; internal set; }
}

public class MeshRenderer : Renderer
{
    public Mesh? Mesh { get; set; }
    public override Bounds LocalBounds => Mesh?.Bounds ?? default;
}

/// <summary>A mesh bent by bones, which are nodes.</summary>
public sealed class SkinnedRenderer : MeshRenderer
{
    public Node[] Bones { get; set; } = [];

    /// <summary>From the mesh's space into each bone's at rest.</summary>
    public Matrix4x4[] BindPoses { get; set; } = [];
}

public sealed class SpriteRenderer : Renderer
{
    /// <summary>Its texture reads as the material's main texture.</summary>
    public Sprite? Sprite { get; set; }

    public Colour Colour { get; set; } = Colour.White;

    /// <summary>Size in metres; none takes the sprite's own.</summary>
    public Vector2? DrawnSize { get; set; }

    public override Bounds LocalBounds => new(Vector3.Zero, new Vector3((DrawnSize ?? Sprite?.Rectangle.Size / Sprite?.PixelsPerUnit) ?? Vector2.Zero, 0) / 2);
}

public sealed class LineRenderer : Renderer
{
    public List<Vector3> Points { get; set; } = [];
    public bool InWorldSpace { get; set; } = true;
    public float Width { get; set; } = 0.05f;
    public float WidthFactor { get; set; } = 1;
    public Colour Colour { get; set; } = Colour.White;
    public bool Closed { get; set; }
}

/// <summary>The one sun; shines along its node's forward.</summary>
public sealed class SunLight : Component
{
    public static SunLight? Current { get; private set; }

    public float Intensity { get; set; } = 1;
    public Colour Colour { get; set; } = Colour.White;

    /// <summary>In kelvin; 0 leaves the colour as it is.</summary>
    public float Temperature { get; set; }

    /// <summary>0 casts none, 1 is black.</summary>
    public float ShadowStrength { get; set; } = 0.5f;

    protected override void OnEnabled() => Current = this;

    protected override void OnDisabled()
    {
        if (Current == this) Current = null;
    }
}

/// <summary>Light from everywhere.</summary>
public static class Ambient
{
    static Ambient() => Host.OnReset(() =>
    {
        Colour = new(0.5f, 0.5f, 0.5f);
        Harmonics = null;
    });

    public static Colour Colour { get; set; } = new(0.5f, 0.5f, 0.5f);

    /// <summary>Nine colours of order 2, or none for the plain colour.</summary>
    public static Vector3[]? Harmonics { get; set; }
}
