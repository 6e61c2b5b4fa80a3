using Lumavo.UI.GuideMode.EditTools;

namespace Lumavo.UI.GuideMode;

// The tools stand at the upper edge, and the way out of them at its end.
public sealed partial class EditToolbar
{
    private const float BarHeight = 168, ToolHeight = 132, DoneWidth = 300;

    /// <summary>The middle of all round buttons at that edge.</summary>
    private const float Line = 120;

    public static EditToolbar Build(Node root, UndoRedoController history, ObjectManipulation hand)
    {
        var safe = root.Screen("Edit Canvas", CanvasOrder.Panel).OverCamera().Safe();
        var node = safe.Child("Edit Toolbar");
        node.Rect.Fill();
        node.Active = false;
        var toolbar = new EditToolbar();
        BuildBar(node, history, hand);
        var done = node.PrimaryButton("Button.Done", toolbar.OnDoneButton);
        const float edge = Pieces.ButtonHeight / 2 - Line;
        done.Node.Rect.Pin(1, 1, DoneWidth, Pieces.ButtonHeight, edge, edge);
        ((RoundedImage)done.Face!).Radii = new(Pieces.ButtonHeight / 2);
        node.Add(toolbar);
        EditPencil.Build(safe, toolbar);
        return toolbar;
    }

    private static void BuildBar(Node node, UndoRedoController history, ObjectManipulation hand)
    {
        var bar = node.Row("Tools", 6, new Padding(18), Alignment.MiddleCentre);
        bar.Rect.Pin(0.5f, 1, 0, BarHeight, 0, BarHeight / 2 - Line);
        bar.Add(new SizeFitter { Horizontal = Fit.Preferred });
        bar.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(BarHeight / 2) });
        bar.Add(new Shadow { Softness = 42, Offset = new(0, -12), Colour = Theme.Colour(ColorName.ViewForegroundColor).WithAlpha(0.14f) });

        var steps = bar.Row("Steps", 6);
        var undo = ToolFace.InRow(steps, "Button.Undo", "undo-2", null, ToolHeight, history.OnUndoButton);
        var redo = ToolFace.InRow(steps, "Button.Redo", "redo-2", null, ToolHeight, history.OnRedoButton);
        steps.Add(new UndoRedoTool(undo.Button, redo.Button));

        var pick = ToolFace.InRow(bar, "Button.PickWhat", "mouse-pointer-2", "AdminUI.SelectingObjects", ToolHeight, hand.OnToggleSelectButton);
        pick.Node.Add(new SelectionTool(pick));
    }
}
