namespace Lumavo.UI;

/// <summary>Lets touches a little outside a small button count as well.</summary>
public sealed class ButtonHitAreaExpander : Component, IUiComponent
{
    /// <summary>Draws nothing but receives touches.</summary>
    public sealed class EmptyGraphic : Graphic;

    public int hitBoxPixelIncrease = 50;

    protected override void OnCreated()
    {
        var area = Node.Child("ButtonHitCollider");
        area.Rect.Fill(-hitBoxPixelIncrease);
        area.Add(new LayoutElement { Ignored = true });
        area.Add(new EmptyGraphic());
        area.SiblingIndex = 0;
    }
}
