using System.Numerics;

namespace Lumavo.General;

/// <summary>
/// A door into another world: from before it, that world is seen through the opening only; whoever walks through stands in it.
/// </summary>
[Content("Portal")]
public sealed class Portal : ContentSceneBehaviour
{
    private const string PortalWorldRef = "_PortalWorldRef", PortalRef = "_ZWrite", titleTextMaterialdRef = "_StencilComp";
    private const int QueueOutside = 1000, QueueInside = 4000, ShownBesideTheOpening = 6, ShownAlways = 8;

    /// <summary>The opening. Its y axis points to whoever stands before it.</summary>
    [Setting] public Node? portal;

    /// <summary>Everything of the other world; each part needs its own zero point behind the opening.</summary>
    [Setting] public Node? environmentRoot;

    /// <summary>Whoever walks through its footprint changes worlds.</summary>
    [Setting] public Collider? portalCollider;

    private readonly List<Renderer> roomRenderers = [];
    private AudioSource[] _audioSources = [];
    private Renderer? _portalRenderer;
    private Material? titleTextMaterial;
    private Camera? waitingFor;
    private event Action? _onPortalExit;
    private bool _lastCameraPortalState, _isInsidePortal;

    /// <summary>The other world is all around.</summary>
    public bool IsInside { get; private set; }

    private static Camera? Eye => Surroundings.Camera;

    /// <summary>Belongs to the other world from now on.</summary>
    public void AddToRoomRenderers(IEnumerable<Renderer> renderers)
    {
        foreach (var renderer in renderers)
        {
            if (roomRenderers.Contains(renderer)) continue;
            // Its walls would throw their shadows on the real ground.
            renderer.CastsShadow = false;
            roomRenderers.Add(renderer);
        }
        ShowWorld();
    }

    [Operation]
    public void SetPortalInside() => Cross(true);

    [Operation]
    public void SetPortalOutside() => Cross(false);

    /// <summary>Upright, its front to the visitor.</summary>
    [Operation]
    public void RotateToCameraForward()
    {
        if (Eye is not { } camera) return;
        Node.Rotation = Angles.Turn(Node.Up, Vector3.UnitY) * Angles.Look(-camera.Node.Forward, Vector3.UnitY);
    }

    public override void OnAddedToScene() => RotateToCameraForward();

    protected override void OnCreated()
    {
        OnPickedUp += RotateToCameraForward;
        _portalRenderer = portal.OrNull()?.Get<Renderer>();
        if (portal.OrNull()?.Find<WorldText>(includeInactive: true) is { } title) titleTextMaterial = title.SharedMaterial ??= new Material("Text");
        if (!environmentRoot.Exists()) return;
        _audioSources = [.. environmentRoot.FindAll<AudioSource>(includeInactive: true)];
        AddToRoomRenderers(environmentRoot.FindAll<Renderer>(includeInactive: true));
    }

    protected override void OnEnabled()
    {
        EditToolbar.onShowToolbar += StartOutside;
        _onPortalExit += SwitchAfterDrawing;
        StartOutside();
    }

    protected override void OnDisabled()
    {
        EditToolbar.onShowToolbar -= StartOutside;
        _onPortalExit -= SwitchAfterDrawing;
        ForgetSwitch();
        if (Eye is { } camera) camera.HasSolidBackground = true;
    }

    protected override void OnUpdate()
    {
        if (Eye is not { } camera || !portal.Exists() || EditToolbar.IsShown()) return;
        bool isFar = IsFar(camera);
        // The door's back is only a frame: no world is seen from there.
        if (_portalRenderer.Exists()) _portalRenderer.Visible = IsInside || !isFar;
        if (isFar == _lastCameraPortalState) return;
        _lastCameraPortalState = isFar;
        if (WalksThrough(camera.Node.Position)) Cross(!_isInsidePortal);
    }

    private bool IsFar(Camera camera) => portal!.ToLocal(camera.Node.Position).Y < 0;

    /// <summary>At any height.</summary>
    private bool WalksThrough(Vector3 eye) => portalCollider.Exists() && portalCollider.WorldBounds is var box && box.Contains(eye with { Y = box.Centre.Y });

    private void Cross(bool inside)
    {
        _isInsidePortal = inside;
        _onPortalExit.Raise();
    }

    private void StartOutside()
    {
        ForgetSwitch();
        _isInsidePortal = false;
        _lastCameraPortalState = Eye is { } camera && portal.Exists() && IsFar(camera);
        Show(inside: false);
    }

    /// <summary>Never in the middle of a picture.</summary>
    private void SwitchAfterDrawing()
    {
        ForgetSwitch();
        waitingFor = Eye;
        if (waitingFor != null) waitingFor.Drawn += Switch;
    }

    private void Switch(Camera camera)
    {
        ForgetSwitch();
        if (portal.Exists()) Show(IsFar(camera));
    }

    private void ForgetSwitch()
    {
        if (waitingFor != null) waitingFor.Drawn -= Switch;
        waitingFor = null;
    }

    private void Show(bool inside)
    {
        IsInside = inside;
        ShowWorld();
        if (!_portalRenderer.Exists()) return;
        if (_portalRenderer.Material is { } surface)
        {
            surface.Set(PortalRef, inside ? 1 : 0);
            surface.Queue = inside ? QueueInside : QueueOutside;
        }
        if (Eye is { } camera) camera.HasSolidBackground = !inside;
        titleTextMaterial?.SetInt(titleTextMaterialdRef, inside ? ShownAlways : ShownBesideTheOpening);
        foreach (var source in _audioSources) Play(source, inside);
    }

    /// <summary>What stands on the near side of the opening is never shown.</summary>
    private void ShowWorld()
    {
        if (!portal.Exists()) return;
        roomRenderers.RemoveAll(renderer => !renderer.Exists());
        foreach (var renderer in roomRenderers)
        {
            renderer.Visible = portal.ToLocal(renderer.Node.Position).Y <= 0;
            foreach (var material in renderer.Materials) material?.Set(PortalWorldRef, IsInside ? 0 : 1);
        }
    }

    private static void Play(AudioSource source, bool play)
    {
        if (!source.Exists()) return;
        if (!play) source.Stop();
        source.Enabled = play;
        if (play) source.Play();
    }
}
