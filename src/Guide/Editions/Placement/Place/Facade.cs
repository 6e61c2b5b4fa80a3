using System.Numerics;

/// <summary>The front of a house that is gone: a picture as high as it was, with its foot at the node.</summary>
public sealed class Facade : Component
{
    private const float Height = 8, ModelScale = 0.15f, ShadowDepth = 1.1f, ShadowOverhang = 0.35f, ShadowStrength = 0.42f, Lift = 0.01f, LeastChange = 0.01f;

    private MeshRenderer picture = null!, shadow = null!;
    private ArCamera? eye;

    public Renderer Picture => picture;

    /// <summary>Made on a node that still rests: the picture may be on its way.</summary>
    public static Facade Build(Node node)
    {
        var house = new Material("Picture") { MainColour = Colour.White };
        house.Set("_RenderBackside", 1f);
        return node.Add(new Facade
        {
            picture = node.Child("FassadeImage").Add(new MeshRenderer { SharedMaterial = house, CastsShadow = false }),
            shadow = node.Child("Shadow").Add(new MeshRenderer { SharedMaterial = new Material("Picture") { Queue = 2950 }, CastsShadow = false }),
        });
    }

    /// <summary>It came by itself: as large as the stone's file says, and fingers may put it right.</summary>
    /// <param name="asModel">Small enough to stand right before the visitor.</param>
    public void StandByItself(bool asModel)
    {
        Node.Part<PrecisePosition>().Enabled = true;
        var scale = DataConfig.main?.myfassadeImage.scale is [> 0 and var x, > 0 and var y, > 0 and var z] ? new(x, y, z) : Vector3.One;
        Node.LocalScale = asModel ? scale * ModelScale : scale;
    }

    protected override void OnEnabled()
    {
        var texture = DataConfig.main!.myfassadeImage.fassadeImage!;
        var size = new Vector2(Height * texture.Width / texture.Height, Height);
        picture.SharedMaterial!.MainTexture = texture;
        picture.Mesh = Upright(size);
        shadow.Mesh = Shadow(size.X / 2);
        eye = ArCamera.Current;
        if (eye is not null)
        {
            eye.RequestedLight |= ArLights.Brightness;
            eye.Frame += TakeLight;
        }
        AnchorManager.main?.CacheFassadeImageTransformation(Node.Position, Node.Rotation, Node.WorldScale);
    }

    protected override void OnDisabled()
    {
        if (eye.Exists()) eye.Frame -= TakeLight;
    }

    protected override void OnUpdate()
    {
        float strength = picture.SharedMaterial!.MainColour.A;
        if (shadow.SharedMaterial!.MainColour.A != strength) shadow.SharedMaterial.MainColour = Colour.White.WithAlpha(strength);
    }

    /// <summary>It stands in the same evening as the street.</summary>
    private void TakeLight(ArFrame frame)
    {
        if (frame.Light.Brightness is not { } brightness) return;
        var paint = picture.SharedMaterial!;
        float light = LightEstimation.OnPicture(brightness);
        if (MathF.Abs(light - paint.MainColour.R) > LeastChange) paint.MainColour = new(light, light, light, paint.MainColour.A);
    }

    private static Mesh Upright(Vector2 size)
    {
        var mesh = Mesh.Quad();
        mesh.Positions = [new(-size.X / 2, 0, 0), new(-size.X / 2, size.Y, 0), new(size.X / 2, size.Y, 0), new(size.X / 2, 0, 0)];
        mesh.Apply();
        return mesh;
    }

    /// <summary>Without it the house would float. It lies before the wall and fades out to all sides.</summary>
    private static Mesh Shadow(float half)
    {
        var dark = Colour.Black.WithAlpha(ShadowStrength);
        var clear = Colour.Black.WithAlpha(0);
        float wide = half + ShadowOverhang;
        var mesh = new Mesh
        {
            Name = "Façade Shadow",
            Positions = [new(-half, Lift, 0), new(half, Lift, 0), new(half - ShadowOverhang, Lift, -ShadowDepth), new(ShadowOverhang - half, Lift, -ShadowDepth), new(-wide, Lift, 0), new(wide, Lift, 0)],
            Uvs = new Vector2[6],
            Colours = [dark, dark, clear, clear, clear, clear],
            Parts = [[0, 1, 2, 0, 2, 3, 0, 3, 4, 1, 5, 2]],
        };
        mesh.MakeNormals();
        mesh.Apply();
        return mesh;
    }
}
