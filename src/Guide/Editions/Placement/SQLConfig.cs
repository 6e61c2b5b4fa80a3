/// <summary>Where the edition's own server hands out anchors and takes new ones.</summary>
public static class SQLConfig
{
    private const string database = "/";

    /// <summary>The server's address without its last "/"; empty where there is none.</summary>
    public static string header = "";

    public static string dataLoader => header + database + "DataLoader.php";
    public static string dataUpdaterPHP => header + database + "DataUpdater.php";
}
