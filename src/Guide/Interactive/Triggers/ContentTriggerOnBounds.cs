using System.Collections;

namespace Lumavo.General;

/// <summary>Tells when the visitor stands in the upright box around a collider, and when he has left it.</summary>
[Content("ContentTriggerOnBounds")]
public sealed class ContentTriggerOnBounds : Component
{
    private const double SecondsBetweenLooks = 0.5;

    [Setting] public Collider? _collider;
    [Setting] public Wired onTriggerEnter = new(), onTriggerExit = new();
    [Setting] public bool triggerExitOnDisable = true;

    private readonly Wait pause = Wait.Seconds(SecondsBetweenLooks);
    private Routine? checking;
    private bool _isInside;

    private bool CanLook => !IsDestroyed && Surroundings.IsAREnabled && Node.ActiveInTree && _collider.Exists();

    protected override void OnEnabled()
    {
        if (_collider.Exists()) checking = Timers.Run(Check());
    }

    /// <summary>Who is told to have left can come in again.</summary>
    protected override void OnDisabled()
    {
        checking?.Stop();
        if (!triggerExitOnDisable) return;
        _isInside = false;
        onTriggerExit.Raise();
    }

    private IEnumerator Check()
    {
        while (CanLook)
        {
            yield return pause;
            if (!CanLook || Surroundings.CameraNode is not { } camera) yield break;
            bool isInside = _collider!.WorldBounds.Contains(camera.Position);
            if (isInside == _isInside) continue;
            _isInside = isInside;
            (isInside ? onTriggerEnter : onTriggerExit).Raise();
        }
    }
}
