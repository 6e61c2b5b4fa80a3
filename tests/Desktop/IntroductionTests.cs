/*
 * Walks through the demo edition's introduction to its last page, turns the device there once or
 * twice, and checks that the heading is still shown and that its button can still be tapped and
 * leads to "Allow".
 */
namespace Lumavo.Desktop.Tests;

public sealed class IntroductionTests
{
    /// <summary>There the sheet of places rises, and the words stand above or beside it.</summary>
    [Theory]
    [InlineData("small-phone", 1), InlineData("small-phone", 2), InlineData("phone", 2)]
    public void Who_turns_the_device_on_the_last_page_still_sees_what_leads_on(string device, int turns)
    {
        using var visit = Visit.Start(edition: "demo", device);
        visit.WaitFor("Onboarding.Welcome.Button");
        visit.Wait(1);
        visit.Tap("Onboarding.Welcome.Button");
        visit.Wait(1);
        visit.Tap("Button.Continue");
        visit.WaitFor("Onboarding.Voice.Title");
        visit.Wait(2);
        // Each turn gets two seconds to settle, so two turns are two separate changes of layout
        // rather than one.
        for (int turn = 0; turn < turns; turn++)
        {
            visit.Do("key R");
            visit.Wait(2);
        }
        Assert.Contains("See where you are", visit.Texts);
        visit.Tap("Onboarding.Location.Button");
        visit.WaitFor("Allow");
    }
}
