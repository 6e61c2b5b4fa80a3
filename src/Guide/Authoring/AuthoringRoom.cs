using Lumavo.UI.GuideMode;

namespace Lumavo.General;

public sealed partial class Global
{
    public EditToolbar editToolbar { get => Given(field); set; } = null!;
    public ObjectManipulation objectManipulation { get => Given(field); set; } = null!;
    public ContextMenuBehaviour contextMenu { get => Given(field); set; } = null!;
}

/// <summary>What an author needs to change a scene on site.</summary>
public static class AuthoringRoom
{
    public static void Build(Node root, Global global)
    {
        var node = root.Child("Authoring");
        var hand = global.objectManipulation = node.Add(new ObjectManipulation());
        node.Add(new FloorRing());
        var history = node.Add(new UndoRedoController());
        global.editToolbar = EditToolbar.Build(node, history, hand);
        global.contextMenu = ContextMenuBehaviour.Build(node);
    }
}
