/*
 * Poll empties SDL's queue and turns each event into a call on InputFeed, App or Mouse. Await only
 * waits: it passes no event to fill, so what woke it stays queued for the next Poll. Button states
 * come from the events themselves, and the only state kept here is whether text input is on.
 * Positions all pass through ToDevice before they are handed on.
 */
using System.Numerics;
using SDL;
using static SDL.SDL3;

namespace Lumavo.Engine.Platform;

/// <summary>Hands what the window system reports to the input of the next frame.</summary>
internal sealed unsafe class WindowInput(Window window, DeviceStage stage)
{
    private const float Notch = 120;

    /// <summary>
    /// Keys outside the runs that KeyOf computes. Left and right modifiers share one Key, as do the
    /// two enter keys.
    /// </summary>
    private static readonly Dictionary<SDL_Keycode, Key> Named = new()
    {
        [SDL_Keycode.SDLK_ESCAPE] = Key.Escape, [SDL_Keycode.SDLK_RETURN] = Key.Enter, [SDL_Keycode.SDLK_KP_ENTER] = Key.Enter,
        [SDL_Keycode.SDLK_TAB] = Key.Tab, [SDL_Keycode.SDLK_SPACE] = Key.Space, [SDL_Keycode.SDLK_BACKSPACE] = Key.Backspace,
        [SDL_Keycode.SDLK_DELETE] = Key.Delete, [SDL_Keycode.SDLK_HOME] = Key.Home, [SDL_Keycode.SDLK_END] = Key.End,
        [SDL_Keycode.SDLK_PAGEUP] = Key.PageUp, [SDL_Keycode.SDLK_PAGEDOWN] = Key.PageDown,
        [SDL_Keycode.SDLK_LEFT] = Key.Left, [SDL_Keycode.SDLK_RIGHT] = Key.Right, [SDL_Keycode.SDLK_UP] = Key.Up, [SDL_Keycode.SDLK_DOWN] = Key.Down,
        [SDL_Keycode.SDLK_LSHIFT] = Key.Shift, [SDL_Keycode.SDLK_RSHIFT] = Key.Shift,
        [SDL_Keycode.SDLK_LCTRL] = Key.Control, [SDL_Keycode.SDLK_RCTRL] = Key.Control,
        [SDL_Keycode.SDLK_LALT] = Key.Alt, [SDL_Keycode.SDLK_RALT] = Key.Alt,
    };

    private bool isTyping;

    /// <summary>Takes all that waits.</summary>
    public void Poll()
    {
        FollowTyping();
        SDL_Event happening;
        while (SDL_PollEvent(&happening)) Take(happening);
    }

    /// <summary>Sleeps until something happens, at most this long.</summary>
    public static void Await(int milliseconds) => SDL_WaitEventTimeout(null, milliseconds);

    private void Take(in SDL_Event happening)
    {
        switch (happening.Type)
        {
            case SDL_EventType.SDL_EVENT_QUIT: App.Quit(); break;
            case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED: App.SetFocus(false); break;
            case SDL_EventType.SDL_EVENT_WINDOW_RESTORED: App.SetFocus(true); break;
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION: Move(happening.motion); break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN:
            // Down and up share one path, since button.down tells them apart.
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP: Press(happening.button); break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                InputFeed.Wheel(ToDevice(happening.wheel.mouse_x, happening.wheel.mouse_y), happening.wheel.y * Notch);
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN when KeyOf(happening.key.key) is var key and not Key.None: InputFeed.KeyDown(key); break;
            case SDL_EventType.SDL_EVENT_KEY_UP when KeyOf(happening.key.key) is var key and not Key.None: InputFeed.KeyUp(key); break;
            // Text that comes as null is dropped here and never reaches the feed.
            case SDL_EventType.SDL_EVENT_TEXT_INPUT when happening.text.GetText() is { } text: InputFeed.Type(text); break;
        }
    }

    private void Move(in SDL_MouseMotionEvent motion)
    {
        Mouse.Place = ToDevice(motion.x, motion.y);
        // Both ends of the motion are mapped before subtracting, so the sum is in the same measure
        // as Place: x 50 with xrel 4 started at 46. It adds up because one Poll may take several
        // motions.
        if (Mouse.IsLooking) Mouse.Waiting += Mouse.Place - ToDevice(motion.x - motion.xrel, motion.y - motion.yrel);
        // Taken from the motion event, so a drag needs no memory of the press that began it.
        bool isDown = (motion.state & SDL_MouseButtonFlags.SDL_BUTTON_LMASK) != 0;
        InputFeed.Mouse(Mouse.Place, isDown, IsControlHeld);
    }

    private void Press(in SDL_MouseButtonEvent button)
    {
        Mouse.Place = ToDevice(button.x, button.y);
        // Only the left button feeds the device; the right one just switches looking, which Move
        // reads for the motions that follow.
        if (button.Button == SDLButton.SDL_BUTTON_LEFT) InputFeed.Mouse(Mouse.Place, button.down, IsControlHeld);
        if (button.Button == SDLButton.SDL_BUTTON_RIGHT) Mouse.IsLooking = button.down;
    }

    /// <summary>
    /// The modifiers as SDL holds them at the time of the call, as mouse events don't carry them.
    /// </summary>
    private static bool IsControlHeld => (SDL_GetModState() & SDL_Keymod.SDL_KMOD_CTRL) != 0;

    /// <summary>
    /// SDL tells positions in window units, so they are scaled to pixels first: at density 2, (10,
    /// 20) becomes (20, 40).
    /// </summary>
    private Vector2 ToDevice(float x, float y) => stage.ToDevice(new Vector2(x, y) * window.PixelDensity, Screen.Width, Screen.Height);

    // Composing characters (accents, Chinese) is the window system's work, and only wanted while text is edited.
    private void FollowTyping()
    {
        // Compares isTyping with whether a listener exists; only a difference flips it and calls
        // SDL.
        if (isTyping == Keys.Listener is not null) return;
        isTyping = !isTyping;
        window.TakeText(isTyping);
    }

    /// <summary>
    /// Letters, digits and F keys are found by their distance from the first of their run, so Key
    /// must keep the same order without gaps: SDLK_7 gives Key.D0 + 7. An unlisted code gives Key's
    /// default value, which has to be Key.None for the guards in Take to drop it.
    /// </summary>
    private static Key KeyOf(SDL_Keycode code) => code switch
    {
        >= SDL_Keycode.SDLK_A and <= SDL_Keycode.SDLK_Z => Key.A + (int)(code - SDL_Keycode.SDLK_A),
        >= SDL_Keycode.SDLK_0 and <= SDL_Keycode.SDLK_9 => Key.D0 + (int)(code - SDL_Keycode.SDLK_0),
        >= SDL_Keycode.SDLK_F1 and <= SDL_Keycode.SDLK_F12 => Key.F1 + (int)(code - SDL_Keycode.SDLK_F1),
        _ => Named.GetValueOrDefault(code),
    };
}
