/*
 * Checks how HeldKeys turns SDL keyboard events into keys. A key goes by its place on the
 * keyboard, or by its letter while Ctrl is held, and Press remembers the choice so that repeats
 * and Release give the same key. Strike builds the events.
 */
using Lumavo.Engine.Platform;
using SDL;

namespace Lumavo.Engine.Tests.Platform;

public sealed class HeldKeysTests
{
    /// <summary>
    /// An Arabic letter, which has no Key of its own, so that the place must decide even with Ctrl.
    /// </summary>
    private const SDL_Keycode Ghain = (SDL_Keycode)0x63a;

    private readonly HeldKeys keys = new();

    [Theory]
    [InlineData(SDL_Scancode.SDL_SCANCODE_Y, SDL_Keycode.SDLK_Z, false, Key.Y)] // German
    [InlineData(SDL_Scancode.SDL_SCANCODE_Y, SDL_Keycode.SDLK_Z, true, Key.Z)]
    [InlineData(SDL_Scancode.SDL_SCANCODE_Q, SDL_Keycode.SDLK_A, true, Key.A)] // French
    [InlineData(SDL_Scancode.SDL_SCANCODE_Y, Ghain, true, Key.Y)] // Arabic
    [InlineData(SDL_Scancode.SDL_SCANCODE_LEFT, SDL_Keycode.SDLK_LEFT, true, Key.Left)]
    public void A_key_goes_by_its_place_and_with_Ctrl_by_its_letter(SDL_Scancode place, SDL_Keycode letter, bool hasControl, Key expected) =>
        Assert.Equal(expected, keys.Press(Strike(place, letter, hasControl)));

    [Fact]
    public void Until_it_is_let_go_a_key_stays_the_one_it_was()
    {
        var (place, letter) = (SDL_Scancode.SDL_SCANCODE_Y, SDL_Keycode.SDLK_Z);
        keys.Press(Strike(place, letter, hasControl: true));
        // Ctrl is up by now, but the key went down as Z. The tuple is evaluated from left to
        // right, so the repeat comes before the release.
        Assert.Equal((Key.Z, Key.Z), (keys.Press(Strike(place, letter, repeats: true)), keys.Release(Strike(place, letter))));
        Assert.Equal(Key.Y, keys.Press(Strike(place, letter)));
        // The other way round: Ctrl comes after the key went down as Y, and changes nothing.
        Assert.Equal((Key.Y, Key.Y), (keys.Press(Strike(place, letter, hasControl: true, repeats: true)), keys.Release(Strike(place, letter, hasControl: true))));
    }

    private static SDL_KeyboardEvent Strike(SDL_Scancode place, SDL_Keycode letter, bool hasControl = false, bool repeats = false) =>
        new() { scancode = place, key = letter, mod = hasControl ? SDL_Keymod.SDL_KMOD_LCTRL : SDL_Keymod.SDL_KMOD_NONE, repeat = repeats };
}
