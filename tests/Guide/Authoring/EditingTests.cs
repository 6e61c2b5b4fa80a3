/*
 * Tests editing in the camera view: picking, dragging, carrying, removing and adding things, with
 * undo and redo. The constructor needs its order: the station is filled, floor and print are seen,
 * calibration and scene are awaited, and then the eye is placed and the toolbar shown as a
 * Creator. Tests then act through pointer input or the toolbar's handlers and compare three
 * places: the nodes under SceneNode, the records in scene, and the counts in History. AllAgree
 * ties nodes to records, while Stored and SameTour compare the whole tour as JSON.
 */
using System.Numerics;

namespace Lumavo.Tests.Authoring;

/// <summary>An author before a scene of two pictures, with the tools out.</summary>
public sealed class EditingTests : ArTest
{
    /// <summary>
    /// The first id holds slashes, plus and equals signs, so finding its node by name works only if
    /// these are taken literally.
    /// </summary>
    private const string Near = "a/b+c==_3==_Near", Far = "Far";

    private readonly SceneRecord scene;

    public EditingTests() : base(seesCamera: true)
    {
        SwitchOn("101", station =>
        {
            // Every scene is emptied, so the two pictures are the only objects. Neither sets a
            // sideways offset: seen from the eye, Far at 8 stands straight behind Near at 4, which
            // the taps at the middle of the screen rely on.
            foreach (var other in station.scenes) other.objects.Clear();
            foreach (var (id, distance) in new[] { (Near, 4f), (Far, 8f) })
                station.scenes[0].objects.Add(new() { objectID = id, imagePath = "pictures/eleven", sceneRelZ = distance, scale = 2 });
        });
        FindFloor();
        SeePrint(new(0, 0, 3), Angles.ToRotation(-90, 0, 0));
        // The scene is read after calibration, and its node after the scenes are initialized. Both
        // are taken with "!", so a wait that runs out is reported here by its message and not
        // later as a null.
        Assert.True(Host.RunUntil(() => Calibration.IsCalibrated(), 20), "The station is not calibrated.");
        scene = Global.contentManager.currentScene!;
        Assert.True(Host.RunUntil(() => Global.arSceneManager.areARscenesInitialized, 20), "The scene was not placed.");
        SceneNode.Active = true;
        Eye.Position = SceneNode.ToWorld(new(0, 0, -1));
        Eye.LookAt(SceneNode.ToWorld(new(0, 0, 4)));
        UserManager.CurrentPersona = new Creator();
        InFrame(() => Global.editToolbar.Show(true));
    }

    private static Node Eye => Global.arSetupManager!.arCamera.Node;

    private static Node SceneNode => Global.arSceneManager.currentARSceneGO!;

    private static ObjectManipulation Hand => Global.objectManipulation;

    private static UndoRedoController History => UndoRedoController.Instance!;

    private static Vector2 Middle => Screen.Size / 2;

    private SceneObjectRecord Record(string id) => scene.objects.First(record => record.objectID == id);

    private static void Tap()
    {
        InputFeed.Press(0, Middle);
        Host.Run(0.05);
        InputFeed.Release(0);
        Host.Run(0.5);
    }

    /// <summary>
    /// Press, move and release are each followed by a run, so that they arrive as separate events
    /// and not all in one frame. The way is in screen units from the middle.
    /// </summary>
    private static void Drag(Vector2 way)
    {
        InputFeed.Press(0, Middle);
        Host.Run(0.02);
        InputFeed.Move(0, Middle + way);
        Host.Run(0.02);
        InputFeed.Release(0);
        Host.Run(0.05);
    }

    /// <summary>What is seen, what the tour says, and what is stored.</summary>
    private void AllAgree()
    {
        // Checks both directions: each record needs a node of its name in the same place, and the
        // count at the end finds nodes tagged as objects that have no record.
        foreach (var record in scene.objects)
        {
            var node = SceneNode.FindNode(record.objectID);
            Assert.True(node != null, $"{record.objectID} is not there.");
            Assert.True(ObjectManipulationValues.Of(node).IsSamePlace(ObjectManipulationValues.Of(record)), $"{record.objectID} stands elsewhere.");
        }
        Assert.Equal(scene.objects.Count, SceneNode.Children.Count(child => child.Tag == ARSceneManager.ObjectTag));
    }

