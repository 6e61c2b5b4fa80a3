/*
 * Moves its node with the finger by adding each movement of the pointer, converted to canvas
 * units, to the anchored position. A drag changes the canvas group's alpha and lets input through,
 * and its end restores both. Alpha, position and parent are recorded at creation, and the reset
 * methods go back to them. The switch dragIsEnable governs dragging and resetting, but not the
 * pointer events, SetParent or SetPosition.
 */
using System.Numerics;

namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>Something on a canvas that follows the finger.</summary>
[Content("ContentUIDrag")]
public sealed class ContentUIDrag : Component, IPointerDown, IPointerUp, IBeginDrag, IDrag, IEndDrag
{
    /// <summary>For the content's own use.</summary>
    [Setting] public int id;

    [Setting] public bool dragIsEnable { get; set; } = true;

    /// <summary>None is the one on which it lies.</summary>
    [Setting] public Canvas? canvas;

    [Setting] public float alphaOnDrag = 1;
    [Setting] public ContentUIEvent onPointerDown = new(), onPointerUp = new(), onStartDrag = new(), onStopDrag = new();

    private CanvasGroup _canvasGroup = null!;
    private float _startAlpha;
    private Vector2 _startPosition;
    private Node? _startParent;

    public void OnPointerDown(PointerEvent pointer) => onPointerDown.Raise(Node);

    public void OnPointerUp(PointerEvent pointer) => onPointerUp.Raise(Node);

    /// <summary>What lies below feels the finger meanwhile, so that it can be dropped there.</summary>
    public void OnBeginDrag(PointerEvent pointer)
    {
        if (!dragIsEnable) return;
        (_canvasGroup.Alpha, _canvasGroup.BlocksInput) = (alphaOnDrag, false);
        onStartDrag.Raise(Node);
    }

    public void OnDrag(PointerEvent pointer)
    {
        // On a world canvas the old and new pointer positions are both brought into the parent's
        // space and subtracted. Elsewhere the movement is divided by the scale: 30 pixels at a
        // factor of 1.5 move the node by 20 units.
        if (!dragIsEnable || canvas.OrNull() is not { } plane) return;
        Node.Rect.Anchored += plane.Kind == CanvasKind.World && Node.Parent is { } parent
            ? Pointer.ToLocal(parent, pointer.Position) - Pointer.ToLocal(parent, pointer.Position - pointer.Delta)
            : pointer.Delta / plane.ScaleFactor;
    }

    public void OnEndDrag(PointerEvent pointer)
    {
        if (!dragIsEnable) return;
        ResetCanvasGroup();
        onStopDrag.Raise(Node);
    }

    [Operation]
    public void Reset()
    {
        // The parent comes first: SetParent keeps the world pose and so may change the anchored
        // position, which the next step then sets.
        ResetParent();
        ResetPosition();
        ResetCanvasGroup();
    }

    [Operation]
    public void ResetParent()
    {
        if (dragIsEnable && _startParent.Exists()) SetParent(_startParent);
    }

    [Operation]
    public void ResetPosition()
    {
        if (dragIsEnable) Node.Rect.Anchored = _startPosition;
    }

    [Operation]
    public void ResetCanvasGroup()
    {
        if (dragIsEnable) (_canvasGroup.Alpha, _canvasGroup.BlocksInput) = (_startAlpha, true);
    }

    [Operation]
    public void SetParent(Node parent) => Node.SetParent(parent, keepWorldPose: true);

    public void SetPosition(float x, float y) => Node.Rect.Anchored = new(x, y);

    protected override void OnCreated()
    {
        // A canvas that was set by hand wins over the one found above the node.
        canvas ??= Node.Above<Canvas>();
        _canvasGroup = Node.GetOrAdd<CanvasGroup>();
        (_startAlpha, _startPosition, _startParent) = (_canvasGroup.Alpha, Node.Rect.Anchored, Node.Parent);
    }
}
