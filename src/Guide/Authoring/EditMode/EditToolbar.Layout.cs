/*
 * Builds the toolbar's nodes once and arranges them as often as the screen changes. Build makes
 * the tools first, then the windows that need their faces, then the view for carrying, and gives
 * the movable parts to Places. Places runs Arrange when it is enabled and when its rect changes,
 * and IsSheet chooses between the two layouts.
 */
using System.Numerics;

namespace Lumavo.UI.GuideMode;

// The tools stand at the upper edge and the way out at its end; on an upright phone they share a sheet at the foot.
public sealed partial class EditToolbar
{
    /// <summary>
    /// The bar is one tool with its padding above and below: 132 + 2 × 18 = 168.
    /// </summary>
    private const float BarHeight = 168, SheetHeight = 198, ToolHeight = 132, DoneWidth = 300;

    /// <summary>The middle of all round buttons at the upper edge.</summary>
    private const float Line = 120;

    public static EditToolbar Build(Node root, UndoRedoController history, ObjectManipulation hand)
    {
        var safe = root.Screen("Edit Canvas", CanvasOrder.Panel).OverCamera().Safe();
        var node = safe.Child("Edit Toolbar");
        node.Rect.Fill();
        // Stays inactive until Show turns it on; the edit mode begins and ends with this node.
        node.Active = false;
        // Made early because the buttons call into it, but added to the node only at the end, when
        // its colours panel is set and the tools exist.
        var toolbar = new EditToolbar();
        var done = node.PrimaryButton("Button.Done", toolbar.OnDoneButton);
        // Puts the button's middle at Line below the top, and sets it in from the side by the same
        // amount.
        const float edge = Pieces.ButtonHeight / 2 - Line;
        done.Node.Rect.InReadingOrder().Pin(1, 1, DoneWidth, Pieces.ButtonHeight, edge, edge);
        ((RoundedImage)done.Face!).Radii = new(Pieces.ButtonHeight / 2);
        done.Node.Find<RichLabel>()!.Wraps = false;
        // Painted by itself: it comes and goes while the windows around it fold.
        done.Node.Add(new Canvas());

        var bar = node.Row("Bar", 6, new Padding(18), Alignment.MiddleCentre);
        var ground = bar.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor") });
        bar.Add(new Shadow { Softness = 42, Offset = new(0, -12), Colour = Theme.Colour(ColorName.ViewForegroundColor).WithAlpha(0.14f) });
        var foot = BuildFoot(bar);
        bar.Add(new UIPushAway { Enabled = IsPhone });
        AddSteps(bar, history);
        var tools = bar.Row("Tools", 6);
        tools.Add(new LayoutElement { FlexibleWidth = 1 });
        AddTools(tools, toolbar, hand);
        // Tools are found by the names that AddTools gives them, so it must have run before, and a
        // name changed there must change here too.
        var colours = ColoursWindow.Build(node, tools.FindNode("Button.Colours")!.Get<ToolFace>()!);
        toolbar.colours = colours.Panel;
        var window = ManipulationWindow.Build(node, tools.FindNode("Button.ObjectTools")!.Get<ToolFace>()!, hand);
        // Through these groups CarryingView dims the tools and hides the way out. Undo and redo
        // stand in their own row outside the group, so they stay usable while something is
        // carried.
        var carrying = CarryingView.Build(root, node, hand, tools.Add(new CanvasGroup()), done.Node.Add(new CanvasGroup()));
        var width = bar.Add(new SizeFitter());
        node.Add(new Places
        {
            Width = width, Bar = bar, Ground = ground, Foot = foot,
            Windows = [colours.Panel, window.Panel], Carrying = carrying.Get<VerticalLayout>()!,
        });
        node.Add(toolbar);
        EditPencil.Build(safe, toolbar);
        return toolbar;
    }

    /// <summary>What it takes there while it is shown.</summary>
    internal static float HeightAtTop => IsShown() && !IsSheet ? BarHeight : 0;

    /// <summary>
    /// Worked out at each call, since width and height change places when the device is turned. A
    /// square screen gets the bar, and so does a tablet held upright.
    /// </summary>
    private static bool IsSheet => IsPhone && Screen.Width < Screen.Height;

    private static bool IsPhone => MobileDeviceInfo.GetDeviceType() == MobileDeviceInfo.MobileDeviceType.Phone;

