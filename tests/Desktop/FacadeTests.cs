using Lumavo.Engine;
using Lumavo.General;

namespace Lumavo.Desktop.Tests;

public sealed class FacadeTests
{
    [Fact]
    public void Putting_up_a_house_leaves_nothing_to_the_garbage_collector()
    {
        using var visit = Visit.Start(edition: "memoriva");
        Permissions.Set(DevicePermission.Camera, PermissionState.Granted);
        string house = new Uri(Path.Combine(Edition.Shared, "../memoriva/host/hanna-feldt/pictures/facade.png")).AbsoluteUri;
        Files.Write(Path.Combine(Files.DataFolder, "tmp_stone.json"), $$"""{"adresse": {"adresse": {"fassaden_bilder": [{"url": "{{house}}"} ] } } }""");
        Scenes.Load(FacadeScenes.Manager);
        visit.Wait(1);
        AnchorToLook.Instance!.SetAnchorNumber(AnchorToLook.ByHand);
        visit.Wait(1);
        visit.Do("look 340 45");
        visit.Do("look 20 45");
        visit.Do("look 0 25");
        visit.Wait(2);
        Assert.Equal(0, FrameGarbage.Usual());

        ButtonManager.main!.OnManualPlacementConfirmed();
        visit.Wait(3);
        Assert.Contains("Damals", visit.Texts);
        Assert.Equal(0, FrameGarbage.Usual());
    }
}
