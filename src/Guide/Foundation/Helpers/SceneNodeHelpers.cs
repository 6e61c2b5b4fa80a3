namespace Lumavo.Helpers;

/// <summary>Shows and hides groups and named elements, and searches the open scenes.</summary>
public static class SceneNodeHelpers
{
    private const float FadeSeconds = 0.25f;

    /// <summary>For routines: goes on once nothing is left to lay out.</summary>
    public static Wait WaitForLayoutComplete => Wait.While(() => Layout.Pending);

    /// <summary>Starts from 0 or 1, whatever the alpha is now. Already there: completes inside the call and answers none.</summary>
    public static Tween? FadeCanvasAlpha(CanvasGroup group, bool show, float time, Action? OnComplete = null) =>
        Fade(group.Node, group.Alpha, alpha => group.Alpha = alpha, show, time, OnComplete);

    public static Tween? FadeUIElementOpacity(UiElement element, bool show, float time, Action? OnComplete = null) =>
        Fade(element.Node, element.Opacity, opacity => element.Opacity = opacity, show, time, OnComplete);

    public static void SetCanvasGroupVisibleInteractable(CanvasGroup group, bool enable, bool fade, Action? OnComplete = null)
    {
        if (fade)
        {
            FadeCanvasAlpha(group, enable, FadeSeconds, Finish);
            return;
        }
        group.Alpha = enable ? 1 : 0;
        Finish();

        void Finish()
        {
            group.Interactable = group.BlocksInput = enable;
            OnComplete?.Invoke();
        }
    }

    public static void SetUIElementVisible(UiElement element, bool enable, bool fade, Action? OnComplete = null)
    {
        if (fade) FadeUIElementOpacity(element, enable, FadeSeconds, Finish);
        else Finish();

        void Finish()
        {
            element.Displayed = element.Visible = enable;
            element.Opacity = enable ? 1 : 0;
            OnComplete?.Invoke();
        }
    }

    public static void SetButtonInteractable(Node node, bool interactable)
    {
        if (node.Get<Button>() is { } button) button.Interactable = interactable;
    }

    public static IEnumerable<Node> GetAllRootNodes() => Scenes.Loaded.SelectMany(scene => scene.Roots);

    /// <summary>The first active node of that scene with the name, or whose name satisfies the condition.</summary>
    public static Node? FindInLoadedScene(string? name, string sceneName, Func<string, bool>? comparePredicate = null) =>
        Scenes.Loaded.Where(scene => scene.Name == sceneName).SelectMany(scene => scene.Roots)
            .SelectMany(root => root.Below(includeInactive: false))
            .FirstOrDefault(node => comparePredicate?.Invoke(node.Name) ?? node.Name == name);

    /// <summary>Inactive nodes count too.</summary>
    public static T? FindObjectOfTypeInOpenScenes<T>() where T : class =>
        GetAllRootNodes().Select(root => root.Find<T>(includeInactive: true)).FirstOrDefault(found => found is not null);

    private static Tween? Fade(Node target, float now, Action<float> set, bool show, float time, Action? onComplete)
    {
        if (show ? now >= 1 : now <= 0)
        {
            onComplete?.Invoke();
            return null;
        }
        return Tweens.Between(show ? 0 : 1, show ? 1 : 0, time, set, target).WhenDone(() => onComplete?.Invoke());
    }
}
