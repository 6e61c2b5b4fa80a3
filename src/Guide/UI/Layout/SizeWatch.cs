namespace Lumavo.UI;

/// <summary>Tells whenever the layout has given its node another size.</summary>
public sealed class SizeWatch(Action changed) : Component, IUiComponent
{
    protected override void OnRectChanged() => changed();
}
