/*
 * Tests the drag, pinch and twist components on a bare node before the camera. The constructor
 * clears the view and sets the camera at the origin with the node 8 ahead, in the middle of the
 * screen. Each test adds the components it needs, feeds pointer or wheel input, and compares the
 * node's pose with what the gesture should give.
 */
using System.Numerics;

namespace Lumavo.Tests.Authoring;

public sealed class GestureTests : ArTest
{
    private readonly Node thing;

    public GestureTests() : base(seesCamera: true)
    {
        ArriveAtStation();
        Host.Run(3);
        // Nothing of the interface may lie under the middle, or it would take the touches meant
        // for the thing.
        Assert.Null(Pointer.HitTest(Middle));
        Eye.Node.WorldPose = Pose.Identity;
        thing = Global.objectsOrigin.Child("thing");
        thing.Position = new(0, 0, 8);
    }

    private static Camera Eye => Global.arSetupManager!.arCamera;

    private static Vector2 Middle => new(Screen.Width / 2f, Screen.Height / 2f);

    private static void Drag(int finger, Vector2 from, Vector2 way)
    {
        InputFeed.Press(finger, from);
        Host.Run(0.02);
        InputFeed.Move(finger, from + way);
        Host.Run(0.02);
        InputFeed.Release(finger);
        Host.Run(0.04);
    }

    [Fact]
    public void Sideways_a_thing_on_the_floor_stays_under_the_finger()
    {
        thing.Add(new DragTranslate { moveXZ = true, manipulationCamera = Eye });
        var way = new Vector2(Screen.Width * 0.3f, 0);
        var seen = Eye.WorldToScreen(thing.Position);
        Drag(0, Middle, way);
        Assert.Equal(seen.X + way.X, Eye.WorldToScreen(thing.Position).X, 0.5f);
        // Height and depth are compared exactly: a sideways drag may change X alone.
        Assert.Equal((0f, 8f), (thing.Position.Y, thing.Position.Z));
    }

    [Fact]
    public void The_wheel_is_a_pinch_and_with_shift_a_twist()
    {
        thing.Add(new PinchScale());
        thing.Add(new TwistRotateAxis());
        InputFeed.Wheel(Middle, 120);
        Host.Run(0.02);
        float size = thing.LocalScale.X;
        Assert.True(size > 1);
        InputFeed.KeyDown(Key.Shift);
        InputFeed.Wheel(Middle, 120);
        Host.Run(0.02);
        Assert.Equal(size, thing.LocalScale.X);
        // One notch of the wheel turns by minus 5 degrees, which reads as 355.
        Assert.Equal(355, Angles.From(thing.Rotation).Y, 0.01f);
    }

    [Fact]
    public void Two_fingers_size_and_turn_a_thing_by_as_much_as_they_do()
    {
        thing.Add(new PinchScale());
        thing.Add(new TwistRotateAxis());
        // The pointer starts 100 beside the middle and ends 200 along the other axis. Twice the
        // distance gives scale 2, and the quarter turn reads as 270, that is minus 90.
        InputFeed.Mouse(Middle + new Vector2(100, 0), isDown: true, isControlHeld: true);
        Host.Run(0.02);
        InputFeed.Mouse(Middle + new Vector2(0, 200), isDown: true, isControlHeld: true);
        Host.Run(0.02);
        Assert.Equal(2, thing.LocalScale.Y, 0.01f);
        Assert.Equal(270, Angles.From(thing.Rotation).Y, 0.1f);
    }
}
