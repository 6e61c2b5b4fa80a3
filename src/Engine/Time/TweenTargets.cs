/*
 * Builds tweens for common properties by handing Tweens.To a target, a way to read the present
 * value, a way to write it, the end value and the length. The start value is not taken here: the
 * tween reads it when it opens, which is after any delay, so a chained After still starts from
 * where the property is by then. A target that has been destroyed is no longer read or written.
 */
using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Ready-made tweens: <c>group.FadeTo(0, 0.25f).WhenDone(Close)</c>.</summary>
public static class TweenTargets
{
    public static Tween MoveTo(this Node node, Vector3 position, float seconds) =>
        Tweens.To(node, () => node.Position, value => node.Position = value, position, seconds);

    public static Tween LocalMoveTo(this Node node, Vector3 position, float seconds) =>
        Tweens.To(node, () => node.LocalPosition, value => node.LocalPosition = value, position, seconds);

    public static Tween TurnTo(this Node node, Quaternion rotation, float seconds) =>
        Tweens.To(node, () => node.Rotation, value => node.Rotation = value, rotation, seconds);

    public static Tween LocalTurnTo(this Node node, Quaternion rotation, float seconds) =>
        Tweens.To(node, () => node.LocalRotation, value => node.LocalRotation = value, rotation, seconds);

    public static Tween ScaleTo(this Node node, Vector3 scale, float seconds) =>
        Tweens.To(node, () => node.LocalScale, value => node.LocalScale = value, scale, seconds);

    /// <summary>
    /// One factor for all three axes: 2 becomes (2, 2, 2).
    /// </summary>
    public static Tween ScaleTo(this Node node, float scale, float seconds) => node.ScaleTo(new Vector3(scale), seconds);

    public static Tween AnchoredTo(this Node node, Vector2 place, float seconds) =>
        Tweens.To(node, () => node.Rect.Anchored, value => node.Rect.Anchored = value, place, seconds);

    public static Tween SizeTo(this Node node, Vector2 sizeDelta, float seconds) =>
        Tweens.To(node, () => node.Rect.SizeDelta, value => node.Rect.SizeDelta = value, sizeDelta, seconds);

    /// <summary>
    /// The target is the group's node, not the group, so this tween has to be looked up by the
    /// node, like those for pose and size.
    /// </summary>
    public static Tween FadeTo(this CanvasGroup group, float alpha, float seconds) =>
        Tweens.To(group.Node, () => group.Alpha, value => group.Alpha = value, alpha, seconds);

    public static Tween ColourTo(this Graphic graphic, Colour colour, float seconds) =>
        Tweens.To(graphic, () => graphic.Colour, value => graphic.Colour = value, colour, seconds);

    /// <summary>
    /// The end colour is built from the graphic's colour at the time of this call, while the start
    /// is read on opening. If the colour changes during a delay, the tween leads back to the
    /// earlier one. It writes the whole colour, so it competes with a ColourTo on the same graphic.
    /// </summary>
    public static Tween FadeTo(this Graphic graphic, float alpha, float seconds) => graphic.ColourTo(graphic.Colour.WithAlpha(alpha), seconds);

    public static Tween TextSizeTo(this TextGraphic label, float size, float seconds) =>
        Tweens.To(label, () => label.Size, value => label.Size = value, size, seconds);

    public static Tween VolumeTo(this AudioSource source, float volume, float seconds) =>
        Tweens.To(source, () => source.Volume, value => source.Volume = value, volume, seconds);

    public static Tween ScrollTo(this ScrollView view, Vector2 position, float seconds) =>
        Tweens.To(view, () => view.Position, value => view.Position = value, position, seconds);

    /// <summary>
    /// The target is the material alone, without the property, so tweens on different properties of
    /// one material share a target.
    /// </summary>
    public static Tween FloatTo(this Material material, string property, float value, float seconds) =>
        Tweens.To(material, () => material.GetFloat(property), step => material.Set(property, step), value, seconds);

    public static Tween ColourTo(this Material material, string property, Colour value, float seconds) =>
        Tweens.To(material, () => material.GetColour(property), step => material.Set(property, step), value, seconds);
}
