/*
 * Puts up single effects from JSON, drives them through their operations and compares poses,
 * colours and parents after some time has passed. Several tests also take an effect back, by a
 * reset, the edit toolbar or the end of the scene, and check that nothing of it stays behind.
 * Effects that wait for a scene to start are told so by hand, since PutUp only creates the piece.
 */
using System.Numerics;

namespace Lumavo.Tests.Interactive;

public sealed class EffectTests : InteractiveTest
{
    private static void Near(Vector3 expected, Node node) => Assert.True(Vector3.Distance(expected, node.Position) < 0.01f, $"{node.Position} is not {expected}");

    [Fact]
    public void A_thing_flies_to_another_one_with_an_offset_that_turns_along()
    {
        var thing = PutUp(
            """{"type": "ContentMoveBehaviour", "target": "goal", "targetPositionOffset": [0, 0, 1],"""
                + """ "onStartMoving": "log.Write('go')", "onTargetReached": "log.Write('there')"}""",
            """{"id": "goal", "parent": "thing", "position": [5, 0, 0], "rotation": [0, 90, 0]},""");
        var (move, goal) = (thing.Get<ContentMoveBehaviour>()!, thing.FindNode("goal")!);
        // As a child the goal would move along with the thing that flies towards it, so it is hung
        // beside it first.
        goal.SetParent(Scene, keepWorldPose: true);
        move.ResetPrefab();
        Near(Vector3.Zero, thing);

        thing.LocalScale = new(3);
        move.OnSceneActivated();
        move.StartMoving();
        Host.Run(1.1);
        // The goal stands at 5 and is turned by 90 degrees, so the offset of one along Z comes to
        // lie along X, and the thing stops at 4.
        Near(new(4, 0, 0), thing);
        // The thing was scaled to 3 on purpose: on arrival it has the goal's size and heading. The
        // two differences together must stay below 0.1.
        Assert.Equal((1f, 90f), (thing.LocalScale.X, Angles.From(thing.Rotation).Y), (a, b) => MathF.Abs(a.Item1 - b.Item1) + MathF.Abs(a.Item2 - b.Item2) < 0.1f);
        Assert.Equal("go there ", Heard);

        // Opening the toolbar puts the thing back to where it started.
        Global.editToolbar.Show(true);
        Near(Vector3.Zero, thing);
        Global.editToolbar.Show(false);
    }

    [Fact]
    public void A_colour_fade_can_be_taken_back_whole()
    {
        var thing = PutUp("""
            {"type": "MeshRenderer", "mesh": "box"},
            {"type": "ContentMaterialColorFader", "propertyName": "_Color", "objectRenderer": ["thing"], "startColor": "#FF0000", "targetColor": "#0000FF", "duration": 1, "disableNodeAfterFading": true, "rootNode": "log"}
            """);
        thing.Get<MeshRenderer>()!.SharedMaterial = new Material("Unlit");
        var fader = thing.Get<ContentMaterialColorFader>()!;
        fader.StopPrefab();
        fader.PreparePrefab();
        fader.StartFading();
        Host.Run(0.5);
        fader.ResetPrefab();
        // Runs past the full duration of the fade. If the reset had left it going, the colour
        // would turn blue and the log node would be switched off at the end.
        Host.Run(1);
        Assert.Equal((new Colour(1, 0, 0), true), (thing.Get<MeshRenderer>()!.Material!.MainColour, thing.FindNode("log")!.Active));
    }

    [Fact]
    public void What_sticks_to_the_camera_leaves_with_its_scene()
    {
        var thing = PutUp("",
            """{"id": "lens", "parent": "thing", "position": [1, 0, 0], "components": [{"type": "ContentSnapToCamera", "offsetToCamera": [0, 0, 1]}]},""");
        var lens = thing.FindNode("lens")!;
        // The node now hangs below the camera and no longer in its scene, so switching off or
        // destroying the thing doesn't reach it through the tree. It must go home with its old
        // local position in the first case, and vanish in the second.
        lens.Get<ContentSnapToCamera>()!.SnapToCamera();
        Assert.Same(Global.arSetupManager!.arCamera.Node, lens.Parent);
        thing.Active = false;
        Host.Run(0.1);
        Assert.Equal((thing, new Vector3(1, 0, 0)), (lens.Parent, lens.LocalPosition));

        thing.Active = true;
        lens.Get<ContentSnapToCamera>()!.SnapToCamera();
        thing.DestroyNow();
        Host.Run(0.1);
        Assert.False(lens.Exists());
    }

