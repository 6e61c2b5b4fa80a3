/// <summary>Switches the camera on a little after its scene.</summary>
public sealed class T : Component
{
    private const float Seconds = 5;

    public Node? ARcomponents;

    protected override void OnStarted() => Timers.After(Seconds, () =>
    {
        if (ARcomponents.Exists()) ARcomponents.Active = true;
    });
}
