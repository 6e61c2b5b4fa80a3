/*
 * Puts points of interest into the current scene and checks their glow, opening, names and size,
 * then the helpers that make points from titles and dress them from a table. The constructor lets
 * Scene take the place of the current content scene, and Point brings a bundle through
 * initialising and activation in the order it needs. After that the tests steer by LookTowards and
 * Tap and let Host.Run carry the change out. Which point is open is shared state in ARPOIManager,
 * so what happens to one point can change the others. The last tests cover signs, marks and shader
 * values that depend on the viewer's place.
 */
using System.Numerics;

namespace Lumavo.Tests.Interactive;

/// <summary>Points that a look lights up and a tap opens, as they stand on the cabinet's chart.</summary>
public sealed class PointTests : InteractiveTest
{
    /// <summary>
    /// The name of the open point's node, or null while none is open.
    /// </summary>
    private static string? Opened => ARPOIManager.Instance!.selectedARPOI?.Node.Name;

    public PointTests()
    {
        // The node that already bears the scene's ID has to be gone before Scene takes that name,
        // or a search by name could find the wrong one.
        string scene = Global.contentManager.currentScene!.sceneID;
        Global.objectsOrigin.FindNode(scene)?.DestroyNow();
        Scene.Name = scene;
        Global.arSceneManager.isCurrentSceneVisible = true;
        Eye = new(0, 0.5f, -1);
        LookTowards(Vector3.Zero);
    }

    /// <summary>
    /// Puts up a point at x and z and makes it ready. Without a title the record's title is empty.
    /// </summary>
    private Node Point(string name, float x = 0, float z = 0, string title = "")
    {
        var point = Take(name);
        (point.Name, point.LocalPosition) = (name, new(x, 0, z));
        // Inactive parts are initialised too, since the content of a closed point is switched off.
        // Activation comes last, when the name and the records are in place.
        foreach (var part in point.FindAll<AbstractSceneObjectBehaviour>(includeInactive: true))
            Await(part.Initialize(new SceneObjectRecord { objectID = name, arTitle = title }));
        point.Get<ARPOISceneObjectBehaviour>()!.OnSceneActivated();
        Host.Run(0.1);
        return point;
    }

    /// <summary>
    /// Reads the glow from the keyword on the renderer's material, so it sees what is drawn and not
    /// what the manager has noted.
    /// </summary>
    private static bool Shines(Node point) => point.Find<POIGlow>()!._objectRenderer!.Material!.HasKeyword("_EMISSION");

    private static string Name(Node point) => ((RichLabel)point.Get<ARPOISceneObjectBehaviour>()!.poiTitle!).PlainText;

    /// <summary>
    /// Calls the selection directly, so neither the gaze nor a canvas in the way plays a part,
    /// unlike the inherited Tap at a place on the screen.
    /// </summary>
    private static void Tap(Node point)
    {
        point.Get<ARPOISelection>()!.OnClick();
        Host.Run(0.1);
    }

    [Fact]
    public void The_one_looked_at_shines_and_one_that_stands_alone_always_does()
    {
        // Left and right are 0.8 apart and count as neighbours; the third is 2.6 from the nearest
        // one and counts as standing alone, so it shines without being looked at.
        Node left = Point("K13_Skarvholm", -0.4f), right = Point("Modell_Klint", 0.4f), alone = Point("Nordhake", 3);
        LookTowards(left.Position);
        Host.Run(0.2);
        Assert.Equal((true, false, true), (Shines(left), Shines(right), Shines(alone)));
        LookTowards(right.Position);
        Host.Run(0.2);
        Assert.Equal((false, true, true), (Shines(left), Shines(right), Shines(alone)));
        // At 0.9 it is just 0.5 from the right one and no longer alone. GetAndSetPOIs makes the
        // manager take stock again after the move.
        alone.LocalPosition = new(0.9f, 0, 0);
        ARPOIManager.Instance!.GetAndSetPOIs();
        Host.Run(0.2);
        Assert.False(Shines(alone));
    }

