using Lumavo.Network;

namespace Lumavo.General;

public sealed partial class Global
{
    /// <summary>The file with the edition's own tour; none where every tour belongs to a login.</summary>
    public string? databaseAsset;

    public DatabaseManager? databaseManager;
    public FirebaseHandler? firebaseHandler;
    public ImageManager? imageManager;
}

/// <summary>Tours, their media and the servers they come from.</summary>
public static class ContentRoom
{
    public static void Build(Node root, Global global)
    {
        global.databaseManager = new();
        global.firebaseHandler = root.Add(new FirebaseHandler());
        global.imageManager = root.Add(new ImageManager());
        if (global.settings is not { } settings) return;

        string database = settings.zozezizovudDatabase;
        if (database != "" && !settings.requireLogin) global.databaseAsset = Resources.FindFile(Path.ChangeExtension(database, null));
        root.Add(new ContentStart(global, settings));
    }
}
