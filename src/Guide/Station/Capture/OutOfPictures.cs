namespace Lumavo.Vedir;

/// <summary>Takes away what only guides the visitor, as long as pictures are taken.</summary>
public sealed class OutOfPictures(Node guidance) : Component
{
    private static VedirViewController Capture => Global.Instance.vedirViewController;

    protected override void OnEnabled()
    {
        Capture.OnViewWillBecomeVisible += Follow;
        Capture.OnViewWillBecomeInvisible += Follow;
        Follow();
    }

    protected override void OnDisabled()
    {
        Capture.OnViewWillBecomeVisible -= Follow;
        Capture.OnViewWillBecomeInvisible -= Follow;
    }

    private void Follow() => guidance.Active = !Capture.IsOpen;
}
