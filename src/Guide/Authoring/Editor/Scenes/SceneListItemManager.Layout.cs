/*
 * Builds the page of the scene editor and fills it from the scene. The template runs Build, which
 * makes the component, has BuildWords, BuildLook and BuildManner lay out the controls and keep
 * them in fields, and adds the component to the page last. Once a record is set, RefreshCellView
 * copies its values into the controls. Switches, slider and text fields carry changes the other
 * way, into sceneRecord. Their callbacks look up sceneRecord when they run, as there is no record
 * yet while the page is built.
 */
namespace Lumavo.UI.GuideMode.Timebase;

// Words first, then what stands there, then how the scene behaves.
public sealed partial class SceneListItemManager
{
    /// <summary>
    /// The slider counts half metres: 20 m times 2 steps gives 40 steps at its far end.
    /// </summary>
    private const float StepsPerMetre = 2, Farthest = 20, SliderWidth = 400, PhoneSliderWidth = 260;

    internal static readonly Template Template = Template.Of("Scene", static root => Build(DetailFrame.Build(root)));

    /// <summary>
    /// Each switch with the way to read its value from a scene. AddSwitch fills the list, and
    /// RefreshCellView goes through it, so a new switch needs no line of its own there.
    /// </summary>
    private readonly List<(ToggleSlider Switch, Func<SceneRecord, bool> IsOn)> switches = [];
    private DetailFrame frame = null!;
    private TextGraphic idText = null!, titleText = null!, stationText = null!, distanceText = null!;
    private WrittenText descriptionItemField = null!, locationItemField = null!;
    private TimebaseItemField audioItemField = null!, dateItemField = null!;
    private ObjectCards objectCards = null!;
    private Node removeAll = null!, speaksByItself = null!;
    private Slider showSceneDistanceSlider = null!;
    /// <summary>
    /// The slider's place when it was last filled or let go; a release at the same place saves
    /// nothing.
    /// </summary>
    private float stepsBefore;

    /// <summary>
    /// Needs sceneRecord to be set. It can run again at any time, since it only overwrites what the
    /// controls show.
    /// </summary>
    public override void RefreshCellView()
    {
        var scene = sceneRecord;
        frame.Title.Text = SceneOrganizer.NumberOf(scene);
        // DistanceTo answers "" while the author's location isn't fresh; then the number stands
        // alone, without the dot.
        idText.Text = SceneOrganizer.DistanceTo(scene) is { Length: > 0 } distance ? $"{frame.Title.Text} · {distance}" : frame.Title.Text;
        titleText.Text = SceneOrganizer.TitleOf(scene);
        stationText.Text = Station is { } station ? $"{station.GetNumber()} · {station.GetTitle()}" : Localisation.Translate("Editor.NoPlaceYet");
        // The key made from the record goes along with the present term, and the callback stores
        // whichever key the field hands back.
        descriptionItemField.Show(scene.descriptionTerm, RecordTerms.KeyOf(scene, "description"), key => sceneRecord.descriptionTerm = key);
        locationItemField.Show(scene.locationTerm, RecordTerms.KeyOf(scene, "location"), key => sceneRecord.locationTerm = key);
        // Not awaited, so the rest of the page is filled while the voice is still being looked up.
        audioItemField.ShowMedium(scene.GetVoice()).Forget();
        dateItemField.SetValue(SceneOrganizer.DayOf(scene));
        objectCards.Refresh();
        removeAll.Active = scene.objects.Count > 0;
        // While the tour's settings let no scene speak by itself the row is hidden; the scene's
        // own value stays as it is.
        speaksByItself.Active = Global.settings.autoPlaySceneAudio;
        foreach (var (toggle, isOn) in switches) toggle.IsEnabled = isOn(scene);
        // Metres become steps: 7.5 m is shown as step 15. Set quietly, because filling the page is
        // no change by the author.
        showSceneDistanceSlider.SetQuietly(scene.showSceneDistance * StepsPerMetre);
        // Read back from the slider rather than from the product, so that a later release is
        // compared with what the slider really held.
        stepsBefore = showSceneDistanceSlider.Value;
        ShowDistance();
    }

