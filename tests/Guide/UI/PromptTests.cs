/*
 * Exercises popups, help pages, toasts and banners: their order, their answers, their layout and
 * the ways in which they end. Each case begins in the self-guided tour; those that need another
 * device take it up and enter again before they open anything. Buttons write into the diary, which
 * shows afterwards which answers were given and in what order. Showing and hiding take time, so
 * the host has to run between a call and the check of what is on screen.
 */
using System.Numerics;

namespace Lumavo.Tests.UI;

public sealed class PromptTests : GuideTest
{
    /// <summary>
    /// xUnit makes a new instance for each case, so entries never carry over from one to another.
    /// </summary>
    private readonly List<string> diary = [];

    public PromptTests() => Enter("self-guided");

    private static Global Global => Global.Instance;

    [Fact]
    public void Popups_come_one_after_another_and_each_answers_once()
    {
        // Both are created before the host runs, so the second has to wait until the first is
        // answered.
        foreach (var name in (string[])["first", "second"])
            Global.CreatePopup(name, "", [new PromptButton("Button.Yes", () => diary.Add(name + " yes")), new PromptButton("Button.No")]);
        Host.Run(0.5);
        Press("Yes");
        Host.Run(0.5);
        Assert.Equal("second", TitleOf(Global.genericPopup));
        Press("Yes");
        Host.Run(0.5);
        Assert.Equal(["first yes", "second yes"], diary);
        Assert.False(Global.genericPopup.currentlyActive);
    }

    /// <summary>
    /// The first value is the answer expected from Escape. A single Okay may be taken, and Close is
    /// preferred to Continue; null means that no button counts as a refusal, so the popup stays
    /// open and the diary empty.
    /// </summary>
    [Theory]
    [InlineData("Button.No", "Button.Yes", "Button.No")]
    [InlineData("Cancel", "OK", "Cancel")]
    [InlineData("Button.Close", "Button.Close", "Button.Continue")]
    [InlineData("Button.NotNow", "Station.OpenCamera", "Button.NotNow")]
    [InlineData("Button.Okay", "Button.Okay")]
    [InlineData(null, "Popup.GoOn.Yes", "Popup.GoOn.No")]
    public void The_way_back_refuses_but_never_chooses(string? answer, params string[] buttons)
    {
        // Every button has an action here, so the way back can go only by the names.
        Global.CreatePopup("Title", "", [.. buttons.Select(name => new PromptButton(name, () => diary.Add(name)))]);
        Host.Run(0.5);
        InputFeed.KeyDown(Key.Escape);
        Host.Run(0.5);
        Assert.Equal(answer is null ? [] : [answer], diary);
        Assert.Equal(answer is null, Global.genericPopup.currentlyActive);
    }

    [Fact]
    public void The_way_back_closes_a_choice_of_which_one_answer_does_nothing()
    {
        // Only the last button has no action. Its label is no known name, yet the way back may
        // take it, as nothing is chosen by that.
        Global.CreatePopup("Title", "", [new("album", () => diary.Add("album")), new("files", () => diary.Add("files")), new("<b>Abbrechen</b>")]);
        Host.Run(0.5);
        InputFeed.KeyDown(Key.Escape);
        Host.Run(0.5);
        Assert.False(Global.genericPopup.currentlyActive);
        Assert.Empty(diary);
    }

    /// <summary>Whoever asked would wait for ever.</summary>
    [Fact]
    public void A_question_stays_until_it_is_answered_wherever_the_visitor_goes()
    {
        LeaveTestRunner();
        var answer = ContentPopups.Ask("Popup.UploadDatabase.Title", "");
        Global.CreatePopup("A word about this place", "", new PromptButton("Button.Okay"));
        // Leaving the place must not close the question, whose caller still awaits the answer.
        Global.stationVisit.Leave();
        Host.Run(0.5);
        Press("Yes");
        Assert.True(Await(answer));
        Host.Run(0.5);
        // The word about the place needs no answer, so after leaving again no popup may be active.
        Global.stationVisit.Leave();
        Assert.False(Global.genericPopup.currentlyActive);
    }

