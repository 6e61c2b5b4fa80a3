/*
 * Keeps the tool window in step with ObjectManipulation, whose events it hears while enabled.
 * Selecting fills and unfolds the panel, deselecting folds it, and a change of tool fills it anew.
 * Show reads everything from the hand and stores nothing, so it can be called at any time.
 */
namespace Lumavo.UI.GuideMode;

/// <summary>Tells what is picked, and what fingers do with it.</summary>
public sealed partial class ManipulationWindow : Component, IUiComponent
{
    private static ObjectManipulation Hand => Global.Instance.objectManipulation;

    public PanelHandler Panel => window.Panel;

    protected override void OnEnabled()
    {
        Hand.OnObjectSelected += Open;
        Hand.OnObjectDeselected += Close;
        Hand.OnToolChanged += Show;
    }

    protected override void OnDisabled()
    {
        Hand.OnObjectSelected -= Open;
        Hand.OnObjectDeselected -= Close;
        Hand.OnToolChanged -= Show;
        Panel.PutAway();
    }

    private void Open()
    {
        Show();
        // Show has already closed the panel for a thing in the hand, so it must not unfold again
        // here.
        if (!Hand.pickedUpObject) Panel.FoldOut(true);
    }

    private void Close()
    {
        if (Panel.Node.Active) Panel.FoldOut(false);
    }

    private void Show()
    {
        if (Hand.selectedObject is not { } thing) return;
        if (Hand.pickedUpObject)
        {
            Close();
            return;
        }
        var kind = Hand.selectedObjectType;
        window.Title.SetTerm(EditedThings.NameOf(thing));
        window.Subtitle.SetTerm(EditedThings.SortOf(thing));
        for (int i = 0; i < tools.Length; i++) tools[i].IsOn = Hand.Tool == (HandTool)i;
        tools[(int)HandTool.Size].Button.Interactable = Hand.CanSize;
        // Only the ways of the current tool are offered; Size has none, so the whole row goes
        // below.
        for (int i = 0; i < moves.Length; i++) Offer(moves[i], Hand.Tool == HandTool.Move, Hand.Moving == (MoveMode)i);
        for (int i = 0; i < turns.Length; i++) Offer(turns[i], Hand.Tool == HandTool.Turn, Hand.Turning == (TurnMode)i);
        ways.Active = Hand.Tool != HandTool.Size;
        hint.Text = SayWhatFingersDo();
        remove.Active = kind == SceneObjectType.Object;
        bringHere.Active = kind == SceneObjectType.Scene;

        static void Offer(ToolFace way, bool isOffered, bool isOn) => (way.Node.Active, way.IsOn) = (isOffered, isOn);
    }

    private static string SayWhatFingersDo()
    {
        // One finger drags under every tool, so its text follows Moving even while turning. For a
        // scene with the Move tool, two stays null and only the first text is shown.
        string one = Hand.Moving switch { MoveMode.AlongFloor => "Edit.Fingers.Ground", MoveMode.UpAndDown => "Edit.Fingers.Height", _ => "Edit.Fingers.Across" };
        string? two = Hand.Tool == HandTool.Turn ? "Edit.Fingers.Turn" : Hand.CanSize ? "Edit.Fingers.Size" : null;
        string text = Global.Instance.GetTermTranslationOrTerm(one);
        return two is null ? text : $"{text} {Global.Instance.GetTermTranslationOrTerm(two)}";
    }
}
