using Lumavo.UI.GuideMode.EditTools;
using Lumavo.UI.Panels;

namespace Lumavo.UI.GuideMode;

public sealed partial class ManipulationWindow
{
    private const float Width = 950, ToolHeight = 150, BelowDone = -216;

    private TextGraphic name = null!, sort = null!, hint = null!;
    private ToolFace[] tools = [], moves = [], turns = [];
    private ToolFace toggle = null!;
    private Node ways = null!, remove = null!, bringHere = null!;

    /// <summary>The toggle folds it from the toolbar.</summary>
    public static ManipulationWindow Build(Node root, ToolFace toggle, ObjectManipulation hand)
    {
        var window = root.Card("Object Tools", 30);
        window.Rect.SizeDelta = new(Width, Width);
        window.Add(new SizeFitter { Vertical = Fit.Preferred });
        window.Active = false;
        var panel = new PanelHandler { defaultPosition = (positionEnum.UpperRight, new(0, BelowDone)), minimumWidth = Width };
        var made = new ManipulationWindow { Panel = panel, toggle = toggle };

        made.BuildTitle(window, panel);
        var row = window.Row("Tools", 0);
        row.Add(new RoundedImage { Colour = Theme.Colour("QuietFillColor"), Radii = new(Pieces.ButtonRadius), TakesTouches = false });
        made.tools =
        [
            Tool("Edit.Move", "move", HandTool.Move),
            Tool("Edit.Turn", "rotate-3d", HandTool.Turn),
            Tool("Edit.Size", "scaling", HandTool.Size),
        ];
        made.ways = window.Row("Ways", 18);
        made.moves = [Move("Edit.Move.Ground", MoveMode.AlongFloor), Move("Edit.Move.Height", MoveMode.UpAndDown), Move("Edit.Move.Across", MoveMode.AcrossView)];
        made.turns = [Turn("Edit.Turn.Itself", TurnMode.RoundItself), Turn("Edit.Turn.Forwards", TurnMode.Forwards), Turn("Edit.Turn.Sideways", TurnMode.Sideways)];
        made.hint = window.Say("Caption", "");
        made.BuildActions(window, hand);
        window.Add(panel);
        WindowCorner.Build(window, panel);
        return root.Add(made);

        ToolFace Tool(string term, string icon, HandTool tool) => ToolFace.Upright(row, term, icon, term, ToolHeight, () => hand.Use(tool));
        ToolFace Move(string term, MoveMode mode) => ToolFace.Way(made.ways, term, () => hand.Use(mode));
        ToolFace Turn(string term, TurnMode mode) => ToolFace.Way(made.ways, term, () => hand.Use(mode));
    }

    private void BuildTitle(Node window, PanelHandler panel)
    {
        var title = window.Row("Title", 24);
        title.Add(new TouchSurface());
        title.Add(new WindowTitle(panel));
        var bar = title.Child("Grab Bar");
        bar.Add(new LayoutElement { Ignored = true });
        bar.Rect.Pin(0.5f, 1, 108, 12, 0, 27);
        bar.Add(new RoundedImage { Colour = Theme.Colour(ColorName.SlidingToggleDisabledBackgroundColor), Radii = new(6), TakesTouches = false });
        var words = title.Column("Words", 0);
        words.Add(new LayoutElement { FlexibleWidth = 1, MinimumWidth = 0, PreferredWidth = 0 });
        name = words.Say("Body", "");
        (name.Weight, name.Wraps) = (600, false);
        sort = words.Say("Caption", "");
        var fold = ToolFace.InRow(title, "Button.Fold", "chevron-up", null, 108, () => panel.FoldOut(false));
        fold.Node.Rect.Pivot = new(0.5f, 0.5f);
    }

    private void BuildActions(Node window, ObjectManipulation hand)
    {
        var row = window.Row("Actions", 24);
        row.SecondaryButton("Edit.PickUp", hand.OnPickupButton, "hand-grab").Node.Get<LayoutElement>()!.FlexibleWidth = 1;
        remove = Small("Button.Remove", "trash-2", ColorName.NotificationWarningColor, hand.RemoveSelectedObject);
        bringHere = Small("Edit.BringHere", "locate-fixed", ColorName.SecondaryButtonForegroundColor, hand.OnResetSceneOriginButton);

        Node Small(string button, string icon, ColorName ink, Action click)
        {
            var node = row.Sized(button, Pieces.ButtonHeight, Pieces.ButtonHeight);
            var face = node.Add(new RoundedImage { Colour = Theme.Colour(ColorName.SecondaryButtonBackgroundColor), Radii = new(Pieces.ButtonRadius) });
            node.Picture(icon, 66, Theme.Colour(ink)).Node.Rect.Pin(0.5f, 0.5f, 66, 66);
            node.Add(new Button { Face = face }).Click += click;
            return node;
        }
    }
}
