/*
 * Fades materials by one tween each. PreparePrefab gathers them and sets startColor, StartPrefab
 * sends them to targetColor, and ResetPrefab ends the tweens and sets startColor again. They share
 * _materials, which is empty before PreparePrefab and after StopPrefab, so a fade started then
 * changes no colour. Enabling prepares, disabling stops.
 */
namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>Fades a colour of some materials, and may switch a node off afterwards.</summary>
[Content("ContentMaterialColorFader")]
public class ContentMaterialColorFader : Component, IInteractivePrefab
{
    [Setting] public string propertyName = "_BaseColor";
    [Setting] public Colour startColor = Colour.White, targetColor = Colour.White;
    [Setting] public Renderer[] objectRenderer = [];

    /// <summary>Seconds.</summary>
    [Setting] public float duration = 1;

    [Setting] public bool startOnEnable;

    /// <summary>Seconds before <see cref="StartFading"/> begins; 0 or less for none.</summary>
    [Setting] public float startDelayed = -1;

    [Setting] public bool disableNodeAfterFading;
    [Setting] public Node? rootNode;

    private readonly List<Tween> fades = [];
    private Material[] _materials = [];
    private Timer? start, end;
    private bool _isPrepared;

    [Operation]
    public virtual void PreparePrefab()
    {
        if (_isPrepared) return;
        // Missing renderers and null materials drop out here, so the loops over _materials need no
        // checks.
        _materials = [.. objectRenderer.Where(renderer => renderer.Exists()).SelectMany(renderer => renderer.Materials).OfType<Material>()];
        SetColour(startColor);
        _isPrepared = true;
    }

    [Operation]
    public virtual void StartPrefab()
    {
        // Ends a waiting delayed start and an earlier switch-off too; otherwise the old timer
        // could turn rootNode off in the middle of the new fade.
        EndFades();
        foreach (var material in _materials) fades.Add(material.ColourTo(propertyName, targetColor, Math.Max(0, duration)));
        // The switch-off has its own timer, as long as the fade, so it comes even when there is no
        // material to fade.
        if (disableNodeAfterFading && rootNode.Exists()) end = Timers.After(Math.Max(0, duration), () => rootNode.Active = false);
    }

    [Operation]
    public void StartFading()
    {
        start?.Abort();
        if (startDelayed > 0) start = Timers.After(startDelayed, StartPrefab);
        else StartPrefab();
    }

    /// <summary>Fades that have begun go on.</summary>
    [Operation]
    public virtual void StopPrefab()
    {
        // With list and flag cleared, the next PreparePrefab gathers the materials afresh and sets
        // startColor again.
        _materials = [];
        _isPrepared = false;
    }

    [Operation]
    public virtual void ResetPrefab()
    {
        EndFades();
        SetColour(startColor);
        if (disableNodeAfterFading && rootNode.Exists()) rootNode.Active = true;
    }

    [Operation]
    public void SetPropertyFloat(float f)
    {
        foreach (var material in _materials) material.Set(propertyName, f);
    }

    protected override void OnEnabled()
    {
        PreparePrefab();
        if (startOnEnable) StartPrefab();
    }

    protected override void OnDisabled() => StopPrefab();

    private void SetColour(Colour colour)
    {
        foreach (var material in _materials) material.Set(propertyName, colour);
    }

    private void EndFades()
    {
        foreach (var fade in fades) fade.Kill();
        fades.Clear();
        start?.Abort();
        end?.Abort();
    }
}
