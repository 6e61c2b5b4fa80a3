/*
 * Builds one tappable row for a station and acts on the tap. Build lays out the picture, title,
 * caption and icons, then puts the distance display, the entry itself and a button on the same row
 * node. The button's click leads to SelectStation, which reports the choice and passes the
 * station's ID to stationVisit.
 */
namespace Lumavo.UI.Panels.POIPanel.Components;

/// <summary>One station in a list; a tap goes there.</summary>
public sealed class PoiStationEntry(StationRecord station) : Component, IUiComponent
{
    private const float Picture = 156;

    public StationRecord Station => station;

    public static PoiStationEntry Build(Node under, StationRecord station)
    {
        var row = under.Row(station.stationID, 36);
        row.Add(new LayoutElement { MinimumHeight = Pieces.RowHeight });
        var ground = row.Add(new TouchSurface());
        StationCard.Picture(row, Picture, Picture, station.GetThumbnail());
        var texts = row.Column("Texts", 0);
        texts.Add(new LayoutElement { FlexibleWidth = 1 });
        texts.OneLine("Body", station.GetTitleOrTerm(), 600);
        var distanceText = texts.OneLine("Caption", "");
        if (Global.Instance.contentManager.IsVisited(station)) row.Picture("check", 54, Theme.Colour("WayColor"));
        row.Picture("chevron-right", 54, Theme.Colour("ThirdInkColor"));

        var distance = new PoiDistanceDisplayComponent(station, WayThere.Length);
        string[] tags = [.. station.tags.Select(TagCardBehaviour.TextOf)];
        // The caption stays empty until the first distance report and is rewritten at each one,
        // with the tags as they were at building. The handler is attached before the component
        // joins the row, so that an early report is not missed.
        distance.onDistanceChanged += length => distanceText.Text = FactLine.Of([length, .. tags]);
        row.Add(distance);

        var entry = row.Add(new PoiStationEntry(station));
        row.Add(new Button { Face = ground }).Click += entry.SelectStation;
        return entry;
    }

    /// <summary>Not while the sheet or its list still moves.</summary>
    public void SelectStation()
    {
        // A touch that moves the sheet can end on a row and must not count as a choice. A row with
        // no sheet above it skips this check.
        if (Node.Above<PoiPanelLayoutController>() is { } sheet && (sheet.IsScrolling() || sheet.IsScrollingInside() || sheet.ScrollCollider.Active)) return;
        Global.Instance.firebaseHandler.SelectStationFromNearbyListAnalytics();
        Global.Instance.stationVisit.ChangeStationTogether(station.stationID);
    }
}
