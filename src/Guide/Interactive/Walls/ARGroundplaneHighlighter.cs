/*
 * Puts a cover from a template on each vertical plane that the AR session knows, and lets the
 * visitor switch between patterns. Toggle turns the mode on and off: Begin covers the planes
 * already known and then follows plane changes and depth frames, End stops following and removes
 * the covers. adaptedPlanes lists the planes covered here, while the cover itself is looked up
 * below the plane's node by CoverOf. SetMaterialTextures brings the current pattern to the covers,
 * the highlight material and the paper roll.
 */
using System.Numerics;

namespace Lumavo.General;

/// <summary>Papers the real walls of the room, those found later too, with one of several patterns.</summary>
[Content("ARGroundplaneHighlighter")]
public sealed class ARGroundplaneHighlighter : Component
{
    private const float ToastSeconds = 10, WheelSeconds = 3;
    private const string Pattern = "_Main";

    [Setting] public Material? highlightMaterial;

    /// <summary>A model that shows the current pattern.</summary>
    [Setting] public MeshRenderer? paperRoll;

    /// <summary>Is put on each wall; its root carries a <see cref="LumavoVerticalPlaneMeshVisualizer"/>.</summary>
    [Setting] public Template? verticalPlaneMeshVisualizerPrefab;

    /// <summary>What switches it on, and what switches it off.</summary>
    [Setting] public Node? tapTarget, closeTarget;

    [Setting] public Texture[] wallwapers = [];

    /// <summary>The wheel turns to the pattern; what holds it is there only while the mode is on.</summary>
    [Setting] public Node? wallpaperSelector;

    private readonly List<ArPlane> adaptedPlanes = [];
    private Tween? wallpaperSelectorAnimation;
    private ARSetupManager? rig;
    private ArOcclusion? depth;
    /// <summary>
    /// Index into wallwapers. SwitchWallpaper wraps it round, so three patterns give 0, 1, 2 and 0
    /// again.
    /// </summary>
    private int currentWallpaperIndex;

    public bool isActive { get; private set; }

    [Operation]
    public void Toggle()
    {
        isActive = !isActive;
        if (isActive) Begin();
        else End();
        ShowControls();
    }

    [Operation]
    public void SwitchWallpaper()
    {
        // Without patterns the remainder below would divide by zero.
        if (wallwapers.Length == 0) return;
        currentWallpaperIndex = (currentWallpaperIndex + 1) % wallwapers.Length;
        if (wallpaperSelector.Exists())
        {
            // A turn still under way would go on setting the rotation against the new one.
            wallpaperSelectorAnimation?.Kill();
            // Pattern 0 stands at 360 degrees, the same position as 0, pattern 1 at 240 and
            // pattern 2 at 120. Further patterns share 240.
            float from = Angles.From(wallpaperSelector.LocalRotation).Y, to = currentWallpaperIndex switch { 0 => 360, 2 => 120, _ => 240 };
            wallpaperSelectorAnimation = Tweens.Between(from, to, WheelSeconds, yaw => wallpaperSelector.LocalRotation = Angles.ToRotation(0, yaw, 0), wallpaperSelector);
        }
        SetMaterialTextures();
    }

    public void SetMaterialTextures()
    {
        if (wallwapers.Length == 0) return;
        var paper = wallwapers[currentWallpaperIndex];
        highlightMaterial?.Set(Pattern, paper);
        foreach (var plane in adaptedPlanes) CoverOf(plane)?.Material?.Set(Pattern, paper);
        if (paperRoll.OrNull()?.SharedMaterial is { } roll) roll.MainTexture = paper;
    }

    public void AddVerticalPlaneMeshVisualizer(ArPlane plane)
    {
        // Follow hands over updated planes again and again, so one that already has a cover must
        // be passed over, or covers would pile up on it.
        if (plane.Alignment != ArPlaneAlignment.Vertical || CoverOf(plane) != null || verticalPlaneMeshVisualizerPrefab == null) return;
        var cover = verticalPlaneMeshVisualizerPrefab.Create(plane.Node);
        (cover.LocalPosition, cover.LocalRotation) = (Vector3.Zero, Quaternion.Identity);
        // Must be listed before SetMaterialTextures runs, which reaches only the covers of listed
        // planes.
        adaptedPlanes.Add(plane);
        // Comes after the position is zeroed, because the setter of m_Plane moves the cover a
        // little way off the wall.
        if (cover.Get<LumavoVerticalPlaneMeshVisualizer>() is { } visualizer) visualizer.m_Plane = plane;
        SetMaterialTextures();
    }

