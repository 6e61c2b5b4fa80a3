/*
 * Checks a quiz, a card game and the writing of times. Ask builds a quiz whose answers and
 * verdicts write into the log, so a run of taps can be compared as one text. The card tests work
 * through screen points: Drag moves a finger between two of them, and the cards' parents tell
 * where they ended up. Time in the game is the time that Host.Run lets pass, drags included.
 */
using System.Numerics;

namespace Lumavo.Tests.Interactive;

public sealed class QuizTests : InteractiveTest
{
    /// <summary>
    /// The "answer" node has no parent, as it is a template to be copied for each answer. Its
    /// switch logs "+" when it goes on and "-" when it goes off.
    /// </summary>
    private const string Panel = """
        {"id": "panel", "parent": "thing", "rect": {"sizeDelta": [400, 400]}, "components": [{"type": "Canvas"}]},
        {"id": "answers", "parent": "panel"}, {"id": "submit", "parent": "panel", "components": [{"type": "Button"}]},
        {"id": "answer", "components": [{"type": "Button"}, {"type": "Label"}, {"type": "ContentSwitch", "identifier": "q", "onSwitchOn": "log.Write('+')", "onSwitchOff": "log.Write('-')"}]},
        """;

    /// <summary>
    /// Answers 0 and 2 are correct and 1 is wrong. The flag is spelled out because a C# bool would
    /// be written as "True", which isn't JSON.
    /// </summary>
    private ContentQuiz Ask(bool severalAnswers) => PutUp($$"""
        {"type": "ContentQuiz", "_answerContainer": "answers", "_answerButtonTemplate": "answer", "_submitButton": "submit", "_multipleSelectableAnswers": {{(severalAnswers ? "true" : "false")}},
         "_answerList": [{"AnswerTestTerm": "Button.Okay", "isCorrect": true}, {"AnswerTestTerm": "Button.Cancel"}, {"AnswerTestTerm": "no such term", "isCorrect": true}],
         "OnCorrectAnswer": "log.Write('right')", "OnWrongAnswer": "log.Write('wrong')"}
        """, Panel).Get<ContentQuiz>()!;

    /// <summary>The buttons tapped, s being the one that submits.</summary>
    [Theory]
    [InlineData(false, "1", "+ wrong ")]
    [InlineData(false, "10", "+ wrong - + right ")]
    [InlineData(false, "00", "+ right - ")]
    [InlineData(true, "s0s", "+ right ")]
    [InlineData(true, "02s", "+ + right ")]
    [InlineData(true, "01s1s", "+ + wrong - right ")]
    public void Answers_are_judged_at_once_or_together(bool severalAnswers, string taps, string heard)
    {
        var quiz = Ask(severalAnswers);
        var submit = quiz._submitButton!;
        // The submit button exists for several answers only, and can't be pressed before something
        // is chosen; that is why the first s in "s0s" leaves no trace.
        Assert.Equal((severalAnswers, false), (submit.Node.Active, submit.Interactable));
        foreach (char tap in taps)
        {
            // With a single answer, "10" logs "+ wrong", then "-" as the old choice goes off, then
            // "+ right". With several, "0" alone is already right: a wrong choice spoils the
            // result, a missing one doesn't.
            if (tap == 's') Pointer.Click(submit.Node);
            else Pointer.Click(quiz._answerContainer!.Children[tap - '0']);
        }
        Assert.Equal(heard, Heard);
    }

    [Fact]
    public void Each_answer_has_its_own_mark_and_says_nothing_without_a_translation()
    {
        var answers = Ask(severalAnswers: true)._answerContainer!.Children;
        // The identifier is the template's "q" with the answer's index added.
        Assert.Equal(["q0", "q1", "q2"], answers.Select(answer => answer.Get<ContentSwitch>()!.identifier));
        Assert.Equal("", answers[2].Get<Label>()!.Text);
    }

