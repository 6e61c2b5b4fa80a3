using System.Numerics;
using Lumavo.Engine.Rendering;
using SDL;
using Silk.NET.OpenGL;
using static SDL.SDL3;

namespace Lumavo.Engine.Platform;

/// <summary>The window on the desktop and its OpenGL context; invisible when played offscreen.</summary>
internal sealed unsafe class Window : IDisposable
{
    /// <summary>Of the desktop's free area, so that the window is large without filling it.</summary>
    private const float ShareOfDesktop = 0.9f, LargestGrowth = 1.5f;

    /// <summary>Where windows stand side by side, each has its title bar within its part of the desktop.</summary>
    private const float TitleBar = 40;

    private readonly SDL_Window* window;
    private readonly SDL_GLContextState* context;
    private readonly GL gl;
    private bool verticalSync;
    private volatile bool isCalled;

    /// <summary>The size gives the shape; a window may grow or shrink with its desktop.</summary>
    public Window(Vector2 size, bool offscreen, HostOptions options)
    {
        if (offscreen) SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "offscreen"u8);
        // The click that brings the window to the front touches the device, too.
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"u8);
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO)) throw new WindowException($"No window system: {SDL_GetError()}");
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GLProfile.SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_FLAGS, (int)SDL_GLContextFlag.SDL_GL_CONTEXT_FORWARD_COMPATIBLE_FLAG);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 0);

        var (width, height) = ((int)size.X, (int)size.Y);
        if (!offscreen && options.FitsDesktop) (width, height) = FitDesktop(width, height);
        var flags = SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE
            | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY | SDL_WindowFlags.SDL_WINDOW_HIDDEN;
        window = SDL_CreateWindow(options.WindowTitle, width, height, flags);
        if (window == null) throw new WindowException($"No window: {SDL_GetError()}");
        SDL_SetWindowMinimumSize(window, 360, 360);
        if (!offscreen && options.Tile is { } tile) StandBeside(tile.Number, tile.Count);
        context = SDL_GL_CreateContext(window);
        if (context == null) throw new WindowException($"No OpenGL 3.3: {SDL_GetError()}");
        SDL_GL_SetSwapInterval(0);
        gl = GL.GetApi(name => SDL_GL_GetProcAddress(name));
        Gpu = new Gpu(gl);
        IsOffscreen = offscreen;
    }

    public Gpu Gpu { get; }
    public bool IsOffscreen { get; }
    public SDL_Window* Handle => window;

    /// <summary>How much larger than usual the desktop wants things to be; 1 where it enlarges windows by itself, or doesn't say.</summary>
    private static float DesktopScale => Math.Max(1, SDL_GetDisplayContentScale(SDL_GetPrimaryDisplay()));

    private void StandBeside(int number, int count)
    {
        SDL_Rect free;
        if (!SDL_GetDisplayUsableBounds(SDL_GetPrimaryDisplay(), &free)) return;
        int columns = (int)MathF.Ceiling(MathF.Sqrt(count)), rows = (count + columns - 1) / columns;
        int width = free.w / columns, height = free.h / rows, titleBar = (int)(TitleBar * DesktopScale);
        SDL_SetWindowSize(window, width, height - titleBar);
        SDL_SetWindowPosition(window, free.x + (number - 1) % columns * width, free.y + (number - 1) / columns * height + titleBar);
    }

    private static (int Width, int Height) FitDesktop(int width, int height)
    {
        SDL_Rect free;
        if (!SDL_GetDisplayUsableBounds(SDL_GetPrimaryDisplay(), &free)) return (width, height);
        // A desktop that stands has more room for a device that stands.
        if (free.h > free.w && Screen.Height > Screen.Width) (width, height) = (height, width);
        float growth = Math.Min(LargestGrowth * DesktopScale, ShareOfDesktop * Math.Min(free.w / (float)width, free.h / (float)height));
        return ((int)(width * growth), (int)(height * growth));
    }

    /// <summary>Size in pixels of the desktop's screen.</summary>
    public (int Width, int Height) PixelSize
    {
        get
        {
            int width, height;
            SDL_GetWindowSizeInPixels(window, &width, &height);
            return (Math.Max(width, 1), Math.Max(height, 1));
        }
    }

    /// <summary>Pixels per unit of the window system, in which mouse positions are told.</summary>
    public float PixelDensity => SDL_GetWindowPixelDensity(window) is > 0 and var density ? density : 1;

    public float DisplayRate
    {
        get
        {
            var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(window));
            return mode == null || mode->refresh_rate <= 0 ? 60 : mode->refresh_rate;
        }
    }

    public bool VerticalSync
    {
        get => verticalSync;
        set
        {
            if (verticalSync == value) return;
            verticalSync = value;
            SDL_GL_SetSwapInterval(value ? 1 : 0);
        }
    }

    /// <summary>Shows the window. Call it after the first picture is drawn, so that it never opens empty.</summary>
    public void Show()
    {
        SDL_ShowWindow(window);
        SDL_StartTextInput(window);
    }

    /// <summary>Brings the window to the front before the next frame, also a minimised one. Any thread may ask for it.</summary>
    public void CallToFront() => isCalled = true;

    internal void ComeIfCalled()
    {
        if (!isCalled) return;
        isCalled = false;
        // A maximised one would shrink.
        if ((SDL_GetWindowFlags(window) & SDL_WindowFlags.SDL_WINDOW_MINIMIZED) != 0) SDL_RestoreWindow(window);
        SDL_RaiseWindow(window);
    }

    /// <summary>Switches the window system's text input on or off.</summary>
    public void TakeText(bool on) => _ = on ? SDL_StartTextInput(window) : SDL_StopTextInput(window);

    public void Swap() => SDL_GL_SwapWindow(window);

    public void Dispose()
    {
        Gpu.Dispose();
        SDL_GL_DestroyContext(context);
        SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
    }
}

/// <summary>There is no display or no OpenGL to draw with.</summary>
public sealed class WindowException(string message) : Exception(message);
