using System.Numerics;

namespace Lumavo.UI.Panels;

public sealed partial class PreviewPanelController
{
    private const float Margin = 48, SideMargin = 72, SideWidth = 1112, SmallWidth = 1080, TallEnough = 1800, FadeSeconds = 0.25f;

    /// <summary>The map's own at the upper edge of a screen that is held upright.</summary>
    private const float MapButtons = 222;

    private StationCard? card;
    private Node? closedSign;
    private Node safe = null!;
    private CanvasGroup group = null!;
    private Tween? fade;
    private Vector2 laidOutFor;

    private bool IsWide => laidOutFor.X > laidOutFor.Y;

    public static PreviewPanelController Build(Node ui)
    {
        var canvas = ui.Screen("Station Card Canvas", CanvasOrder.Panel);
        var view = canvas.Child("Station Preview");
        view.Rect.Fill();
        var group = view.Add(new CanvasGroup { Alpha = 0, Interactable = false, BlocksInput = false });
        return view.Add(new PreviewPanelController { safe = view.Safe(), group = group });
    }

    protected override void OnRectChanged() => UpdateLayout();

    /// <summary>Beside the map on a screen that is wide and tall enough, else over its lower edge.</summary>
    public void UpdateLayout()
    {
        if (laidOutFor != Node.Rect.Size && (card.Exists() || closedSign.Exists())) Refresh();
    }

    private void Fade(bool isShown)
    {
        if (group.Interactable == isShown) return;
        group.Interactable = group.BlocksInput = isShown;
        fade?.Kill();
        fade = group.FadeTo(isShown ? 1 : 0, FadeSeconds);
    }

    private void BuildCard(StationRecord station)
    {
        laidOutFor = Node.Rect.Size;
        var before = card.OrNull();
        before?.Node.Find<PoiAudioComponent>()?.LetGo(IsTellingStory ? StationCard.VoiceOf(station) : null);
        bool isLarge = IsWide && laidOutFor.Y > TallEnough;
        if (IsTellingStory)
        {
            float height = (IsWide ? 1 : 0.8f) * laidOutFor.Y - 2 * SideMargin;
            card = StationCard.WithStory(safe, station, stationMarker, OnStationPreviewFinished, isPreview ? null : CloseStory, height);
        }
        else card = isLarge ? StationCard.Large(safe, SideWidth, station, Global.contentManager.NextToSee(after: station)) : StationCard.Small(safe, station);

        Replace(before, card);
        Place(card.Node, isLarge);
    }

    private void BuildClosedSign()
    {
        laidOutFor = Node.Rect.Size;
        card.OrNull()?.Node.Destroy();
        card = null;
        // A tour that was made from nothing isn't closed: it has no places yet.
        closedSign = ClosedTour.Build(safe, Global.databaseManager is { isBlank: false } tour ? tour.stations : []);
        Place(closedSign, isLarge: false);
    }

    /// <summary>A card ends with its content; a large one that would be too long gives its picture and its text less room.</summary>
    private void Place(Node card, bool isLarge)
    {
        card.Add(new UIPushAway());
        var fitter = card.Add(new SizeFitter { Vertical = Fit.Preferred });
        if (!isLarge)
        {
            float width = MathF.Min(laidOutFor.X - 2 * Margin, SmallWidth);
            card.Rect.InReadingOrder().Pin(IsWide ? 0 : 0.5f, 0, width, 600, IsWide ? Margin : 0, Margin);
            if (!IsWide) fitter.MostHeight = safe.Rect.Height - Margin - MapButtons;
            return;
        }
        fitter.MostHeight = laidOutFor.Y - 2 * SideMargin;
        card.Rect.InReadingOrder().Pin(0, 1, SideWidth, fitter.MostHeight, SideMargin, -SideMargin);
    }

    /// <summary>Another station's card comes softly over the old one.</summary>
    private static void Replace(StationCard? before, StationCard card)
    {
        if (before is null) return;
        if (before.Station.Equals(card.Station))
        {
            before.Node.Destroy();
            return;
        }
        card.Node.Add(new CanvasGroup { Alpha = 0 }).FadeTo(1, FadeSeconds);
        var leaving = before.Node.GetOrAdd<CanvasGroup>();
        leaving.Interactable = leaving.BlocksInput = false;
        leaving.FadeTo(0, FadeSeconds).After(FadeSeconds).WhenDone(before.Node.Destroy);
    }
}
