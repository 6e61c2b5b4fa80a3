/*
 * Switches its node off when it is enabled and on again after delayTime seconds; triggeredEnable
 * marks that second enabling, which would otherwise start another wait.
 */
namespace Lumavo.General;

/// <summary>Whoever activates its node sees it only a moment later.</summary>
[Content("DelayedEnabler")]
public sealed class DelayedEnabler : Component
{
    private bool triggeredEnable;

    [Setting] public float delayTime = 1;

    protected override void OnEnabled()
    {
        if (triggeredEnable)
        {
            triggeredEnable = false;
            return;
        }
        Logger.LogToConsole($"{Node.Name} waits for {delayTime} s");
        Node.Active = false;
        Timers.After(delayTime, () =>
        {
            // The component may have been destroyed during the wait.
            if (!this.Exists()) return;
            triggeredEnable = true;
            Node.Active = true;
            Logger.LogToConsole($"{Node.Name} is shown");
        });
    }
}