    /// <summary>
    /// Waits until pending edits are stored before asking for the JSON, so that two texts can be
    /// compared without an edit still on its way.
    /// </summary>
    private static string Stored()
    {
        Await(Global.databaseManager.EditsStored);
        return Await(Global.databaseManager.GetCurrentDatabaseAsJsonAsync());
    }

    [Fact]
    public void Escape_closes_what_lies_in_front_and_nothing_else()
    {
        var colours = Global.editToolbar.Node.Find<ColoursWindow>(includeInactive: true)!.Panel;
        var sheet = Global.poiPanel.PanelLayoutController;
        Tap();
        InFrame(Hand.OnPickupButton);
        Escape();
        Assert.False(Hand.pickedUpObject);
        AllAgree();

        // Tapped only if the drop has let go of the thing, since a second tap on a picked thing
        // would go through to the one behind it.
        if (Hand.selectedObject == null) Tap();
        InFrame(() => colours.FoldOut(true));
        Host.Run(0.5);
        Escape();
        // Each pair names what this Escape closed and what it had to leave alone: the colours
        // before the selection, the selection before the toolbar, and further down the sheet
        // before the camera view.
        Assert.Equal((false, true), (colours.isOpen, Hand.selectedObject != null));
        Escape();
        Assert.Equal((false, true), (Hand.selectedObject != null, EditToolbar.IsShown()));
        Escape();
        Assert.False(EditToolbar.IsShown());

        InFrame(sheet.Open);
        Host.Run(1);
        Assert.True(sheet.IsRaised);
        Escape();
        Assert.Equal((false, true), (sheet.IsRaised, Calibration.IsAREnabled));
        Escape();
        Assert.False(Calibration.IsAREnabled);

        static void Escape()
        {
            InputFeed.KeyDown(Key.Escape);
            Host.Run(0.1);
            InputFeed.KeyUp(Key.Escape);
            Host.Run(1);
        }
    }

    [Fact]
    public void An_empty_scene_is_picked_by_the_box_at_its_origin()
    {
        // Destroys the nodes but leaves their records in the scene, so AllAgree would fail in this
        // test.
        foreach (var id in new[] { Near, Far }) SceneNode.FindNode(id)!.DestroyNow();
        Eye.LookAt(SceneNode.Position);
        // Has to come before the tap, which then picks the scene itself and not an object.
        InFrame(Hand.OnToggleSelectButton);
        Tap();
        Assert.Equal((SceneNode, SceneObjectType.Scene), (Hand.selectedObject, Hand.selectedObjectType));
        Assert.NotNull(SceneNode.Find<Outline>());
    }

    [Fact]
    public void Taps_go_through_what_lies_behind_and_a_tap_beside_lets_go()
    {
        var picked = new List<string?>();
        // Three taps on the same spot: the first takes the nearest thing, the second the one
        // behind it, and the third starts again at the front.
        for (int i = 0; i < 3; i++)
        {
            Tap();
            picked.Add(Hand.selectedObject?.Name);
        }
        Assert.Equal([Near, Far, Near], picked);
        // Tilts the eye so far that neither picture lies at the middle of the screen, where Tap
        // presses.
        Eye.Rotation = Angles.ToRotation(-80, 0, 0);
        Tap();
        Assert.Null(Hand.selectedObject);
    }

