/*
 * Keeps one on-or-off state, raises the matching event whenever it is set, and sends changes made
 * here to its twins. The message carries the opposite of the state, so every place that sends or
 * reads it must invert it.
 */
namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>On or off, the same on all devices of a group. What arrives is never sent on.</summary>
[Content("ContentSwitch")]
public sealed class ContentSwitch : SharedContent, IState
{
    /// <summary>
    /// Flips the state on each enabling, so a switch that is on by default goes off at the first.
    /// </summary>
    [Setting] public bool triggerSwitchOnEnable;

    /// <summary>On from the beginning.</summary>
    [Setting] public bool defaultSwitchState;

    [Setting] public InteractivePrefabBoolEvent onSwitchOn = new(), onSwitchOff = new();

    private bool isOn;

    [Operation]
    public void SwitchState() => Set(!isOn, tell: true);

    [Operation]
    public void SwitchOn() => Set(true, tell: true);

    [Operation]
    public void SwitchOff() => Set(false, tell: true);

    /// <summary>Tells the present state once more.</summary>
    [Operation]
    public void TriggerCurrentSwitchState() => Set(isOn, tell: true);

    public void OnStateRequested(string userId) => Tell(NetTypes.ContentSwitch, !isOn, userId);

    public void OnStateReceived(ReceivedData networkEvent) => OnDataReceived(networkEvent);

    protected override void OnCreated() => isOn = defaultSwitchState;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (triggerSwitchOnEnable) SwitchState();
    }

    protected override void OnDataReceived(ReceivedData networkEvent)
    {
        // IsMeant must run first, because it reads the type and identifier that precede the value.
        if (IsMeant(NetTypes.ContentSwitch)) Set(!Serializer.GetBool(), tell: false);
    }

    /// <summary>
    /// Doesn't compare with the old state: setting the same one again raises the event again, on
    /// which TriggerCurrentSwitchState relies.
    /// </summary>
    private void Set(bool on, bool tell)
    {
        isOn = on;
        (on ? onSwitchOn : onSwitchOff).Raise(on);
        if (tell) Tell(NetTypes.ContentSwitch, !isOn);
    }
}
