using System.Numerics;

namespace Lumavo.AR.ObjectPrefabHelpers.ScavengerHunt;

/// <summary>A piece that is hidden in the scene. Whoever comes near it, as its distance trigger says, has found it.</summary>
[Content("ScavengerHuntSpawnPoint")]
public sealed class ScavengerHuntSpawnPoint : Component
{
    private const float SecondsToSettle = 0.5f;

    /// <summary>The material that shows a part of the prize's picture has this in its name.</summary>
    private const string PictureMaterial = "PuzzleSurface";

    private static readonly int Radius = Shader.PropertyId("_Radius");

    /// <summary>Only authors at work see it, in the piece's place.</summary>
    [Setting] public Node? editModeRepresentationObject;

    /// <summary>What visitors see.</summary>
    [Setting] public Node? puzzleObject;

    [Setting] public Renderer? objectRenderer;

    /// <summary>How far the picture is open: nothing at 0, all of it at 1.5.</summary>
    [Setting] public float startFadeInProperty = 1.5f;

    /// <summary>An extra find, which doesn't belong to the picture.</summary>
    [Setting] public bool isSpecialObject;

    private ScavengerHuntGameController? _puzzleMaster;
    private ContentTriggeredByDistance? _distanceTrigger;
    private bool _isDistanceListen, _hasBeenCollected;
    private Renderer[]? _childRenderer;
    private Timer? settling;

    public bool IsPuzzleListening() => _isDistanceListen;

    /// <summary>Takes part in a new game, as if nobody had ever found it.</summary>
    public void SetScavengerHuntGameController(ScavengerHuntGameController controller)
    {
        _puzzleMaster = controller;
        _hasBeenCollected = false;
        // Authors see something else in its place.
        if (EditToolbar.IsShown()) return;
        if (puzzleObject.Exists()) puzzleObject.Active = true;
        SetupTrigger();
        SetShaderFadeProperty();
    }

    /// <summary>Another part of the picture each time.</summary>
    public void SetMaterialTexture(Texture texture)
    {
        if (objectRenderer.OrNull()?.Materials.FirstOrDefault(material => material?.Name.Contains(PictureMaterial) == true) is not { } material) return;
        material.Set("_Offset", new Vector4(Random.Shared.NextSingle() / 2, Random.Shared.NextSingle() / 2, 0, 0));
        material.Set("_Tex", texture);
    }

    protected override void OnEnabled()
    {
        _distanceTrigger = Node.Get<ContentTriggeredByDistance>();
        _hasBeenCollected = false;
        EditToolbar.onShowToolbar += ShowEditMode;
        EditToolbar.onHideToolbar += LeaveEditMode;
        if (EditToolbar.IsShown())
        {
            ShowEditMode();
            return;
        }
        if (editModeRepresentationObject.Exists()) editModeRepresentationObject.Active = false;
        settling = Timers.After(SecondsToSettle, () =>
        {
            OnSpawnPlaced();
            if (_hasBeenCollected) return;
            if (puzzleObject.Exists()) puzzleObject.Active = true;
            SetupTrigger();
        });
    }

    protected override void OnDisabled()
    {
        settling?.Abort();
        EditToolbar.onShowToolbar -= ShowEditMode;
        EditToolbar.onHideToolbar -= LeaveEditMode;
        _puzzleMaster = null;
        Ignore();
    }

    private void OnCollected(Node node)
    {
        if (!_puzzleMaster.Exists() || _hasBeenCollected) return;
        _hasBeenCollected = true;
        if (puzzleObject.Exists()) puzzleObject.Active = false;
        Ignore();
        _distanceTrigger!.StopPrefab();
        _puzzleMaster.OnPuzzleCollected(isSpecialObject);
    }

    /// <summary>A piece that comes into a scene where a game is on belongs to it.</summary>
    private void OnSpawnPlaced()
    {
        if (_puzzleMaster.Exists() || ScavengerHuntGameController.InScene() is not { } controller) return;
        _puzzleMaster = controller;
        controller.OnSpawnPointPlaced(isSpecialObject);
    }

    private void SetupTrigger()
    {
        if (!_distanceTrigger.Exists()) return;
        _distanceTrigger.Enabled = true;
        if (!_distanceTrigger.isRunning) _distanceTrigger.ResetPrefab();
        if (_isDistanceListen) return;
        _isDistanceListen = true;
        _distanceTrigger.onEnterPrefab += OnCollected;
        Logger.LogToUI(Logger.LogType.Logic, $"{Node.Name} Add Listener to distanceTrigger!");
    }

    private void Ignore()
    {
        if (!_isDistanceListen) return;
        _isDistanceListen = false;
        if (!_distanceTrigger.Exists()) return;
        _distanceTrigger.onEnterPrefab -= OnCollected;
        Logger.LogToUI(Logger.LogType.Logic, $"{Node.Name} Remove Listener on distanceTrigger!");
    }

    private void ShowEditMode()
    {
        settling?.Abort();
        if (puzzleObject.Exists()) puzzleObject.Active = false;
        if (editModeRepresentationObject.Exists()) editModeRepresentationObject.Active = true;
        Ignore();
        if (_distanceTrigger.Exists()) _distanceTrigger.Enabled = false;
        OnSpawnPlaced();
    }

    private void LeaveEditMode()
    {
        if (editModeRepresentationObject.Exists()) editModeRepresentationObject.Active = false;
        if (puzzleObject.Exists()) puzzleObject.Active = true;
    }

    private void SetShaderFadeProperty()
    {
        _childRenderer ??= puzzleObject.Exists() ? [.. puzzleObject.FindAll<Renderer>(includeInactive: true)] : [];
        foreach (var renderer in _childRenderer)
            foreach (var material in renderer.Materials)
                if (material?.Has(Radius) == true) material.Set(Radius, startFadeInProperty);
    }
}
