namespace Lumavo.General;

/// <summary>The guide's main scene, room by room.</summary>
public static class MainScene
{
    public static void Build(Scene scene, Edition edition)
    {
        var global = FoundationRoom.Build(scene.Root("Foundation"), edition);
        var ui = scene.Root("UI");
        var map = scene.Root("Map");
        var ar = scene.Root("AR");

        ContentRoom.Build(scene.Root("Content"), global);
        UiRoom.Build(ui, global);
        MapRoom.Build(map, global);
        StationRoom.Build(ui, global);
        ArRoom.Build(ar, global);
        SceneRoom.Build(ar, global);
    }
}
