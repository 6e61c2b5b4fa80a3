/*
 * Registers a builder for each of the guide's scenes and puts the main scene together from rooms.
 * Define opens the texts and sets the theme before it hands the builders to Scenes, and each
 * builder keeps the edition it was given. In Build the foundation comes first, for it yields the
 * global that all later rooms take.
 */
namespace Lumavo.General;

/// <summary>The guide's scenes. The main one is built room by room.</summary>
public static class MainScene
{
    /// <summary>The splash comes first and brings up the main scene by itself.</summary>
    public static void Define(Edition edition)
    {
        edition.OpenTexts();
        XRReferenceImageLibraryRef.Check();
        UI.Theme.Use(edition.Configuration.theme!);
        Scenes.Define(SceneLoadingHelpers.sceneNameSplashscreen, scene => SplashscreenController.Build(scene, edition));
        Scenes.Define(SceneLoadingHelpers.sceneNameMain, scene => Build(scene, edition));
        FacadeScenes.Define(edition);
        EditionsRoom.Define(edition);
    }

    private static void Build(Scene scene, Edition edition)
    {
        var global = FoundationRoom.Build(scene.Root("Foundation"), edition);
        global.Node.Add(new Global.Reactions());
        // These roots exist before the rooms because several rooms share them; ContentRoom already
        // needs the UI.
        var ui = scene.Root("UI");
        var map = scene.Root("Map");
        var ar = scene.Root("AR");

        ContentRoom.Build(scene.Root("Content"), ui, global);
        UiRoom.Build(ui, global);
        OnboardingRoom.Build(ui, global);
        MapRoom.Build(map, global);
        GroupTourRoom.Build(scene.Root("Group"), global);
        AuthoringRoom.Build(ar, ui, global);
        StationRoom.Build(ui, global);
        ArRoom.Build(ar, global);
        SceneRoom.Build(ar, global);
        InteractiveRoom.Build(ui, global);
        EditionsRoom.Build(ar, global);
    }
}