    /// <summary>Carries the sheet on to the edge of a screen with round corners.</summary>
    private static Node BuildFoot(Node bar)
    {
        const float deepest = 200;
        var foot = bar.Child("Foot");
        // Keeps the foot out of the row, which would otherwise give it a place beside the tools.
        foot.Add(new LayoutElement { Ignored = true });
        foot.Rect.Anchor(Vector2.Zero, Vector2.UnitX);
        // Hangs from the bar's lower edge: its top lies 1 unit inside the bar, which leaves no
        // gap, and it reaches 199 below and 100 beyond either side.
        foot.Rect.Pivot = new(0.5f, 1);
        (foot.Rect.SizeDelta, foot.Rect.Anchored) = (new(deepest, deepest), new(0, 1));
        foot.Add(new Image { Colour = Theme.Colour("SurfaceColor") });
        return foot;
    }

    private static void AddSteps(Node bar, UndoRedoController history)
    {
        var steps = bar.Row("Steps", 6);
        var undo = ToolFace.InRow(steps, "Button.Undo", "undo-2", null, ToolHeight, history.OnUndoButton);
        var redo = ToolFace.InRow(steps, "Button.Redo", "redo-2", null, ToolHeight, history.OnRedoButton);
        steps.Add(new UndoRedoTool(undo.Button, redo.Button));
    }

    private static void AddTools(Node tools, EditToolbar toolbar, ObjectManipulation hand)
    {
        // The action is read at the click, so it may be assigned after Build has returned.
        AddTool("Button.AddObject", "plus", "Edit.Add", () => toolbar.openObjects.Raise()).Node.Add(new AddObjectTool());
        AddTool("Button.OpenTour", "list", "Edit.Tour", () => toolbar.openTour.Raise()).Node.Add(new TimebaseTool());
        // Has no click of its own: Build passes this face to ColoursWindow.Build, and that of the
        // object tools to ManipulationWindow.Build.
        AddTool("Button.Colours", "palette", "Edit.Colours", static () => { }).Node.Add(new CameraAdjustmentTool());
        // This icon and term hold only until SelectionTool is enabled and sets both from the
        // hand's mode.
        var pick = AddTool("Button.PickWhat", "mouse-pointer-2", "AdminUI.SelectingObjects", hand.OnToggleSelectButton);
        pick.Node.Add(new SelectionTool(pick));
        ToolFace.InRow(tools, "Button.ObjectTools", "move-3d", null, ToolHeight, static () => { }).Node.Add(new ObjectManipulationTool());

        ToolFace AddTool(string name, string icon, string term, Action click)
        {
            if (!IsPhone) return ToolFace.InRow(tools, name, icon, term, ToolHeight, click);
            var face = ToolFace.Upright(tools, name, icon, term, ToolHeight, click);
            // Longer names need more of the row.
            face.Node.Get<LayoutElement>()!.PreferredWidth = float.NaN;
            return face;
        }
    }

    /// <summary>Gives each part its place for the way in which the device is held.</summary>
    private sealed class Places : Component, IUiComponent
    {
        private const float WidthOnLyingPhone = 1100;

        public required Node Bar { get; init; }

        /// <summary>A row of tools is as long as their names.</summary>
        public required SizeFitter Width { get; init; }

        public required RoundedImage Ground { get; init; }
        public required Node Foot { get; init; }
        public required PanelHandler[] Windows { get; init; }
        public required VerticalLayout Carrying { get; init; }

        protected override void OnEnabled() => Arrange();

        protected override void OnRectChanged() => Arrange();

        /// <summary>
        /// Sets its values outright for either layout, so it can run again after every turn of the
        /// device.
        /// </summary>
        private void Arrange()
        {
            bool isSheet = IsSheet;
            // The words stay 60 above whatever is below them: 198 + 60 = 258 over the sheet, 60
            // without it.
            Carrying.Padding = new(0, 0, 0, (isSheet ? (int)SheetHeight : 0) + 60);
            Foot.Active = isSheet;
            Ground.Radii = isSheet ? default : new(BarHeight / 2);
            foreach (var window in Windows) window.RestOn(isSheet ? SheetHeight : null);
            // Off the phone the fitter takes the width from the contents, so the 1100 given to Pin
            // below counts only on a phone.
            Width.Horizontal = IsPhone ? Fit.Unchanged : Fit.Preferred;
            var rect = Bar.Rect;
            if (isSheet)
            {
                rect.Anchor(Vector2.Zero, Vector2.UnitX);
                rect.Pivot = new(0.5f, 0);
                (rect.SizeDelta, rect.Anchored) = (new(0, SheetHeight), Vector2.Zero);
                return;
            }
            // 168 / 2 − 120 = −36: the bar reaches from 36 to 204 below the top, with its middle
            // at 120 like the round buttons.
            rect.Pin(0.5f, 1, WidthOnLyingPhone, BarHeight, 0, BarHeight / 2 - Line);
        }
    }
}