    [Fact]
    public void A_card_follows_the_finger_on_a_canvas_in_the_room_and_stays_where_it_fits()
    {
        var cards = Take("cards");
        Eye = new(0, 1.28f, -1.2f);
        LookTowards(new(0, 1.28f, 0));
        Host.Run(0.2);
        var card = cards.FindNode("card-hammer")!;
        // Taken before the card moves, since the second drag starts from the same point; the check
        // that the card is home to within a pixel makes that possible.
        Vector2 from = Pointer.ScreenPoint(card);
        Vector2 wrong = Pointer.ScreenPoint(cards.FindNode("place-lamp")!), right = Pointer.ScreenPoint(cards.FindNode("place-hammer")!);
        foreach (var canvas in Canvas.All.ToArray()) canvas.Enabled &= canvas.Node.IsInside(Scene);

        Drag(from, wrong, () => Assert.Equal(wrong.X, Pointer.ScreenPoint(card).X, 15f));
        Host.Run(1);
        Assert.Equal("home-hammer", card.Parent!.Name);
        Assert.Equal(from.X, Pointer.ScreenPoint(card).X, 1f);
        Drag(from, right, () => { });
        Host.Run(1);
        // A card that fits hangs under the place's rest node without any offset of its own.
        Assert.Equal(("rest-hammer", Vector2.Zero), (card.Parent.Name, card.Rect.Anchored));
        Assert.Equal("1", cards.FindNode("points")!.Get<Label>()!.Text);
    }

    [Fact]
    public void The_card_game_ends_with_the_last_card_or_with_the_sand_and_begins_anew()
    {
        var cards = Take("cards");
        Eye = new(0, 1.28f, -1.2f);
        LookTowards(new(0, 1.28f, 0));
        Host.Run(0.2);
        foreach (var canvas in Canvas.All.ToArray()) canvas.Enabled &= canvas.Node.IsInside(Scene);
        Node again = cards.FindNode("again")!, time = cards.FindNode("time")!;
        void Move(string card, string place) =>
            Drag(Pointer.ScreenPoint(cards.FindNode("card-" + card)!), Pointer.ScreenPoint(cards.FindNode("place-" + place)!), () => { });
        // Each drag takes 0.4 seconds, so three take 1.2. A clock still running from the first
        // drag after another 3 would show 00:04, so the limit of 00:03 below needs it to stop with
        // the last card.
        foreach (string thing in new[] { "lamp", "fish", "hammer" }) Move(thing, thing);
        Host.Run(3);
        string needed = time.Get<Label>()!.Text;
        Assert.True(again.Active);
        Pointer.Click(again);
        Assert.Equal((false, "00:00", "home-fish"), (again.Active, time.Get<Label>()!.Text, cards.FindNode("card-fish")!.Parent!.Name));
        Move("fish", "lamp");
        // The wrong move and this wait come to about 59.4 seconds, just short of the end; 3 more
        // pass the minute, and the clock must stand at 01:00 and not run on.
        Host.Run(59);
        Assert.False(again.Active);
        Host.Run(3);
        Assert.Equal((true, "01:00"), (again.Active, time.Get<Label>()!.Text));
        Assert.InRange(needed, "00:00", "00:03");
    }

    /// <summary>
    /// Fractions are cut off towards zero, so 9.99 gives 9 and -5.5 gives 5 with the sign put in
    /// front. -700 is 11 minutes and 40 seconds, and minutes run past 99 without turning into
    /// hours.
    /// </summary>
    [Theory]
    [InlineData(65, "01:05")]
    [InlineData(9.99f, "00:09")]
    [InlineData(-5.5f, "-00:05")]
    [InlineData(-700, "-11:40")]
    [InlineData(6000, "100:00")]
    public void Times_are_minutes_and_seconds(float seconds, string expected)
    {
        var writer = new Node("Time").Add(new ContentUITextUpdater { textcomponet = new Node("Label").Add(new Label()) });
        writer.SetTimeText(seconds);
        Assert.Equal(expected, writer.GetText());
    }

    /// <summary>
    /// Ten steps of 0.03 seconds with 0.05 before and after. The last step lands exactly on the
    /// target, and onTheWay runs there while the finger is still down.
    /// </summary>
    private static void Drag(Vector2 from, Vector2 to, Action onTheWay)
    {
        InputFeed.Press(0, from);
        Host.Run(0.05);
        for (int step = 1; step <= 10; step++)
        {
            InputFeed.Move(0, Vector2.Lerp(from, to, step / 10f));
            Host.Run(0.03);
        }
        onTheWay();
        InputFeed.Release(0);
        Host.Run(0.05);
    }
}