    [Theory, InlineData(2), InlineData(5)]
    public void However_much_a_popup_says_a_finger_reaches_its_answers(int count)
    {
        TakeUp(DeviceProfile.SmallPhone);
        Enter("self-guided");
        Device.FontScale = 1.8f;
        PromptButton[] answers = [.. Enumerable.Range(1, count).Select(number => new PromptButton($"answer {number}"))];
        // The worst case for space: a title of 300 letters without a break, 300 words of text and
        // letters at 1.8 times their size.
        Global.CreatePopup(new string('W', 300), string.Join(' ', Enumerable.Repeat("word", 300)), answers);
        Host.Run(1);
        // Exists in both cases: as the last of two answers and in the midst of five.
        Touch("answer 2");
        Assert.False(Global.genericPopup.currentlyActive);
    }

    [Theory]
    [InlineData(true, "Button.Yes", "Button.No")]
    [InlineData(false, "Button.Yes", "Popup.EndOfTour.PodcastButton", "Button.No")]
    [InlineData(false, "Button.Yes", "An answer that takes more than half of the window")]
    public void Two_short_answers_share_a_line_and_the_one_that_goes_on_ends_it(bool areBeside, params string[] buttons)
    {
        Global.CreatePopup("Title", "", [.. buttons.Select(static name => new PromptButton(name))]);
        Host.Run(0.5);
        var places = Global.genericPopup.Node.FindAll<Button>().Select(static button => UIPushAway.AreaOf(button.Node.Rect)).ToArray();
        Assert.Equal(buttons.Length, places.Length);
        // Side by side, both have the same lower edge and the first button stands to the right of
        // the second. Otherwise the first lies wholly above the second, which holds for three
        // answers as well as for two of which one is too long.
        if (areBeside) Assert.Equal((places[0].Y, true), (places[1].Y, places[0].X >= places[1].Right));
        else Assert.True(places[0].Y >= places[1].Top);
    }

    [Fact]
    public void A_question_stays_narrow_on_a_wide_screen()
    {
        TakeUp(DeviceProfile.Tablet);
        Enter("self-guided");
        Global.CreatePopup("Popup.ExitToMap.Title", "Popup.ExitToMap.Message", [new("Button.Yes"), new("Button.No")]);
        Host.Run(0.5);
        Assert.InRange(Global.genericPopup.Node.FindNode("Place")!.Children.Single().Rect.Width, 500, 1100);
    }

    [Fact]
    public void A_popup_with_a_picture_shields_what_lies_behind_it_after_any_other()
    {
        Global.CreatePopup("first", "", new PromptButton("Button.Yes"));
        // The first popup is shown and answered so that the second, with a picture, opens in a
        // view that has been used before.
        Host.Run(0.5);
        Press("Yes");
        Host.Run(0.5);
        Global.genericPopup.Show("second", "", null, Icon.None, closeOnLostFocus: false, new Sprite(new Texture(8, 8)));
        Host.Run(0.5);
        // A point in the corner, away from the popup itself, must hit the mask and not what lies
        // behind.
        Assert.Equal("Mask", Pointer.HitTest(new(5, 5))?.Name);
    }

    [Fact]
    public void A_popup_speaks_the_new_language_at_once_and_keeps_what_was_typed()
    {
        Global.CreatePopup("Popup.Error.Title", "", new PromptButton("Button.Okay", text => diary.Add(text), "before", 200));
        Host.Run(0.5);
        var field = Global.genericPopup.Node.Find<TextField>()!;
        // The button was created with "before". If the change of language built the field anew
        // from that, the answer below would not be "after".
        field.SetQuietly("after");
        Localisation.CurrentLanguage = "de";
        Host.Run(0.1);
        Assert.Equal("Das hat nicht geklappt", TitleOf(Global.genericPopup));
        Press("Okay");
        Assert.Equal(["after"], diary);
    }

