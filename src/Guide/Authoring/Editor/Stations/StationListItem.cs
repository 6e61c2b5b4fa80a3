/*
 * Draws one row of the list of places and passes its presses on. Build makes the nodes once and
 * ties the handlers to the item, and Show fills them from whatever data the row is given. The
 * handlers read Data only when pressed, so they act on the place that the row shows at that
 * moment.
 */
namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>A place in the list: its picture and number, its name, whether it opens in the camera and how far it is, and a button that leads there.</summary>
internal sealed class StationListItem : TimebaseItem<StationItemData>
{
    private const float BadgeSize = 78;

    private RoundedImage ground = null!;
    private RecordPicture picture = null!;
    private TextGraphic number = null!, title = null!, note = null!;
    private ToggleSlider inCamera = null!;
    private IconImage leadThere = null!;

    public static StationListItem Build(Node node)
    {
        // The same image is the row's background and the face of its button.
        var item = new StationListItem { ground = node.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(54) }) };
        node.Add(new Button { Face = item.ground }).Click += item.Open;
        var line = node.Row("Line", 27, new Padding(30, 24, 0, 0));
        line.Rect.Fill();
        var frame = line.Sized("Picture", ItemFace.PictureWidth, ItemFace.PictureHeight);
        item.picture = RecordPicture.Fill(frame);
        item.picture.StandIn = EditorPieces.NoPicture(frame);
        item.number = Badge(frame);

        var words = line.Column("Words", 12);
        // Asks for no width of its own and takes what the picture and the button leave, so a long
        // title is shortened instead of pushing the button out.
        words.Add(new LayoutElement { MinimumWidth = 0, PreferredWidth = 0, FlexibleWidth = 1 });
        item.title = words.Write("Body");
        (item.title.Wraps, item.title.Shortens, item.title.Weight) = (false, true, 600);
        var below = words.Row("Camera", 18);
        item.inCamera = below.ToggleSlider();
        item.inCamera.onEnable += () => item.SetCamera(true);
        item.inCamera.onDisable += () => item.SetCamera(false);
        item.note = below.Say("Caption", "", "ThirdInkColor");
        (item.note.Wraps, item.note.Shortens) = (false, true);
        item.note.Node.Add(new LayoutElement { MinimumWidth = 0, FlexibleWidth = 1 });

        var there = line.RoundButton("camera", item.LeadThere).Node;
        there.Name = "Button.LeadThere";
        item.leadThere = there.Find<IconImage>()!;
        there.Called("Editor.Place.Open");
        return node.Add(item);
    }

    protected override void Show(StationItemData data)
    {
        var station = data.station;
        // Only the opacity marks the chosen row. The image itself stays, as the button needs it
        // for a face.
        ground.Colour = ground.Colour.WithAlpha(IsChosen ? 1 : 0);
        number.Text = station.GetNumber();
        Node.Name = $"Place {number.Text}";
        title.Text = station.GetTitle();
        inCamera.IsEnabled = station.isARStation;
        // The wording here and the icon below both follow isARStation, so they have to change
        // together.
        note.Text = FactLine.Of(Localisation.Translate(station.isARStation ? "Editor.Place.Camera" : "Editor.Place.ToRead"), WayThere.To(station, WayThere.Length));
        leadThere.Name = station.isARStation ? "camera" : "book-open";
        // GetThumbnail is handed over uncalled, which leaves the loading to the picture.
        picture.Show(station.PictureKey, station.GetThumbnail);
    }

    private void Open() => Global.Instance.stationOrganizer.Open(Data!.station);

    /// <summary>
    /// Goes through the same method as the buttons of the editor, so a place opens alike from both.
    /// </summary>
    private void LeadThere() => StationListItemManager.LeadTo(Data!.station);

    private void SetCamera(bool isOn)
    {
        // The record has to change before the tour is kept. The note and the icon are set in Show
        // alone, so they follow when the row is next shown.
        Data!.station.isARStation = isOn;
        Global.Instance.databaseManager.KeepTourEdit();
    }

    private static TextGraphic Badge(Node frame)
    {
        var badge = frame.Child("Number");
        // Hangs from the upper corner of the picture, 15 in and 15 down.
        badge.Rect.InReadingOrder().Pin(0, 1, BadgeSize, BadgeSize, 15, -15);
        // A radius of half the size, 39 of 78, makes the square a circle.
        badge.Add(new RoundedImage { Colour = Theme.Colour(ColorName.ViewForegroundColor), Radii = new(BadgeSize / 2), TakesTouches = false });
        var number = badge.Say("Caption", "");
        number.Node.Rect.Fill();
        (number.Colour, number.Weight, number.Align, number.Wraps) = (Theme.Colour("SurfaceColor"), 700, TextAlign.Centre, false);
        return number;
    }
}
