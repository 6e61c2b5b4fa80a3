/*
 * Builds the screen that helps to aim at a station's board, and moves its frame. Build takes the
 * project's own template if there is one; otherwise it lays out panel, frame, badge and hints
 * itself and hands them to a new controller. While the visitor aims, the frame's place and size
 * depend on whether the screen is low. FramePrint shifts and scales it onto the found print, and
 * PutFrameBack undoes that for the next showing.
 */
using System.Numerics;

namespace Lumavo.Map;

public sealed partial class MarkerTutorialController
{
    private const float FrameSize = 720, FrameLift = 180, BadgeSize = 108;
    private const float LowFrameSize = 432, LowFrameLift = 72, SecondsToPrint = 0.25f;

    private Node tutorialPanel = null!, tutorialStateNeutral = null!, tutorialStateApproach = null!, tutorialSectionBackOff = null!;
    private Node frame = null!;
    private CanvasGroup tutorialPanelCanvasGroup = null!;
    private TextGraphic tutorialTitleText = null!, tutorialStationText = null!, tutorialHintText = null!;
    private Graphic scanOverlayImage = null!;
    private Border borderImage = null!;

    public static MarkerTutorialController Build(Node ar, ProjectConfiguration settings)
    {
        var canvas = ar.Screen("Marker Tutorial Canvas", CanvasOrder.Camera);
        if (settings.markerTutorialTemplate is { } own) return own.Create<MarkerTutorialController>(canvas);

        var panel = canvas.Child("MarkerTutorial");
        panel.Rect.Fill();
        var title = panel.Instructions(1, GeneralTitle, "");
        // The column that Instructions made for the title. The three hints go into it too, and
        // SetTutorialState leaves one of them active at a time.
        var foot = title.Node.Parent!;

        var frame = panel.Child("Frame");
        var face = frame.Add(new RoundedImage { Colour = Colour.Clear, TakesTouches = false });
        var border = frame.Add(new Border { Colour = Colour.White, Width = 3 });
        var corners = frame.Child("Corners");
        var overlay = corners.Add(new IconImage { Name = "scan", Stroke = 0.45f, Colour = Colour.White, TakesTouches = false });

        panel.Add(new LowScreen(isLow =>
        {
            // The corners reach a sixth of the size beyond each side: 720 gives 120 more on either
            // side, 960 in all, and a radius of 80. On a low screen 432 gives 576 and 48.
            float size = isLow ? LowFrameSize : FrameSize;
            frame.Rect.Pin(0.5f, 0.5f, size, size, 0, isLow ? LowFrameLift : FrameLift);
            // The drawing of the corners is a third wider than what it frames, and as round as a ninth of it.
            corners.Rect.Fill(-size / 6);
            face.Radii = new(size / 9);
        }));
        // The controller goes on the canvas and not on this panel, so switching the panel off
        // doesn't switch off the controller with it.
        panel.Active = false;
        var hint = foot.Words("Body", Hint);
        return canvas.Add(new MarkerTutorialController
        {
            tutorialPanel = panel,
            frame = frame,
            tutorialPanelCanvasGroup = panel.Add(new CanvasGroup()),
            tutorialTitleText = title,
            tutorialStationText = Badge(frame),
            scanOverlayImage = overlay,
            borderImage = border,
            tutorialHintText = hint,
            tutorialStateNeutral = hint.Node,
            tutorialStateApproach = foot.Words("Body", "MarkerTutorial.Approach").Node,
            tutorialSectionBackOff = foot.Words("Body", "MarkerTutorial.StepBack").Node,
        });
    }

    private void PutFrameBack()
    {
        // FramePrint changes position and scale but not the rect's size, so these two are what has
        // to be restored.
        bool isLow = LowScreen.IsLow(tutorialPanel.Rect.Height);
        frame.Rect.Anchored = new(0, isLow ? LowFrameLift : FrameLift);
        frame.LocalScale = Vector3.One;
    }

    /// <summary>The frame closes round the print that was found.</summary>
    private void FramePrint(ArTrackedImage print, Camera camera)
    {
        // The camera gives screen pixels, while the frame is laid out in the panel's units. With a
        // panel 1080 wide on a screen of 1440 the factor is 0.75: a print 400 pixels across
        // becomes 300, and a frame of 720 is scaled to about 0.42.
        float half = print.Reference.Width / 2, scale = tutorialPanel.Rect.Width / Screen.Width;
        Vector2 low = Corner(-half, -half), high = Corner(half, half), middle = Corner(0, 0);
        // The print may lie turned in the picture, so opposite corners can swap sides or nearly
        // share one coordinate; the absolute values and the larger of the two cope with both.
        float size = MathF.Max(MathF.Abs(high.X - low.X), MathF.Abs(high.Y - low.Y)) * scale;
        frame.AnchoredTo((middle - Screen.Size / 2) * scale, SecondsToPrint).Eased(Ease.InOutSine);
        frame.ScaleTo(size / frame.Rect.Width, SecondsToPrint).Eased(Ease.InOutSine);

        Vector2 Corner(float across, float up)
        {
            var corner = camera.WorldToScreen(print.Node.Position + Vector3.Transform(new Vector3(across, 0, up), print.Node.Rotation));
            return new(corner.X, corner.Y);
        }
    }

    /// <summary>The station's number, as it stands on the map.</summary>
    private static RichLabel Badge(Node frame)
    {
        // As a child of the frame the badge travels and shrinks with it. Its text stays empty
        // until SetStationNumber fills it.
        var badge = frame.Child("Station");
        badge.Rect.Pin(0.5f, 1, BadgeSize, BadgeSize, 0, BadgeSize / 2);
        badge.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(BadgeSize / 2), TakesTouches = false });
        var number = badge.Say("Label", "");
        number.Node.Rect.Fill();
        number.Align = TextAlign.Centre;
        badge.Add(new ReaderElement { IsSilent = true });
        return number;
    }
}
