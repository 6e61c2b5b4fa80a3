using System.Numerics;
using Lumavo.Engine.Rendering;
using Silk.NET.OpenGL;

namespace Lumavo.Engine.Platform;

/// <summary>Where the device's screen stands in the window, and the frame round it.</summary>
internal sealed class DeviceStage(Gpu gpu, ShaderPrograms programs, Passes passes)
{
    /// <summary>Rim, corner and margin as shares of the screen's middling side.</summary>
    private const float RimShare = 0.0085f, CornerShare = 0.026f, MarginShare = 0.016f;

    /// <summary>Room for a line of words below the device, as a share of the window's height.</summary>
    private const float FootShare = 0.034f;

    /// <summary>Height of a device that hangs in the hand, as a share of the window's.</summary>
    private const float SmallShare = 0.42f;

    private static readonly Vector4 RimColour = Colour.Hex("#16232E"), DeskColour = Colour.Hex("#E9E4DA"), DeskCornerColour = Colour.Hex("#DAD3C5");

    private (int Width, int Height) window = (1, 1);

    /// <summary>The device's screen in window pixels, origin bottom-left.</summary>
    public (int X, int Y, int Width, int Height) Screen { get; private set; } = (0, 0, 1, 1);

    /// <summary>Fits a screen of these proportions into the window, in whole pixels and never larger than the device's own.</summary>
    public void Fit((int Width, int Height) window, int deviceWidth, int deviceHeight)
    {
        this.window = window;
        float margin = 2 * (RimShare + MarginShare) * MathF.Sqrt(deviceWidth * deviceHeight), foot = FootShare * window.Height;
        float scale = Math.Min(1, Math.Min(window.Width / (deviceWidth + margin), (window.Height - foot) / (deviceHeight + margin)));
        if (Desk.IsDeviceSmall) scale *= SmallShare;
        int width = Math.Max(1, (int)MathF.Round(deviceWidth * scale)), height = Math.Max(1, (int)MathF.Round(deviceHeight * scale));
        int edge = (int)(margin * scale);
        Screen = Desk.IsDeviceSmall
            ? (window.Width - width - edge, edge, width, height)
            : ((window.Width - width) / 2, (int)(window.Height - height + foot) / 2, width, height);
    }

    /// <summary>From a window pixel to a device pixel.</summary>
    public Vector2 ToDevice(Vector2 point, int deviceWidth, int deviceHeight) => new(
        (point.X - Screen.X) * deviceWidth / Screen.Width,
        (point.Y - Screen.Y) * deviceHeight / Screen.Height);

    /// <summary>Brings the finished picture and the frame into the window.</summary>
    public void Present(GpuTarget picture)
    {
        gpu.NoScissor();
        DrawBackdrop();
        var gl = gpu.Gl;
        picture.BindForReading();
        gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, 0);
        var filter = (picture.Width, picture.Height) == (Screen.Width, Screen.Height) ? BlitFramebufferFilter.Nearest : BlitFramebufferFilter.Linear;
        gl.BlitFramebuffer(0, 0, picture.Width, picture.Height, Screen.X, Screen.Y, Screen.X + Screen.Width, Screen.Y + Screen.Height,
            ClearBufferMask.ColorBufferBit, filter);
        gpu.ForgetFramebuffer();
        gpu.Target = (0, 0, 0, window.Width, window.Height);
        DrawFrame();
    }

    private void DrawBackdrop()
    {
        if (Desk.Backdrop.OrNull() is not { } backdrop) return;
        gpu.Target = (0, 0, 0, window.Width, window.Height);
        passes.Copy(backdrop.OnGpu(gpu));
    }

    private void DrawFrame()
    {
        float side = MathF.Sqrt(Screen.Width * Screen.Height), corner = side * CornerShare;
        var program = programs.Get("DeviceFrame");
        program.Use();
        program.Set("Screen", new Vector4(Screen.X + Screen.Width / 2f, Screen.Y + Screen.Height / 2f, Screen.Width / 2f, Screen.Height / 2f));
        program.Set("Shape", new Vector4(corner, side * RimShare, side * 0.04f, Desk.Backdrop is null ? 0 : 1));
        program.Set("Rim", RimColour);
        program.Set("Desk", DeskColour);
        program.Set("DeskCorner", DeskCornerColour);
        program.Set("WindowSize", new Vector4(window.Width, window.Height, 0, 0));
        gpu.Apply(DrawState.Flat with { Blend = Blend.Premultiplied });

        // Only what lies round the screen, and its corners, is touched.
        int inset = (int)MathF.Ceiling(corner), top = Screen.Y + Screen.Height;
        Strip(0, 0, window.Width, Screen.Y + inset);
        Strip(0, top - inset, window.Width, window.Height - top + inset);
        Strip(0, Screen.Y + inset, Screen.X + 1, Screen.Height - 2 * inset);
        Strip(Screen.X + Screen.Width - 1, Screen.Y + inset, window.Width - Screen.X - Screen.Width + 1, Screen.Height - 2 * inset);
        gpu.NoScissor();
    }

    private void Strip(int x, int y, int width, int height)
    {
        gpu.Scissor(x, y, width, height);
        gpu.DrawFullScreen();
    }
}
