/*
 * Checks the permission prompts and the settings page by tapping them as a person would.
 * Permissions.Ask returns a task that stays open until its prompt is answered, so a test asks,
 * runs the host until the prompt is up, taps or presses Escape, and then awaits the task. Find
 * looks through the canvases for the button and Press taps it. Some tests restart the host with a
 * certain phone first, because size, orientation and letter scale decide whether everything fits.
 */
namespace Lumavo.Engine.Tests.Device;

public sealed class PermissionTests : HostTest
{
    [Fact]
    public void The_second_refusal_is_for_good_and_only_the_settings_page_changes_it()
    {
        Assert.Equal(PermissionState.Denied, Answer(DevicePermission.Camera, "Don’t allow"));
        // The first refusal still allows another question. After the second, Ask answers at once
        // with DeniedForGood, and nothing is tapped for the third.
        Assert.Equal(PermissionState.DeniedForGood, Answer(DevicePermission.Camera, "Don’t allow"));
        Assert.Equal(PermissionState.DeniedForGood, Await(Permissions.Ask(DevicePermission.Camera)));

        Permissions.OpenSettings();
        Host.Run(0.5);
        // The switch in the settings lifts even a refusal for good, and the restart below shows
        // that this is kept.
        Press(Find("Camera/Switch"));
        Assert.Equal(PermissionState.Granted, Await(Permissions.Ask(DevicePermission.Camera)));
        Press(Find("Back"));
        Host.Run(0.5);
        Assert.Null(Canvas.All.FirstOrDefault(canvas => canvas.Node.Name == "Settings"));

        Restart();
        Assert.Equal(PermissionState.Granted, Permissions.StateOf(DevicePermission.Camera));
    }

    [Fact]
    public void A_question_lies_above_the_keyboard()
    {
        Restart(new() { Device = DeviceProfile.Phone });
        Lumavo.Engine.Device.ShowsKeyboard = true;
        var canvas = new Node("Canvas");
        canvas.Add(new Canvas());
        var question = Permissions.Ask(DevicePermission.Location);
        // Editing begins after the question was asked, so the keyboard rises later and still must
        // not cover the button.
        canvas.Child("Field").Add(new TextField()).BeginEdit();
        Host.Run(0.5);
        Press(Find("Allow"));
        Assert.Equal(PermissionState.Granted, Await(question));
    }

    [Theory, InlineData(ScreenOrientation.Portrait), InlineData(ScreenOrientation.LandscapeLeft)]
    public void A_small_phone_shows_the_whole_question_in_the_largest_letters(ScreenOrientation held)
    {
        Restart(new() { Device = DeviceProfile.SmallPhone });
        Screen.Hold(held);
        Lumavo.Engine.Device.FontScale = 2.5f;
        Host.Run(0.1);
        var german = new TermSource("German");
        // A sheet with a heading and no rows makes German available without giving a single text,
        // so "Erlauben" has to come from the program's own words.
        german.ImportCsv("Term,de", replace: true);
        Lumavo.Engine.Localisation.Sources.Add(german);
        Lumavo.Engine.Localisation.CurrentLanguage = "de";
        foreach (var permission in Enum.GetValues<DevicePermission>())
        {
            Permissions.Ask(permission);
            Host.Run(0.5);
            var corners = Find("Permission/Card").Rect.WorldCorners;
            // Corner 0 has the least coordinates and corner 2 the greatest, so these two are
            // enough to show that the card fits.
            Assert.True(corners[0].Y >= 0 && corners[2].Y <= Screen.Height, $"{permission} reaches from {corners[0].Y} to {corners[2].Y}");
            // Prompts wait for one another, so this one has to be answered before the next can
            // show.
            Press(Find("Erlauben"));
            Host.Run(0.5);
        }
    }

    [Fact]
    public void The_settings_page_follows_the_largest_letters_and_its_rows_hold_their_words()
    {
        Restart(new() { Device = DeviceProfile.SmallPhone });
        Permissions.OpenSettings();
        Host.Run(0.5);
        // The scale changes while the page is open, so the page has to lay itself out anew.
        Lumavo.Engine.Device.FontScale = 2.5f;
        Host.Run(0.1);
        foreach (var permission in Enum.GetValues<DevicePermission>())
        {
            var row = Find("Column/Card").FindNode(permission.ToString())!;
            var words = row.Find<Label>()!;
            // The words must really have grown, by more than 1.5, and still fit the height of
            // their row.
            Assert.True(words.Enlargement > 1.5f && words.PreferredSize.Y <= row.Rect.Height, $"{words.Text} takes {words.PreferredSize.Y} of {row.Rect.Height}");
        }
    }

