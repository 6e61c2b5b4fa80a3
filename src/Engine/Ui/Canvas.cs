using System.Numerics;

namespace Lumavo.Engine;

public enum CanvasKind
{
    /// <summary>Above everything: a world unit is a pixel, zero is the screen's bottom left.</summary>
    Overlay,

    /// <summary>Drawn by a camera at a distance, filling its view.</summary>
    Camera,

    /// <summary>A surface that stands in the world.</summary>
    World,
}

/// <summary>Draws and takes touches for the UI nodes below it.</summary>
[Content("Canvas")]
public sealed class Canvas : Component, IUiComponent
{
    private static readonly List<Canvas> Canvases = [];
    private static readonly List<Canvas> Layers = [];

    static Canvas() => Host.OnReset(Canvases.Clear);

    private Camera? sortedFor;
    private float sortedDepth;

    /// <summary>The canvas that holds all others of its tree, as of the latest sorting.</summary>
    internal Canvas SortedRoot { get; private set; } = null!;

    /// <summary>All enabled canvases, nested ones too.</summary>
    public static Roster<Canvas> All => new(Canvases);

    [Setting] public CanvasKind Kind { get; set { field = value; Fit(); } }

    /// <summary>None takes the main camera.</summary>
    public Camera? Camera { get; set { field = value; Fit(); } }

    /// <summary>Metres before the camera.</summary>
    [Setting] public float Distance { get; set { field = value; Fit(); } } = 1;

    /// <summary>Pixels per unit of a world canvas.</summary>
    [Setting] public float Density { get; set; } = 1;

    /// <summary>The camera's effects, such as glow, leave it as it is: it may hold their controls.</summary>
    [Setting] public bool KeepsColours { get; set; }

    /// <summary>Screen pixels per UI unit; the root's size is the screen divided by it.</summary>
    public float ScaleFactor { get; set { field = value; Fit(); } } = 1;

    /// <summary>Whether it has been seen in the world.</summary>
    internal bool WasDrawn { get; set; }

    /// <summary>Canvases with higher numbers lie in front.</summary>
    [Setting] public int SortOrder
    {
        get;
        set
        {
            field = value;
            if (IsAttached) CanvasChanges.MarkContent(Node.Parent ?? Node);
        }
    }

    /// <summary>When set, the scale factor follows so that this size just fits on the screen.</summary>
    [Setting] public Vector2? ReferenceSize { get; set { field = value; Fit(); } }

    /// <summary>An overlay that lies on the desk: it fills the window instead of the device's screen.</summary>
    public bool IsOnDesk { get; init; }

    /// <summary>For whoever sits at the desk, also where it lies over the device: the device's reader leaves it alone.</summary>
    public bool IsForDesk { get => field || IsOnDesk; set; }

    /// <summary>Whether no other canvas lies above.</summary>
    public bool IsRoot => Node.Parent?.Above<Canvas>() is null;

    /// <summary>Shown in the order of its own number; a nested canvas without one stays in its place in the tree.</summary>
    public bool IsLayer => SortOrder != 0 || IsRoot;

    /// <summary>The canvas whose order this one shares: itself or one above.</summary>
    public Canvas Layer => IsLayer ? this : Node.Parent!.Above<Canvas>()!.Layer;

    /// <summary>The camera that shows this canvas; an overlay has none.</summary>
    public Camera? ShownBy => Root is { Kind: not CanvasKind.Overlay } root ? root.Camera.OrNull() ?? Camera.Main : null;

    /// <summary>The canvas that holds this one and all others of its tree.</summary>
    internal Canvas Root => Node.Parent?.Above<Canvas>()?.Root ?? this;

    /// <summary>All layers, the one that lies on top first; the list is good until the next call.</summary>
    internal static List<Canvas> FrontToBack()
    {
        Layers.Clear();
        foreach (var canvas in Canvases)
        {
            canvas.Measure();
            if (canvas.SortOrder == 0 && canvas.SortedRoot != canvas) continue;
            int place = Layers.Count;
            while (place > 0 && canvas.LiesBefore(Layers[place - 1])) place--;
            Layers.Insert(place, canvas);
        }
        return Layers;
    }