    [Fact]
    public void Only_one_is_open_and_a_second_tap_closes_it()
    {
        Node text = Point("K13_Skarvholm", -0.4f), picture = Point("Modell_Klint", 0.4f);
        (bool, bool) Shown() => (text.FindNode("text-open")!.Active, picture.FindNode("picture-open")!.Active);
        Tap(text);
        Assert.Equal((true, false), Shown());
        Tap(picture);
        // Opening the second point has to close the first without a tap on it.
        Assert.Equal(((false, true), picture.Name), (Shown(), Opened));
        Tap(picture);
        Assert.Equal(((false, false), null), (Shown(), Opened));
    }

    [Fact]
    public void A_point_closes_with_its_scene_so_that_the_next_tap_opens_it()
    {
        var point = Point("K13_Skarvholm");
        Tap(point);
        // If the selection outlived the scene, the next tap would count as the second one and
        // close the point instead of opening it.
        point.Get<ARPOISceneObjectBehaviour>()!.OnSceneDeactivated();
        point.Get<ARPOISceneObjectBehaviour>()!.OnSceneActivated();
        Host.Run(0.1);
        Tap(point);
        Assert.True(point.FindNode("text-open")!.Active);
    }

    [Fact]
    public void Leaving_a_films_full_screen_closes_its_point()
    {
        var point = Point("Nordhake");
        Tap(point);
        // The film needs a moment to reach the full screen, so this waits for it, at most 5
        // seconds.
        Assert.True(Host.RunUntil(() => Global.fullscreenMediaViewController.Node.ActiveInTree, 5));
        Host.Run(2);
        Global.fullscreenMediaViewController.Hide();
        Host.Run(1);
        // Hiding the view must both clear the selection and fold up the point, with no tap on the
        // point itself.
        Assert.Equal((null, false), (Opened, point.FindNode("film-open")!.Active));
    }

    /// <summary>In the room when near, on the screen when far, and nowhere when behind.</summary>
    [Theory]
    [InlineData(-1, 0, true, false)]
    [InlineData(-3, 0, false, true)]
    [InlineData(-3, -6, false, false)]
    public void Names_stand_in_the_room_or_lie_on_the_screen(float eye, float lookedAt, bool inRoom, bool onScreen)
    {
        var point = Point("Modell_Klint");
        // The sign changes places somewhere between 1 and 3 away. In the third case the eye is at
        // -3 and looks to -6, so the point lies behind it and neither sign may show.
        Eye = new(0, 0.3f, eye);
        LookTowards(new(0, 0.3f, lookedAt));
        Host.Run(0.5);
        var (near, far) = (point.FindNode("picture-sign")!, point.FindNode("picture-sign on the screen")!);
        Assert.Equal((inRoom, onScreen), (near.Get<Canvas>()!.Enabled, far.Get<Canvas>()!.Enabled));
        if (!onScreen) return;
        var plate = far.FindNode("picture-plate")!;
        // The camera looks straight along x = 0, where the point stands, so the plate belongs in
        // the middle of the screen, give or take 3 pixels.
        Assert.Equal(Screen.Width / 2, plate.Position.X, 3f);
        // Only the sign in the room is given the new text; the one on the screen has to follow it.
        point.Get<ARPOISceneObjectBehaviour>()!.poiTitle!.Text = "Chalk";
        Host.Run(0.1);
        Assert.Equal("Chalk", far.Find<RichLabel>()!.Text);
    }

