using System.Numerics;
using Lumavo.Engine;

namespace Lumavo.Gallery;

/// <summary>Small sets far from everything else, each filmed into a picture of its own. They go with their page.</summary>
public sealed class Stage
{
    /// <summary>Pages show their pictures smaller than a unit a pixel; more would only cost time.</summary>
    private const float PixelsPerUnit = 0.6f;

    private const int Layer = 31;

    private readonly Node root = new("Stage") { Layer = Layer, Position = new(0, -1000, 0) };
    private readonly Colour ground;

    public Stage(Node page, Look look)
    {
        ground = look.Quiet;
        page.Add(new Curtain(root));
        var sun = root.Child("Sun");
        sun.LocalAngles = new(50, 30, 0);
        sun.Add(new SunLight { ShadowStrength = 0.65f });
    }

    /// <summary>Builds something about a metre wide and films it from near by.</summary>
    public Texture Film(string name, int width, int height, Action<Node> make) => Film(name, width, height, make, new(0, 0.35f, -3), out _);

    /// <summary>Builds something about as large as a table and films it from slightly above.</summary>
    public Texture FilmTable(string name, int width, int height, Action<Node> make, out Node camera) => Film(name, width, height, make, new(0, 1.5f, -3.6f), out camera);

    private Texture Film(string name, int width, int height, Action<Node> make, Vector3 from, out Node camera)
    {
        var set = root.Child(name);
        set.LocalPosition = new(root.Children.Count * 60, 0, 0);
        make(set.Child("Body"));
        var film = new RenderTexture((int)(width * PixelsPerUnit), (int)(height * PixelsPerUnit), samples: 4);
        camera = set.Child("Camera");
        camera.LocalPosition = from;
        camera.LookAt(set.Position + new Vector3(0, from.Y * 0.4f, 0));
        camera.Add(new Camera { Target = film, Background = ground, FieldOfView = 34, Far = 20, LayerMask = 1 << Layer });
        return film;
    }

    private sealed class Curtain(Node set) : Component
    {
        protected override void OnDestroyed() => set.Destroy();
    }
}

/// <summary>Dragging sideways leads a camera round the middle of its set.</summary>
public sealed class Orbit(Node camera) : Component, IUiComponent, IDrag
{
    private const float DegreesPerPixel = 0.25f;

    public void OnDrag(PointerEvent pointer)
    {
        var middle = camera.Parent!.Position;
        var turn = Angles.ToRotation(0, pointer.Delta.X * DegreesPerPixel, 0);
        camera.WorldPose = new(middle + Vector3.Transform(camera.Position - middle, turn), turn * camera.Rotation);
    }
}
