namespace Lumavo.UI.GuideMode.Timebase;

public enum TimebaseScreenType { Stations = 0, Scenes = 1, Objects = 2 }

/// <summary>A page of the editor.</summary>
public sealed record TimebaseScreen(TimebaseScreenType type, AbstractOrganizer organizer)
{
    public Node root => organizer.Node;
    public ScrollView scrollRect => organizer.scrollList.Scroll;
    public Node content => scrollRect.Content!.Node;
}

/// <summary>Every page that the editor has, in the order of its page switch.</summary>
internal static class EditorPages
{
    public static readonly (TimebaseScreenType Type, string Icon, string Term, Func<Global, AbstractOrganizer> Make)[] All =
    [
        (TimebaseScreenType.Stations, "map-pin", "Editor.Places", global => global.stationOrganizer = new()),

        (TimebaseScreenType.Scenes, "box", "Editor.Scenes", global => global.sceneOrganizer = new()),

        (TimebaseScreenType.Objects, "image", "Editor.Media", global => global.objectOrganizer = new()),
    ];
}
