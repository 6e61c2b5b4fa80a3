/*
 * Checks what a camera sees, how it converts between screen and world, and how render targets are
 * read, all by stepping the host without a GPU. Visibility is worked out in a step, so a test
 * changes the scene, steps and then reads the diary of a Watcher on the renderer's node.
 */
using System.Numerics;

namespace Lumavo.Engine.Tests.Rendering;

public sealed class CameraTests : HostTest
{
    private sealed class Watcher(List<string> diary) : Component
    {
        protected override void OnSeen() => diary.Add("seen");
        protected override void OnUnseen() => diary.Add("unseen");
    }

    [Fact]
    public void Renderers_hear_when_cameras_see_them_also_without_drawing()
    {
        var diary = new List<string>();
        var camera = new Node("Camera").Add(new Camera());
        var box = new Node("Box") { Position = new(0, 0, 5) };
        box.Add(new Watcher(diary));
        var renderer = box.Add(new MeshRenderer { Mesh = Mesh.Box(Vector3.One) });

        Host.Step(0.1);
        Assert.Equal(["seen"], diary);
        // Turned by 180 degrees, the camera has the box behind it.
        camera.Node.LocalAngles = new(0, 180, 0);
        Host.Step(0.1);
        Assert.Equal(["seen", "unseen"], diary);

        camera.Node.LocalAngles = default;
        Host.Step(0.1);
        // Hiding the renderer counts as unseen too, though the camera still faces it.
        renderer.Visible = false;
        Host.Step(0.1);
        Assert.Equal(["seen", "unseen", "seen", "unseen"], diary);
    }

    [Fact]
    public void Screen_points_and_world_points_convert_both_ways()
    {
        var camera = new Node("Camera") { Position = new(1, 2, 3), LocalAngles = new(10, 40, 0) }.Add(new Camera());
        foreach (bool flat in new[] { false, true })
        {
            camera.Orthographic = flat;
            // The point lies right of the camera's axis, below it and 4 ahead.
            var point = camera.Node.ToWorld(new(0.5f, -0.25f, 4));
            var screen = camera.WorldToScreen(point);
            Assert.Equal(4, screen.Z, 3);
            // Screen Y counts upwards, so a point below the axis is in the lower half.
            Assert.True(screen.X > Screen.Width / 2f && screen.Y < Screen.Height / 2f);
            Assert.True(Vector3.Distance(point, camera.ScreenToWorld(screen)) < 1e-3f);
        }
        camera.Orthographic = false;
        var behind = camera.WorldToScreen(camera.Node.ToWorld(new(0.5f, 0, -4)));
        // Perspective divides by the depth: 0.5 to the right at depth -4 gives a negative
        // quotient, so the point lands in the left half.
        Assert.True(behind.Z < 0 && behind.X < Screen.Width / 2f);
    }

    [Fact]
    public async Task Without_a_gpu_targets_read_back_as_transparent_in_a_later_frame()
    {
        var target = new RenderTexture(8, 4);
        Assert.Equal(0, target.Read().GetPixel(3, 2).A);

        var later = target.ReadLater(new(0, 0, 4, 2));
        // The read is finished by a later step, not by the call itself.
        Assert.False(later.IsCompleted);
        Host.Step(0.1);
        Assert.True(later.IsCompleted);
        var copy = await later;
        Assert.Equal((4, 2), (copy!.Width, copy.Height));
    }
}
