namespace Lumavo.General;

public static class ActiveStateExtension
{
    public static void SetActive(this Component component, bool active) => component.Node.SetActiveSafe(active);

    /// <summary>Leaves a node alone that is so already.</summary>
    public static void SetActiveSafe(this Node node, bool active)
    {
        if (node.Active != active) node.Active = active;
    }

    /// <summary>A copy beside the template, where the template is.</summary>
    /// <param name="isChangeLayer">Whether it lies on its parent's layer, with all below it.</param>
    /// <param name="isTemplateSize">Whether it is scaled as the template is.</param>
    public static T Clone<T>(this T template, bool isChangeLayer, bool isTemplateSize) where T : Component
    {
        var (from, parent) = (template.Node, template.Node.Parent);
        var copy = from.Clone(parent);
        (copy.LocalPosition, copy.LocalRotation) = (from.LocalPosition, from.LocalRotation);
        copy.LocalScale = isTemplateSize ? from.LocalScale : System.Numerics.Vector3.One;
        if (isChangeLayer && parent is not null)
            foreach (var node in copy.Below()) node.Layer = parent.Layer;
        return copy.Get<T>()!;
    }
}