    [Fact]
    public void Lost_focus_closes_a_popup_that_allows_it_and_drops_all_but_the_next()
    {
        // Only the first may close when focus is lost; the others wait behind it.
        foreach (var name in (string[])["first", "second", "third"]) Global.CreatePopup(name, "", closeOnLostFocus: name == "first");
        Host.Run(0.5);
        App.SetFocus(false);
        Host.Run(0.1);
        App.SetFocus(true);
        Host.Run(0.5);
        // The second is shown after focus returns, and the reset then leaves nothing active, so
        // the third does not follow.
        Assert.Equal("second", TitleOf(Global.genericPopup));
        Global.genericPopup.ResetPrompt();
        Assert.False(Global.genericPopup.currentlyActive);
    }

    [Fact]
    public void The_next_help_comes_once_the_one_before_is_gone()
    {
        var help = Global.helpScreenViewController;
        // The empty entry between the two hints must not appear as a line of its own.
        help.Show("first", "", ["look", "", "listen"], Icon.None);
        help.Show([new HelpScreenPage("second", "", null, "")]);
        Host.Run(1);
        // "second" is among the words looked for, so the check fails if the next help shows too
        // early.
        Assert.Equal(["first", "look", "listen"],
            help.Node.FindAll<TextGraphic>().Select(text => text.Text).Where(text => text is "first" or "second" or "look" or "listen"));
        help.CloseWindow();
        Host.Run(1.5);
        Assert.Equal("second", help.Node.FindAll<HelpSwipePage>()[0].titleText.Text);
        // Full opacity shows that the window has faded in again after the first help was closed.
        Assert.Equal(1, help.Node.Find<PromptWindowReferenceHandler>()!.Node.Get<CanvasGroup>()!.Alpha);
    }

    /// <summary>Another one lies hidden in the same place.</summary>
    [Fact]
    public void A_swipe_pushes_only_the_toast_aside_on_which_it_begins()
    {
        // Shown before the settings cover its view, so it stays in the list at index 0 without
        // being seen. The toast swiped below is therefore index 1, "one".
        Global.infoOverlay.ShowTerm("hidden");
        Host.Run(0.5);
        Global.settingsViewController.Show();
        Host.Run(0.5);
        foreach (var term in (string[])["one", "two"]) Global.infoOverlay.ShowTerm(term);
        Host.Run(0.5);
        var from = Pointer.ScreenPoint(Global.infoOverlay.Toasts[1].Node);
        InputFeed.Press(0, from);
        // The host runs between press, move and release so that each is handled as a step of its
        // own and together they make a swipe.
        Host.Run(0.05);
        InputFeed.Move(0, from + new Vector2(200, 0));
        Host.Run(0.05);
        InputFeed.Release(0);
        Host.Run(0.1);
        Assert.Equal(["hidden", "two"], Global.infoOverlay.Toasts.Select(toast => toast.currentTerm));
    }

    /// <summary>It would take the place of the words.</summary>
    [Fact]
    public void A_phone_held_across_has_no_room_for_a_popup_s_picture()
    {
        TakeUp(DeviceProfile.Phone);
        Enter("self-guided");
        var popup = Global.genericPopup;
        var place = popup.Node.FindNode("Picture")!;
        popup.Show(new PromptRequest("All seen", "Thank you", Icon.None, closeOnLostFocus: false) { promptPicture = under => under.Sized("Bell", 100, 480) });
        Assert.Equal([true, false, true], IsSeen());
        popup.ResetPrompt();
        // A popup without a picture must not show the one left from before, however the phone is
        // held.
        Global.CreatePopup("Another", "");
        Assert.Equal([false, false, false], IsSeen());

        // Evaluated lazily: the phone is turned and the host run only as the comparison asks for
        // the next value. It ends upright, so the picture must also come back.
        IEnumerable<bool> IsSeen()
        {
            foreach (var held in (ScreenOrientation[])[ScreenOrientation.Portrait, ScreenOrientation.LandscapeLeft, ScreenOrientation.Portrait])
            {
                Screen.Hold(held);
                Host.Run(0.3);
                yield return place.ActiveInTree;
            }
        }
    }

