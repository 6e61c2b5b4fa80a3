/*
 * Checks how the scene manager builds scenes from their records, shows and hides them, and takes
 * them away again. A test chooses a station and scene, calls Place or an Initialize method, and
 * reads the outcome from the nodes under the objects origin, whose names Placed lists. Placing and
 * fading go on over several frames, so tests step the host between calls. Several of them
 * interrupt this work or break a record on purpose, to see that nothing is left over and nobody is
 * kept waiting.
 */
using System.Numerics;

namespace Lumavo.Tests.Scene;

public class PlacingTests : SceneTest
{
    [Fact]
    public void Pictures_stand_where_their_records_say_as_high_as_they_say()
    {
        Choose("101", "001");
        var scene = Place();
        Assert.False(scene.Active);
        Scenes.ShowARScene(scene, true);

        var ship = scene.FindNode("good-intent")!;
        var record = Global.contentManager.currentScene!;
        // The record's origin plus the object's own offset gives a position relative to the
        // objects origin; only its pose makes a world position of it.
        var expected = new Vector3(record.originRelX + 2, record.originRelY + 6.4f, record.originRelZ + 26);
        Near(Origin.WorldPose.Apply(expected), ship.Position);

        var surface = ship.Find<SpriteRenderer>()!;
        // The surface is one unit high in its own axes, so the difference between its top and foot
        // is its height in the world. The origin is turned about the vertical only, which keeps
        // this vector upright.
        Near(new(0, 17, 0), surface.Node.ToWorld(new(0, 0.5f, 0)) - surface.Node.ToWorld(new(0, -0.5f, 0)));
        float width = Vector3.Distance(surface.Node.ToWorld(new(0.5f, 0, 0)), surface.Node.ToWorld(new(-0.5f, 0, 0)));
        // The width follows from the picture's proportions: one twice as wide as high would be 34
        // wide.
        Assert.Equal(17f * surface.Sprite!.Texture.Width / surface.Sprite.Texture.Height, width, 0.01f);
    }

    [Fact]
    public void A_scene_fades_in_and_tells_its_end()
    {
        Choose("101", "001");
        var scene = Place();
        Scenes.ShowARScene(scene, true);
        Host.Run(0.7);
        var material = scene.FindNode("landing")!.Find<SpriteRenderer>()!.Material!;
        Assert.InRange(material.Presence, 0.2f, 0.8f);
        Host.Run(1);
        Assert.Equal(1, material.Presence);

        Scenes.ShowARScene(scene, false);
        Host.Run(0.5);
        // Hiding a scene that is already fading must neither cut the fade short nor keep it from
        // ending, so the scene is still active here and gone 1.2 s later.
        Scenes.ShowARScene(scene, false);
        Assert.True(scene.Active);
        Host.Run(1.2);
        Assert.False(scene.Active);
    }

    /// <summary>
    /// The frame counts stop the placing at different stages: before its first frame, just after
    /// it, and half a second in.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(3)]
    [InlineData(30)]
    public void Whoever_leaves_while_a_scene_is_placed_can_enter_another_at_once(int framesBefore)
    {
        Choose("101", "001");
        int told = 0;
        Scenes.OnARScenesInitialized += () => told++;
        for (int i = 0; i < 5; i++)
        {
            Scenes.InitializeContentForCurrentScene();
            for (int frame = 0; frame < framesBefore; frame++) Host.Step(1 / 60.0);
            Scenes.DeleteAllScenes();
            Assert.Empty(Placed);
            Assert.False(Scenes.areARscenesInitializing || Scenes.areARscenesInitialized);
        }
        // A placing with 30 frames to run may have ended and told so, hence the count starts anew.
        // From here exactly one call may come, and the two seconds after Place give abandoned work
        // time to betray itself.
        told = 0;
        Choose("102", "003");
        Place();
        Host.Run(2);
        Assert.Equal(["003"], Placed);
        Assert.Equal(1, told);
    }

