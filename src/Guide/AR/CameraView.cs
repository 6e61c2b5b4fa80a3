/*
 * Lays a close button, a help button and a heading over the camera's picture and keeps the heading
 * up to date. Build makes the nodes and hands the heading's parts to the component, which from its
 * start listens for a new station, for the view becoming visible and for the AR state. The first
 * two rewrite both lines of the heading; the last shows heading and help during init and takes
 * them away in other states. The nested BelowTools moves the words down by the height of the
 * author's toolbar.
 */
namespace Lumavo.AR;

/// <summary>The controls over the camera's picture: the way back, and where the visitor stands until the content is there.</summary>
public sealed class CameraView(CanvasGroup heading, TextGraphic title, TextGraphic number, Node help) : Component
{
    private const float Margin = 48, HeadingWidth = 640, FadeSeconds = 0.25f;

    private static Global Global => Global.Instance;

    public static GenericViewController Build(Node ar, Global global, CalibrationTutorial tutorial)
    {
        var canvas = ar.Screen("Camera Canvas", CanvasOrder.Camera);
        var view = canvas.Child("Camera");
        view.Rect.Fill();
        var heading = view.Child("Heading");
        heading.Rect.Fill();
        heading.Shade();
        var words = heading.Safe().Column("Words", 0, alignment: Alignment.UpperCentre);
        words.Add(new SizeFitter { Vertical = Fit.Preferred });

        var back = view.Safe().RoundButton("x", Messages.Get<CloseARMsg>().Send).Node;
        back.Rect.InReadingOrder().Pin(0, 1, Pieces.RoundButtonSize, Pieces.RoundButtonSize, Margin, -Margin);
        // Both names stand for one node, so whoever hides the one hides the other.
        global.closeARButton = global.arBackToMapButton = back;

        var help = view.Safe().RoundButton("circle-question-mark", tutorial.FadeIn).Node;
        help.Rect.InReadingOrder().Pin(1, 1, Pieces.RoundButtonSize, Pieces.RoundButtonSize, -Margin, -Margin);

        // The heading fills the whole view, so it must not catch touches meant for what lies below
        // it.
        var head = heading.Add(new CanvasGroup { BlocksInput = false });
        view.Add(new CanvasGroupTweakThingy(head, back.Add(new CanvasGroup()), help.Add(new CanvasGroup())));
        view.Add(new CameraView(head, words.Name("Label"), words.Words("Caption", ""), help));
        words.Add(new BelowTools());
        return view.Add(new GenericViewController());
    }

    protected override void OnStarted()
    {
        AppStatus.Instance!.OnARStateUpdated += FollowState;
        Global.contentManager.OnCurrentStationChanged += SayWhere;
        Global.cameraViewController.OnViewWillBecomeVisible += SayWhere;
    }

    /// <summary>The content has the screen for itself.</summary>
    private void FollowState(AppStatus.ARState old, AppStatus.ARState now)
    {
        help.Active = now == AppStatus.ARState.init;
        heading.FadeTo(help.Active ? 1 : 0, FadeSeconds);
    }

    /// <summary>Below the place's name stands its number, or what an author does there.</summary>
    public void SayWhat(string? term) =>
        number.Text = Global.GetTermTranslationOrTerm(term ?? "Scan.Place").Replace("{number}", Global.contentManager.lastSelectedStationNr);

    private void SayWhere()
    {
        title.Text = Global.contentManager.currentStation?.GetTitle() ?? "";
        // With null the line goes back to the place's number, so a text set through SayWhat lasts
        // until the next change of station or the next time the view comes up.
        SayWhat(null);
    }

    /// <summary>An author's tools take the upper edge, where the heading has its place otherwise.</summary>
    private sealed class BelowTools : Component, IUiComponent
    {
        /// <summary>
        /// NaN equals nothing, so the first late update places the words even when the toolbar's
        /// height is 0.
        /// </summary>
        private float taken = float.NaN;

        protected override void OnLateUpdate()
        {
            if (taken == EditToolbar.HeightAtTop) return;
            taken = EditToolbar.HeightAtTop;
            // The offset is -60 less the toolbar's height: 0 gives -60, and 120 gives -180. The
            // present height is passed back in because the fitter on the same node sets it.
            Node.Rect.Pin(0.5f, 1, HeadingWidth, Node.Rect.Height, 0, -Margin - 12 - taken);
        }
    }
}
