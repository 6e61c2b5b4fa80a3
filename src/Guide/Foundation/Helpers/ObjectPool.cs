using System.Numerics;

namespace Lumavo.Helpers.ObjectPooling;

/// <summary>Keeps nodes that are not needed now, to spare making new ones.</summary>
public sealed class ObjectPool(
    Func<Node> instantiator, Node parent, Action<Node>? actionOnGet = null, Action<Node>? actionOnRelease = null)
{
    private readonly Stack<Node> reusableInstances = new();

    /// <summary>Comes inactive when it was used before; activating it is up to the caller.</summary>
    public Node Get()
    {
        Node instance;
        if (reusableInstances.TryPop(out var reused))
        {
            instance = reused;
            instance.SetParent(null, keepWorldPose: false);
            instance.Active = false;
        }
        else instance = instantiator();
        actionOnGet?.Invoke(instance);
        return instance;
    }

    public void Release(Node instance)
    {
        instance.Active = false;
        instance.SetParent(parent, keepWorldPose: false);
        instance.LocalPosition = Vector3.Zero;
        instance.LocalScale = Vector3.One;
        instance.LocalAngles = Vector3.Zero;
        actionOnRelease?.Invoke(instance);
        reusableInstances.Push(instance);
    }
}
