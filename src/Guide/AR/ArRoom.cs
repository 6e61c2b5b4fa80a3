namespace Lumavo.General;

public sealed partial class Global
{
}

/// <summary>The camera view and its alignment with the place.</summary>
public static class ArRoom
{
    public static void Build(Node root, Global global)
    {
    }
}