    [Fact]
    public void Only_an_authors_own_name_for_a_point_is_kept()
    {
        var point = Point("K13_Skarvholm", title: "Old name");
        var behaviour = point.Get<ARPOISceneObjectBehaviour>()!;
        Assert.Equal("Old name", Name(point));
        // With this node name the point finds the term "Button.Title", and its translation goes
        // before the title in the record.
        point.Name = "1==_Button";
        Localisation.Sources[0].SetText("Button.Title", "en", "Translated");
        Localisation.Sources[0].Rebuild();
        behaviour.OnSceneActivated();
        // Leaving the scene must not write the translated name into the record, which still holds
        // "Old name". AddTitleToPOI is what changes both.
        behaviour.OnSceneDeactivated();
        Assert.Equal(("Translated", "Old name"), (Name(point), behaviour.ObjectRecord!.arTitle));
        behaviour.AddTitleToPOI("Mine");
        Assert.Equal(("Mine", "Mine"), (Name(point), behaviour.ObjectRecord.arTitle));
    }

    [Fact]
    public void Names_and_looks_leave_nothing_to_collect()
    {
        Node near = Point("K13_Skarvholm", -0.4f), far = Point("Modell_Klint", 0.4f, 0.8f);
        Point("Modell_Vitsand", 0, 1.2f);
        LookTowards(near.Position);
        // The point looked at and the open one are different, so both states are part of the
        // measurement; the second of waiting lets their changes finish first.
        Tap(far);
        Host.Run(1);
        Assert.Equal(0, FrameGarbage.Usual());
    }

    /// <summary>While a point is open all others rest, and one that was looked away from mustn't stay tall.</summary>
    [Fact]
    public void Who_was_looked_away_from_meanwhile_shrinks_once_the_open_point_closes()
    {
        Node left = Point("K13_Skarvholm", -0.4f), right = Point("Modell_Klint", 0.4f);
        LookTowards(left.Position);
        Host.Run(1);
        Tap(right);
        LookTowards(right.Position);
        Host.Run(1);
        // The look has moved on, but the left point rests at its full height of 1 while the right
        // one is open. Closing that one lets it sink to 0.3.
        Assert.Equal(1, left.Find<ARPOIHoveringBehaviour>()!.Node.LocalScale.Y);
        Tap(right);
        Host.Run(1);
        Assert.Equal(0.3f, left.Find<ARPOIHoveringBehaviour>()!.Node.LocalScale.Y);
    }

    /// <summary>
    /// Umlauts are spelled out first, with just the first letter large: "Über" gives "Ueber".
    /// Spaces, brackets, slashes and quotation marks are gone in the end, while digits stay.
    /// </summary>
    [Theory]
    [InlineData("Über die Brücke (Teil 2)", "UeberdieBrueckeTeil2")]
    [InlineData("Ärger/Ölpreis", "AergerOelpreis")]
    [InlineData("„Anna“", "Anna")]
    public void A_title_becomes_a_name(string title, string name) => Assert.Equal(name, TextPOIManager.WithoutSpaces(TextPOIManager.WithoutUmlaute(title)));

    [Fact]
    public void Each_title_becomes_a_point_and_the_table_dresses_it()
    {
        // The helpers are created outside Scene and the points they make are looked up across all
        // scenes.
        var helpers = Await(ContentBundle.Open(Path.Combine(Edition.Shared, "../cabinet/helpers/points.bundle"))).Templates[0].Create();
        helpers.Get<TextPOIManager>()!.CreateImagePrefabs();
        helpers.Get<TextPOIManager>()!.CreateVideoPrefabs();
        Node picture = Scenes.FindNode("Modell_Vitsand")!, film = Scenes.FindNode("Nordhake")!;
        // The point is closed, so the search for its picture must include inactive nodes.
        Assert.Equal(("Vitsand", "vitsand.png"),
            (Name(picture), picture.FindAll<Image>(includeInactive: true).Find(image => image.Node.Name == "Content")!.Sprite!.Texture.Name));

        var looks = helpers.Get<WorldUIUpdater>()!;
        // The table mixes both kinds of line end, has a large X among small ones and a short row
        // without a name. None of this may stop DoIt, though a short row with a name does.
        looks.csvExport = "Name;;;;;\r\nModell_Vitsand;x;;x;x;\n;x\nNordhake;;X;;;x\n";
        looks.DoIt();
        (bool, float, float) Look(Node point) => (
            point.Find<LookAtUser>(true)!.Enabled,
            point.Find<ARPOIHoveringBehaviour>()!.Node.Find<MeshRenderer>()!.Node.LocalScale.Y,
            point.Find<POIGlow>()!.Node.LocalScale.X);
        // In order: whether the point turns to the user, the height of its hovering mesh, and the
        // width of its glow.
        Assert.Equal(((true, 0, 0.5f), (false, 0, 0.001f)), (Look(picture), Look(film)));
        Assert.True(film.Find<ContentLocalization>(true)!.onlyFullscreen);
    }

