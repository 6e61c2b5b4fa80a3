namespace Lumavo.General;

public sealed partial class Global
{
}

/// <summary>The map, and where on it the visitor stands.</summary>
public static class MapRoom
{
    public static void Build(Node root, Global global)
    {
    }
}
