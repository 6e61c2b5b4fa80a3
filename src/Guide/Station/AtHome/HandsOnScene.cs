namespace Lumavo.UI.HomeMode;

/// <summary>Lets fingers turn, size and move what was put down at home; one node at a time.</summary>
public sealed class HandsOnScene : Component
{
    private (TwistRotateAxis Twist, PinchScale Pinch, DragTranslate Drag)? tools;

    /// <summary>The node between the fingers that grows or shrinks now.</summary>
    public Node? Sized => tools is { Pinch: { Enabled: true, isScaling: true } pinch } ? pinch.Node : null;

    /// <summary>Two fingers turn and size it; one moves it over the floor, or up and down.</summary>
    public void Take(Node node, bool lifts)
    {
        LetGo();
        var camera = Global.Instance.arSetupManager?.arCamera;
        var (twist, pinch, drag) = (node.GetOrAdd<TwistRotateAxis>(), node.GetOrAdd<PinchScale>(), node.GetOrAdd<DragTranslate>());
        twist.manipulationCamera = pinch.manipulationCamera = drag.manipulationCamera = camera;
        (drag.moveXZ, drag.moveY) = (!lifts, lifts);
        tools = (twist, pinch, drag);
        Use(true);
    }

    public void LetGo()
    {
        Use(false);
        tools = null;
    }

    /// <summary>Rests for a while, or goes on.</summary>
    public void Use(bool enabled)
    {
        if (tools is not var (twist, pinch, drag)) return;
        twist.Enabled = pinch.Enabled = drag.Enabled = enabled;
        pinch.isScaling = false;
    }
}
