/*
 * Lays out the editor of a place and fills it from the record. Build makes all the nodes once,
 * before there is a record, and RefreshCellView then writes each value and hides the rows that
 * don't apply. Handlers and cards therefore ask for stationRecord when they run instead of holding
 * one. A new row needs both halves: a field filled while building and a line in RefreshCellView.
 */
namespace Lumavo.UI.GuideMode.Timebase;

// Name and picture, then what there is to see, then how the place is found and when it is open. What doesn't apply isn't there.
public sealed partial class StationListItemManager
{
    private const float PictureWidth = 660, PictureHeight = 450, PhonePictureHeight = 510, BesidePicture = 54, BelowPicture = 30;

    /// <summary>A card that rises leaves the heading free.</summary>
    private const float AboveCards = 48;

    internal static readonly Template Template = Template.Of("Place", static root => Build(DetailFrame.Build(root)));

    private DetailFrame frame = null!;
    private RecordPicture thumbnailImage = null!;
    private Node clearThumbnail = null!, sceneArea = null!, storyArea = null!, anchorArea = null!, anchorList = null!;
    private TextGraphic idText = null!, titleText = null!, foundBy = null!, where = null!, stationOrder = null!, action = null!;
    private IconImage actionIcon = null!, cornerIcon = null!;
    /// <summary>
    /// Each chip with the test that tells whether it is lit. RefreshCellView walks the list, so a
    /// chip added in BuildHead needs no further code to be kept up to date.
    /// </summary>
    private readonly List<(ToolFace Face, Func<StationRecord, bool> IsOn)> chips = [];
    private ToggleSlider isARToggle = null!, sharedAnchors = null!;
    private TimebaseItemField introVideoItemField = null!, dateFromField = null!, dateToField = null!;
    private Node pinned = null!, endless = null!, foundByRow = null!, whereRow = null!;
    private WrittenText notes = null!;
    private SceneCards sceneCards = null!;
    private MediaCards mediaCards = null!;

    private static bool IsPhone => DetailPieces.IsPhone;

    /// <summary>
    /// Reads everything anew from stationRecord, which must be set by then. It may run after any
    /// change, as it holds nothing over from the last run.
    /// </summary>
    public override void RefreshCellView()
    {
        var station = stationRecord;
        string number = station.GetNumber();
        frame.Title.Text = Localisation.Translate("Scan.Place").Replace("{number}", number, StringComparison.Ordinal);
        idText.Text = $"{frame.Title.Text} · {station.stationID}";
        titleText.Text = station.GetTitle();
        thumbnailImage.Show(station.PictureKey, station.GetThumbnail);
        // Only a picture of the place's own can be cleared, not one that a scene lends it.
        clearThumbnail.Active = station.thumbnailObject.GetPathFromAssetType() != "";
        foreach (var (face, isOn) in chips) face.IsOn = isOn(station);
        pinned.Active = station.isPinned;

        // A place shows either its scenes or its story, and only the cards in sight are refreshed.
        bool isAR = station.isARStation;
        (sceneArea.Active, storyArea.Active) = (isAR, !isAR);
        if (isAR) sceneCards.Refresh();
        else
        {
            // The callback only puts the key into the record. Keeping the tour is left to
            // OnWritten, which Build ties to Keep.
            notes.Show(station.noARTextTerm, RecordTerms.KeyOf(station, "noARText"), key => stationRecord.noARTextTerm = key);
            mediaCards.Refresh();
        }
        isARToggle.IsEnabled = isAR;
        foundByRow.Active = isAR;
        // The term is made from the name of the mode, as in CalibrationMode.CloudAnchor, so a new
        // or renamed mode needs a term to match. An image marker names the place's ID instead.
        if (station.calibrationMode != CalibrationMode.ImageMarker) foundBy.SetTerm("CalibrationMode." + station.calibrationMode);
        else foundBy.SetTerm(Localisation.Translate("Editor.Place.Board").Replace("{id}", station.stationID, StringComparison.Ordinal));
        // A home station has no spot on the map to show or move. OnCalibrationMethodChanged makes
        // a place one by choosing FreePlacement.
        whereRow.Active = !station.isHomeStation;
        where.Text = StationOrganizer.DistanceTo(station) is { Length: > 0 } distance ? distance : Localisation.Translate("Editor.Place.Unavailable");
        stationOrder.Text = Localisation.Translate("Editor.Place.OrderOf").Replace("{number}", number, StringComparison.Ordinal)
            .Replace("{count}", $"{Database.stations.Count}", StringComparison.Ordinal);
        dateFromField.SetValue(Show(station.fromDateTime));
        dateToField.SetValue(Show(station.toDateTime));
        // The remark is for a last day that stands without a first one. With both days, or with
        // none, it is hidden.
        endless.Active = station.fromDateTime == "" && station.toDateTime != "";
        introVideoItemField.Node.Active = isAR;
        introVideoItemField.Name(LanguageNames.Mark("Editor.Place.Film"));
        // The film is stored by language, so this is the one for the current language. It isn't
        // awaited, and the rows below are filled meanwhile.
        introVideoItemField.ShowMedium(station.introVideoLocalized.GetAssetPath(Localisation.CurrentCode)).Forget();
        ShowAnchors(station);
        action.SetTerm(isAR ? "Editor.Place.Open" : "Editor.Place.Read");
        actionIcon.Name = cornerIcon.Name = isAR ? "camera" : "book-open";
    }

