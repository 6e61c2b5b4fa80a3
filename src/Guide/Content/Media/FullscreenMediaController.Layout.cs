/*
 * Builds the node tree of the full-screen media view and holds the steps that put a picture, its
 * title and the playback state on it. Build creates the controller, fills its fields through
 * BuildControls and BuildPlayback, and attaches it last; methods here rely on those fields being
 * set. Loading begins with Await, which clears the picture, and ends in ShowPicture, which stills
 * and video frames share. Playback code calls ShowProgress, ShowPlayFace and ShowPlayback as the
 * handler's state changes.
 */
using System.Numerics;

namespace Lumavo.UI;

public sealed partial class FullscreenMediaController
{
    private const float Margin = 60, BeforeWaiting = 0.5f;

    private static readonly Colour Shade = Colour.Black.WithAlpha(0.65f);

    /// <summary>What the visitor is looking at, or waiting for.</summary>
    public RichLabel mediaTitleText = null!;

    /// <summary>
    /// Used for alpha-packed videos, whatever the field's name says; other pictures get no material
    /// of their own.
    /// </summary>
    private readonly Material stereoMaterial = new("VideoAlphaPacked");
    private Canvas canvas = null!;
    private Image ground = null!;
    private RawImage imageComponent = null!;
    private AspectFitter aspectFitter = null!;
    private RichLabel playbackTimeText = null!, waitingText = null!;
    private Tween? waiting;
    /// <summary>
    /// The second group holds the shades, title, close button and playback row, and fades as a
    /// whole. The first lies inside it and covers the playback row only, so a still can hide that
    /// row and keep the title and close button.
    /// </summary>
    private CanvasGroup playbackUICanvasGroup = null!, canvasGroup = null!;
    private Node playButtonSprite = null!, pauseButtonSprite = null!, playbackShade = null!;
    private Slider progressSlider = null!;
    private VideoPlayer videoComponent = null!;

    public static FullscreenMediaController Build(Node ui)
    {
        var root = ui.Screen("Full-screen Media Canvas", CanvasOrder.Views);
        var view = root.Child("Full-screen Media");
        view.Rect.Fill();
        var controller = new FullscreenMediaController { canvas = root.Get<Canvas>()!, ground = view.Add(new Image { Colour = Colour.Black }) };

        controller.waitingText = view.Say("Label", "Progress.Loading");
        controller.waitingText.Align = TextAlign.Centre;
        controller.waitingText.Node.Rect.Pin(0.5f, 0.5f, 900, 60);

        var picture = view.Child("Picture");
        picture.Rect.Fill();
        controller.imageComponent = picture.Add(new RawImage { TakesTouches = false });
        controller.aspectFitter = picture.Add(new AspectFitter { Mode = AspectMode.FitInParent });
        controller.videoComponent = picture.Add(new VideoPlayer());

        var anywhere = view.Child("Anywhere");
        anywhere.Rect.Fill();
        anywhere.Add(new TouchSurface());
        // While a video plays, a tap also renews lastTime, from which the seconds until the
        // controls hide are counted.
        anywhere.Add(new Button()).Click += () => controller.ShowControls(true);

        controller.BuildControls(view);
        // Added only now, because Setup subscribes to the slider and the video player, which must
        // exist by then.
        return view.Add(controller);
    }

    private void BuildControls(Node view)
    {
        var controls = view.Child("Controls");
        controls.Rect.Fill();
        canvasGroup = controls.Add(new CanvasGroup());
        Shadow(controls, "Top", 0.75f, 1, Shade, Colour.Black.WithAlpha(0));
        // Kept in a field, unlike the top shade, because ShowPlayback switches it off together
        // with the playback row.
        playbackShade = Shadow(controls, "Bottom", 0, 0.3f, Colour.Black.WithAlpha(0), Shade);

        var safe = controls.Safe();
        var close = safe.RoundButton("x", () => ShowView(false));
        close.Node.Rect.InReadingOrder().Pin(1, 1, Pieces.RoundButtonSize, Pieces.RoundButtonSize, -Margin, -Margin);
        mediaTitleText = safe.Say("Title", "");
        mediaTitleText.Colour = Colour.White;
        // Hangs from the top edge, one button high. On the right it leaves room for the close
        // button with a margin on either side of it.
        Span(mediaTitleText.Node, 1, new(Margin, -Margin - Pieces.RoundButtonSize), new(-2 * Margin - Pieces.RoundButtonSize, -Margin));

        var playback = safe.Child("Playback");
        Span(playback, 0, new(Margin, Margin), new(-Margin, Margin + Pieces.RoundButtonSize));
        playbackUICanvasGroup = playback.Add(new CanvasGroup());
        playback.Add(new UIPushAway());
        BuildPlayback(playback);
    }

