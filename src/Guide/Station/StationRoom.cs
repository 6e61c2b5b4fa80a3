namespace Lumavo.General;

public sealed partial class Global
{
}

/// <summary>Stations: their preview, panel and audio guide, and the way in and out.</summary>
public static class StationRoom
{
    public static void Build(Node root, Global global)
    {
    }
}
