using System.Numerics;

namespace Lumavo.UI.Widgets;

/// <summary>What a view fades and moves: its own rectangle on a canvas, or the root of its document.</summary>
internal abstract class ViewSurface
{
    /// <summary>There again, though not yet to be seen: whoever hears that the view comes can fill it.</summary>
    public virtual void Wake() { }

    /// <summary>Shown ones are opaque and take touches.</summary>
    public abstract void SetVisible(bool visible);

    /// <summary>Goes on from where an interrupted fade has stopped.</summary>
    public abstract Tween Fade(bool show, float seconds);

    public abstract void PutAt(float height);

    public abstract Tween SlideTo(float height, float seconds);
}

internal sealed class CanvasSurface(CanvasGroup group) : ViewSurface
{
    public override void SetVisible(bool visible) => SceneNodeHelpers.SetCanvasGroupVisibleInteractable(group, visible, fade: false);

    public override Tween Fade(bool show, float seconds) => group.FadeTo(show ? 1 : 0, seconds);

    public override void PutAt(float height) => group.Node.Rect.Anchored = new(0, height);

    public override Tween SlideTo(float height, float seconds) => group.Node.AnchoredTo(new Vector2(0, height), seconds).Snapped();
}

internal sealed class DocumentSurface(UiElement root) : ViewSurface
{
    public override void Wake() => root.Displayed = root.Visible = true;

    public override void SetVisible(bool visible) => SceneNodeHelpers.SetUIElementVisible(root, visible, fade: false);

    public override Tween Fade(bool show, float seconds) => Tweens.To(root.Node, () => root.Opacity, opacity => root.Opacity = opacity, show ? 1 : 0, seconds);

    public override void PutAt(float height) => root.Position = new(0, height);

    public override Tween SlideTo(float height, float seconds) => root.Node.AnchoredTo(root.Position with { Y = height }, seconds);
}