    [Fact]
    public void What_a_finger_moved_is_one_step_and_a_mere_tap_is_none()
    {
        Tap();
        Assert.Equal(0, History.undoCount);
        float before = Record(Near).sceneRelX;
        Drag(new(300, 0));
        Assert.Equal(1, History.undoCount);
        Assert.NotEqual(before, Record(Near).sceneRelX);
        Assert.True(Global.databaseManager.dataChanged);
        AllAgree();
        InFrame(History.OnUndoButton);
        // The old X is compared without tolerance, so undo has to put back the remembered value
        // and not reckon the drag backwards. The one step moves from the undo count to the redo
        // count.
        Assert.Equal((before, 0, 1), (Record(Near).sceneRelX, History.undoCount, History.redoCount));
        AllAgree();
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_scene_whose_move_is_undone_is_back_where_it_was_on_earth(bool hasLeft)
    {
        (scene.latitude, scene.longitude) = (54.6, 10.9);
        InFrame(() => Hand.Select(SceneNode));
        // Moves the scene's node directly. It is FinishGesture that turns the shift into a step
        // and into a new latitude and longitude.
        SceneNode.LocalPosition += new Vector3(3, 0, 0);
        InFrame(Hand.FinishGesture);
        Assert.NotEqual((54.6, 10.9), (scene.latitude, scene.longitude));
        // With hasLeft the visit is over before the undo, so the step has to find its way to the
        // record without the placed scene.
        if (hasLeft) InFrame(() => Global.stationVisit.Leave());
        InFrame(History.OnUndoButton);
        Assert.Equal((54.6, 10.9), (scene.latitude, scene.longitude));
    }

    [Theory]
    [InlineData(HandTool.Move)]
    [InlineData(HandTool.Turn)]
    [InlineData(HandTool.Size)]
    public void The_wheel_sizes_and_turns_with_every_tool(HandTool tool)
    {
        Tap();
        if (Hand.Tool != tool) InFrame(() => Hand.Use(tool));
        var node = Hand.selectedObject!;
        var (size, turn) = (node.LocalScale.X, node.LocalRotation);
        InputFeed.Wheel(Middle, 120);
        Host.Run(0.05);
        Assert.True(node.LocalScale.X > size);
        // Without Shift the wheel must not touch the rotation at all, hence no tolerance.
        Assert.Equal(turn, node.LocalRotation);
        // Shift stays down until a run has passed, because the wheel is judged by the keys held
        // when it is handled.
        InputFeed.KeyDown(Key.Shift);
        InputFeed.Wheel(Middle, 120);
        Host.Run(0.05);
        InputFeed.KeyUp(Key.Shift);
        Assert.NotEqual(turn, node.LocalRotation);
    }

    [Fact]
    public void The_tools_for_a_thing_are_there_only_while_one_is_picked()
    {
        var window = Global.editToolbar.Node.FindNode("Object Tools")!;
        Tap();
        Assert.True(window.Active);
        // Putting the tools away also ends the selection: after they are back the window stays
        // hidden until the next tap.
        InFrame(() => Global.editToolbar.Show(false));
        InFrame(() => Global.editToolbar.Show(true));
        Host.Run(1);
        Assert.False(window.Active);
        Tap();
        Assert.True(window.Active);
    }

    [Fact]
    public void Neither_dragging_nor_carrying_leaves_anything_to_the_garbage_collector()
    {
        Tap();
        InputFeed.Press(0, Middle);
        int way = 0;
        // The offset runs from 0 to 99 and starts again, so the finger moves in each measured
        // frame and stays near the middle.
        Assert.Equal(0, FrameGarbage.Usual(() => InputFeed.Move(0, Middle + new Vector2(way++ % 100, 0))));
        InputFeed.Release(0);
        Host.Run(0.5);
        InFrame(Hand.OnPickupButton);
        Assert.True(Hand.pickedUpObject);
        // Measured without any input: the thing in the hand follows the eye by itself, and that
        // alone must allocate nothing.
        Assert.Equal(0, FrameGarbage.Usual());
    }

    [Fact]
    public void The_board_before_which_an_author_stands_doesnt_hide_what_they_carry()
    {
        Tap();
        InFrame(Hand.OnPickupButton);
        var print = Global.arSetupManager!.arTrackedImageManager.Images.Single().Node;
        // The eye stands 1.1 before the print. Looking straight at it, the thing is held at 0.8 to
        // 1.05 and so stays in front of the board; looking past the board or away from it, the
        // usual distance applies.
        Eye.Position = print.Position + print.Up * 1.1f;
        Assert.InRange(Distance(print.Position), 0.8f, 1.05f);
        Assert.Equal(ARSceneManager.defaultPickedUpDistance, Distance(print.Position + print.Right), 0.01f);
        Assert.Equal(ARSceneManager.defaultPickedUpDistance, Distance(Eye.Position + print.Up), 0.01f);

        static float Distance(Vector3 lookedAt)
        {
            Eye.LookAt(lookedAt);
            Host.Run(0.2);
            return Global.arSceneManager.currentlyPickedupGO!.LocalPosition.Z;
        }
    }

    [Fact]
    public void Mixed_edits_are_taken_back_to_the_first_and_done_again()
    {
        // The fixed seed gives the same series of edits in each run, so a failure can be repeated.
        var random = new Random(7);
        string atFirst = Stored();
        for (int i = 0; i < 60; i++)
        {
            var thing = SceneNode.FindNode(random.Next(2) == 0 ? Near : Far);
            // A removed thing can't be edited, so the turn is used for an undo. That takes back
            // the latest step, which need not be the removal: if the other thing was dragged
            // since, this one is still gone.
            if (thing == null)
            {
                InFrame(History.OnUndoButton);
                continue;
            }
            // Selected directly, because after earlier drags a tap at the middle may no longer
            // meet this thing.
            Hand.Select(thing);
            // Of six equally likely numbers 0 removes, 1 carries the thing a little way, and the
            // other four drag it.
            switch (random.Next(6))
            {
                case 0: InFrame(Hand.RemoveSelectedObject); break;
                case 1:
                    InFrame(Hand.OnPickupButton);
                    Eye.Position += new Vector3(0.1f, 0, 0.2f);
                    Host.Run(0.1);
                    InFrame(Hand.DropAndDeselect);
                    break;
                default: Drag(new(random.Next(-200, 200), random.Next(-100, 100))); break;
            }
            AllAgree();
        }
        string atLast = Stored();
        int steps = History.undoCount;
        // Undos in the loop eat up steps again; this makes sure that enough are left for the way
        // back to mean something.
        Assert.True(steps > 30);
        while (History.undoCount > 0) InFrame(History.OnUndoButton);
        Host.Run(1);
        AllAgree();
        SameTour(atFirst, Stored());
        while (History.redoCount > 0) InFrame(History.OnRedoButton);
        Host.Run(1);
        Assert.Equal(steps, History.undoCount);
        AllAgree();
        SameTour(atLast, Stored());
    }

    [Fact]
    public void Whoever_leaves_with_a_thing_in_the_hand_has_put_it_down()
    {
        Tap();
        InFrame(Hand.OnPickupButton);
        Eye.Position += new Vector3(1, 0, 1);
        Host.Run(0.2);
        // Noted in the scene's own coordinates while the thing is still in the hand, because after
        // Leave there is no carried node to ask.
        var place = SceneNode.ToLocal(Global.arSceneManager.currentlyPickedupGO!.Position);
        InFrame(() => Global.stationVisit.Leave());
        Assert.Equal((false, false), (Hand.pickedUpObject, EditToolbar.IsShown()));
        Assert.True(Vector3.Distance(place, ObjectManipulationValues.Of(Record(Near)).Position) < 0.01f);

        // Nothing stands there any more, but the tour still knows the way back.
        while (History.undoCount > 0) InFrame(History.OnUndoButton);
        Assert.Equal((0f, 4f), (Record(Near).sceneRelX, Record(Near).sceneRelZ));
    }

    [Fact]
    public void A_new_thing_leaves_one_step_when_put_down_and_nothing_when_given_up()
    {
        var source = new SceneObjectRecord { objectID = "new", imagePath = "pictures/eleven" };
        // Giving up comes first and must leave two records and no step, so the second round starts
        // from the same state and ends with three records and one step.
        foreach (bool isKept in new[] { false, true })
        {
            LeaveTestRunner();
            var placed = Await(Global.arSceneManager.DownloadAndPlaceObject(source));
            Assert.True(Hand.pickedUpObject);
            // The node isn't called "new": its name has 24 characters and then "_new", 28 in all.
            Assert.Equal(24 + "_new".Length, placed!.Name.Length);
            InFrame(isKept ? Hand.DropAndDeselect : History.OnUndoButton);
            Assert.Equal(isKept ? (3, 1) : (2, 0), (scene.objects.Count, History.undoCount));
            AllAgree();
        }
        InFrame(History.OnUndoButton);
        Assert.Equal(2, scene.objects.Count);
    }

    [Fact]
    public void A_thing_that_comes_after_the_tools_were_put_away_gets_into_nobodys_hand()
    {
        LeaveTestRunner();
        var coming = Global.arSceneManager.DownloadAndPlaceObject(new() { objectID = "new", imagePath = "pictures/herring" });
        // Makes sure the picture is still loading when the tools are put away; had it finished,
        // the test would show nothing. The scene's own objects use another picture.
        Assert.False(coming.IsCompleted);
        Global.editToolbar.Show(false);
        Assert.Null(Await(coming));
        Host.Run(0.1);
        Assert.Equal((false, 2), (Hand.pickedUpObject, scene.objects.Count));
        AllAgree();
    }

    [Fact]
    public void Nobody_takes_back_a_step_behind_the_editor()
    {
        Tap();
        Drag(new(300, 0));
        var undo = Pointer.ScreenPoint(Global.editToolbar.Node.FindNode("Button.Undo")!);
        // In the first round the editor is open, and neither the button nor Control with Z may
        // undo. In the second it is closed and the same keys must bring the count from 1 to 0,
        // which shows that the shortcut works at all.
        foreach (bool isBehind in (bool[])[true, false])
        {
            InFrame(() => Global.timebaseManager.Show(isBehind));
            // The editor is still on its way in, and the button can be seen through it.
            if (isBehind) InputFeed.Press(0, undo);
            Host.Run(0.1);
            if (isBehind) InputFeed.Release(0);
            Host.Run(1);
            InputFeed.KeyDown(Key.Control);
            InputFeed.KeyDown(Key.Z);
            Host.Run(0.1);
            InputFeed.KeyUp(Key.Z);
            InputFeed.KeyUp(Key.Control);
            Assert.Equal(isBehind ? 1 : 0, History.undoCount);
        }
    }

    [Fact]
    public void What_was_removed_in_the_list_can_be_had_back_in_the_camera()
    {
        Tap();
        Drag(new(300, 0));
        var (editor, page) = (Global.timebaseManager, Global.sceneOrganizer);
        InFrame(editor.GoToSceneScreen);
        Assert.True(Host.RunUntil(() => page.Shown.Any(), 20), "The scenes aren't listed.");
        Host.Run(1);
        InFrame(() => page.Open(scene));
        Host.Run(1);
        InFrame(() => Cards().First(card => card.objectRecord == Record(Near)).PopOut());
        Touch("Button.Remove");
        Assert.Equal([Far], Cards().Select(card => card.objectRecord!.objectID));
        AllAgree();

        InFrame(() => editor.Show(false));
        Host.Run(1);
        InFrame(History.OnUndoButton);
        Host.Run(1);
        // The drag and the removal made two steps. One undo brings the record back and leaves the
        // drag to undo and the removal to redo.
        Assert.Equal((2, 1, 1), (scene.objects.Count, History.undoCount, History.redoCount));
        AllAgree();
        InFrame(() => editor.Show(true));
        Host.Run(1);
        // Sorted before comparing, so the place of the returned card in the list doesn't matter.
        Assert.Equal([Near, Far], Cards().Select(card => card.objectRecord!.objectID).Order());

        // A function and not a variable, because the cards change with each removal and each
        // reopening.
        List<TimebaseContentInfo> Cards() => page.openedListItemDetailView!.Node.FindAll<TimebaseContentInfo>();
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Whoever_closes_the_program_with_a_thing_in_the_hand_puts_it_down_there(bool isNew)
    {
        LeaveTestRunner();
        // A new thing is in the hand as soon as it is placed, while an existing one has to be
        // tapped and then picked up.
        if (isNew) Await(Global.arSceneManager.DownloadAndPlaceObject(new() { objectID = "new", imagePath = "pictures/eleven" }));
        else Tap();
        if (!isNew) InFrame(Hand.OnPickupButton);
        Assert.True(Hand.pickedUpObject);
        // Edits so far are stored before the eye moves to X 5, so the place found in the file at
        // the end must come from quitting.
        Await(Global.databaseManager.EditsStored);
        Eye.Position = SceneNode.ToWorld(new(5, 0, -1));
        // Path and id are read before Quit, since afterwards only the file is looked at. The local
        // name hides the field, hence "this.scene".
        string file = DatabaseManager.persistentFilePath, scene = this.scene.sceneID;
        Host.Quit();
        var stored = DatabaseText.Read(File.ReadAllText(file)).scenes.First(record => record.sceneID == scene).objects;
        Assert.Equal(isNew ? 3 : 2, stored.Count);
        // A new thing stands last, at index 2, and Near first, at index 0. The thing hung before
        // an eye at X 5, so it must lie between 4 and 6.
        Assert.InRange(stored[isNew ? 2 : 0].sceneRelX, 4, 6);
    }

    [Fact]
    public void A_guest_sees_each_step_but_holds_nothing_and_has_nothing_to_send()
    {
        InFrame(() => Global.editToolbar.Show(false));
        UserManager.CurrentPersona = new Guest();
        var before = ObjectManipulationValues.Of(Record(Near)).Naming(Near, SceneObjectType.Object);
        var after = new ObjectManipulationValues(before) { posX = 3 };
        var (taken, put, gone) = (new ObjectPickupAction(before), new ObjectDropAction(after), new ObjectRemoveAction(new() { objectID = Far }));
        // The last number is Near's X after the step. Taking it up leaves 0, putting it down gives
        // 3, undoing that leaves 3 because the thing is only in the other's hand again, and
        // undoing the taking gives 0.
        foreach (var (step, isUndo, place) in new (UndoAction, bool, float)[] { (taken, false, 0), (put, false, 3), (put, true, 3), (taken, true, 0) })
        {
            InFrame(() => step.Follow(isUndo));
            Assert.Equal(place, Record(Near).sceneRelX);
            AllAgree();
        }
        InFrame(() => gone.Follow(isUndo: false));
        Assert.Equal([Near], scene.objects.Select(record => record.objectID));
        AllAgree();
        Assert.False(Hand.pickedUpObject || Global.databaseManager.dataChanged);
    }

    /// <summary>But for memory, which is measured.</summary>
    private static void SameTour(string expected, string actual)
    {
        // Leaves out the lines on memory and time, which differ between two texts of the same
        // tour.
        static string[] Lines(string text) => [.. text.Split('\n').Where(line => !line.Contains("memoryUsage") && !line.Contains("timestamp"))];
        var (first, second) = (Lines(expected), Lines(actual));
        Assert.Equal(first.Length, second.Length);
        // Lines that differ must hold numbers no more than 0.01 apart, which allows for rounding
        // on the way there and back. If the text differs otherwise, Number can't parse it and the
        // test fails by its exception.
        for (int i = 0; i < first.Length; i++)
            if (first[i] != second[i]) Assert.Equal(Number(first[i]), Number(second[i]), 0.01);

        // Takes what follows the last colon, without the comma: a line ending in ": 1.5," gives
        // 1.5. The invariant culture keeps the point a decimal point on any machine.
        static double Number(string line) => double.Parse(line.Split(':')[^1].Trim(' ', ',', '\r'), System.Globalization.CultureInfo.InvariantCulture);
    }
}