    private void BuildPlayback(Node playback)
    {
        var play = playback.RoundButton("play", PlayPauseButton);
        play.Node.Name = "PlayPause";
        play.Node.Rect.Pin(0, 0.5f, Pieces.RoundButtonSize, Pieces.RoundButtonSize);
        // Relies on RoundButton making its sprite the first child.
        playButtonSprite = play.Node.Children[0];
        pauseButtonSprite = play.Node.Picture("pause", 66, Theme.Colour(ColorName.ToolButtonForegroundColor)).Node;
        pauseButtonSprite.Rect.Pin(0.5f, 0.5f, 66, 66);
        pauseButtonSprite.Active = false;

        const float timeWidth = 330;
        playbackTimeText = playback.Say("Label", "").TellsLength();
        playbackTimeText.Colour = Colour.White;
        playbackTimeText.Align = TextAlign.End;
        playbackTimeText.Node.Rect.Pin(1, 0.5f, timeWidth, 60);

        var track = playback.Child("Progress");
        // Leaves the button and a margin free on one side, and 330 + 30 = 360 for the time on the
        // other.
        track.Rect.Fill(Pieces.RoundButtonSize + Margin, timeWidth + Margin / 2, 0, 0);
        track.Add(new TouchSurface());
        var line = track.Child("Line");
        Span(line, 0.5f, new(0, -6), new(0, 6));
        line.Add(new RoundedImage { Colour = Colour.White.WithAlpha(0.35f), Radii = new(6), TakesTouches = false });
        var fill = line.Child("Fill");
        fill.Rect.Fill();
        fill.Add(new RoundedImage { Colour = Theme.Colour(ColorName.VideoPlayerProgressColor), Radii = new(6), TakesTouches = false });
        var handle = track.Child("Handle");
        handle.Rect.Pin(0, 0.5f, 48, 48);
        handle.Add(new RoundedImage { Colour = Colour.White, Radii = new(24), TakesTouches = false });
        track.Called("Reader.film");
        progressSlider = track.Add(new Slider { FillArea = fill.Rect, Handle = handle.Rect });
    }

    /// <summary>As wide as the parent, at a height from 0 to 1, with its corners that far from there.</summary>
    private static void Span(Node node, float height, Vector2 bottomLeft, Vector2 topRight)
    {
        node.Rect.Anchor(new(0, height), new(1, height));
        (node.Rect.OffsetMin, node.Rect.OffsetMax) = (bottomLeft, topRight);
    }

    private static Node Shadow(Node under, string name, float bottom, float top, Colour from, Colour to)
    {
        var node = under.Child(name);
        node.Rect.Fill().Anchor(new(0, bottom), new(1, top));
        node.Add(new Image { TakesTouches = false });
        node.Add(new Gradient { From = from, To = to });
        return node;
    }

    /// <summary>Black until there is a picture, and not for long without a word.</summary>
    private void Await()
    {
        // Ends an earlier fade and makes the text clear again. The new one starts after 0.5
        // seconds and is done at 1.5, so a picture that comes sooner shows no text at all.
        StopWaiting();
        imageComponent.Texture = null;
        ground.Colour = Colour.Black;
        waiting = waitingText.ColourTo(Colour.White, FadeSeconds).After(BeforeWaiting);
    }

    private void StopWaiting()
    {
        waiting?.Kill();
        // Killing the fade isn't enough: the text would keep whatever opacity it had reached.
        waitingText.Colour = Colour.White.WithAlpha(0);
    }

