/*
 * Tests who may open the tour editor, what it asks first, and what it remembers between visits.
 * Each test starts as a Creator, opens or closes the editor through Open, and then reads the state
 * of the station and scene pages. Open and Press both let the program run on afterwards, so that
 * fades and dialogs have settled before anything is asserted.
 */
namespace Lumavo.Tests.Authoring;

/// <summary>The editor of the demo's tour, opened from the map and from the camera.</summary>
public sealed class EditorTests : ArTest
{
    private static TimebaseManager Editor => Global.timebaseManager;

    public EditorTests() => UserManager.CurrentPersona = new Creator();

    private static void Open(bool open = true)
    {
        InFrame(() => Editor.Show(open));
        Host.Run(1);
    }

    private static void Press(string button)
    {
        // Buttons are found by the text they show, so the term is translated first and the test
        // doesn't depend on the language.
        Touch(Global.GetTermTranslationOrTerm(button));
        Host.Run(1);
    }

    [Fact]
    public void Only_authors_open_it_and_whoever_loses_the_right_is_let_out()
    {
        UserManager.CurrentPersona = new Traveller();
        Open();
        Assert.False(Editor.isOpen);
        UserManager.CurrentPersona = new Creator();
        Open();
        Assert.True(Editor.isOpen);
        // The persona changes while the editor is open, and that alone has to close it; nobody
        // calls Show(false).
        InFrame(() => UserManager.CurrentPersona = new Traveller());
        Host.Run(1);
        Assert.False(Editor.isOpen || Editor.isVisible);
    }

    [Fact]
    public void Where_nobody_works_without_a_login_it_asks_for_one_first()
    {
        Global.settings.requireLogin = true;
        Open();
        Assert.True(Global.loginViewController.isVisible);
        Assert.False(Editor.isOpen);
        Global.userManager.isLoggedIn = true;
        // The wish to open the editor outlasts the login: once logged in, the next view is the
        // editor, without a second Show.
        InFrame(Global.loginViewController.ShowNextView);
        Assert.True(Editor.isOpen);
    }

    [Fact]
    public void Another_tour_takes_the_place_of_what_was_being_edited()
    {
        Open();
        InFrame(() => Global.stationOrganizer.Open(Global.databaseManager.stations[0]));
        Host.Run(1);
        Assert.NotNull(Global.stationOrganizer.openedListItemDetailView);
        Open(false);
        // The tour is replaced while the editor is closed. On reopening, the detail view of the
        // old station must be gone and the list must hold the empty tour's one station.
        InFrame(Global.databaseManager.ResetToEmptyDatabase);
        Open();
        Assert.Null(Global.stationOrganizer.openedListItemDetailView);
        Assert.Single(Global.stationOrganizer.Shown);
    }

    [Fact]
    public void In_a_camera_view_without_its_place_it_asks_whether_to_go_on()
    {
        SwitchOn();
        Open();
        Assert.True(Editor.isAskingForManualCalibration);
        Press("Button.No");
        Assert.False(Editor.isOpen);
        Open();
        // Leaving the station must withdraw the question, or its popup would remain for a view
        // that is gone.
        InFrame(() => Global.stationVisit.Leave());
        Assert.False(Editor.isAskingForManualCalibration || Global.genericPopup.currentlyActive);
        SwitchOn();
        Open();
        Press("Button.Yes");
        Assert.True(Editor.isOpen && Calibration.IsCalibrated());
    }

    [Fact]
    public void Escape_leads_back_step_by_step_and_no_field_keeps_the_keyboard()
    {
        Open();
        var search = Global.stationOrganizer.filterListInput;
        InFrame(search.BeginEdit);
        // The first Escape belongs to the field and ends the typing; the editor closes only on an
        // Escape struck when no field is being edited.
        Strike(Key.Escape);
        Assert.True(Editor.isOpen && !search.IsEditing);
        InFrame(search.BeginEdit);
        Open(false);
        Assert.False(search.IsEditing);
        Open();
        Strike(Key.Escape);
        Assert.False(Editor.isOpen);

        static void Strike(Key key)
        {
            InputFeed.KeyDown(key);
            Host.Run(0.1);
            InputFeed.KeyUp(key);
            Host.Run(0.5);
        }
    }

    [Fact]
    public void Each_page_keeps_its_search_and_its_place()
    {
        Open();
        InFrame(() => Global.stationOrganizer.filterListInput.Text = "ship");
        InFrame(Editor.GoToSceneScreen);
        Host.Run(0.5);
        InFrame(() => Global.sceneOrganizer.scrollList.ScrollPosition = 500);
        InFrame(Editor.GoToStationsScreen);
        Assert.Equal("ship", Global.stationOrganizer.filterListInput.Text);
        Open(false);
        Open();
        InFrame(Editor.GoToSceneScreen);
        Host.Run(0.5);
        Assert.Equal(500, Global.sceneOrganizer.scrollList.ScrollPosition, 1f);
    }

    [Fact]
    public void Whoever_stands_in_a_place_finds_it_in_the_list()
    {
        Open();
        InFrame(() => Global.stationOrganizer.filterListInput.Text = "ship");
        Open(false);
        SwitchOn(Global.databaseManager.stations[^1].stationID);
        InFrame(() => Calibration.FakeARCalibration(setObjectsOriginToLowestGroundPlane: false));
        Open();
        // The search for "ship" could hide the station the visitor stands in, so it is cleared on
        // opening.
        Assert.Equal("", Global.stationOrganizer.filterListInput.Text);
        var list = Global.stationOrganizer.scrollList;
        // The lower end of the last row must lie within the visible part: with a list 800 high
        // scrolled to 1200, between 1201 and 2000.
        Assert.InRange(list.EndOf(Global.databaseManager.stations.Count - 1), list.ScrollPosition + 1, list.ScrollPosition + list.Node.Rect.Height);
    }
}
