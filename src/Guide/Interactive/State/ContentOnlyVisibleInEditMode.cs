/*
 * Collects renderers, canvases and active children once, then shows or hides them together. The
 * toolbar is followed only while the persona is a creator, and each change of persona decides this
 * anew.
 */
namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>Shows what lies below its node only to creators, and only while they edit the scene.</summary>
[Content("ContentOnlyVisibleInEditMode")]
public sealed class ContentOnlyVisibleInEditMode : Component
{
    private List<Renderer> renderers = [];
    private List<Canvas> canvases = [];
    private List<Node> initiallyActiveChildren = [];

    /// <summary>What is there now counts; later it may be hidden, and would be missed.</summary>
    protected override void OnCreated()
    {
        renderers = Node.FindAll<Renderer>();
        canvases = Node.FindAll<Canvas>();
        // Children that are inactive now are left out, so that showing the rest doesn't reveal
        // them.
        initiallyActiveChildren = [.. Node.Children.Where(child => child.Active)];
        UserManager.OnPersonaChanged += OnPersonaChanged;
        Follow();
    }

    protected override void OnDestroyed()
    {
        UserManager.OnPersonaChanged -= OnPersonaChanged;
        Surroundings.IgnoreEditing(Show);
    }

    private void OnPersonaChanged(Persona persona) => Follow();

    private void Follow()
    {
        // FollowEditing drops an earlier subscription first, so several changes of persona still
        // leave just one.
        if (UserManager.CurrentPersona is Creator) Surroundings.FollowEditing(Show);
        else Surroundings.IgnoreEditing(Show);
        // Neither branch tells the present state, so it is applied here.
        Show();
    }

    private void Show()
    {
        bool isVisible = UserManager.CurrentPersona is Creator && EditToolbar.IsShown();
        renderers.RemoveAll(renderer => !renderer.Exists());
        canvases.RemoveAll(canvas => !canvas.Exists());
        initiallyActiveChildren.RemoveAll(child => !child.Exists());
        foreach (var renderer in renderers) renderer.Enabled = isVisible;
        // Canvases are hidden through their alpha, on a group that is added if need be; an alpha
        // set by others is overwritten with 1 or 0.
        foreach (var canvas in canvases) canvas.Node.GetOrAdd<CanvasGroup>().Alpha = isVisible ? 1 : 0;
        foreach (var child in initiallyActiveChildren) child.Active = isVisible;
    }
}
