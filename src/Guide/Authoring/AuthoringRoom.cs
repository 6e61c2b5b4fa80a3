using Lumavo.UI.GuideMode;
using Lumavo.UI.GuideMode.EditTools.CameraAdjustment;

namespace Lumavo.General;

public sealed partial class Global
{
    public EditToolbar editToolbar { get => Given(field); set; } = null!;
    public ObjectManipulation objectManipulation { get => Given(field); set; } = null!;
    public CameraAdjustmentController cameraAdjustmentController { get => Given(field); set; } = null!;
}

/// <summary>What an author needs to change a scene on site, and the colours that visitors see there.</summary>
public static class AuthoringRoom
{
    public static void Build(Node root, Global global)
    {
        var node = root.Child("Authoring");
        var hand = global.objectManipulation = node.Add(new ObjectManipulation());
        node.Add(new FloorRing());
        global.cameraAdjustmentController = node.Add(new CameraAdjustmentController());
        var history = node.Add(new UndoRedoController());
        global.editToolbar = EditToolbar.Build(node, history, hand);
    }
}