    [Theory]
    [InlineData("ContentTriggeredByTimer\", \"startOnEnable\": true, \"timeInSecounds\": 1e30, \"updateRate\": -1")]
    [InlineData("ContentTriggeredByDistance\", \"distance\": 1e30, \"distanceCheckInterval\": -5")]
    [InlineData("ContentMoveBehaviour\", \"moveDuration\": -1, \"playOnAwake\": true, \"loopMovement\": true")]
    [InlineData("ContentRotateBehaviour\", \"rotationAxis\": [1e30, 0, 0], \"rotationSpeed\": 1e30, \"playOnAwake\": true")]
    [InlineData("ParticleRenderer\", \"rate\": 1e30, \"lifetime\": 1e30")]
    [InlineData("ContentGetRandomNumber\", \"randomRange\": [5, -5]")]
    public void Settings_beyond_all_reason_do_no_harm(string component)
    {
        // Each row begins inside the quotes of the type and closes them itself, so that it can add
        // its settings behind the name.
        var thing = PutUp($$"""{"type": "{{component}}}""");
        thing.Get<ContentMoveBehaviour>()?.OnSceneActivated();
        thing.Get<ContentGetRandomNumber>()?.GetRandomInt();
        Host.Run(0.5);
        // One sum is enough for both values: if either is infinite or not a number, the sum isn't
        // finite.
        Assert.True(float.IsFinite(thing.Position.X + thing.Rotation.X));
    }

    /// <summary>The arrow points to the scene's front, which follows the visitor the short way round.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(100)]
    [InlineData(-100)]
    [InlineData(179)]
    public void A_scene_turns_its_front_to_the_visitor_until_it_is_put_down(float heading)
    {
        Global.contentManager.currentStation!.calibrationMode = CalibrationMode.FreePlacement;
        Calibration.ResetARCalibration(focusLost: false, deleteScenes: false, hideScene: false);
        Scene.Name = Global.contentManager.currentScene!.sceneID;
        Global.arSceneManager.currentARSceneGO = Scene;
        Global.arSetupManager!.arCamera.Node.Rotation = Angles.ToRotation(0, heading, 0);
        var arrow = PutUp("""{"type": "RotateSceneToUser"}""");
        arrow.LocalRotation = Angles.ToRotation(0, 30, 0);
        Host.Run(0.1);
        // The front lies 90 degrees from the arrow's own heading: for 100 the arrow must look to
        // 10. Difference takes care of the full turn, as for -100, where -190 and 170 are the same
        // direction.
        Assert.Equal(0, Angles.Difference(heading, Angles.From(arrow.Rotation).Y + 90), 0.2f);

        Calibration.FakeARCalibration(setObjectsOriginToLowestGroundPlane: false);
        var stands = Scene.Rotation;
        // Calibration has put the scene down, so another 60 degrees of the camera must not turn
        // it.
        Global.arSetupManager.arCamera.Node.Rotation = Angles.ToRotation(0, heading + 60, 0);
        Host.Run(0.5);
        Assert.Equal(stands, Scene.Rotation);
    }

    [Fact]
    public void A_scene_has_one_arrow_which_only_authors_see()
    {
        UserManager.CurrentPersona = new Creator();
        Scene.Name = Global.contentManager.currentScene!.sceneID;
        Global.arSceneManager.currentARSceneGO = Scene;
        var first = PutUp("""{"type": "MeshRenderer", "mesh": "box"}, {"type": "RotateSceneToUser"}""");
        Host.Run(0.1);
        Assert.False(first.Get<MeshRenderer>()!.Visible);
        Global.editToolbar.Show(true);
        Assert.True(first.Get<MeshRenderer>()!.Visible);
        var second = PutUp("""{"type": "RotateSceneToUser"}""");
        // A piece only put up doesn't know that an author added it. This call makes the newcomer
        // give way to the arrow that is already there.
        second.Get<RotateSceneToUser>()!.OnAddedToScene();
        Host.Run(0.1);
        Assert.Equal((true, false), (first.Exists(), second.Exists()));
        Global.editToolbar.Show(false);
    }
}
