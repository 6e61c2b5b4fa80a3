namespace Lumavo.General;

/// <summary>Loads a named scene behind a cover. Nothing here creates it.</summary>
public sealed class SceneLoader : Component
{
    private const float CoverSeconds = 0.25f;

    public string sceneName = "";

    /// <summary>A full-screen cover, usually with a canvas group.</summary>
    public Node? viewBlocker;

    public List<Node> deactivateOnLoad = [];
    public bool fireOnEnable;
    public bool loadAdditive;

    protected override void OnEnabled()
    {
        if (fireOnEnable) LoadSceneAsync();
    }

    /// <summary>Does nothing while the scene is there already, or while any other is on its way.</summary>
    public void LoadSceneAsync()
    {
        if (Scenes.IsLoaded(sceneName)) return;
        if (!AppStatus.isInstantiated || !SceneLoadingHelpers.isInstantiated) return;
        var helpers = SceneLoadingHelpers.Instance!;
        if (!helpers.Reserve(sceneName)) return;

        void Load() => helpers.LoadSceneAsync(sceneName, viewBlocker, deactivateOnLoad, loadAdditive);
        if (viewBlocker is null)
        {
            Load();
            return;
        }
        viewBlocker.Active = true;
        if (viewBlocker.Get<CanvasGroup>() is not { } cover)
        {
            Load();
            return;
        }
        cover.Alpha = 0;
        cover.FadeTo(1, CoverSeconds).WhenDone(Load);
    }

    /// <summary>Replaces all open scenes at once.</summary>
    public void LoadScene()
    {
        if (Scenes.IsLoaded(sceneName)) return;
        if (viewBlocker is not null) viewBlocker.Active = false;
        Scenes.Load(sceneName);
    }
}
