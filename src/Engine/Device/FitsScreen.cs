using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Builds what the device shows anew when it is turned, for then there is other room.</summary>
internal sealed class FitsScreen(Func<Node> build) : Component
{
    private Vector2 size;

    public Node Content { get; private set; } = null!;

    protected override void OnCreated() => Build();

    protected override void OnUpdate()
    {
        if (Node.Rect.Size == size) return;
        Content.Destroy();
        Build();
    }

    private void Build() => (size, Content) = (Node.Rect.Size, build());
}