    /// <summary>The player's present picture, if it has one yet.</summary>
    private void ShowPictureOf(SyncedVideoPlayerHandler handler)
    {
        // Without a texture the black of Await stays. OnUpdate asks again once the playing video's
        // texture differs from the one shown.
        if (handler.GetVideoPlayer is not { Texture: { } picture } player) return;
        var (width, height) = player.PixelAspect;
        // A pixel aspect with a zero in it counts as square. The cast keeps the fraction: 4 to 3
        // gives 1.33, not 1.
        ShowPicture(picture, handler.GetObjectRecord().isAlphaPackedVideo, shapeOfPixels: width > 0 && height > 0 ? (float)width / height : 1);
    }

    private void ShowPicture(Texture picture, bool isAlphaPacked = false, float shapeOfPixels = 1)
    {
        StopWaiting();
        imageComponent.Enabled = true;
        imageComponent.Texture = picture;
        // Set anew for each picture, since stills and videos take turns on the same image and a
        // still must not inherit the packed material.
        imageComponent.Material = isAlphaPacked ? stereoMaterial : null;
        ground.Colour = isAlphaPacked || IsCutOut(picture) ? Theme.Colour("ThirdInkColor") : Colour.Black;
        // An alpha-packed frame counts half its width: 3840 by 1080 gives 3.56 / 2 = 1.78.
        // Starting with the float keeps the division from dropping the fraction.
        aspectFitter.Ratio = shapeOfPixels * picture.Width / picture.Height / (isAlphaPacked ? 2 : 1);
    }

    /// <summary>What stands free needs a ground that neither its dark nor its light parts sink into. Its corners tell.</summary>
    private static bool IsCutOut(Texture picture)
    {
        // Pixels that can't be read count as opaque, which leaves the ground black.
        if (!picture.IsReadable) return false;
        int right = picture.Width - 1, top = picture.Height - 1;
        // Only the two upper corners are asked, and both must be more than half clear. In a
        // picture of 100 by 50 these are (0, 49) and (99, 49).
        return picture.GetPixel(0, top).A < 0.5f && picture.GetPixel(right, top).A < 0.5f;
    }

    /// <summary>For media that belong to no scene.</summary>
    public void SetTitle(string term) => mediaTitleText.SetTerm(term);

    private void ShowTitleOfScene() => mediaTitleText.SetTerm(Global.Instance.contentManager.currentScene?.GetTitleOrTerm());

    private void ShowProgress(VideoPlayer player)
    {
        // The maximum goes first, so that the time is set against this video's length and not the
        // last one's. OnUpdate doesn't come here while isSeeking is set.
        progressSlider.Maximum = (float)player.Length;
        progressSlider.SetQuietly((float)player.Time);
        ShowTime(player.Time, player.Length);
    }

    /// <summary>
    /// Apart from ShowProgress because FollowFinger shows the time under the finger before the
    /// video has moved there.
    /// </summary>
    private void ShowTime(double time, double length) => playbackTimeText.Text = FormatTime(time, length);

    private void ShowPlayFace(bool isPlaying) => (playButtonSprite.Active, pauseButtonSprite.Active) = (!isPlaying, isPlaying);

    private void ShowPlayback(bool show)
    {
        // An override outlasts changes of media. EnableUIActiveOverride lifts the flag just for
        // its own call.
        if (_uiVisibilityOverriden) return;
        SceneNodeHelpers.SetCanvasGroupVisibleInteractable(playbackUICanvasGroup, show, fade: false);
        playbackShade.Active = show;
    }

    /// <summary>In AR the picture belongs to the camera's view, so that effects and captures include it.</summary>
    private void ChooseCamera()
    {
        bool isInAr = forceCanvasToARCamera && Global.Instance.arCalibrationManager.IsAREnabled;
        canvas.Camera = isInAr ? Camera.Main : null;
        // Without a main camera the canvas falls back to an overlay, even in AR.
        canvas.Kind = isInAr && canvas.Camera != null ? CanvasKind.Camera : CanvasKind.Overlay;
    }
}