    [Fact]
    public void Switching_AR_on_keeps_the_placing_that_was_begun_for_it()
    {
        Choose("101", "001");
        Scenes.InitializeARContentForCurrentStation(0, 0, false);
        Global.arCalibrationManager.IsAREnabled = true;
        Scenes.InitializeARContentForCurrentStation(0, 0, false);
        Assert.True(Host.RunUntil(() => Scenes.areARscenesInitialized, 20));
        // Placed lists names with their repeats, so a second placing beside the first would show
        // as "001" twice.
        Assert.Equal(["001"], Placed);
    }

    [Fact]
    public void A_broken_object_leaves_the_others_and_is_named_once_and_a_broken_scene_says_so()
    {
        var warnings = new List<string>();
        Log.Written += line => warnings.AddRange(line.Kind == LogKind.Warning ? [line.Text] : []);
        var scene = new SceneRecord { sceneID = "half", active = true };
        scene.objects.Add(new SceneObjectRecord { objectID = "gone", imagePath = "pictures/nowhere" });
        scene.objects.Add(new SceneObjectRecord { objectID = "film", videoPath = "videos/nowhere" });
        scene.objects.Add(new SceneObjectRecord { objectID = "model", prefabPath = "models/nowhere" });
        scene.audioFiles.SetAsset(Localisation.CurrentCode, "sounds/nowhere");
        // A null path beside a good one must count as no film, not as a failure.
        scene.objects.Add(new SceneObjectRecord { objectID = "there", imagePath = "pictures/landing", videoPath = null! });
        scene.objects.Add(new SceneObjectRecord { objectID = "nothing" });
        Choose(scene);
        var node = Place();
        // Place leaves the scene hidden, so the search has to include inactive nodes.
        Assert.NotNull(node.FindNode("there")!.Find<SpriteRenderer>(includeInactive: true)!.Sprite);
        Assert.Null(node.FindNode("nothing"));
        Scenes.ShowARScene(node, true);
        Assert.Contains(Global.infoOverlay.Toasts, toast => toast.currentTerm == "Toast.SceneIncomplete");

        while (scene.objects.Count > 1) scene.objects.RemoveAt(1);
        // Only "gone" is left by now, so nothing of the scene can be shown. Placing then stays
        // unfinished until the visitor agrees to go on.
        Scenes.InitializeContentForCurrentScene();
        Host.Run(1);
        Assert.False(Scenes.areARscenesInitialized);
        Touch("Go on anyway");
        Assert.True(Scenes.areARscenesInitialized);
        // The picture and the sound were tried in both placings, yet each path may be named in
        // just one warning.
        Assert.All(["pictures", "videos", "models", "sounds"], kind => Assert.Single(warnings, text => text.Contains($"\"{kind}/nowhere\"")));
    }

    [Fact]
    public void What_was_missing_appears_in_the_running_scene_once_it_can_be_loaded()
    {
        var scene = new SceneRecord { sceneID = "late", active = true };
        scene.objects.Add(new() { objectID = "there", imagePath = "pictures/eleven" });
        scene.objects.Add(new() { objectID = "picture", imagePath = "pictures/nowhere" });
        scene.objects.Add(new() { objectID = "film", videoPath = "videos/nowhere" });
        Choose(scene);
        Scenes.ShowARScene(Place(), true);
        Host.Run(5);
        (scene.objects[1].imagePath, scene.objects[2].videoPath) = ("pictures/landing", "videos/rope-film");
        // The records were corrected in place while the scene runs, and no method is called: the
        // objects must be tried again by themselves, and have faded in fully within these 8 s.
        Host.Run(8);
        foreach (string id in new[] { "picture", "film" })
        {
            var surface = Scenes.currentARSceneGO!.FindNode(id)!.Find<Renderer>()!;
            Assert.True(surface.Visible && surface.Enabled, id);
            Assert.NotNull(surface.Material!.MainTexture);
            Assert.Equal((1, 1), (surface.Material.GetColour("_Color").A, surface.Material.GetColour("_TintColor").A));
        }
        Assert.True(Scenes.currentARSceneGO!.FindNode("film")!.FindNode("Sheet")!.Active);
    }

