using Lumavo.UI.GuideMode;

namespace Lumavo.General
{
    public sealed partial class Global
    {
        /// <summary>Only where scenes can be edited.</summary>
        public EditToolbar? editToolbar;
    }
}

namespace Lumavo.UI.GuideMode
{
    /// <summary>An author's tools over the camera view; while they are shown, the scene is being edited.</summary>
    public sealed partial class EditToolbar : Component
    {
        public static Action? onShowToolbar, onHideToolbar;

        static EditToolbar() => Host.OnReset(() => onShowToolbar = onHideToolbar = null);

        public static bool IsShown() => Global.isInstantiated && Global.Instance.editToolbar.OrNull() is { Node.ActiveInTree: true };

        public void Show(bool show)
        {
            Node.Active = show;
            (show ? onShowToolbar : onHideToolbar).Raise();
        }
    }
}