    private static void Build(DetailFrame frame)
    {
        var view = new SceneListItemManager { frame = frame };
        var column = frame.Column;
        view.BuildWords(column);

        var things = column.Column("Things", 30);
        // The button's node is kept, because RefreshCellView hides it for a scene without things.
        view.removeAll = things.Heading("Editor.Scene.Things")
            .QuietButton("Editor.Scene.RemoveAll", view.DeleteAllObjects, nameof(ColorName.NotificationWarningColor)).Node;
        var removing = view.removeAll.Get<HorizontalLayout>()!;
        (removing.Padding, removing.Alignment) = (default, Alignment.MiddleRight);
        // Takes a function instead of the record, which is still null at this point.
        view.objectCards = things.Column("Cards", 0).Add(new ObjectCards(() => view.sceneRecord, view.AddObjectToScene));

        var rows = column.SideBySide("Rows");
        view.BuildLook(rows.RowCard("Look").Share());
        view.BuildManner(rows.RowCard("Manner").Share());
        column.Foot("Editor.Scene.Open", view.ShowInAR, "Editor.Scene.Delete", view.DeleteScene);
        frame.Corner.RoundButton("camera", view.ShowInAR).Node.Called("Editor.Scene.Open");
        // Comes last: by now the fields that RefreshCellView uses are filled.
        column.Add(view);
    }

