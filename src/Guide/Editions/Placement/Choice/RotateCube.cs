/// <summary>Turns its node about all three of its own axes.</summary>
public sealed class RotateCube : Component
{
    private const float DegreesPerSecond = 60;

    protected override void OnUpdate()
    {
        float step = DegreesPerSecond * Clock.Delta;
        Node.LocalRotation *= Angles.ToRotation(step, step, step);
    }
}
