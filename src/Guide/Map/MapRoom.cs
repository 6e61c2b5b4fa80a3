namespace Lumavo.General;

public sealed partial class Global
{
    public ContentManager? contentManager;
    public CurrentLocationManager? currentLocationManager;
}

/// <summary>The map, and where on it the visitor stands.</summary>
public static class MapRoom
{
    public static void Build(Node root, Global global)
    {
        global.currentLocationManager = root.Child("Location").Add(new CurrentLocationManager());
        global.contentManager = root.Child("Progress").Add(new ContentManager());
    }
}
