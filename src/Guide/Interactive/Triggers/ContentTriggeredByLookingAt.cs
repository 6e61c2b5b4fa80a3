/*
 * Compares the direction in which the camera faces with the direction to its node, and raises an
 * event when the angle falls to triggerAngle or below and another when it grows beyond it.
 * StartPrefab finds the camera if need be, follows the edit state and launches Check, which does
 * the comparing at intervals. In edit mode nothing is launched; UpdateEditState starts it once
 * editing is over. Disabling ends both the routine and the following.
 */
using System.Collections;
using System.Numerics;

namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>Tells when the visitor looks at its node, and when he looks away.</summary>
[Content("ContentTriggeredByLookingAt")]
public class ContentTriggeredByLookingAt : Component, IInteractivePrefab
{
    private const float Shortest = 1e-15f;

    /// <summary>Degrees from the middle of the view.</summary>
    [Setting] public float triggerAngle = 20;

    /// <summary>Seconds.</summary>
    [Setting] public float checkInterval = 1;

    [Setting] public bool triggerOnlyOnce;

    [Setting] public InteractivePrefabEvent onLookAtPrefab = new(), onLookAway = new();

    private Node? cameraNode;
    private Routine? checking;
    private Wait? pause;
    private bool _isSelected, _isPrewarmed, _editMode, _isRunning;

    [Operation]
    public virtual void PreparePrefab()
    {
        if (_isPrewarmed) return;
        cameraNode = Surroundings.CameraNode;
        pause = Wait.Seconds(checkInterval);
        _isPrewarmed = true;
    }

    [Operation]
    public virtual void ResetPrefab()
    {
        StopPrefab();
        StartPrefab();
    }

    [Operation]
    public virtual void StartPrefab()
    {
        if (!cameraNode.Exists())
        {
            // PreparePrefab returns at once while this is set, so it has to be cleared for the
            // camera to be fetched again.
            _isPrewarmed = false;
            PreparePrefab();
        }
        if (_isRunning || !IsActiveAndEnabled) return;
        Surroundings.FollowEditing(UpdateEditState);
        _editMode = EditToolbar.IsShown();
        // Comes after FollowEditing, so that UpdateEditState is still called when editing ends and
        // can start what was held back here.
        if (_editMode) return;
        checking?.Stop();
        checking = StartRoutine(Check());
    }

    [Operation]
    public virtual void StopPrefab()
    {
        checking?.Stop();
        checking = null;
        _isRunning = _isSelected = false;
    }

    [Operation]
    public void UpdateEditState()
    {
        bool wasEdited = _editMode;
        _editMode = EditToolbar.IsShown();
        // Only the change from editing to not editing starts the routine; other calls just record
        // the state.
        if (wasEdited && !_editMode) StartPrefab();
    }

    protected override void OnEnabled() => StartPrefab();

    protected override void OnDisabled()
    {
        Surroundings.IgnoreEditing(UpdateEditState);
        StopPrefab();
    }

    protected override void OnDestroyed()
    {
        onLookAtPrefab.RemoveAll();
        onLookAway.RemoveAll();
    }

    private IEnumerator Check()
    {
        yield return Surroundings.UntilCalibrated();
        _isRunning = true;
        while (!cameraNode.Exists())
        {
            cameraNode = Surroundings.CameraNode;
            if (cameraNode == null) yield return null;
        }
        while (_isRunning && IsActiveAndEnabled && Surroundings.IsAREnabled && cameraNode.Exists())
        {
            // Ends the loop at its next test, after this look and one more pause.
            if (_editMode) _isRunning = false;
            if (AngleTo(cameraNode) <= triggerAngle)
            {
                if (!_isSelected)
                {
                    _isSelected = true;
                    onLookAtPrefab.Raise(Node);
                }
                // No further look follows, so onLookAway isn't raised when the visitor turns away.
                if (triggerOnlyOnce) break;
            }
            else if (_isSelected)
            {
                _isSelected = false;
                onLookAway.Raise(Node);
            }
            yield return pause;
        }
        _isRunning = false;
    }

    private float AngleTo(Node from)
    {
        var way = Node.Position - from.Position;
        float lengths = way.Length() * from.Forward.Length();
        // The dot product over both lengths is the cosine of the angle: 0.94 gives about 20
        // degrees. Rounding can push it slightly past 1, where Acos would return NaN, hence the
        // clamp. If the camera stands on the node there is no direction, and 0 counts as looking
        // at it.
        return lengths < Shortest ? 0 : MathF.Acos(Math.Clamp(Vector3.Dot(from.Forward, way) / lengths, -1, 1)) * 180 / MathF.PI;
    }
}
