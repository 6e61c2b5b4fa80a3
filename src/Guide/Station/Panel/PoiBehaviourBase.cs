namespace Lumavo.UI.Panels.POIPanel.Core;

/// <summary>The sheet at the bottom: texts, audio and scenes of where the visitor stands.</summary>
public abstract partial class PoiBehaviourBase : Component
{
    public enum Location { NavigationBar = 0, ScrollList = 1, All = 2 }

    /// <summary>While set, the panel doesn't show itself.</summary>
    public bool dontAllowShowing;

    public bool navigationStateLocked;

    /// <summary>Builds the content of that part anew; queued while another update runs.</summary>
    public abstract void Populate(Location location, Action? onComplete = null);

    public abstract void Show(bool navBarContentOnly, bool navBarUpperPartOnly, float offset, Action? onComplete = null);

    public abstract void Hide(bool fully, Action? onComplete = null);

    public abstract void Refresh();
}