    [Fact]
    public void A_banner_s_time_is_its_own()
    {
        Global.CreateNotification("first", "", Colour.Black, () => diary.Add("first gone"));
        Global.CreateNotification("second", "", Colour.Black, () => diary.Add("second gone"), hideAfterSeconds: 2);
        // Without a time of its own the first banner is still there after five seconds.
        Host.Run(5);
        Assert.Equal("first", TitleOf(Global.genericNotification));
        Global.genericNotification.TouchToDismiss();
        Host.Run(1.5);
        // Its two seconds count from when it is shown, not from when it was created, or they would
        // have run out by now.
        Assert.Equal("second", TitleOf(Global.genericNotification));
        Host.Run(2);
        Assert.False(Global.genericNotification.currentlyActive);
        // The second banner left by itself, which does not call its action; the touch on the first
        // did.
        Assert.Equal(["first gone"], diary);
    }

    [Fact]
    public void Toasts_stack_up_never_twice_and_leave_in_time()
    {
        var overlay = Global.infoOverlay;
        string id = "";
        overlay.ShowTerm("one", timeout: 3);
        overlay.ShowTerm("two", onShowComplete: name => id = name);
        // A term already on screen adds no second toast and does not keep "one" beyond its three
        // seconds, as the check after 3.1 seconds shows.
        overlay.ShowTerm("one");
        Host.Run(0.1);
        Assert.Equal(["one", "two"], overlay.Toasts.Select(toast => toast.currentTerm));
        Assert.Equal([0.5f, 1f], overlay.Toasts.Select(toast => toast.Node.Get<CanvasGroup>()!.Alpha));
        // The identifier came through the callback above. The toast keeps its place and only its
        // words change; once it is removed, the same identifier gives false.
        Assert.True(overlay.UpdateToastIfExisting(id, "three"));
        Host.Run(3);
        Assert.Equal(["three"], overlay.Toasts.Select(toast => toast.currentTerm));
        overlay.RemoveAllToasts();
        overlay.ShowTerm("four");
        Host.Run(0.5);
        Assert.Equal(["four"], overlay.Toasts.Select(toast => toast.currentTerm));
        Assert.False(overlay.UpdateToastIfExisting(id, "five"));
    }

    [Fact]
    public void A_toast_hides_while_another_view_covers_its_own()
    {
        var overlay = Global.infoOverlay;
        // Seen runs half a second each time, so the clock moves with every check. "look" ends at 4
        // seconds although it is covered by then, and so does not return when the settings close.
        overlay.ShowTerm("walk", timeout: 10);
        overlay.ShowTerm("look", timeout: 4);
        Assert.Equal("walk, look", Seen());
        Global.settingsViewController.Show();
        Assert.Equal("", Seen());
        overlay.ShowTerm("saved", timeout: 9);
        Assert.Equal("saved", Seen());
        Host.Run(4);
        // Called at 5.5 seconds, this brings "walk" to the view now on top and lasts until 15.5.
        // At the last check, 13 seconds, the first "walk" and "saved" would both have ended at 10.
        overlay.ShowTerm("walk", timeout: 10);
        Assert.Equal("walk, saved", Seen());
        Global.settingsViewController.Hide();
        Assert.Equal("walk, saved", Seen());
        Host.Run(6);
        Assert.Equal("walk", Seen());

        string Seen()
        {
            Host.Run(0.5);
            return string.Join(", ", overlay.Toasts.Where(toast => toast.Node.ActiveInTree).Select(toast => toast.currentTerm));
        }
    }

    /// <summary>
    /// Relies on the title being the first text below the prompt's node.
    /// </summary>
    private static string TitleOf(Prompt prompt) => prompt.Node.FindAll<TextGraphic>()[0].Text;

    /// <summary>
    /// Finds the label by its translated words and clicks the button around it. The caller has to
    /// run the host before it can see the effect.
    /// </summary>
    private static void Press(string label)
    {
        var text = Global.genericPopup.Node.FindAll<TextGraphic>().First(text => text.Text == label);
        Pointer.Click(text.Node.Above<Button>()!.Node);
    }
}