    [Fact]
    public void Whoever_waits_for_the_next_scene_is_told_so()
    {
        // Any object with a film is now built from SlowObject, which takes 4 s to get ready.
        Scenes.Builder.videoPrefab = Template.Of("Slow", root => root.Add(new SlowObject()));
        var scene = new SceneRecord { sceneID = "slow", active = true };
        scene.objects.Add(new() { objectID = "film", videoPath = "videos/rope-film" });
        Choose(scene);
        Global.arCalibrationManager.IsAREnabled = true;
        Global.arCalibrationManager.FakeARCalibration(setObjectsOriginToLowestGroundPlane: false);
        Scenes.InitializeContentForCurrentScene();
        var cover = Global.loadingScreen;
        // The cover must not flash up for a short wait: it is still away after 1 s, there after
        // 2.5 s, and gone after 5 s, when the object is ready.
        Host.Run(1);
        Assert.False(cover.isVisible);
        Host.Run(1.5);
        Assert.True(cover.isVisible);
        Host.Run(2.5);
        Assert.True(Scenes.areARscenesInitialized);
        Assert.False(cover.isVisible);
        Assert.Equal(1, Lumavo.Engine.Audio.MasterVolume);
    }

    [Theory]
    [InlineData("videos/arrival", true)]
    [InlineData("videos/nowhere", false)]
    public void A_stations_film_runs_until_the_visitor_leaves_and_a_missing_one_holds_nobody_up(string film, bool runs)
    {
        Choose("101", "001");
        Global.contentManager.currentStation!.introVideoLocalized.SetAsset(Localisation.CurrentCode, film);
        Scenes.InitializeContentForCurrentScene();
        var viewer = Global.fullscreenMediaViewController;
        // The viewer opens for the missing film too; only afterwards does it close by itself.
        Assert.True(Host.RunUntil(() => viewer.isVisible));
        Host.Run(3);
        Assert.Equal((runs, runs), (viewer.isVisible, viewer.IsPlaying));
        Assert.True(Scenes.areARscenesInitialized);
        Scenes.DeleteAllScenes();
        Host.Run(1);
        Assert.False(viewer.isVisible);
    }

    [Theory]
    [InlineData(false, "second")]
    [InlineData(true, "first second")]
    public void The_next_scene_comes_while_the_last_one_fades_or_stays(bool keepVisible, string left)
    {
        var station = new StationRecord { stationID = "pair", active = true };
        foreach (string id in new[] { "first", "second" })
        {
            var scene = new SceneRecord { sceneID = id, active = true, keepVisible = keepVisible };
            scene.objects.Add(new() { objectID = "picture", imagePath = "pictures/landing" });
            station.scenes.Add(scene);
        }
        var content = Global.contentManager;
        content.SetCurrentStation(station, false);
        content.SetCurrentScene(station.scenes[0]);
        var first = Place();
        Scenes.ShowARScene(first, true);
        Host.Run(2);

        // With keepVisible nobody hides the first scene, so it stays. Otherwise its fade starts
        // here, and the second must be placed before that fade ends, which is why both are found
        // just below.
        if (!keepVisible) Scenes.ShowARScene(first, false);
        content.SetCurrentScene(station.scenes[1]);
        Place();
        Assert.Equal(["first", "second"], Placed);
        Assert.True(first.Active);
        Host.Run(2);
        Assert.Equal(left.Split(' '), Placed);
    }

    private sealed class SlowObject : AbstractSceneObjectBehaviour
    {
        /// <summary>
        /// Loads nothing; it only reports success after 4 s.
        /// </summary>
        public override async Task<Results> DownloadContent(Action<float>? onProgress)
        {
            await Clock.Delay(4);
            return Results.Success;
        }
    }
}