    [Fact]
    public void The_question_and_the_settings_fit_the_screen_after_the_phone_was_turned_upright()
    {
        Restart(new() { Device = DeviceProfile.Phone });
        Screen.Hold(ScreenOrientation.LandscapeLeft);
        Host.Run(0.1);
        Permissions.OpenSettings();
        // The question opens over the settings, and both are open when the phone is turned, so
        // both cards have to adapt.
        Permissions.Ask(DevicePermission.Camera);
        Host.Run(0.5);
        Screen.Hold(ScreenOrientation.Portrait);
        Host.Run(0.1);
        foreach (var card in (Node[])[Find("Permission/Card"), Find("Column/Card")])
        {
            var corners = card.Rect.WorldCorners;
            Assert.True(corners[0].X > 0 && corners[2].X < Screen.Width, $"The card reaches from {corners[0].X} to {corners[2].X}");
        }
        Press(Find("Allow"));
        Assert.Equal(PermissionState.Granted, Permissions.StateOf(DevicePermission.Camera));
    }

    [Fact]
    public void Prompts_come_one_at_a_time_above_the_app_and_unseen_by_its_searches()
    {
        var app = new Node("App");
        // A high sort order and an image make the app's canvas a rival for the touch at (5, 5),
        // which must still land in the prompt.
        app.Add(new Canvas { SortOrder = 5000 });
        app.Add(new Image());
        var (camera, place, again) = (Permissions.Ask(DevicePermission.Camera), Permissions.Ask(DevicePermission.Location), Permissions.Ask(DevicePermission.Camera));
        Host.Run(0.5);
        Assert.Single(Prompts);
        Assert.True(Pointer.HitTest(new(5, 5))!.IsInside(Prompts.Single()));
        // The prompt is found through Canvas.All but not through the app's own search, even with
        // inactive nodes included.
        Assert.Null(Scenes.FindNode("Permission", includeInactive: true));

        Press(Find("Allow"));
        Host.Run(0.5);
        // The two camera questions share one prompt, so one tap ends both tasks, while the
        // location still waits for its own.
        Assert.Equal((PermissionState.Granted, PermissionState.Granted, false), (camera.Result(), again.Result(), place.IsCompleted));
        Press(Find("Allow"));
        Assert.Equal(PermissionState.Granted, Await(place));
    }

    [Fact]
    public void Escape_refuses_one_question_after_the_other_and_the_app_behind_them_hears_nothing()
    {
        var (camera, place) = (Permissions.Ask(DevicePermission.Camera), Permissions.Ask(DevicePermission.Location));
        foreach (var answer in (Task<PermissionState>[])[camera, place])
        {
            Host.Run(0.5);
            Assert.False(answer.IsCompleted);
            InputFeed.KeyDown(Key.Escape);
            Host.Step(1 / 60.0);
            // The prompt uses up the key, so the app must not see it in the same step.
            Assert.False(Keys.IsPressed(Key.Escape));
            // The key has to come up, or the next KeyDown would not be a new press.
            InputFeed.KeyUp(Key.Escape);
            Assert.Equal(PermissionState.Denied, Await(answer));
        }
        Host.Run(0.5);
        InputFeed.KeyDown(Key.Escape);
        Host.Step(1 / 60.0);
        // With no question left, the same key reaches the app again.
        Assert.True(Keys.IsPressed(Key.Escape));
    }

    private static IEnumerable<Node> Prompts => Canvas.All.Select(canvas => canvas.Node).Where(node => node.Name == "Permission");

    private static PermissionState Answer(DevicePermission permission, string button)
    {
        var answer = Permissions.Ask(permission);
        Host.Run(0.5);
        Press(Find(button));
        return Await(answer);
    }

    private static void Press(Node node)
    {
        InputFeed.Press(0, Pointer.ScreenPoint(node));
        Host.Run(0.1);
        InputFeed.Release(0);
        Host.Run(0.1);
    }

    /// <summary>
    /// Takes one name or two parted by a slash: the first is searched for in all canvases, the
    /// second is looked up from the node found. Last throws if no canvas has the first name.
    /// </summary>
    private static Node Find(string path)
    {
        var names = path.Split('/');
        var node = Canvas.All.Select(canvas => canvas.Node.FindNode(names[0])).OfType<Node>().Last();
        return names.Length == 1 ? node : node.At(names[1])!;
    }
}

internal static class TaskExtensions
{
    /// <summary>
    /// Meant for tasks that have ended: on an open one it would block the thread that steps the
    /// host. A failed task throws its own exception, not an AggregateException.
    /// </summary>
    public static T Result<T>(this Task<T> task) => task.GetAwaiter().GetResult();
}
