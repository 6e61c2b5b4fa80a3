namespace Lumavo.UI;

/// <summary>Marks what the arrow at the screen's edge will point to once it may be found.</summary>
public sealed class ForceIndicatorTarget : ContentSceneBehaviour
{
    public bool startWithScene = true;
}