    /// <summary>
    /// The view is added to the column at the very end, when the fields that RefreshCellView uses
    /// have been filled.
    /// </summary>
    private static void Build(DetailFrame frame)
    {
        var view = new StationListItemManager { frame = frame };
        var column = frame.Column;
        view.BuildHead(column);

        view.sceneArea = column.Column("Scenes", AboveCards);
        view.sceneArea.Heading("Editor.Scenes", "Editor.Card.Hint");
        // Given as a function, because stationRecord is still null here and changes with each call
        // of PopulateWithValues.
        view.sceneCards = view.sceneArea.Column("Cards", 0).Add(new SceneCards(() => view.stationRecord));
        view.storyArea = column.Column("Story", AboveCards);
        view.notes = WrittenText.Build(view.storyArea, "Editor.Place.Story", "Editor.Place.Story.Hint", "SurfaceColor");
        // A written text is kept in the same way as any other change in the editor.
        view.notes.OnWritten += Keep;
        view.storyArea.Heading("Editor.Place.Media", "Editor.Place.Media.Hint");
        view.mediaCards = view.storyArea.Column("Cards", 0).Add(new MediaCards(() => view.stationRecord));

        var rows = column.SideBySide("Rows");
        view.BuildPlaceRows(rows.RowCard("Where").Share());
        view.BuildTimeRows(rows.RowCard("When").Share());
        view.BuildAnchors(column);
        var open = column.Foot("Editor.Place.Open", () => LeadTo(view.stationRecord), "Editor.Place.Delete", view.DeleteStation);
        (view.action, view.actionIcon) = (open.Find<RichLabel>()!, open.Find<IconImage>()!);
        // A second button with the same action as the one at the foot. RefreshCellView sets both
        // icons in one line.
        var corner = frame.Corner.RoundButton("camera", () => LeadTo(view.stationRecord)).Node;
        corner.Called("Editor.Place.Open");
        view.cornerIcon = corner.Find<IconImage>()!;
        column.Add(view);
    }