    /// <summary>
    /// In the first table A has two rows with different marks; in the second its row ends after
    /// three fields instead of six. Both must throw although no point called A was put up.
    /// </summary>
    [Theory]
    [InlineData("A;x;x;x;x;x\nA;;;;;")]
    [InlineData("A;x;x")]
    public void A_table_that_contradicts_itself_or_is_cut_off_changes_nothing(string table) =>
        Assert.Throws<InvalidDataException>(new Node("Looks").Add(new WorldUIUpdater { csvExport = table }).DoIt);

    /// <summary>
    /// Seen from behind, the sign is mirrored by a width of -1, so that its text doesn't read
    /// backwards.
    /// </summary>
    [Theory]
    [InlineData(-1, 1)]
    [InlineData(1, -1)]
    public void A_flat_sign_can_be_read_from_both_sides(float eye, float width)
    {
        var sign = PutUp("""{"type": "FlipToFaceCamera"}""");
        Eye = new(0, 0, eye);
        Host.Run(0.1);
        Assert.Equal(width, sign.LocalScale.X);
    }

    [Fact]
    public void A_mark_grows_with_its_distance_and_a_figure_turns_about_its_height_only()
    {
        var mark = PutUp("""{"type": "PersistentCameraViewSize", "_distanceThreshold": 2}""");
        var figure = PutUp("""{"type": "CharacterBillboard", "inverse": true}""");
        Eye = new(0, 0, -2);
        Host.Run(0.1);
        Assert.Equal(1, mark.LocalScale.X);
        Eye = new(3, 4, 0);
        Host.Run(0.1);
        // The eye at (3, 4, 0) is 5 away, and the mark's scale is that distance itself, not 5 / 2;
        // at the threshold of 2 it was still 1. The figure ignores the height of 4 and doesn't
        // tilt.
        Assert.Equal((5, 0), (mark.LocalScale.X, figure.WorldAngles.X));
        // The eye lies towards 90 degrees; inverse turns the figure's back to it, hence 270.
        Assert.Equal(270, figure.WorldAngles.Y, 0.1f);
    }

    [Fact]
    public void Shaders_are_told_where_a_thing_is()
    {
        var thing = PutUp("""
            {"type": "LineRenderer", "points": [[0, 0, 0], [0, 0, 1]]},
            {"type": "ContentMaterialPropertiesUpdater", "updateInterval": 0.1, "renderer": ["thing"], "sourceObject": "ship", "materialProperties": [{"propertyName": "_endNodePosition", "type": "Position"}]}
            """, """{"id": "ship", "parent": "thing", "position": [1, 2, 3]},""");
        var line = thing.Get<LineRenderer>()!;
        line.SharedMaterial = new Material(Shader.Find("Spline")!);
        // The material was set after the piece had been put up, so the updater is switched off and
        // on to start again with it in place.
        thing.Active = false;
        thing.Active = true;
        thing.FindNode("ship")!.LocalPosition = new(4, 5, 6);
        Host.Run(0.2);
        // The value must be the ship's new place and not the (1, 2, 3) it began with. With an
        // interval of 0.1, the wait of 0.2 leaves room for an update.
        Assert.Equal(new Vector4(4, 5, 6, 0), line.Material!.GetVector("_endNodePosition"));
    }
}
