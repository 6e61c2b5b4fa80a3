namespace Lumavo.General;

public sealed partial class Global
{
}

/// <summary>What stands in the place once the camera sees it.</summary>
public static class SceneRoom
{
    public static void Build(Node root, Global global)
    {
    }
}
