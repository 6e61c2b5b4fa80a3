namespace Lumavo.General;

/// <summary>Tells a carousel when a finger takes hold of its list and when it lets go.</summary>
public sealed class SnapScroll : Component, IUiComponent, IBeginDrag, IEndDrag
{
    public SnapScrollCtrl? ctrl;

    public bool isDraging { get; private set; }

    public void OnBeginDrag(PointerEvent drag)
    {
        isDraging = true;
        ctrl?.GiveWay();
    }

    public void OnEndDrag(PointerEvent drag)
    {
        isDraging = false;
        ctrl?.StickWithDragEnd();
    }

    protected override void OnDisabled() => isDraging = false;
}
