/*
 * Drives the settings page by touch and then checks the disk, the remembered login and the loaded
 * stations. One test clears the device, the other puts a colleague's tour in place of the author's
 * own. Both log in first and edit the first station's title, which serves as the mark that shows
 * whose tour is loaded. Popups are answered by touching their words, and the host must run in
 * between for them to appear.
 */
namespace Lumavo.Tests.UI;

/// <summary>The settings' page that says what the device keeps, and gives it back.</summary>
public sealed class StorageTests : GuideTest
{
    private const string Author = "ada@lumavo.example", Colleague = "ben@lumavo.example";

    public StorageTests() => Enter("self-guided");

    private static Global Global => Global.Instance;

    /// <summary>
    /// A sibling of the data folder, not a child: the suffix joins the folder's own name before
    /// "files" is appended.
    /// </summary>
    private static string Backend => Path.Combine(Files.DataFolder + "-backend", "files");

    [Fact]
    public void Clearing_everything_asks_first_and_leaves_only_what_would_be_missed()
    {
        LogIn(Author);
        Edit("my edit");
        Files.Write(Path.Combine(Album.Folder, "quay.jpg"), "x");
        Files.Write(Path.Combine(Files.DataFolder, "hall.texture"), "x");
        Open();
        Engine.Network.IsOffline = true;
        Touch("Clear everything");
        Touch("Okay");
        Engine.Network.IsOffline = false;
        Touch("Clear everything");
        Touch("No");
        // This one check covers both attempts before it, the one made offline and the one answered
        // with No.
        Assert.True(File.Exists(Path.Combine(Files.DataFolder, "hall.texture")));

        Touch("Clear everything");
        Touch("Yes");
        Host.Run(3);
        Assert.Contains("All is cleared. You can begin anew.", Words());
        Touch("Okay");
        Assert.False(File.Exists(Path.Combine(Files.DataFolder, "hall.texture")));
        Assert.True(File.Exists(Path.Combine(Album.Folder, "quay.jpg")));
        Assert.Equal((null, "", ""), (UserManager.CurrentLogin, UserManager.SavedName, UserManager.GetAndDecryptPassword()));
        Assert.NotEmpty(Global.databaseManager.stations);

        // The title set before the clearing has to come back with the login, so clearing must not
        // cost an author their edit.
        LogIn(Author);
        Assert.Equal("my edit", Global.databaseManager.stations[0].titleTerm);
    }

    [Fact]
    public void A_colleagues_tour_takes_the_place_of_ones_own_once_it_has_come()
    {
        LogIn(Colleague);
        Edit("of a colleague");
        // The upload must end before the other login, or there would be no colleague's tour to
        // copy.
        Await(Global.databaseManager.UploadDatabase(allowNotLoggedIn: false));
        LogIn(Author);
        Edit("my edit");
        // Three logins are listed, but Choose expects two: one's own is left out of the choice.
        Files.Write(Path.Combine(Backend, "logins.json"), $$"""{"logins": ["{{Author}}", "nobody@lumavo.example", "{{Colleague}}"]}""");
        Open();
        Assert.DoesNotContain("Copy a colleague's tour", Words());
        Global.settingsViewController.OnCopyDBButton();
        Host.Run(1);
        Assert.False(Global.genericPopup.currentlyActive);

        Global.userManager.currentUserPrefs!.canCopyDBFromOtherLogins = true;
        Choose(1);
        Touch("No");
        // Place 0 is a login for which no tour was uploaded, so even after Yes one's own title has
        // to stay.
        Choose(0);
        Touch("Yes");
        Host.Run(2);
        Assert.Equal("my edit", Global.databaseManager.stations[0].titleTerm);
        Touch("Okay");
        Choose(1);
        Touch("Yes");
        Host.Run(2);
        Assert.Equal("of a colleague", Global.databaseManager.stations[0].titleTerm);
        // The copy counts as the author's own unsaved change, while the tour it replaced is set
        // aside on disk.
        Assert.True(Global.databaseManager.dataChanged && Global.databaseManager.BelongsToLogin(Author));
        Assert.Contains("my edit", File.ReadAllText(Path.Combine(StoredDatabase.AsideFolder, Author + " 2", DatabaseManager.databaseFileName)));
    }

    /// <summary>
    /// Stops after OK and leaves the question that follows, Yes or No, to the caller.
    /// </summary>
    private static void Choose(int place)
    {
        Global.settingsViewController.OnCopyDBButton();
        Host.Run(1);
        var choice = Global.genericPopup.Node.Find<Dropdown>()!;
        Assert.Equal(["nobody@lumavo.example", Colleague], choice.Options);
        choice.SetQuietly(place);
        Touch("OK");
        Host.Run(0.5);
    }

    private static void Open()
    {
        Global.settingsViewController.Show();
        Host.Run(0.5);
        Touch("Storage");
    }

    private static void LogIn(string login)
    {
        Assert.True(Await(Global.userManager.LoginWithUserAndPassword(login, "Twelve ships")).IsSuccess);
        Host.Run(2);
    }

    private static void Edit(string title)
    {
        Global.databaseManager.stations[0].titleTerm = title;
        Global.databaseManager.KeepEdit();
        Host.Run(0.2);
    }

    private static string[] Words() => [.. Canvas.All.SelectMany(canvas => canvas.Node.FindAll<TextGraphic>()).Select(label => label.Text)];
}
