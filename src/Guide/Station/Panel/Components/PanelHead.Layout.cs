/*
 * Builds the head of the panel with two faces over each other: a small one with a voice button and
 * progress line, and an open one with the full title. Build makes one selector and one progress
 * component for both, lets each face hand over its names and buttons, and attaches the two
 * components afterwards. BeLow later changes the height of the small face's head, and MakeRoom
 * reports how far the open face outgrows it.
 */
namespace Lumavo.UI.Panels.POIPanel.Components;

public sealed partial class PanelHead
{
    private const float Height = 204, LowHeight = 126, PlaySize = 138, StepSize = 126, BetweenSteps = 12, BelowRow = 45, BelowOpen = 36;

    /// <summary>
    /// Decides in BuildSmall whether playButton, voiceLine and voiceProgress exist; without a voice
    /// they stay null, and whoever uses them has to check.
    /// </summary>
    private bool hasVoice;
    private CanvasGroup small = null!, open = null!;
    private UiRect row = null!;
    private TextGraphic place = null!;
    private Node? playButton, voiceLine;
    private Image? voiceProgress;

    public static PanelHead Build(Node under, SceneRecord scene, bool hasVoice)
    {
        var node = under.Sized("Head", float.NaN, Height);
        var head = new PanelHead { hasVoice = hasVoice };
        var selector = new PoiSelectorComponent();
        var progress = new PoiSceneProgressComponent();
        head.BuildSmall(node, scene, selector, progress);
        head.BuildOpen(node, scene, selector, progress);
        // Attached only after both faces have registered their parts, so the components start with
        // complete lists of buttons.
        node.Add(selector);
        node.Add(progress);
        return node.Add(head);
    }

    private void BuildSmall(Node node, SceneRecord scene, PoiSelectorComponent selector, PoiSceneProgressComponent progress)
    {
        small = Face(node, "Small");
        var row = small.Node.Row("Row", 36);
        this.row = row.Rect;
        // The 45 kept free at the foot is where the voice's progress line lies. BeLow gives this
        // strip back to the row while the head is low.
        this.row.Fill(0, 0, 0, BelowRow);
        if (hasVoice) playButton = VoiceButton.Build(row, "Button.Play", PlaySize);
        var texts = row.Column("Texts", 0);
        // The texts take the width left over, which pushes the step buttons to the end of the row.
        texts.Add(new LayoutElement { FlexibleWidth = 1 });
        selector.Shows(SceneName.Build(texts, "Body", scene, 600));
        place = texts.OneLine("Caption", "").TellsLength();
        AddSteps(row, selector, progress);
        if (!hasVoice) return;

        var line = voiceLine = small.Node.Child("Progress");
        line.Rect.Anchor(System.Numerics.Vector2.Zero, System.Numerics.Vector2.UnitX);
        line.Rect.SizeDelta = new(0, 9);
        line.Rect.Anchored = new(0, 12);
        line.Add(new RoundedImage { Colour = Theme.Colour("LineColor"), Radii = new(5), TakesTouches = false });
        var fill = line.Child("Fill");
        fill.Rect.Fill();
        voiceProgress = fill.Add(new RoundedImage
        {
            Colour = Theme.Colour("AccentColor"), Radii = new(5),
            FillKind = FillKind.Horizontal, Fill = 0, TakesTouches = false,
        });
    }

    /// <summary>On the way there is nothing to press or to hear yet, and the sheet leaves the room to the camera.</summary>
    private void BeLow(bool isLow)
    {
        var room = Node.Get<LayoutElement>()!;
        float height = isLow ? LowHeight : Height;
        // Nothing is set when the height is already right, so repeated calls cause no new layout.
        if (room.PreferredHeight == height) return;
        room.MinimumHeight = room.PreferredHeight = height;
        // At full height the row gets 204 - 45 = 159, enough for the play button of 138. Low, it
        // gets the whole 126, exactly the size of a step button.
        row.Fill(0, 0, 0, isLow ? 0 : BelowRow);
    }

    private void BuildOpen(Node node, SceneRecord scene, PoiSelectorComponent selector, PoiSceneProgressComponent progress)
    {
        open = Face(node, "Open");
        var column = open.Node.Column("Column", 30);
        column.Rect.Anchor(System.Numerics.Vector2.UnitY, System.Numerics.Vector2.One);
        // Anchored and pivoted at the top, the column keeps its upper edge and grows downwards.
        // The fitter sets its height from its content, and each change of size calls MakeRoom.
        column.Rect.Pivot = new(0.5f, 1);
        column.Rect.SizeDelta = default;
        column.Add(new SizeFitter { Vertical = Fit.Preferred });
        column.Add(new SizeWatch(MakeRoom));
        progress.Fills(column.Row("Scenes"));
        var row = column.Row("Row", 24);
        var texts = row.Column("Texts", 0);
        texts.Add(new LayoutElement { FlexibleWidth = 1 });
        selector.Shows(SceneName.Build(texts, "Title", scene, wraps: true));
        PoiHorizontalTextComponent.Build(texts, PoiHorizontalTextComponent.DateOf(scene), Global.GetTermTranslationOrEmpty(scene.locationTerm));
        AddSteps(row, selector, progress);
    }

    /// <summary>Back as soon as there is a scene before this one, and on to the next or out at the last.</summary>
    private static void AddSteps(Node under, PoiSelectorComponent selector, PoiSceneProgressComponent progress)
    {
        // Called once for each face, so the selector and the progress component hold two of each
        // button and must treat them alike. The local Step adds to this row, so the order of the
        // calls is the order on the screen.
        var row = under.Row("Steps", BetweenSteps);
        selector.BackButtons.Add(Step("chevron-left", "Button.PreviousScene", selector.GoToPreviousScene));
        var next = Step("chevron-right", "Button.NextScene", selector.GoToNextScene);
        next.Add(new SelectorForwardReader(next.Get<ReaderElement>()!, selector));
        selector.NextButtons.Add(next);
        var finish = row.Round("check", StepSize, "WayColor", Colour.White, PoiSceneProgressComponent.CloseAR);
        finish.Name = "Button.Finish";
        progress.FinishButtons.Add(finish);

        Node Step(string icon, string name, Action click)
        {
            var step = row.Round(icon, StepSize, "QuietFillColor", Theme.Colour(ColorName.ViewForegroundColor), click);
            step.Name = name;
            return step;
        }
    }

    /// <summary>A long name takes its lines from the list below.</summary>
    private void MakeRoom()
    {
        // A column of 230 gives 230 + 36 - 204 = 62 of growth, and one of 150 gives 0, never less.
        // The column is found as the first child of the open face, so nothing may be placed before
        // it there.
        if (poiPanelLayoutController is { } sheet) sheet.HeadGrowth = MathF.Max(0, open.Node.Children[0].Rect.Height + BelowOpen - Height);
    }

    private static CanvasGroup Face(Node node, string name)
    {
        // Both faces fill the same space; the group lets each be faded as a whole.
        var face = node.Child(name);
        face.Rect.Fill();
        return face.Add(new CanvasGroup());
    }
}
