namespace Lumavo.General;

public sealed partial class Global
{
    public EditToolbar editToolbar { get => Given(field); set; } = null!;
    public ObjectManipulation objectManipulation { get => Given(field); set; } = null!;
    public CameraAdjustmentController cameraAdjustmentController { get => Given(field); set; } = null!;
    public TimebaseManager timebaseManager { get => Given(field); set; } = null!;
    public StationOrganizer stationOrganizer { get => Given(field); set; } = null!;
    public SceneOrganizer sceneOrganizer { get => Given(field); set; } = null!;
    public ObjectOrganizer objectOrganizer { get => Given(field); set; } = null!;
    public ContextMenuBehaviour contextMenu { get => Given(field); set; } = null!;
}

/// <summary>What an author needs: tools to change a scene on site with its colours, and an editor for the whole tour.</summary>
public static class AuthoringRoom
{
    public static void Build(Node root, Node ui, Global global)
    {
        var node = root.Child("Authoring");
        var hand = global.objectManipulation = node.Add(new ObjectManipulation());
        node.Add(new FloorRing());
        global.cameraAdjustmentController = node.Add(new CameraAdjustmentController());
        var history = node.Add(new UndoRedoController());
        global.editToolbar = EditToolbar.Build(node, history, hand);
        var editor = global.timebaseManager = TimebaseManager.Build(ui, global);
        global.editToolbar.openTour = () => editor.Show(true);
        global.editToolbar.openObjects = editor.GoToObjectsScreen;
        global.contextMenu = ContextMenuBehaviour.Build(ui);
    }
}
