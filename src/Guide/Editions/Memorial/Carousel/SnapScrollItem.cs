/*
 * Passes a tap on to the callback registered with the item, and gives subclasses empty hooks that
 * the carousel calls as its selection or choice changes.
 */
namespace Lumavo.General;

/// <summary>One of the things in a carousel.</summary>
public class SnapScrollItem : Component, IUiComponent, IPointerClick
{
    public Action<SnapScrollItem>? eventOnClick { get; private set; }

    /// <summary>
    /// Replaces an earlier callback, so an item holds one at a time.
    /// </summary>
    public void LoginButtonEvent(Action<SnapScrollItem> callback) => eventOnClick = callback;

    public virtual void OnPointerClick(PointerEvent pointer) => eventOnClick?.Invoke(this);

    public virtual void SetToCurrent() { }

    public virtual void SetToNonCurrent() { }

    public virtual void SetToSelect() { }

    public virtual void SetToUnselect() { }

    public virtual void SetScale(float size) => Node.LocalScale = new(size);
}
