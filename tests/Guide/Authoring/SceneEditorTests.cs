/*
 * Plays an author who finds, writes, assigns and deletes scenes of the demo. The constructor takes
 * on the Creator persona and opens the scene page; a test usually calls Open next, since Editor is
 * usable only while a scene is open. Input goes in as keys, touches or screen reader presses, with
 * the host run in between so that the app can react. Results are read from the database and the
 * stored texts as well as from the fields, because what matters is what gets saved.
 */
using System.Numerics;

namespace Lumavo.Tests.Authoring;

/// <summary>An author before the scenes of the demo.</summary>
public sealed class SceneEditorTests : ArTest
{
    /// <summary>
    /// Markup, a comma, quotes, a line break and right-to-left letters: each could be changed or
    /// lost if the text were parsed or escaped on its way to the store.
    /// </summary>
    private const string Odd = "A <b>bold</b>, \"quoted\"\nname مرحبا";

    public SceneEditorTests() : base(seesCamera: true)
    {
        UserManager.CurrentPersona = new Creator();
        InFrame(Global.timebaseManager.GoToSceneScreen);
        Assert.True(Host.RunUntil(() => Page.Shown.Any(), 20), "The scenes aren't listed.");
        Host.Run(1);
    }

    private static SceneOrganizer Page => Global.sceneOrganizer;

    private static DatabaseManager Database => Global.databaseManager;

    /// <summary>
    /// Null unless a scene is open, so call Open first or compare openedListItemDetailView itself.
    /// </summary>
    private static SceneListItemManager Editor => (SceneListItemManager)Page.openedListItemDetailView!;

    private static SceneRecord Scene(string id) => Database.scenes.Find(scene => scene.sceneID == id)!;

    /// <summary>
    /// The scene is taken from the shown list, so First throws if a filter hides it. The second
    /// afterwards gives the view time to open.
    /// </summary>
    private static void Open(string id)
    {
        InFrame(() => Page.Open(Page.Shown.First(item => item.scene.sceneID == id).scene));
        Host.Run(1);
    }

    /// <summary>
    /// The place is the index in the popup's dropdown, and the choice counts only once OK is
    /// touched.
    /// </summary>
    private static void Choose(int place)
    {
        InFrame(() => Global.genericPopup.Node.Find<Dropdown>()!.Value = place);
        Touch("OK");
    }

    /// <summary>
    /// Rows without ids expect an empty list, as params then passes an empty array. Both ways to
    /// write a date lead to the same scene, and "salt, TAR" is found whatever its case, but
    /// internal names such as "scene0" and markup such as "&lt;" must not match.
    /// </summary>
    [Theory]
    [InlineData("names", "002")]
    [InlineData("salt, TAR", "001")]
    [InlineData("15 May 1742", "002")]
    [InlineData("1742/05/15", "002")]
    [InlineData("007", "007")]
    [InlineData("001-en", "001")]
    [InlineData("scene0")]
    [InlineData("<")]
    public void Scenes_are_found_by_all_that_is_known_of_them(string typed, params string[] found)
    {
        Page.filterListInput.Text = typed;
        Host.Run(1);
        Assert.Equal(found, Page.Shown.Select(item => item.scene.sceneID));
    }

    [Fact]
    public void Texts_are_stored_letter_by_letter_in_the_language_that_is_written()
    {
        Open("002");
        // Kept to prove that typing in English leaves the German text alone.
        string german = Text("de");
        var field = Editor.Node.FindAll<RichTextField>()[0];
        InFrame(field.BeginEdit);
        field.Text = "";
        // The letters go in one at a time with a short run between them, so that each is stored
        // separately, as with a real keyboard.
        foreach (char letter in Odd)
        {
            InputFeed.Type(letter.ToString());
            Host.Run(0.02);
        }
        Assert.Equal((Odd, german), (Text("en"), Text("de")));
        Assert.True(field.IsEditing);
        InputFeed.KeyDown(Key.Escape);
        Host.Run(0.1);
        InputFeed.KeyUp(Key.Escape);
        // Escape ends the editing but doesn't take the text back.
        Assert.Equal((false, Odd), (field.IsEditing, Text("en")));

        InFrame(() => Localisation.CurrentLanguage = "de");
        // Going to German and back makes the field load its text from the store again, which shows
        // that the store and not just the field holds it unchanged.
        InFrame(() => Localisation.CurrentLanguage = "en");
        Assert.Equal(Odd, Editor.Node.FindAll<RichTextField>()[0].Text);

        static string Text(string language) => Localisation.Sources[0].GetText(Scene("002").descriptionTerm, language);
    }

