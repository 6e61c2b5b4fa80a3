/*
 * Tests the colour settings laid over the camera's picture: editing them with a finger, undoing
 * them, fading them between scenes and keeping them as named presets. Two views of a value are
 * compared throughout: Stored reads the scene's record, Seen reads the global shader value that
 * the picture is drawn with. The editing tests start with BeginToEdit, which needs a calibrated
 * station and a Creator as persona before the toolbar opens. History and the current scene are
 * shared state of the guide, so the order of steps in a test matters.
 */
namespace Lumavo.Tests.Authoring;

/// <summary>The colours of the camera's picture, as authors make them and visitors see them.</summary>
public sealed class ColourTests : ArTest
{
    /// <summary>
    /// Names only three values; the others, such as contrast, are expected to be neutral once it is
    /// applied.
    /// </summary>
    private static readonly CameraAdjustment Dusk = new()
    {
        name = "Dusk",
        properties =
        [
            new(CameraAdjustment.Brightness, ComponentType.Slider, 30),
            new(CameraAdjustment.BlendAmount, ComponentType.Slider, 40),
            new(CameraAdjustment.Blend, ComponentType.Dropdown, 1),
        ],
    };

    public ColourTests() : base(seesCamera: true) { }

    private static CameraAdjustmentController Colours => Global.cameraAdjustmentController;

    private static UndoRedoController History => UndoRedoController.Instance!;

    private static SceneRecord Scene => Global.contentManager.currentScene!;

    /// <summary>
    /// Looks in the completed set, because a record may hold only some of the values and Find would
    /// then give null.
    /// </summary>
    private static float Stored(string property) => Scene.cameraAdjustment.Complete().Find(value => value.shaderProperty == property)!.value1;

    private static float Seen(string property) => Shader.GetGlobalFloat(property);

    /// <summary>
    /// Ends with the colour panel open and the scene's values still neutral, at 50 for brightness
    /// and contrast.
    /// </summary>
    private static void BeginToEdit()
    {
        ArriveAtStation();
        Host.Run(3);
        UserManager.CurrentPersona = new Creator();
        InFrame(() => Global.editToolbar.Show(true));
        Touch("Button.Colours");
    }

    /// <summary>Pulls the knob of a value, without lifting the finger yet.</summary>
    private static void Pull(string property, float share)
    {
        var way = Global.editToolbar.Node.Below(includeInactive: false).First(node => node.Name == property).Find<Slider>()!.Handle!.Node;
        InputFeed.Press(0, Pointer.ScreenPoint(way));
        Host.Run(0.05);
        var line = way.Parent!.Rect.Local;
        // The share runs along the knob's track, at half its height, so 0.7 of brightness gives
        // 70. The caller has to release the finger.
        InputFeed.Move(0, Pointer.ScreenPoint(way.Parent!, line.Position + line.Size * new System.Numerics.Vector2(share, 0.5f)));
        Host.Run(0.05);
    }

    [Fact]
    public void A_finger_changes_the_picture_while_it_moves_and_leaves_one_step()
    {
        BeginToEdit();
        Pull(CameraAdjustment.Brightness, 0.7f);
        // While the finger is down the picture follows, but no undo step exists yet.
        Assert.Equal((70, 0), (Seen(CameraAdjustment.Brightness), History.undoCount));
        InputFeed.Release(0);
        Host.Run(0.05);
        // Lifting the finger stores the value as one step, and the record then holds the full set
        // of seven, not just the one that was moved.
        Assert.Equal((70, 1, 7), (Stored(CameraAdjustment.Brightness), History.undoCount, Scene.cameraAdjustment.properties!.Count));
        Assert.True(Global.databaseManager.dataChanged);
        InFrame(History.OnUndoButton);
        Assert.Equal((50, 50), (Seen(CameraAdjustment.Brightness), Stored(CameraAdjustment.Brightness)));
    }

    [Fact]
    public void Kept_colours_are_one_step_and_later_ones_stand_alone()
    {
        BeginToEdit();
        InFrame(() => Colours.SaveUndoAction(new(CameraAdjustment.Contrast, ComponentType.Slider, 60)));
        InFrame(() => Colours.Apply(Dusk));
        InFrame(() => Colours.SaveUndoAction(new(CameraAdjustment.Blend, ComponentType.Dropdown, 2)));
        // The steps were contrast 60, then Dusk, then blend 2. The first undo returns to Dusk, the
        // second takes back the whole of Dusk at once and leaves contrast 60, the third is
        // neutral.
        foreach (var (brightness, contrast, blend) in new[] { (30, 50, 1), (50, 60, 0), (50, 50, 0) })
        {
            InFrame(History.OnUndoButton);
            Assert.Equal((brightness, contrast, blend), (Stored(CameraAdjustment.Brightness), Stored(CameraAdjustment.Contrast), Stored(CameraAdjustment.Blend)));
        }
        Assert.Equal(0, History.undoCount);
        // Two steps forward again are contrast and Dusk, so Dusk is now on top of the stack.
        for (int i = 0; i < 2; i++) InFrame(History.OnRedoButton);
        Assert.Equal((30, 50, 1), (Seen(CameraAdjustment.Brightness), Seen(CameraAdjustment.Contrast), Seen(CameraAdjustment.Blend)));

        // Another device's step comes by itself, whatever number it brings.
        int own = History.undoCount;
        var last = History.undoRedoStack._Undo.Peek();
        // Carried out directly and not through the undo button, so this device's own count must
        // stay as it is.
        InFrame(() => last.Follow(isUndo: true));
        Assert.Equal(own, History.undoCount);
    }

