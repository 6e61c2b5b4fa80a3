/*
 * Turns an Icon into the name of its drawing by a fixed switch, independent of the list in an
 * IconRepository. None, and any value without a line here, gives an empty string, so a newly added
 * icon stays without a drawing name until it gets its own line.
 */
namespace Lumavo.UI.IconRepository;

/// <summary>The drawings behind the icons that prompts and toasts name.</summary>
public static class Icons
{
    public static string NameOf(Icon icon) => icon switch
    {
        Icon.Checkmark => "check",
        Icon.Lumavo => "tower-control",
        Icon.Moon => "moon",
        Icon.Camera => "camera",
        Icon.Question => "circle-help",
        Icon.Videocamera => "video",
        Icon.ArStation => "box",
        Icon.NoARStation => "book-open",
        Icon.Headphones => "headphones",
        Icon.NoInternet => "wifi-off",
        Icon.Warning => "triangle-alert",
        Icon.CameraViewfinder => "scan",
        Icon.NoLocation => "map-pin-off",
        Icon.GoBack => "arrow-left",
        Icon.WalkingFeet => "footprints",
        Icon.Trashcan => "trash-2",
        _ => "",
    };
}
