namespace Lumavo.AR;

/// <summary>The eye of the camera view; none while AR is off.</summary>
internal static class PlaceCamera
{
    public static Camera? Current => ArCamera.Current.OrNull()?.Node.Get<Camera>();
}
