using Lumavo.Engine;
using Lumavo.General;
using Lumavo.UI;

namespace Lumavo.Gallery;

/// <summary>What the guide's own pieces find around them: an edition's texts and colours, and the place where views meet.</summary>
public static class GuideRoom
{
    /// <summary>Furnished at the first call.</summary>
    public static Global Open()
    {
        if (Global.isInstantiated) return Global.Instance;
        var edition = Edition.Load("demo");
        edition.Configuration.showOnboardingAtStart = false;
        edition.OpenTexts();
        Theme.Use(edition.Configuration.theme!);
        var global = FoundationRoom.Build(Scenes.Active.Root("Foundation"), edition);
        // Its parts look for each other when they are created, so none may be before all are there.
        var views = Scenes.Active.Root("UI");
        views.Active = false;
        UiRoom.Build(views, global);
        // The other rooms are there for those who ask, but asleep.
        var others = Scenes.Active.Root("Others");
        others.Active = false;
        OnboardingRoom.Build(others, global);
        ContentRoom.Build(others, others, global);
        MapRoom.Build(others, global);
        GroupTourRoom.Build(others, global);
        AuthoringRoom.Build(others, others, global);
        StationRoom.Build(others, global);
        ArRoom.Build(others, global);
        SceneRoom.Build(others, global);
        views.Active = true;
        return global;
    }

    /// <summary>A row of buttons in the guide's dress, or a column where there is no room.</summary>
    public static void Choices(this Node card, params (string Name, Action Click)[] choices)
    {
        foreach (var few in choices.Chunk(3))
        {
            var line = card.Line("Choices", 24);
            foreach (var (name, click) in few)
            {
                var node = line.SecondaryButton(name, click).Node;
                node.Get<LayoutElement>()!.FlexibleWidth = 1;
            }
        }
    }
}
