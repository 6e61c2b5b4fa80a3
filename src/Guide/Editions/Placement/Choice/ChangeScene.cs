/// <summary>The way back to the choice of a place.</summary>
public sealed class ChangeScene : Component
{
    public void Back()
    {
        if (AnchorManager.main is { } manager) manager.activeanchorid = "";
        Scenes.Load(FacadeScenes.Manager);
    }
}