    /// <summary>Once for each sorting: many canvases stand in a furnished place.</summary>
    private void Measure()
    {
        SortedRoot = Root;
        sortedFor = SortedRoot.Kind == CanvasKind.Overlay ? null : SortedRoot.Camera.OrNull() ?? Camera.Main;
        sortedDepth = sortedFor?.WorldToViewport(Node.Position).Z ?? 0;
    }

    /// <summary>Overlays lie before what cameras show; then the higher number, the nearer, the later in the tree.</summary>
    private bool LiesBefore(Canvas other)
    {
        var (own, its) = (sortedFor, other.sortedFor);
        if (own is null != its is null) return own is null;
        if (own is not null && own.Order != its!.Order) return own.Order > its.Order;
        if (SortOrder != other.SortOrder) return SortOrder > other.SortOrder;
        if (own is not null)
        {
            float difference = sortedDepth - other.sortedDepth;
            if (MathF.Abs(difference) > 1e-4f) return difference < 0;
        }
        return Node.ComesAfter(other.Node);
    }

    protected override void OnEnabled()
    {
        Canvases.Add(this);
        Fit();
    }

    protected override void OnDisabled()
    {
        Canvases.Remove(this);
        Node.Rect.Layer?.Dispose();
    }

    internal static void FitAll()
    {
        foreach (var canvas in Canvases) canvas.Fit();
    }

    /// <summary>Gives a root its size and place on the screen or before its camera.</summary>
    private void Fit()
    {
        if (!IsAttached || IsDestroyed || Kind == CanvasKind.World || !IsRoot) return;
        var camera = ShownBy;
        var area = IsOnDesk ? Desk.Area : new(0, 0, Screen.Width, Screen.Height);
        var pixels = camera?.PixelSize ?? area.Size;
        if (pixels.X <= 0 || pixels.Y <= 0) return;
        if (ReferenceSize is { X: > 0, Y: > 0 } reference)
        {
            float factor = MathF.Min(pixels.X / reference.X, pixels.Y / reference.Y);
            if (factor != ScaleFactor) ScaleFactor = factor;
        }
        if (ScaleFactor <= 0) return;
        var rect = Node.Rect;
        rect.SetSize(pixels / ScaleFactor);
        if (camera is null)
        {
            var above = Node.Parent?.WorldScale ?? Vector3.One;
            Node.LocalScale = new Vector3(ScaleFactor) / (above.X * above.Y * above.Z == 0 ? Vector3.One : above);
            Node.WorldPose = new(new(area.Position + rect.Pivot * pixels, 0), Quaternion.Identity);
            return;
        }
        float metres = 2 * (camera.Orthographic ? camera.HalfHeight : Distance * MathF.Tan(camera.FieldOfView * MathF.PI / 360));
        float perPixel = metres / pixels.Y;
        var offset = (rect.Pivot - new Vector2(0.5f)) * pixels * perPixel;
        Node.LocalScale = new(ScaleFactor * perPixel);
        Node.WorldPose = new Pose(new(offset, Distance), Quaternion.Identity).Within(camera.Node.WorldPose);
    }
}

/// <summary>Fades a subtree and decides about its touches.</summary>
[Content("CanvasGroup")]
public sealed class CanvasGroup : Component, IUiComponent
{
    /// <summary>Multiplies down the tree.</summary>
    [Setting] public float Alpha { get; set { if (field == value) return; field = value; if (IsAttached) CanvasChanges.MarkPlace(Node); } } = 1;

    /// <summary>The same for whoever shows and hides a whole scene; both multiply.</summary>
    public float Presence { get; set { if (field == value) return; field = value; if (IsAttached) CanvasChanges.MarkPlace(Node); } } = 1;

    internal float Opacity => Alpha * Presence;

    /// <summary>Off: controls below look and act disabled, but still shield what lies behind.</summary>
    [Setting] public bool Interactable
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            if (!IsAttached) return;
            foreach (var control in Node.FindAll<Control>()) control.ShowState();
        }
    } = true;

    /// <summary>Off: touches pass through.</summary>
    [Setting] public bool BlocksInput { get; set; } = true;
}
