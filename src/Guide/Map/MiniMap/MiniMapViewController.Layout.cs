using System.Numerics;

namespace Lumavo.Map;

// A dome at the foot of a phone, a card in the corner of a tablet.
public sealed partial class MiniMapViewController
{
    private const float DomeWidth = 924, DomeHeight = 474, CardWidth = 1080, CardHeight = 840, CardRadius = 60, Rim = 12, Margin = 48, PillHeight = 96;

    /// <summary>Drawn in every fourth frame, nobody sees it stop.</summary>
    private const int FramesPerPicture = 4;

    /// <summary>Of the height: where the visitor stands, and how far away from there the goal may lie.</summary>
    private const float VisitorAt = 0.2f, GoalWithin = 0.5f;

    private const float FarthestZoom = 15.5f, ClosestZoom = 18.5f, ZoomStep = 0.5f, GlideSeconds = 0.3f;

    /// <summary>Shows the map's picture.</summary>
    private RawImage mapTexture = null!;

    private RoundedImage frame = null!;
    private Mask mask = null!;
    private TextGraphic distance = null!;
    private Node place = null!, wayBack = null!, previousScene = null!;
    private RenderTexture? _renderTexture;
    private bool isCard;
    private float zoom;

    internal static MiniMapViewController Build(Node root, Global global)
    {
        var canvas = root.Screen("Mini Map Canvas", CanvasOrder.Panel).OverCamera();
        var view = canvas.Child("Mini Map");
        view.Rect.Fill();
        bool isCard = MobileDeviceInfo.GetDeviceType() == MobileDeviceInfo.MobileDeviceType.Tablet;
        var controller = new MiniMapViewController { map = global.mapRenderer, stations = global.mapController, isCard = isCard };

        var safe = view.Safe();
        var place = safe.Child("Place");
        controller.place = place;
        float height = isCard ? CardHeight : DomeHeight;
        place.Add(new UIPushAway());
        // Both go on below the screen, where their lower corners are.
        var frame = place.Child("Frame");
        frame.Rect.Fill(0, 0, 0, -height);
        controller.frame = frame.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor") });
        frame.Add(new Shadow());
        var inner = frame.Child("Inner");
        inner.Rect.Fill(Rim);
        controller.mask = inner.Add(new Mask());
        var picture = inner.Child("Picture");
        picture.Rect.Anchor(new(0, 1), Vector2.One);
        picture.Rect.Pivot = new(0.5f, 1);
        picture.Rect.SizeDelta = new(0, height - Rim);
        controller.mapTexture = picture.Add(new RawImage { TakesTouches = false });

        var pill = place.Row("Distance", padding: new Padding(42, 0), alignment: Alignment.MiddleCentre);
        pill.Add(new SizeFitter { Horizontal = Fit.Preferred });
        pill.Add(new RoundedImage { Colour = Theme.Colour("WayColor"), Radii = new(PillHeight / 2), TakesTouches = false });
        // Messages keep above it, too.
        pill.Add(new UIPushAway());
        pill.Rect.InReadingOrder().Pin(isCard ? 0 : 0.5f, 1, 0, PillHeight, isCard ? Margin : 0, isCard ? -Margin : PillHeight + Margin / 2);
        controller.distance = pill.Say("Label", "");
        (controller.distance.Colour, controller.distance.Wraps) = (Colour.White, false);

        controller.previousScene = safe.RoundButton("chevron-left", static () => Global.guideModeController.SyncedPrevScene()).Node;
        controller.previousScene.Name = "Button.PreviousScene";
        controller.previousScene.Add(new UIPushAway());

        controller.wayBack = controller.BuildWayBack(safe);
        return view.Add(controller);
    }

    protected override void OnRectChanged() => Arrange();

    /// <summary>In the corner wherever there is more width than height, so that the middle stays free; at the very edge of the screen.</summary>
    private void Arrange()
    {
        var (width, height) = isCard ? (CardWidth, CardHeight) : (DomeWidth, DomeHeight);
        bool isInCorner = isCard || Node.Rect.Width > Node.Rect.Height;
        place.Rect.InReadingOrder().Pin(isInCorner ? 0 : 0.5f, 0, width, height, isInCorner ? Margin : 0, -Screen.SafeArea.Y / Screen.UnitScale);
        var (beside, up) = isInCorner ? (width + 2 * Margin, Margin) : (Margin, height - Pieces.RoundButtonSize);
        previousScene.Rect.InReadingOrder().Pin(0, 0, Pieces.RoundButtonSize, Pieces.RoundButtonSize, beside, up);
    }

    private Node BuildWayBack(Node under)
    {
        var pill = under.PillButton("MiniMap.Back", "map", BackToMapButtonClicked).Node;
        pill.Rect.InReadingOrder().Pin(0, 1, 0, Pieces.RoundButtonSize, Margin, -Margin);
        pill.Add(new CanvasGroupTweakThingy(pill.GetOrAdd<CanvasGroup>()));
        return pill;
    }

    /// <summary>On the way the round cross, for those who have one, says more clearly where it leads.</summary>
    private void NameWayBack()
    {
        wayBack.Active = ClosesOnBack = Global.closeARButton.Active;
        Global.closeARButton.Active = false;
    }

    private void SetCornerRadius()
    {
        float radius = isCard ? CardRadius : frame.Node.Rect.Width * frame.Node.LocalScale.X * 0.495f;
        frame.Radii = new(radius);
        mask.Radii = new(radius - Rim);
    }

    /// <summary>The map's camera draws into the picture until the walk is over.</summary>
    private void AssignMiniMapTexture()
    {
        ReleasePicture();
        var size = mapTexture.Node.Rect.Size;
        var pixels = size * (Screen.UnitScale * Graphics.Sharpness);
        _renderTexture = new((int)MathF.Ceiling(pixels.X), (int)MathF.Ceiling(pixels.Y), samples: 4) { Name = "Mini map" };
        mapTexture.Texture = map.Camera.Target = _renderTexture;
        map.SmallHeight = size.Y;
        zoom = float.NaN;
        saidDecimetres = -1;
    }

    private void ReleasePicture()
    {
        mapTexture.Texture = null;
        _renderTexture?.Destroy();
        _renderTexture = null;
    }

    /// <summary>From behind the visitor, so far that the goal is in the picture.</summary>
    private void Look()
    {
        if (stations.PathEnd is not { } goal || stations.userLocationMarkerController is not { } visitor) return;
        map.Turn(Global.cameraNorth.Heading ?? Global.mapLocationService.trueHeading);
        float height = map.ViewSize.Y;
        double units = (goal - visitor.Shown).Length / MapRenderer.MetresPerUnitAt(0);
        float fitting = units > 0 ? (float)Math.Log2(height * GoalWithin / units) : ClosestZoom;
        float wanted = Math.Clamp(MathF.Floor(fitting / ZoomStep) * ZoomStep, FarthestZoom, ClosestZoom);
        zoom = float.IsNaN(zoom) || Math.Abs(wanted - zoom) < 0.01f ? wanted : float.Lerp(zoom, wanted, 1 - MathF.Exp(-Clock.Delta / GlideSeconds));
        map.SetView(map.Centre, zoom);
        map.SetView(visitor.Shown + map.WayOf(new Vector3(0, 0, height * (0.5f - VisitorAt))), zoom);
    }
}
