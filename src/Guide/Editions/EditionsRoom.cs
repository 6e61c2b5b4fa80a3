namespace Lumavo.General;

public sealed partial class Global
{
    /// <summary>Only in editions that another app hosts, and that have shared tours.</summary>
    public MultiUserViewController? multiUserViewController;
}

/// <summary>What only some clients' editions have. Everything here follows their settings; other editions don't know of it.</summary>
public static class EditionsRoom
{
    /// <summary>Scenes of their own, without the rest of the guide.</summary>
    public static void Define(Edition edition)
    {
        if (edition.Configuration.IsHosted) HostMessageTestHarness.Define();
    }

    public static void Build(Node ar, Global global)
    {
        if (global.settings.useMLRoomRecognition) VisionMLManager.Build(ar.Child("Rooms"));
        if (global.settings.eventsAddress.Length > 0) EventsXmlInfoWidget.Build(global.mapUIController.Node);
        if (!global.settings.IsHosted) return;
        FlutterManager.Build(ar.Child("Host"), global);
        if (global.settings.useMultipeerGuideSync) VarduMultiUser.Build(ar.Child("Shared Tour"), global);
    }
}
