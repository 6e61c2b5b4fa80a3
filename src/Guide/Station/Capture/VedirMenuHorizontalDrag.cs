using System.Numerics;

namespace Lumavo.UI;

/// <summary>
/// Lets a finger draw a row of entries sideways under the fixed capture button. What lies under it then, or was tapped, is
/// clicked and glides there.
/// </summary>
public sealed class VedirMenuHorizontalDrag : Component, IUiComponent, IPointerDown, IPointerUp, IPointerExit
{
    private const float GlideSeconds = 0.2f;

    private bool touching;
    private Vector2 touchInitialPos, touchCurrentPos;
    private float menuInitialPosition, maxHorizontalDistance, minXValue, maxXValue;

    /// <summary>The strip that holds the entries.</summary>
    public required UiRect menu { get; init; }
    public required UiRect[] menuElements { get; init; }
    public required Node captureButton { get; init; }

    /// <summary>How far the strip may go beyond its ends.</summary>
    public float elasticity = 30;

    /// <summary>Up to so many pixels a touch is a tap.</summary>
    public int minDragAmmount = 10;

    /// <summary>The button's enlarged touch area; it lets go while the strip is drawn.</summary>
    public ButtonHitAreaExpander.EmptyGraphic? CaptureButtonHitBox
    {
        get
        {
            field ??= captureButton.Find<ButtonHitAreaExpander.EmptyGraphic>();
            if (field is null) Log.Error("Capture button doesn't have a hitbox");
            return field;
        }
    }

    private IEnumerable<UiRect> Active => menuElements.Where(entry => entry.Node.Active);

    /// <summary>Pixels that the finger has drawn the strip.</summary>
    private float dragAmount => touchCurrentPos.X - touchInitialPos.X;

    public void OnPointerDown(PointerEvent pointer)
    {
        Tweens.Kill(menu.Node);
        Measure();
        CatchWithButton(false);
        touching = true;
        touchInitialPos = touchCurrentPos = InputHelpers.GetMouseOrTouchPosition();
        menuInitialPosition = menu.Node.LocalPosition.X;
    }

    public void OnPointerUp(PointerEvent pointer) => Release();

    public void OnPointerExit(PointerEvent pointer) => Release();

    /// <summary>Brings an entry under the button.</summary>
    public void GlideTo(UiRect entry) =>
        menu.Node.LocalMoveTo(menu.Node.LocalPosition with { X = PlaceFor(entry) }, GlideSeconds);

    /// <summary>The first entry lies under the button again, at once.</summary>
    public void Rewind()
    {
        Tweens.Kill(menu.Node);
        menu.Node.LocalPosition = menu.Node.LocalPosition with { X = PlaceFor(menuElements[0]) };
    }

    protected override void OnUpdate()
    {
        if (!touching) return;
        touchCurrentPos = InputHelpers.GetMouseOrTouchPosition();
        menu.Node.LocalPosition = menu.Node.LocalPosition with { X = Math.Clamp(menuInitialPosition + dragAmount / Scale, minXValue, maxXValue) };
    }

    private float Scale => Node.Above<Canvas>()!.ScaleFactor;

    /// <summary>Where the strip lies with this entry under the button.</summary>
    private float PlaceFor(UiRect entry) => menu.Node.LocalPosition.X + (captureButton.Position.X - entry.Node.Position.X) / Scale;

    /// <summary>Where it is seen; its pivot only tells its place in the strip.</summary>
    private static float MiddleOf(UiRect entry) => entry.Node.ToWorld(new(entry.Local.Centre, 0)).X;

    private void Measure()
    {
        var places = Active.Select(PlaceFor).DefaultIfEmpty(menu.Node.LocalPosition.X).ToArray();
        (minXValue, maxXValue) = (places.Min() - elasticity, places.Max() + elasticity);
        maxHorizontalDistance = places.Max() - places.Min();
    }

    private void Release()
    {
        if (!touching) return;
        touching = false;
        CatchWithButton(true);
        bool isTap = MathF.Abs(dragAmount) <= minDragAmmount;
        float place = isTap ? touchCurrentPos.X : captureButton.Position.X;
        var nearest = Active.Where(entry => MathF.Abs(MiddleOf(entry) - place) < maxHorizontalDistance * Scale)
            .MinBy(entry => MathF.Abs(MiddleOf(entry) - place));
        if (nearest is null) return;
        GlideTo(nearest);
        Pointer.Click(nearest.Node);
    }

    private void CatchWithButton(bool catches)
    {
        if (CaptureButtonHitBox is { } area) area.TakesTouches = catches;
    }
}
