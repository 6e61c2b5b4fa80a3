using static SDL.SDL3;

namespace Lumavo.Engine;

/// <summary>The desktop's clipboard; one of its own for each program without a window.</summary>
public static class Clipboard
{
    private static string own = "";

    static Clipboard() => Host.OnReset(() => own = "");

    public static string Text
    {
        get => Host.IsStepped ? own : SDL_GetClipboardText() ?? "";
        set
        {
            if (Host.IsStepped) own = value;
            else if (!SDL_SetClipboardText(value)) Log.Warning($"The text was not copied: {SDL_GetError()}");
        }
    }
}
