namespace Lumavo.General;

/// <summary>Closes a point once the visitor leaves its film's full screen.</summary>
public sealed class POIObjectMediaHandler
{
    public void HandlePOIObjectMediaType(Node poiObject)
    {
        if (poiObject.Get<AbstractSceneObjectBehaviour>() is ContentLocalization film) film.ExitFullScreen += Close;

        void Close(bool isFullscreen)
        {
            var manager = ARPOIManager.Instance;
            if (manager is { selectedARPOI: null }) return;
            manager?.selectedARPOI?.OnClick();
            film.ExitFullScreen -= Close;
        }
    }
}
