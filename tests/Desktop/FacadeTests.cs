/*
 * Plays visits to the memoriva edition up to and into the step where a picture is put up on a
 * house. Each test starts and disposes its own visit. The first two get in by tapping the Facade
 * entry and waiting for "Go on"; the third loads the manager scene directly, after granting the
 * camera and writing the data it is to show.
 */
using Lumavo.Engine;
using Lumavo.General;
using SkiaSharp;

namespace Lumavo.Desktop.Tests;

public sealed class FacadeTests
{
    /// <summary>Behind the splash, when the guide has just come up, and while it reads its tour.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(0.3)]
    [InlineData(0.45)]
    public void A_house_can_be_put_up_however_early_it_is_tapped(double seconds)
    {
        using var visit = Visit.Start(edition: "memoriva");
        visit.Wait(seconds);
        visit.Tap("Hanna Feldt/Words/Foot/Facade");
        visit.WaitFor("Go on");
        Assert.Null(Scenes.Find<OpeningCurtain>());
    }

    [Fact]
    public void The_screen_is_never_black_on_the_way_to_the_choice()
    {
        using var visit = Visit.Start(new Options { Edition = "memoriva", Showing = Showing.Pictures });
        visit.Tap("Hanna Feldt/Words/Foot/Facade");
        visit.WaitFor("Go on");
        Scenes.Load(FacadeScenes.Manager);
        // Steps single frames and looks at the middle pixel of each, because a longer wait would
        // pass over a black frame that stands only briefly between two scenes.
        while (!Scenes.IsLoaded(FacadeScenes.Choice))
        {
            Host.Step(1 / 60.0);
            using var window = SKBitmap.Decode(Host.Screenshot());
            Assert.NotEqual(SKColors.Black, window.GetPixel(window.Width / 2, window.Height / 2));
        }
    }

    [Fact]
    public void Putting_up_a_house_leaves_nothing_to_the_garbage_collector()
    {
        using var visit = Visit.Start(edition: "memoriva");
        Permissions.Set(DevicePermission.Camera, PermissionState.Granted);
        string house = new Uri(Path.Combine(Edition.Shared, "../memoriva/host/hanna-feldt/pictures/facade.png")).AbsoluteUri;
        // With two dollar signs only the doubled braces are filled in, so the single ones stay
        // JSON.
        Files.Write(Path.Combine(Files.DataFolder, "tmp_stone.json"), $$"""{"adresse": {"adresse": {"fassaden_bilder": [{"url": "{{house}}"} ] } } }""");
        Scenes.Load(FacadeScenes.Manager);
        visit.Wait(1);
        AnchorToLook.Instance!.SetAnchorNumber(AnchorToLook.ByHand);
        visit.Wait(1);
        visit.Do("look 340 45");
        visit.Do("look 20 45");
        visit.Do("look 0 25");
        visit.Wait(2);
        // Measured twice, here while the house is still to be placed and again after it is
        // confirmed, since different things run in each state.
        Assert.Equal(0, FrameGarbage.Usual());

        ButtonManager.main!.OnManualPlacementConfirmed();
        visit.Wait(3);
        Assert.Contains("Damals", visit.Texts);
        Assert.Equal(0, FrameGarbage.Usual());
    }
}