    private void BuildHead(Node column)
    {
        var head = IsPhone ? column.Row("Head", BelowPicture) : column.Row("Head", BesidePicture, new Padding(36));
        // Only the wide layout has a card behind the head, which is also why only that one is
        // padded.
        if (!IsPhone) head.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(Pieces.CardRadius), TakesTouches = false });
        var picture = head.Sized("Picture", PictureWidth, IsPhone ? PhonePictureHeight : PictureHeight);
        thumbnailImage = RecordPicture.Fill(picture);
        thumbnailImage.StandIn = EditorPieces.NoPicture(picture);
        var buttons = picture.Row("Buttons", 18);
        buttons.Rect.InReadingOrder().Pin(1, 0, 330, Pieces.RoundButtonSize, -24, 24);
        buttons.Get<HorizontalLayout>()!.Alignment = Alignment.MiddleRight;
        buttons.RoundButton("image", SelectStationThumbnail).Node.Called("Editor.Place.ChoosePicture");
        clearThumbnail = buttons.RoundButton("x", ClearStationThumbnail).Node;
        clearThumbnail.Called("Editor.Place.ClearPicture");

        var words = head.Column("Words", 18);
        // Without a preferred width the words take the room beside the picture. StackWhereNarrow
        // changes this where there is too little.
        words.Add(new LayoutElement { MinimumWidth = 0, PreferredWidth = 0, FlexibleWidth = 1 });
        if (IsPhone) StackWhereNarrow(head, picture, words);
        idText = words.Say("Caption", "");
        // Hidden on a phone, though RefreshCellView goes on writing the text.
        idText.Node.Active = !IsPhone;
        titleText = words.NameLine("Popup.StationTitle", AskForTitle);
        var tags = words.Row("Tags", 18);
        Chip(tags, "OnSiteMode.Title", () => OnTagToggle(Tag.OnSite), static station => station.HasTag(Tag.OnSite));
        Chip(tags, "HomeMode.Title", () => OnTagToggle(Tag.HomeMode), static station => station.HasTag(Tag.HomeMode));
        Chip(tags, "Editor.Place.Pinned", OnTogglePinned, static station => station.isPinned);
        pinned = words.Say("Caption", "Editor.Place.Pinned.Hint", "ThirdInkColor").Node;
    }

    /// <summary>An upright phone has the words below the picture, each as wide as the page.</summary>
    private static void StackWhereNarrow(Node head, Node picture, Node words)
    {
        // From this width on both stand side by side: of 1600, the picture takes 660 and the gap
        // 54, which leaves 886 for the words.
        const float roomForBoth = 1500;
        var (layout, pictureRoom, wordsRoom) = (head.Get<HorizontalLayout>()!, picture.Get<LayoutElement>()!, words.Get<LayoutElement>()!);
        layout.Wraps = true;
        // Worked out again whenever the size changes, so turning the phone switches between the
        // two layouts.
        head.Add(new SizeWatch(() =>
        {
            float width = head.Rect.Width;
            bool isWide = width >= roomForBoth;
            layout.Spacing = isWide ? BesidePicture : BelowPicture;
            // In the narrow case the picture claims the whole width, 1080 of 1080 for example,
            // which leaves the words no room and makes the row wrap.
            pictureRoom.MinimumWidth = pictureRoom.PreferredWidth = isWide ? PictureWidth : width;
            wordsRoom.PreferredWidth = isWide ? 0 : width;
        }));
    }

    private void BuildPlaceRows(Node card)
    {
        isARToggle = card.SwitchRow("camera", "Editor.Place.InCamera");
        isARToggle.onEnable += () => OnToggleAR(true);
        isARToggle.onDisable += () => OnToggleAR(false);
        foundByRow = card.ActionRow("scan", "Editor.Place.FoundBy", AskForCalibrationMethod);
        whereRow = card.ActionRow("map-pin", "Editor.Place.Where", MoveOnMap);
        (foundBy, where) = (foundByRow.Value(""), whereRow.Value(""));
        stationOrder = card.ActionRow("list-ordered", "Editor.Place.Order", AskForOrder).Value("");
    }

    private void BuildTimeRows(Node card)
    {
        introVideoItemField = Field("film", "Editor.Place.Film", OnSelectIntroVideo, ClearIntroVideo);
        // The stored day is read when the row is pressed, so the popup starts from the latest
        // value.
        dateFromField = Field("calendar", "Editor.Place.From", () => AskForDay(AssignDateFrom, stationRecord.fromDateTime), ClearDateFrom);
        dateToField = Field("calendar-x", "Editor.Place.To", () => AskForDay(AssignDateTo, stationRecord.toDateTime), ClearDateTo);
        // The parent is kept and not the text, so that the whole row disappears with it.
        endless = card.Remark("Editor.Place.To.Alone").Node.Parent!;

        // Adds its row to the card at once, so the order of the three calls is the order on the
        // page.
        TimebaseItemField Field(string icon, string term, Action select, Action clear)
        {
            var field = TimebaseItemField.Build(card, icon, term);
            (field.onSelect, field.onClear) = (select, clear);
            return field;
        }
    }

    private void BuildAnchors(Node column)
    {
        anchorArea = column.RowCard("Anchors");
        sharedAnchors = anchorArea.SwitchRow("anchor", "Editor.Place.SharedAnchors");
        sharedAnchors.onEnable += () => OnToggleECA(true);
        sharedAnchors.onDisable += () => OnToggleECA(false);
        anchorList = anchorArea.Column("List", 0);
    }

    /// <summary>Only editions in which places have anchors of their own show them.</summary>
    private void ShowAnchors(StationRecord station)
    {
        // The pattern covers both modes, and all three conditions have to hold: an image marker
        // hides the card even if the edition has anchors for each place.
        anchorArea.Active = station.isARStation && Global.settings.cloudAnchorsMode == CloudAnchorsMode.PerStation
            && station.calibrationMode is CalibrationMode.CloudAnchor or CalibrationMode.Geospatial;
        if (!anchorArea.Active) return;
        sharedAnchors.IsEnabled = station.useCloudAnchors;
        // Copied first, as destroying a row changes the children being walked. The old rows have
        // to be gone before new ones are added, or each refresh would lengthen the list.
        foreach (var row in anchorList.Children.ToArray()) row.DestroyNow();
        anchorList.Active = station.useCloudAnchors;
        if (!station.useCloudAnchors) return;
        // An Earth anchor is a single pose, so it gives one row or none. Cloud anchors are
        // counted: a main one and two more give three rows.
        var anchors = station.calibrationMode == CalibrationMode.Geospatial
            ? station.anchorPose.isValid ? ["Editor.Place.EarthAnchor"] : []
            : Enumerable.Repeat("Editor.Place.Anchor", (station.mainCloudAnchor is null ? 0 : 1) + station.additionalCloudAnchors.Count).ToArray();
        foreach (string anchor in anchors) anchorList.ListRow("earth", anchor);
        anchorList.ActionRow("plus", "Editor.Place.AddAnchor", AddAnchor);
        // With nothing to delete, only the row for adding is offered.
        if (anchors.Length > 0) anchorList.ActionRow("trash-2", "Editor.Place.DeleteAnchors", DeleteAnchors);
    }

    private void Chip(Node row, string term, Action toggle, Func<StationRecord, bool> isOn) => chips.Add((ToolFace.Way(row, term, toggle), isOn));

    /// <summary>
    /// Shows month and year only, although the day is stored as well. A text that isn't a date
    /// shows as empty.
    /// </summary>
    private static string Show(string day) => DayOf(day) is { } date ? Localisation.WriteDay(date, "MMM yyyy") : "";
}
