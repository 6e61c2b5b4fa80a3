/*
 * Numbers the icons that prompts can show. IconRepository.GetIcon uses the number as an index into
 * its list, so the values and that list must keep the same order.
 */
namespace Lumavo.UI.IconRepository;

/// <summary>Icons of prompts, toasts and panels.</summary>
public enum Icon
{
    Checkmark = 0,
    Lumavo = 1,
    Moon = 2,
    Camera = 3,
    Question = 4,
    Videocamera = 5,
    ArStation = 6,
    NoARStation = 7,
    Headphones = 8,
    NoInternet = 9,
    Warning = 10,
    CameraViewfinder = 11,
    NoLocation = 12,
    GoBack = 13,
    WalkingFeet = 14,
    Trashcan = 15,
    None = 16,
}