    public void RemoveVerticalMeshVisualizer(ArPlane plane)
    {
        // A plane that isn't listed is left alone. One that no longer exists is just taken off the
        // list, as its node can't be searched for a cover.
        if (adaptedPlanes.Remove(plane) && plane.Exists()) CoverOf(plane)?.Node.DestroyNow();
    }

    protected override void OnStarted()
    {
        currentWallpaperIndex = 0;
        SetMaterialTextures();
        ShowControls();
    }

    protected override void OnDisabled()
    {
        // Goes through Toggle rather than End, so that isActive and the controls change as well.
        if (isActive) Toggle();
    }

    private static LumavoVerticalPlaneMeshVisualizer? CoverOf(ArPlane plane) =>
        plane.Exists() ? plane.Node.Find<LumavoVerticalPlaneMeshVisualizer>(includeInactive: true) : null;

    private void Begin()
    {
        var global = Global.Instance;
        if (global.earthLocalizationFoundSound is { } sound) global.oneshotAudioSource.PlayOnce(sound);
        global.infoOverlay.ShowTerm("Toast.Wallpaper", timeout: ToastSeconds);
        // Plane detection may be off at this point, and without it no new walls would be found.
        if (global.arCalibrationManager is { isPlaneDetectionEnabled: false } calibration) calibration.EnablePlaneDetection();
        rig = global.arSetupManager.OrNull();
        // Without a rig the mode still counts as on and shows its controls, but no wall is covered
        // or followed.
        if (rig == null) return;
        depth = ArOcclusion.Current;
        depth?.Frame += LeaveGaps;
        // Walls known before the mode was switched on are covered here, since Follow is registered
        // only afterwards.
        foreach (var plane in rig.arPlaneManager.Planes.ToArray()) AddVerticalPlaneMeshVisualizer(plane);
        rig.arPlaneManagerPlanesChangedActions += Follow;
    }

    private void End()
    {
        depth?.Frame -= LeaveGaps;
        if (rig.Exists()) rig.arPlaneManagerPlanesChangedActions -= Follow;
        // Works on a copy, because each removal changes adaptedPlanes, and a list can't be changed
        // while foreach runs over it.
        foreach (var plane in adaptedPlanes.ToArray()) RemoveVerticalMeshVisualizer(plane);
        adaptedPlanes.Clear();
    }

    private void Follow(ArPlanesChange change)
    {
        // Updated planes are included so that one which was not vertical when first reported can
        // still get its cover.
        foreach (var plane in change.Added.Concat(change.Updated)) AddVerticalPlaneMeshVisualizer(plane);
        foreach (var plane in change.Removed) RemoveVerticalMeshVisualizer(plane);
    }

    /// <summary>Nobody papers a window: where the phone sees farther than the wall, there is no paper.</summary>
    private void LeaveGaps(ArDepthFrame frame)
    {
        foreach (var plane in adaptedPlanes)
        {
            if (CoverOf(plane)?.Material is not { } paper) continue;
            foreach (var (property, texture) in frame.Textures) paper.Set(property, texture);
            // A frame without textures sets this to 0, so that the cover doesn't go on using depth
            // from an earlier frame.
            paper.Set("_LeavesGaps", frame.Textures.Length > 0 ? 1 : 0);
        }
    }

    private void ShowControls()
    {
        if (tapTarget.Exists()) tapTarget.Active = !isActive;
        if (closeTarget.Exists()) closeTarget.Active = isActive;
        // The wheel is the parent of the selector, so switching it hides everything that hangs on
        // it.
        if (wallpaperSelector?.Parent is { IsDestroyed: false } wheel) wheel.Active = isActive;
    }
}