    /// <summary>Each letter is stored, and so is each step back.</summary>
    [Fact]
    public void Undoing_leads_neither_behind_a_story_nor_into_another_language()
    {
        Open("002");
        var (story, place) = (Editor.Node.FindAll<RichTextField>()[0], Editor.Node.FindAll<RichTextField>()[1]);
        // The state in both languages that every round of undoing has to come back to.
        string[] written = Stories();
        Write(story, "ab");
        // Four steps for two letters: the surplus ones must stop at the text that was there when
        // the story was opened.
        Undo();
        Assert.Equal(written, Stories());

        // By ear a field stays open whatever is pressed.
        Write(story, "");
        InFrame(() => Localisation.CurrentLanguage = "de");
        // This letter lands in the German text while the field has been open since English.
        // Undoing has to take it back there and must not carry the English text over.
        InputFeed.Type("!");
        Host.Run(0.1);
        Write(story, "");
        Undo();
        Assert.Equal(written, Stories());

        // Where nothing is said in either language, both read the same.
        foreach (string language in new[] { "en", "de" })
        {
            InFrame(() => Localisation.CurrentLanguage = language);
            InFrame(() => place.Text = "");
        }
        InFrame(() => Localisation.CurrentLanguage = "en");
        Write(place, "");
        Undo();
        // The text was emptied in each language beforehand, and that must not count as a step, or
        // undoing would bring back an old name.
        Assert.Equal("", place.Text);

        Touch("Button.Clear");
        Assert.Equal("", Stories()[0]);
        Write(story, "");
        // Clearing is one step, however long the text was, so a single undo restores all of it.
        Undo(steps: 1);
        Assert.Equal(written, Stories());

        static string[] Stories() => [.. new[] { "en", "de" }.Select(language => Localisation.Sources[0].GetText(Scene("002").descriptionTerm, language))];

        // With an empty text this only begins to edit, which is how the test returns to a field
        // before undoing.
        static void Write(TextField field, string text)
        {
            InFrame(field.BeginEdit);
            InputFeed.Type(text);
            Host.Run(0.1);
        }

        static void Undo(int steps = 4)
        {
            InputFeed.KeyDown(Key.Control);
            for (int i = 0; i < steps; i++)
            {
                InputFeed.KeyDown(Key.Z);
                InputFeed.KeyUp(Key.Z);
            }
            InputFeed.KeyUp(Key.Control);
            Host.Run(0.1);
        }
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Whoever_empties_a_field_goes_on_writing_there(bool byEar)
    {
        Open("002");
        // The story and the search field are tried alike, as both have a button that clears them.
        foreach (var field in (TextField[])[Editor.Node.Find<RichTextField>()!, Page.filterListInput])
        {
            InFrame(() => field.Text = "old");
            Host.Run(0.5);
            if (byEar) PressByEar("Button.Clear");
            else Touch("Button.Clear");
            // Typed without touching the field again, so the letters arrive only if clearing has
            // left it open for writing.
            InputFeed.Type("new");
            Host.Run(0.1);
            Assert.Equal("new", field.Text);
            if (byEar) Assert.Equal(field.Node, ScreenReader.Focused!.Node);
        }

        static void PressByEar(string button)
        {
            ScreenReader.IsActive = true;
            // The button is selected first because Press acts on whatever the screen reader has
            // focused.
            ScreenReader.Elements.First(element => element.Node.Name == button).Select(repeat: true);
            InFrame(ScreenReader.Press);
        }
    }

    [Fact]
    public void A_tap_anywhere_on_its_box_begins_to_write_a_story_and_a_swipe_doesnt()
    {
        Open("002");
        var field = Editor.Node.Find<RichTextField>()!;
        var box = Editor.Node.FindNode("Editor.Scene.Story")!;
        // One point on the heading and one 60 and 15 units in from the corner of the box, both
        // away from the text itself.
        var (name, edge) = (Pointer.ScreenPoint(box.Find<TextGraphic>()!.Node), Pointer.ScreenPoint(box, box.Rect.Local.Position + new Vector2(60, 15)));
        Assert.Equal((true, true, false), (Begins(name, 0), Begins(edge, 0), Begins(edge, 100)));

        // Moves the finger in five equal steps, so a way of 100 goes 20 at a time. Editing is
        // ended before returning, since the next call would otherwise find the field still open.
        bool Begins(Vector2 place, float way)
        {
            InputFeed.Press(0, place);
            for (int step = 1; step <= 5; step++)
            {
                Host.Run(0.02);
                InputFeed.Move(0, place + new Vector2(way * step / 5, 0));
            }
            InputFeed.Release(0);
            Host.Run(0.5);
            bool begins = field.IsEditing;
            InFrame(() => field.EndEdit());
            return begins;
        }
    }

    [Fact]
    public void A_scene_belongs_to_the_place_that_was_chosen_or_to_none()
    {
        Open("002");
        // Entry 0 stands for no place and entry n for stations[n - 1]. The order goes from a place
        // to none and on to another.
        foreach (int place in new[] { 3, 0, 1 })
        {
            Touch("Button.Station");
            Choose(place);
            // All stations that hold the scene are compared, so a choice that added the new place
            // without leaving the old one would fail.
            Assert.Equal(place == 0 ? [] : [Database.stations[place - 1]], Database.stations.Where(station => station.scenes.Contains(Scene("002"))));
        }
    }

    [Fact]
    public void A_deleted_scene_is_gone_from_its_places_and_its_texts_from_its_number()
    {
        InFrame(Page.AddNew);
        Assert.True(Host.RunUntil(() => Page.openedListItemDetailView != null, 20), "The new scene doesn't open.");
        Host.Run(1);
        var scene = Editor.sceneRecord;
        scene.titleTerm = RecordTerms.SetText(scene.titleTerm, "Gone");
        // The scene stands in two places at once, so that deleting it has to clean up more than
        // the first one found.
        Database.stations[0].scenes.Add(scene);
        Database.stations[1].scenes.Add(scene);
        InFrame(Editor.DeleteScene);
        Touch("Yes");
        Host.Run(1);
        Assert.Null(Page.openedListItemDetailView);
        Assert.DoesNotContain(Database.stations, station => station.scenes.Contains(scene));
        var next = Database.CreateScene(null, createTerms: true);
        // The next scene gets the freed number and with it the same terms. A title left in the
        // store would turn up as "Gone" in the new scene.
        Assert.Equal((scene.sceneID, ""), (next.sceneID, RecordTerms.TextOf(next.titleTerm)));
    }

    /// <summary>Whatever else were written there would be lost.</summary>
    [Fact]
    public void What_was_deleted_on_another_page_is_no_longer_edited()
    {
        // The scene stays open on its own page while the author goes to another one.
        Open("002");
        InFrame(Global.timebaseManager.GoToStationsScreen);
        InFrame(() => Global.stationOrganizer.Open(Database.stations.Find(station => station.scenes.Contains(Scene("002")))!));
        Host.Run(1);
        // The same scene is removed by its card on the page of places, which the scene page has to
        // notice from there.
        InFrame(() => Global.stationOrganizer.openedListItemDetailView!.Node.FindAll<TimebaseContentInfo>().First(card => card.sceneRecord == Scene("002")).PopOut());
        Touch("Button.Remove");
        Assert.Null(Scene("002"));
        Assert.Null(Page.openedListItemDetailView);
        InFrame(Global.uiManager.CurrentStackedView!.PopView);
        Host.Run(1);
        Assert.Null(Global.stationOrganizer.openedListItemDetailView);
    }

    [Fact]
    public void Looking_at_a_scene_changes_nothing()
    {
        foreach (string id in new[] { "001", "009" }) Open(id);
        // Filling the fields on opening must not pass for typing, or an author who only looks
        // would be left with unsaved changes.
        Assert.False(Database.dataChanged || Database.termDataChanged);
    }
}