    [Fact]
    public void Each_scene_has_its_own_colours_and_the_way_out_is_neutral()
    {
        SwitchOn("101", station => station.scenes[0].cameraAdjustment = Dusk);
        FindFloor();
        // Dusk belongs to the scene, so the picture stays neutral while the board is being looked
        // for.
        Assert.Equal(50, Seen(CameraAdjustment.Brightness));
        SeePrint(new(0, 0, 3), Angles.ToRotation(-90, 0, 0));
        ComeToScene();
        Assert.True(Host.RunUntil(() => Seen(CameraAdjustment.Brightness) < 50, 20), "The colours don't come.");
        // Below 40 the blend is still on its way, which shows that the colours fade in and don't
        // jump.
        Assert.InRange(Seen(CameraAdjustment.BlendAmount), 0, 39);
        Host.Run(2);
        Assert.Equal((30, 40, 1), (Seen(CameraAdjustment.Brightness), Seen(CameraAdjustment.BlendAmount), Seen(CameraAdjustment.Blend)));

        InFrame(() => Global.contentManager.SetNextScene(true));
        ComeToScene();
        Assert.True(Host.RunUntil(() => Seen(CameraAdjustment.Brightness) > 30, 20), "The colours stay.");
        // What fades away goes on as it was.
        Assert.Equal(1, Seen(CameraAdjustment.Blend));
        Host.Run(2);
        Assert.Equal((50, 0, 0), (Seen(CameraAdjustment.Brightness), Seen(CameraAdjustment.BlendAmount), Seen(CameraAdjustment.Blend)));

        // A value set straight on the picture must not outlive the visit either.
        InFrame(() => Colours.SetProperty(new(CameraAdjustment.Bypass, ComponentType.Toggle, 1)));
        InFrame(() => Global.stationVisit.Leave());
        Assert.Equal(0, Seen(CameraAdjustment.Bypass));
    }

    private static void ComeToScene()
    {
        Assert.True(Host.RunUntil(() => Global.arSceneManager.areARscenesInitialized, 20), "The scene was not placed.");
        // Shows the scene directly in place of a visitor who walks up to it.
        InFrame(() => Global.arSceneManager.ShowCurrentScene(true));
    }

    [Theory]
    [InlineData("", "Neutral")]
    [InlineData("[]", "Neutral")]
    [InlineData("no list", "Neutral")]
    [InlineData("""[{"name":"Evening","color":{"x":1,"y":0.8,"z":0.6},"properties":[]},{"name":"Torn","color":"red","properties":[]},7,null]""", "Neutral", "Evening")]
    public void Kept_colours_that_can_t_be_read_are_put_aside(string stored, params string[] names)
    {
        // Has to be stored before the colour panel is opened and its list of names is looked at.
        Preferences.Set("CameraPresets", stored);
        BeginToEdit();
        foreach (string name in names) Assert.Contains(name, Texts());
        // Text that can't be read in full is kept whole under a second key, even when some entries
        // such as "Evening" could be used. Nothing and an empty list have at most two characters
        // and leave that key empty.
        Assert.Equal(stored.Length > 2 ? stored : "", Preferences.GetText("CameraPresets.Unreadable"));
    }

    [Fact]
    public void Colours_are_kept_under_a_name_of_their_own_until_they_are_held()
    {
        BeginToEdit();
        InFrame(() => Colours.Apply(Dusk));
        foreach (string name in new[] { " ", "Neutral", "<b>Dusk</b>, \"late\"" })
        {
            // A blank name and the name "Neutral" are refused and leave the popup open, so the
            // next name is typed into the same one. Only the third closes it.
            if (!Global.genericPopup.currentlyActive) Touch("Button.KeepColours");
            InputFeed.Type(name);
            Touch("Save");
        }
        Assert.False(Global.genericPopup.currentlyActive);
        Assert.Contains("<b>Dusk</b>, \"late\"", Texts());

        // Neutral can't be removed, so holding it brings up no question; a kept preset asks first
        // and goes after "Yes".
        Hold("Neutral");
        Assert.False(Global.genericPopup.currentlyActive);
        Hold("<b>Dusk</b>, \"late\"");
        Touch("Yes");
        Assert.DoesNotContain("<b>Dusk</b>, \"late\"", Texts());
    }

    private static List<string> Texts() => [.. Global.editToolbar.Node.FindAll<TextGraphic>().Select(label => label.Text)];

    private static void Hold(string text)
    {
        InputFeed.Press(0, Pointer.ScreenPoint(Global.editToolbar.Node.FindAll<TextGraphic>().First(label => label.Text == text).Node));
        // 1.3 s is long enough to count as holding and not as a tap.
        Host.Run(1.3);
        InputFeed.Release(0);
        Host.Run(0.5);
    }
}
