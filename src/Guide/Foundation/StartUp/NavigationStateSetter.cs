namespace Lumavo.UI;

/// <summary>Lets a control say what the screen belongs to from now on. Nothing here creates it.</summary>
public sealed class NavigationStateSetter : Component
{
    public AppStatus.AppUIState uiState;

    public void SetState()
    {
        if (AppStatus.isInstantiated) AppStatus.Instance!.appUIState = uiState;
    }
}