    private void BuildWords(Node column)
    {
        var words = column.Column("Words", 30, DetailPieces.IsPhone ? default : new Padding(54, 48));
        if (!DetailPieces.IsPhone) words.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(Pieces.CardRadius), TakesTouches = false });
        var head = DetailPieces.IsPhone ? words.Column("Head", 18) : words.Row("Head", 36);
        var name = head.Column("Name", 6);
        // The name takes the width that is left and may shrink to nothing, so a long title doesn't
        // push the station's button out of the row.
        name.Add(new LayoutElement { MinimumWidth = 0, FlexibleWidth = 1 });
        idText = name.Say("Caption", "");
        // On a phone the number is left to the frame's title, which shows it too. The text is
        // still filled there, only not seen.
        idText.Node.Active = !DetailPieces.IsPhone;
        titleText = name.NameLine("Popup.SceneTitle", AskForTitle);
        BuildStation(head.Row("Station"));
        descriptionItemField = Text("Editor.Scene.Story", "Editor.Scene.Story.Hint");
        locationItemField = Text("Editor.Scene.Location", "Editor.Scene.Location.Hint");
        var facts = words.SideBySide("Facts");
        audioItemField = Field("volume-2", "Editor.Scene.Voice", SelectAudio, ClearAudio);
        dateItemField = Field("calendar", "Editor.Scene.Day", AskForDay, ClearDate);

        // Puts a text field under the words and has each finished text kept through Keep.
        WrittenText Text(string term, string hint)
        {
            var text = WrittenText.Build(words, term, hint, DetailPieces.FillInWords);
            text.OnWritten += Keep;
            return text;
        }

        // A box for a single fact: a touch on it runs select, and emptying it runs clear. The
        // boxes share the width of the row.
        TimebaseItemField Field(string icon, string term, Action select, Action clear)
        {
            var field = TimebaseItemField.BuildBox(facts, icon, term);
            (field.onSelect, field.onClear) = (select, clear);
            field.Node.Share();
            return field;
        }
    }

    /// <summary>The place that the scene belongs to.</summary>
    private void BuildStation(Node line)
    {
        var chip = line.Row("Button.Station", 18, new Padding(36, 30, 0, 0), Alignment.MiddleCentre);
        chip.Add(new LayoutElement { MinimumHeight = 102, PreferredHeight = 102 });
        // A radius of 51 is half the height of 102, which rounds the ends into half circles.
        var face = chip.Add(new RoundedImage { Colour = Theme.Colour("QuietFillColor"), Radii = new(51) });
        chip.Picture("map-pin", 45, Theme.Colour("SecondInkColor"));
        stationText = chip.Write("Caption", colour: "SecondInkColor");
        (stationText.Weight, stationText.Wraps, stationText.Shortens) = (600, false, true);
        chip.Picture("chevron-down", 45, Theme.Colour("ThirdInkColor"));
        chip.Add(new Button { Face = face }).Click += AskForStation;
        chip.Called("Popup.AssignToStation", stationText);
    }

    private void BuildLook(Node card)
    {
        AddSwitch(card, "camera", "Editor.Scene.Pictures", static scene => scene.useVedirMode, static (scene, isOn) => scene.useVedirMode = isOn);
        // The two shadow switches go through Light, because a change of theirs has to reach the
        // light in the world as well as the record.
        AddSwitch(card, "cloud-sun", "Editor.Scene.Shadow", static scene => scene.shadowsEnabled, (scene, isOn) => Light(() => scene.shadowsEnabled = isOn));
        AddSwitch(card, "house", "Editor.Scene.Indoors", static scene => scene.indoorShadows, (scene, isOn) => Light(() => scene.indoorShadows = isOn));
        // Without the setting or the device's support the row isn't built at all, and the scene
        // keeps the value it has.
        if (Global.settings.allowHumanOcclusion && MobileDeviceInfo.IsHumanOcclusionSupported())
        {
            AddSwitch(card, "person-standing", "Editor.Scene.People",
                static scene => scene.useHumanSegmentation, static (scene, isOn) => scene.useHumanSegmentation = isOn);
        }
    }

    /// <summary>Changes the scene's shadows, at once where it stands before the author.</summary>
    private void Light(Action change)
    {
        change();
        // Must follow the change, or the light would be set from the old values. Another scene's
        // shadows aren't on view, so they need no update.
        if (IsCurrent) Global.sceneLightManager.UpdateLightFromCurrentShadowType();
    }

    private void BuildManner(Node card)
    {
        AddSwitch(card, "eye", "Editor.Scene.Stays", static scene => scene.keepVisible, static (scene, isOn) => scene.keepVisible = isOn);
        // The row is kept so that RefreshCellView can hide it.
        speaksByItself = AddSwitch(card, "play", "Editor.Scene.Speaks", static scene => scene.autoPlayAudio, static (scene, isOn) => scene.autoPlayAudio = isOn);
        var row = card.ListRow("ruler", "Editor.Scene.SeenFrom");
        showSceneDistanceSlider = row.ValueBar(Farthest * StepsPerMetre);
        // One step is the least, so the distance set here runs from 0.5 m to 20 m and can't become
        // 0.
        showSceneDistanceSlider.Minimum = 1;
        row.FindNode("Label")!.Get<TextGraphic>()!.Names(showSceneDistanceSlider);
        showSceneDistanceSlider.Node.Get<LayoutElement>()!.PreferredWidth = DetailPieces.IsPhone ? PhoneSliderWidth : SliderWidth;
        distanceText = row.Say("Label", "", "ThirdInkColor");
        (distanceText.Align, distanceText.Weight, distanceText.Wraps) = (TextAlign.End, 400, false);
        // A set width keeps the slider in its place while the text beside it changes its length.
        distanceText.Node.Add(new LayoutElement { MinimumWidth = 130, PreferredWidth = 130 });
        // Runs for each step of a drag: the record and the text follow at once, step 15 giving 7.5
        // m, but nothing is saved yet.
        showSceneDistanceSlider.Changed += steps =>
        {
            sceneRecord.showSceneDistance = steps / StepsPerMetre;
            ShowDistance();
        };
        // Saves once for a whole drag. From step 10 to 16 and back to 10 there is nothing to save,
        // as the record is back at 5 m too.
        showSceneDistanceSlider.Released += steps =>
        {
            if (steps != stepsBefore) Database.KeepEdit();
            stepsBefore = steps;
        };
    }

    private void ShowDistance() => distanceText.Text = Panels.WayThere.Steps(sceneRecord.showSceneDistance);

    /// <summary>
    /// Adds a row with a switch, ties it to one value of the scene, and answers the whole row, not
    /// only the switch, so that a caller can hide it with its label.
    /// </summary>
    private Node AddSwitch(Node card, string icon, string term, Func<SceneRecord, bool> isOn, Action<SceneRecord, bool> set)
    {
        var toggle = card.SwitchRow(icon, term);
        toggle.onEnable += () => Turn(true);
        toggle.onDisable += () => Turn(false);
        switches.Add((toggle, isOn));
        return toggle.Node.Parent!;

        void Turn(bool value)
        {
            set(sceneRecord, value);
            // Only after set, so that the new value is among what is saved.
            Database.KeepEdit();
        }
    }
}
