/*
 * Each ToggleMenu flips isExpanded, shows or hides the content to match and turns the knob to 180
 * degrees or back to 0.
 */
namespace Lumavo.UI;

/// <summary>Opens and closes a panel; its knob turns with it.</summary>
[Content("ExpandPanel")]
public sealed class ExpandPanel : Component, IUiComponent
{
    private const float Seconds = 0.25f, Turned = 180;

    [Setting] public Node content = null!, knob = null!;

    public bool isExpanded { get; private set; }

    protected override void OnCreated() => content.Active = isExpanded;

    [Operation]
    public void ToggleMenu()
    {
        isExpanded = !isExpanded;
        content.Active = isExpanded;
        Tweens.Kill(knob);
        // Opening starts from 0 even if a closing turn was cut short.
        if (isExpanded) knob.LocalRotation = System.Numerics.Quaternion.Identity;
        knob.LocalTurnTo(Angles.ToRotation(0, 0, isExpanded ? Turned : 0), Seconds);
    }
}
