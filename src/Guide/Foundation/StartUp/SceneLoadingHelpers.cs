/*
 * Brings in a scene behind a cover for SceneLoader. The caller claims the load with Reserve, may
 * fade in its cover, then calls LoadSceneAsync, which stores the cover and the nodes to switch off
 * and starts the Load routine. Load makes the new scene active and releases the claim last,
 * because the fields describe a single load.
 */
using System.Collections;

namespace Lumavo.General;

/// <summary>Carries out one scene load at a time and tidies up after it; survives the scenes it replaces.</summary>
public sealed class SceneLoadingHelpers : Singleton<SceneLoadingHelpers>
{
    public static readonly string sceneNameMain = "Lumavo_Main";
    public static readonly string sceneNameHome = "Lumavo_Home";
    public static readonly string sceneNameTests = "TestsScene";
    public static readonly string sceneNameSplashscreen = "Splashscreen";

    private const double PollSeconds = 0.1;
    private const float ReadyToActivate = 0.9f;
    private const float UncoverSeconds = 0.25f;

    private Node? viewBlocker;
    private List<Node> deactivateOnLoad = [];
    /// <summary>
    /// Set from Reserve to the end of Load, so the claim also holds while the caller fades in its
    /// cover and isLoading is still false.
    /// </summary>
    private string? sceneToBeLoaded;
    private bool isLoading;

    /// <summary>Claims the next load; false while another one is under way.</summary>
    public bool Reserve(string sceneName)
    {
        if (sceneToBeLoaded is not null) return false;
        sceneToBeLoaded = sceneName;
        return true;
    }

    public void LoadSceneAsync(string sceneName, Node? viewBlocker, List<Node>? deactivateOnLoad, bool additive)
    {
        if (isLoading || Scenes.IsLoaded(sceneName)) return;
        isLoading = true;
        sceneToBeLoaded = sceneName;
        this.viewBlocker = viewBlocker;
        this.deactivateOnLoad = deactivateOnLoad ?? [];
        StartRoutine(Load(sceneName, additive));
    }

    private IEnumerator Load(string sceneName, bool additive)
    {
        if (viewBlocker.Exists()) viewBlocker.Active = true;
        // Additive even for a replacement, since UnloadOthers removes the old scenes itself once
        // this one is released.
        var load = Scenes.LoadInBackground(sceneName, additive: true, hold: true);
        while (load.Progress < ReadyToActivate) yield return Wait.Seconds(PollSeconds);

        load.Hold = false;
        if (!additive) UnloadOthers(sceneName);
        while (!load.IsDone || !Scenes.IsLoaded(sceneName)) yield return Wait.Seconds(PollSeconds);

        Scenes.Active = Scenes.Loaded.First(scene => scene.Name == sceneName);
        if (additive) Uncover();
        sceneToBeLoaded = null;
        isLoading = false;
    }

    private static void UnloadOthers(string sceneName)
    {
        // Unloading may change Scenes.Loaded, so the loop goes over a snapshot.
        foreach (var scene in Scenes.Loaded.Where(scene => scene.Name != sceneName).ToArray()) Scenes.Unload(scene);
    }

    private void Uncover()
    {
        if (viewBlocker.Exists())
        {
            // Kept in a local because the fade outlasts the claim: the next load may have put
            // another cover in the field by then.
            var cover = viewBlocker;
            if (cover.Get<CanvasGroup>() is { } group) group.FadeTo(0, UncoverSeconds).WhenDone(() => cover.Active = false);
            else cover.Active = false;
        }
        foreach (var node in deactivateOnLoad) node.Active = false;
    }
}
