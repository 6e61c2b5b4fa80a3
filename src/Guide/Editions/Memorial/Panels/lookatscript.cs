#pragma warning disable CS8981 // The name is fixed.
namespace Lumavo.General;

/// <summary>Turns its node to the visitor, so that a text on it can be read from everywhere.</summary>
public sealed class lookatscript : Component
{
    public Node? target;

    protected override void OnStarted() => target ??= Camera.Main?.Node;

    protected override void OnUpdate()
    {
        if (target.OrNull() is { } eye) Node.LookAt(Node.Position * 2 - eye.Position);
    }
}
