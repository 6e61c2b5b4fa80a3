namespace Lumavo.General;

public sealed partial class Global
{
}

/// <summary>Tours, their media and the servers they come from.</summary>
public static class ContentRoom
{
    public static void Build(Node root, Global global)
    {
    }
}
