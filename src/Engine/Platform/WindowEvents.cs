/*
 * Drains SDL's queue once a frame, before the engine steps, and passes each event to InputFeed,
 * Desk, App or Drawing. Mouse positions go from window units to desk pixels and from there to
 * device pixels, using the place that Desk.Fit last set. Whether the left button acts as a finger
 * is decided when it goes down and kept in isFingerDown until it is let go.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Lumavo.Engine.Rendering;
using SDL;
using static SDL.SDL3;

namespace Lumavo.Engine.Platform;

/// <summary>Turns what the window system reports into fingers, keys and focus of the simulated device.</summary>
internal static unsafe class WindowEvents
{
    private static readonly HeldKeys Held = new();
    private static bool isFingerDown, isTyping;

    /// <summary>Some systems stop the program while its window is being resized; only a listener can draw then.</summary>
    public static void DrawWhileResizing()
    {
        if (OperatingSystem.IsWindows() || OperatingSystem.IsMacOS()) SDL_AddEventWatch(&Watch, 0);
    }

    /// <summary>
    /// SDL may call a watcher from another thread, hence the check before drawing. The event still
    /// reaches the queue, so Take sees it later as well.
    /// </summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static SDLBool Watch(nint _, SDL_Event* next)
    {
        if (next->Type == SDL_EventType.SDL_EVENT_WINDOW_EXPOSED && MainThread.IsCurrent) Drawing.Refit();
        return true;
    }

    /// <summary>Takes everything that has happened since the last call.</summary>
    public static void Pump(Window window)
    {
        FollowTyping(window);
        SDL_Event next;
        while (SDL_PollEvent(&next)) Take(window, next);
    }

    // Composing characters is the window system's work, and only wanted while text is edited.
    private static void FollowTyping(Window window)
    {
        // Reads as isTyping == (Keys.Listener is not null). When the two differ, flipping the flag
        // makes them agree, and SDL is only called on a change.
        if (isTyping == Keys.Listener is not null) return;
        isTyping = !isTyping;
        window.TakeText(isTyping);
    }

    private static void Take(Window window, in SDL_Event next)
    {
        switch (next.Type)
        {
            case SDL_EventType.SDL_EVENT_QUIT: App.Quit(); break;
            case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED: App.SetFocus(false); break;
            case SDL_EventType.SDL_EVENT_WINDOW_RESTORED: App.SetFocus(true); break;
            case SDL_EventType.SDL_EVENT_WINDOW_EXPOSED: Drawing.PresentAgain(); break;
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION: Move(window, next.motion); break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN when next.button.Button == SDLButton.SDL_BUTTON_LEFT: Press(window, next.button); break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when next.button.Button == SDLButton.SDL_BUTTON_LEFT: Release(window, next.button); break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                InputFeed.Wheel(OnDevice(window, next.wheel.mouse_x, next.wheel.mouse_y), next.wheel.y * 120);
                break;
            // The guard itself records the key in Held, also when it is Key.None and nothing is
            // fed. A letter pressed with Ctrl is thus released as the same key even if Ctrl was
            // let go first.
            case SDL_EventType.SDL_EVENT_KEY_DOWN when Held.Press(next.key) is not Key.None and var key: InputFeed.KeyDown(key); break;
            case SDL_EventType.SDL_EVENT_KEY_UP when Held.Release(next.key) is not Key.None and var key: InputFeed.KeyUp(key); break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT: InputFeed.Type(next.text.GetText() ?? ""); break;
        }
    }

    private static void Move(Window window, in SDL_MouseMotionEvent move)
    {
        Desk.Mouse = OnDesk(window, move.x, move.y);
        // SDL counts y downwards and the desk upwards, hence the minus: at density 2 a motion of
        // (3, 5) adds (6, -10). Desk sums these until its next Step.
        if ((move.state & SDL_MouseButtonFlags.SDL_BUTTON_RMASK) != 0) Desk.AddTurn(new Vector2(move.xrel, -move.yrel) * window.PixelDensity);
        Point(window, move.x, move.y);
    }

    private static void Press(Window window, in SDL_MouseButtonEvent button)
    {
        // A press that starts on the bare desk stays no finger, even when dragged onto the device.
        isFingerDown = Desk.TakesTouch(OnDevice(window, button.x, button.y));
        if (isFingerDown) Point(window, button.x, button.y);
        else Desk.Click(OnDesk(window, button.x, button.y));
    }

    private static void Release(Window window, in SDL_MouseButtonEvent button)
    {
        // Cleared before Point, so that the feed is told of the lifted finger at the place of
        // release.
        isFingerDown = false;
        Point(window, button.x, button.y);
    }

    private static void Point(Window window, float x, float y) =>
        InputFeed.Mouse(OnDevice(window, x, y), isFingerDown, (SDL_GetModState() & SDL_Keymod.SDL_KMOD_CTRL) != 0);

    /// <summary>
    /// Flips y to an origin at the bottom: with 800 pixels of height and density 2, y 100 becomes
    /// 800 - 200 = 600.
    /// </summary>
    private static Vector2 OnDesk(Window window, float x, float y) =>
        new(x * window.PixelDensity, window.PixelSize.Height - y * window.PixelDensity);

    private static Vector2 OnDevice(Window window, float x, float y) =>
        Desk.ToDevice(OnDesk(window, x, y));
}
