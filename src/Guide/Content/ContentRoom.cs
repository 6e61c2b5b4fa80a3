namespace Lumavo.General;

public sealed partial class Global
{
    /// <summary>The file with the edition's own tour; none where every tour belongs to a login.</summary>
    public string? databaseAsset;

    public DatabaseManager databaseManager { get => Given(field); set; } = null!;
    public FirebaseHandler firebaseHandler { get => Given(field); set; } = null!;
    public SendingOffer sendingOffer { get => Given(field); set; } = null!;
    public ImageManager imageManager { get => Given(field); set; } = null!;
    public FullscreenMediaController fullscreenMediaViewController { get => Given(field); set; } = null!;
}

/// <summary>Tours, their media and the servers they come from.</summary>
public static class ContentRoom
{
    public static void Build(Node root, Node ui, Global global)
    {
        global.databaseManager = new();
        global.firebaseHandler = root.Add(new FirebaseHandler());
        global.imageManager = root.Add(new ImageManager());
        global.fullscreenMediaViewController = FullscreenMediaController.Build(ui);

        var settings = global.settings;
        string database = settings.zozezizovudDatabase;
        // A missing file is told like a damaged one, by the place where it should be.
        if (database != "" && !settings.requireLogin)
            global.databaseAsset = Resources.FindFile(Path.ChangeExtension(database, null)) ?? Path.Combine(Resources.Folders[0], database);
        root.Add(new DeepLinkManager());
        root.Add(new ContentStart(global, settings));
        global.sendingOffer = root.Add(new SendingOffer(global.databaseManager));
    }
}
