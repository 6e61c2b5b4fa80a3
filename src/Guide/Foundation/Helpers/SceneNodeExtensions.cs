using System.Collections;

namespace Lumavo.Helpers;

/// <summary>Fades, finds and deletes what lies below a node.</summary>
public static class SceneNodeExtensions
{
    private static readonly string[] FadingColours = ["_Color", "_BaseColor", "_FaceColor", "_TintColorValue"];

    /// <summary>
    /// Fades all materials and groups below the node. With nothing to fade it answers none, and
    /// <paramref name="onComplete"/> runs only with <paramref name="deactivateAsFallback"/>.
    /// </summary>
    public static Tween? FadeAlpha(this Node node, bool fadeOut, float time, bool deactivateAsFallback, Action? onComplete = null)
    {
        onComplete ??= () =>
        {
            if (fadeOut && deactivateAsFallback) node.Active = false;
        };
        var setters = new List<Action<float>>();
        foreach (var below in node.FindChildren(recursive: true, includeInactive: false)) CollectFades(below, setters);

        if (setters.Count == 0)
        {
            if (!deactivateAsFallback) return null;
            node.Active = !fadeOut;
            Timers.NextFrame(onComplete);
            return null;
        }
        return Tweens.Between(fadeOut ? 1 : 0, fadeOut ? 0 : 1, time, factor =>
        {
            foreach (var set in setters) set(factor);
        }).Eased(Ease.OutSine).WhenDone(onComplete);
    }

    /// <summary>At once, whatever a fade has left of it.</summary>
    public static void ShowWhole(this Node node)
    {
        var setters = new List<Action<float>>();
        foreach (var below in node.FindChildren(recursive: true, includeInactive: true)) CollectFades(below, setters);
        foreach (var set in setters) set(1);
    }

    /// <summary>What lies below, parents first, without the node itself; found while the caller goes through it.</summary>
    public static IEnumerable<Node> FindChildren(this Node node, bool recursive, bool includeInactive)
    {
        foreach (var child in node.Children)
        {
            if (!includeInactive && !child.Active) continue;
            yield return child;
            if (!recursive) continue;
            foreach (var below in child.FindChildren(recursive, includeInactive)) yield return below;
        }
    }

    public static IEnumerable<Node> FindChildrenByTag(this Node node, string tag, bool recursive, bool includeInactive) =>
        node.FindChildren(recursive, includeInactive).Where(child => child.Tag == tag);

    public static Node? FindChildByTag(this Node node, string tag, string? name = null, bool recursive = false) =>
        node.FindChildren(recursive, includeInactive: true).FirstOrDefault(child => child.Tag == tag && (name is null || child.Name == name));

    /// <summary>The node itself counts too. Layer -1 is any layer.</summary>
    public static Node? FindChildByName(this Node node, string? childName, Func<string, bool>? comparePredicate = null, int layer = -1, bool includeInactive = true) =>
        node.FindChildren(recursive: true, includeInactive).Prepend(node)
            .FirstOrDefault(child => (comparePredicate?.Invoke(child.Name) ?? child.Name == childName) && (layer == -1 || child.Layer == layer));

    /// <summary>Direct children with the tag, or all for ""; at once or at the end of the frame.</summary>
    public static void DeleteChildren(this Node node, string tag = "", bool immediate = false)
    {
        foreach (var child in Doomed(node, tag)) Delete(child, immediate);
    }

    /// <summary>The same, one child a frame.</summary>
    public static IEnumerator DeleteChildrenAsync(this Node node, string tag = "", bool immediate = false)
    {
        foreach (var child in Doomed(node, tag))
        {
            Delete(child, immediate);
            yield return null;
        }
    }

    /// <summary>Things may fade by themselves meanwhile; the scene's own factor stays apart from their colours.</summary>
    private static void CollectFades(Node node, List<Action<float>> setters)
    {
        foreach (var material in node.Get<Renderer>()?.Materials ?? [])
            if (material is not null && Array.Exists(FadingColours, material.Has)) setters.Add(factor => material.Presence = factor);
        if (node.Get<CanvasGroup>() is { } group) setters.Add(factor => group.Presence = factor);
    }

    private static Node[] Doomed(Node node, string tag) =>
        [.. node.Children.Where(child => tag.Length == 0 || child.Tag == tag)];

    private static void Delete(Node child, bool immediate)
    {
        if (immediate) child.DestroyNow();
        else child.Destroy();
    }
}
