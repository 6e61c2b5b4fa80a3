/*
 * Waits for the first upward-facing plane, sets the façade on it at model size and leaves the
 * unveiling to ButtonManager.Praise. Being enabled starts both the listening and a ten-second
 * count. If the count ends first, the component offers a rescan and switches itself off until
 * Rescan enables it again.
 */
using System.Collections;

/// <summary>Puts the façade on the first floor that the camera finds, a step ahead of the visitor.</summary>
public sealed class AutoPlacement : Component
{
    private const float SecondsOfScanning = 10;

    private ArPlanes arPlaneManager = null!;
    private Node arComponents = null!, canvas = null!;
    private Routine? countingScanTime;
    private bool bhasPlaced;

    public required Facade spawnedObject;

    /// <summary>Looks anew, as if for the first time.</summary>
    public void Rescan()
    {
        ArSession.Current?.Reset();
        arPlaneManager.Enabled = true;
        canvas.Part("rescanscreen").Active = false;
        ShowGuide(true);
        // Comes last because it runs OnEnabled, which listens again and starts a new count.
        Enabled = true;
    }

    protected override void OnEnabled()
    {
        arPlaneManager = Node.Part<ArPlanes>();
        arComponents = PlaceParts.Find(PlaceParts.Components);
        canvas = PlaceParts.Find(PlaceParts.Canvas);
        arPlaneManager.Changed += Place;
        countingScanTime = StartRoutine(CountScanTime());
    }

    protected override void OnDisabled()
    {
        arPlaneManager.Changed -= Place;
        countingScanTime?.Stop();
    }

    private void Place(ArPlanesChange change)
    {
        if (!bhasPlaced && change.Added.FirstOrDefault(static plane => plane.Alignment == ArPlaneAlignment.HorizontalUp) is { } floor) PlaceOn(floor);
        // Planes are hidden at each change, before and after the placing, so the floor is not
        // drawn.
        foreach (var plane in arPlaneManager.Planes)
            if (plane.Exists()) plane.Node.Active = false;
    }

    /// <summary>Facing the visitor, who may have turned since the camera was switched on.</summary>
    private void PlaceOn(ArPlane floor)
    {
        bhasPlaced = true;
        var camera = arComponents.FindNode(PlaceParts.Camera)!;
        // The camera gives X and Z, the floor gives the height: from (0, 0, 0), looking along (0,
        // 0, 1) at a floor at -1.4, the façade lands at (0, -1.4, 1).
        spawnedObject.Node.Position = (camera.Position + camera.Forward) with { Y = floor.Centre.Y };
        spawnedObject.Node.Rotation = Angles.ToRotation(0, Angles.From(camera.Rotation).Y, 0);
        spawnedObject.StandByItself(asModel: true);
        ButtonManager.FixInPlace(spawnedObject.Node);
        canvas.Part("fadebg").Active = false;
        ShowGuide(false);
        ButtonManager.main?.Praise(spawnedObject.Node);
    }

    private IEnumerator CountScanTime()
    {
        yield return Wait.Seconds(SecondsOfScanning);
        if (bhasPlaced) yield break;
        canvas.Part("rescanscreen").Active = true;
        ShowGuide(false);
        arPlaneManager.Enabled = false;
        // Runs OnDisabled, which stops this very routine, so nothing may follow it.
        Enabled = false;
    }

    private void ShowGuide(bool visible) => canvas.Part("anim_scanning").Active = canvas.Part("GuidedText").Active = visible;
}
