/*
 * Builds the window's image in three layers whose order matters: the optional backdrop, the
 * device's picture copied into Desk.DevicePlace, then the frame blended over the picture's edges.
 * Present runs all three and leaves the swap to its caller. Places and sizes are read from Desk at
 * each use, so Desk.Fit must have run for the present window.
 */
using System.Numerics;
using Lumavo.Engine.Rendering;
using Silk.NET.OpenGL;

namespace Lumavo.Engine.Platform;

/// <summary>Draws the device's screen into the window, and the frame round it.</summary>
internal sealed class DeviceStage(Gpu gpu, ShaderPrograms programs, Passes passes)
{
    /// <summary>The corners' radius as a share of the screen's middling side.</summary>
    private const float CornerShare = 0.026f;

    private static readonly Vector4 RimColour = Colour.Hex("#16232E"), DeskColour = Colour.Hex("#E9E4DA"), DeskCornerColour = Colour.Hex("#DAD3C5");

    private static (int X, int Y, int Width, int Height) Screen => Desk.DevicePlace;

    private static (int Width, int Height) Window => ((int)Desk.Size.X, (int)Desk.Size.Y);

    /// <summary>Brings the finished picture and the frame into the window.</summary>
    public void Present(GpuTarget picture)
    {
        // OpenGL's scissor cuts blits too, so one left from earlier drawing would clip the
        // picture.
        gpu.NoScissor();
        DrawBackdrop();
        var gl = gpu.Gl;
        picture.BindForReading();
        gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, 0);
        // At equal size pixels are copied one to one and stay sharp; a shrunk device needs its
        // neighbours mixed.
        var filter = (picture.Width, picture.Height) == (Screen.Width, Screen.Height) ? BlitFramebufferFilter.Nearest : BlitFramebufferFilter.Linear;
        gl.BlitFramebuffer(0, 0, picture.Width, picture.Height, Screen.X, Screen.Y, Screen.X + Screen.Width, Screen.Y + Screen.Height,
            ClearBufferMask.ColorBufferBit, filter);
        // The framebuffers were bound through gl directly, so gpu must drop what it remembers
        // before Target is set.
        gpu.ForgetFramebuffer();
        gpu.Target = (0, 0, 0, Window.Width, Window.Height);
        DrawFrame();
    }

    private void DrawBackdrop()
    {
        if (Desk.Backdrop.OrNull() is not { } backdrop) return;
        gpu.Target = (0, 0, 0, Window.Width, Window.Height);
        passes.Copy(backdrop.OnGpu(gpu));
    }

    private void DrawFrame()
    {
        float side = MathF.Sqrt(Screen.Width * Screen.Height), corner = side * CornerShare;
        var program = programs.Get("DeviceFrame");
        program.Use();
        program.Set("Screen", new Vector4(Screen.X + Screen.Width / 2f, Screen.Y + Screen.Height / 2f, Screen.Width / 2f, Screen.Height / 2f));
        program.Set("Shape", new Vector4(corner, side * Desk.RimShare, side * 0.04f, Desk.Backdrop is null ? 0 : 1));
        program.Set("Rim", RimColour);
        program.Set("Desk", DeskColour);
        program.Set("DeskCorner", DeskCornerColour);
        program.Set("WindowSize", new Vector4(Window.Width, Window.Height, 0, 0));
        gpu.Apply(DrawState.Flat with { Blend = Blend.Premultiplied });

        // Only what lies round the screen, and its corners, is touched.
        int inset = (int)MathF.Ceiling(corner), top = Screen.Y + Screen.Height;
        // The strips meet without overlapping, so no pixel is blended twice. A 400 by 900 screen
        // gives side 600, corner 15.6 and inset 16; at y 50 in a window 1000 high they cover rows
        // 0 to 66, 66 to 934 and 934 to 1000.
        Strip(0, 0, Window.Width, Screen.Y + inset);
        Strip(0, top - inset, Window.Width, Window.Height - top + inset);
        Strip(0, Screen.Y + inset, Screen.X + 1, Screen.Height - 2 * inset);
        Strip(Screen.X + Screen.Width - 1, Screen.Y + inset, Window.Width - Screen.X - Screen.Width + 1, Screen.Height - 2 * inset);
        gpu.NoScissor();
    }

    private void Strip(int x, int y, int width, int height)
    {
        gpu.Scissor(x, y, width, height);
        gpu.DrawFullScreen();
    }
}
