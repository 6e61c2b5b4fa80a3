/// <summary>Goes on to the choice of a place at once.</summary>
public sealed class LoadScene : Component
{
    protected override void OnStarted() => Scenes.Load(FacadeScenes.Choice);
}
