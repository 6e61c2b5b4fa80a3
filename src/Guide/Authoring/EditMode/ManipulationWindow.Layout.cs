/*
 * Builds the pieces of the tool window and ties each button to ObjectManipulation. Build hands
 * Fill to the ToolWindow as the maker of its card, and Fill lays out tools, ways, hint and actions
 * from top to bottom. Clicks change only the hand; the look of the buttons follows when its events
 * reach Show.
 */
namespace Lumavo.UI.GuideMode;

public sealed partial class ManipulationWindow
{
    private const float ToolHeight = 150;

    private ToolWindow window = null!;
    private TextGraphic hint = null!;
    private ToolFace[] tools = [], moves = [], turns = [];
    private Node ways = null!, remove = null!, bringHere = null!;

    /// <summary>The toggle folds it from the toolbar.</summary>
    public static ManipulationWindow Build(Node root, ToolFace toggle, ObjectManipulation hand)
    {
        // The component joins the node last, when the fields its event handlers use are set. Fill
        // is passed in before window is assigned, so it must not use window.
        var made = new ManipulationWindow();
        made.window = ToolWindow.Build(root, "Object Tools", positionEnum.UpperRight, card => made.Fill(card, hand));
        made.window.OpenBy(toggle);
        return root.Add(made);
    }

    private void Fill(Node card, ObjectManipulation hand)
    {
        var row = card.Row("Tools", 0);
        row.Add(new RoundedImage { Colour = Theme.Colour("QuietFillColor"), Radii = new(Pieces.ButtonRadius), TakesTouches = false });
        // Show casts the index in tools, moves and turns to HandTool, MoveMode and TurnMode, so
        // each array must keep the order of its enum.
        tools =
        [
            Tool("Edit.Move", "move", HandTool.Move),
            Tool("Edit.Turn", "rotate-3d", HandTool.Turn),
            Tool("Edit.Size", "scaling", HandTool.Size),
        ];
        // Both sets of ways share this row, which must exist before Move and Turn add to it.
        ways = card.Row("Ways", 18);
        moves = [Move("Edit.Move.Ground", MoveMode.AlongFloor), Move("Edit.Move.Height", MoveMode.UpAndDown), Move("Edit.Move.Across", MoveMode.AcrossView)];
        turns = [Turn("Edit.Turn.Itself", TurnMode.RoundItself), Turn("Edit.Turn.Forwards", TurnMode.Forwards), Turn("Edit.Turn.Sideways", TurnMode.Sideways)];
        hint = card.Say("Caption", "");
        BuildActions(card, hand);

        ToolFace Tool(string term, string icon, HandTool tool) => ToolFace.Upright(row, term, icon, term, ToolHeight, () => hand.Use(tool));
        ToolFace Move(string term, MoveMode mode) => ToolFace.Way(ways, term, () => hand.Use(mode));
        ToolFace Turn(string term, TurnMode mode) => ToolFace.Way(ways, term, () => hand.Use(mode));
    }

    private void BuildActions(Node card, ObjectManipulation hand)
    {
        var row = card.Row("Actions", 24);
        row.SecondaryButton("Edit.PickUp", hand.OnPickupButton, "hand-grab").Node.Get<LayoutElement>()!.FlexibleWidth = 1;
        // These two are kept as fields because Show offers removal only for objects and bringing
        // here only for scenes; picking up is there for either.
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
