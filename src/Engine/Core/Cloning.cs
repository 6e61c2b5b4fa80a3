using System.Collections;

namespace Lumavo.Engine;

/// <summary>Copies live nodes.</summary>
public static class Cloning
{
    /// <summary>
    /// A copy of the node and all below, last under the parent (or among the roots of the active scene). It has the same
    /// settings, refers to its own parts, and calls what the template wired; listeners added in code stay behind, and so do
    /// routines and tweens. Components are copied by their marked settings; those that need more to be made are left out.
    /// </summary>
    public static Node Clone(this Node node, Node? parent = null)
    {
        var copy = new TreeCopy().Of(node);
        if (parent is null) Scenes.Active.Adopt(copy);
        else copy.SetParent(parent, keepWorldPose: false);
        return copy;
    }
}

/// <summary>One copy, with what became of each part.</summary>
internal sealed class TreeCopy
{
    private readonly Dictionary<object, object> copies = new(ReferenceEqualityComparer.Instance);

    public Node Of(Node node)
    {
        var copy = CopyNode(node);
        foreach (var (from, to) in copies.ToArray())
            if (from is Component component) CopySettings(ContentTable.Of(component.GetType()), component, to);
        foreach (var (from, to) in copies)
            if (from is Component component) CopyCalls(component, to);
        return copy;
    }

    private Node CopyNode(Node node)
    {
        var copy = Node.Dormant(node.Name);
        copies[node] = copy;
        (copy.Tag, copy.Layer, copy.Active) = (node.Tag, node.Layer, node.Active);
        if (node.HasRect)
        {
            UiRect from = node.Rect, to = copy.Rect;
            (to.AnchorMin, to.AnchorMax, to.Pivot, to.SizeDelta, to.Anchored) = (from.AnchorMin, from.AnchorMax, from.Pivot, from.SizeDelta, from.Anchored);
        }
        if (!node.HasRect || node.Parent is not { HasRect: true }) copy.LocalPosition = node.LocalPosition;
        (copy.LocalRotation, copy.LocalScale) = (node.LocalRotation, node.LocalScale);
        foreach (var component in node.Components) CopyComponent(component, copy);
        foreach (var child in node.Children) CopyNode(child).SetParent(copy, keepWorldPose: false);
        BundleOrigins.Copy(node, copy);
        return copy;
    }

    private void CopyComponent(Component component, Node to)
    {
        var type = component.GetType();
        if (type.GetConstructor(System.Reflection.BindingFlags.Instance | System.Reflection.BindingFlags.Public | System.Reflection.BindingFlags.NonPublic, []) == null)
        {
            Log.Warning($"\"{to.Name}\" is copied without its {type.Name}.");
            return;
        }
        var copy = ContentTable.Of(type).Create();
        copy.Enabled = component.Enabled;
        to.Add(copy);
        copies[component] = copy;
        BundleOrigins.Copy(component, copy);
    }

    private void CopySettings(ContentType type, object from, object to)
    {
        foreach (var setting in type.Settings.Values.Distinct())
            if (!setting.IsEvent) setting.Set(to, Map(setting.Get(from)));
        if (from is SkinnedRenderer skin) ((SkinnedRenderer)to).BindPoses = skin.BindPoses;
        if (from is SkinnedRenderer { Bones: var bones }) ((SkinnedRenderer)to).Bones = [.. bones.Select(bone => (Node)Map(bone)!)];
    }

    private void CopyCalls(Component from, object to)
    {
        foreach (var setting in ContentTable.Of(from.GetType()).Settings.Values.Distinct())
        {
            if (!setting.IsEvent || setting.Get(from) is not IWired told || setting.Get(to) is not IWired copy) continue;
            foreach (var call in told.Calls) copy.Wire(call.To(Map(call.Target)!, Map(call.Value)));
        }
    }

    /// <summary>What lies in the copied tree becomes its copy, also in lists and records; all else is shared.</summary>
    private object? Map(object? value)
    {
        if (value is null or string or EngineObject { IsDestroyed: true }) return value;
        if (copies.TryGetValue(value, out var copy)) return copy;
        if (value is UiRect rect) return copies.TryGetValue(rect.Node, out var node) ? ((Node)node).Rect : rect;
        if (value is EngineObject || value.GetType().IsValueType) return value;
        if (value is Array { Rank: 1 } array)
        {
            var mapped = Array.CreateInstance(array.GetType().GetElementType()!, array.Length);
            for (var i = 0; i < array.Length; i++) mapped.SetValue(Map(array.GetValue(i)), i);
            return mapped;
        }
        if (value is IList list && value.GetType().IsGenericType)
        {
            var mapped = (IList)Activator.CreateInstance(value.GetType())!;
            foreach (var item in list) mapped.Add(Map(item));
            return mapped;
        }
        if (ContentTable.Of(value.GetType()) is not { Settings.Count: > 0 } record) return value;
        var filled = Activator.CreateInstance(value.GetType(), nonPublic: true)!;
        CopySettings(record, value, filled);
        return filled;
    }
}
