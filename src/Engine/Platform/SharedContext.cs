using SDL;
using Silk.NET.OpenGL;
using static SDL.SDL3;

namespace Lumavo.Engine.Platform;

/// <summary>A second OpenGL context for another thread. Textures belong to both; the hidden window is only there because a context needs one.</summary>
internal sealed unsafe class SharedContext : IDisposable
{
    private readonly SDL_Window* window;
    private readonly SDL_GLContextState* context;

    private SharedContext(SDL_Window* window, SDL_GLContextState* context)
    {
        this.window = window;
        this.context = context;
        Gl = GL.GetApi(name => SDL_GL_GetProcAddress(name));
    }

    public GL Gl { get; }

    /// <summary>Shares with the current context, which stays current. None where the system can't.</summary>
    public static SharedContext? Create()
    {
        var (ownWindow, ownContext) = ((nint)SDL_GL_GetCurrentWindow(), (nint)SDL_GL_GetCurrentContext());
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_SHARE_WITH_CURRENT_CONTEXT, 1);
        var window = SDL_CreateWindow("", 1, 1, SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_HIDDEN);
        var context = window == null ? null : SDL_GL_CreateContext(window);
        if (context == null) Log.Warning($"Pictures are uploaded between frames: {SDL_GetError()}");
        SDL_GL_MakeCurrent((SDL_Window*)ownWindow, (SDL_GLContextState*)ownContext);
        if (context != null) return new(window, context);
        if (window != null) SDL_DestroyWindow(window);
        return null;
    }

    /// <summary>Makes it the calling thread's own.</summary>
    public void Take()
    {
        if (!SDL_GL_MakeCurrent(window, context)) throw new WindowException($"No OpenGL beside the frames: {SDL_GetError()}");
    }

    public void Leave() => SDL_GL_MakeCurrent(null, null);

    public void Dispose()
    {
        SDL_GL_DestroyContext(context);
        SDL_DestroyWindow(window);
    }
}
