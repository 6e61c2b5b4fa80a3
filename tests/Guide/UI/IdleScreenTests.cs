/*
 * Follows the idle screen through showing, fading and a change of persona, which alone takes it
 * away and keeps it from coming back.
 */
namespace Lumavo.Tests.UI;

public sealed class IdleScreenTests : GuideTest
{
    private static IdleScreenBehaviour Idle => Global.Instance.idleScreen;

    [Fact]
    public void It_rests_over_a_guest_s_screen_until_the_guide_wakes_it_and_never_over_anybody_else_s()
    {
        Enter("guided");
        Idle.ShowIdleScreen(true, dontFade: true, null);
        Assert.True(Idle.IsVisible());
        bool isDone = false;
        // Visibility ends at once, though the fade still runs; the callback must have come within
        // the 2.5 seconds that follow.
        Idle.ShowIdleScreen(false, dontFade: false, () => isDone = true);
        Assert.False(Idle.IsVisible());
        Host.Run(2.5);
        Assert.True(isDone);

        Idle.ShowIdleScreen(true, dontFade: true, null);
        Assert.True(Idle.IsVisible());
        UserManager.CurrentPersona = new Users.Persona.Personas.Guide();
        Assert.False(Idle.IsVisible());
        Idle.ShowIdleScreen(true, dontFade: true, null);
        Assert.False(Idle.IsVisible());
    }
}
