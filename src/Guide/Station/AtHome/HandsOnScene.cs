using Lumavo.UI.GuideMode;
using Lumavo.UI.GuideMode.EditTools;

namespace Lumavo.UI.HomeMode;

/// <summary>While enabled, fingers turn, size and drag the scene that was put down at home.</summary>
public sealed class HandsOnScene : Component
{
    protected override void OnEnabled() => Use(true);

    protected override void OnDisabled() => Use(false);

    private static void Use(bool enabled)
    {
        var origin = Global.Instance.objectsOrigin;
        if (!enabled && origin.Get<DragTranslate>() is null) return;
        var camera = Global.Instance.arSetupManager.OrNull()?.arCamera;
        var (twist, pinch, drag) = (origin.GetOrAdd<TwistRotateAxis>(), origin.GetOrAdd<PinchScale>(), origin.GetOrAdd<DragTranslate>());
        twist.manipulationCamera = pinch.manipulationCamera = drag.manipulationCamera = camera;
        (drag.moveXZ, drag.moveY) = (true, false);
        twist.Enabled = pinch.Enabled = drag.Enabled = enabled;
    }
}
