/*
 * Lets a script use the program through its screen reader, by swipes and double taps alone. The
 * constructor registers "read" and "press" with the player and offers what was spoken and what
 * could be read as states. Both commands feed touches to InputFeed and let time go by through the
 * player's Pace, so that the reader can follow.
 */
using System.Numerics;
using Lumavo.Engine;
using Newtonsoft.Json.Linq;

namespace Lumavo.Desktop.Script;

/// <summary>What somebody does who listens to the screen instead of looking at it.</summary>
internal sealed class EarCommands : IDisposable
{
    private const float SwipeLength = 300;
    private const double TapTime = 0.05, Pause = 0.5, Patience = 5;

    private readonly Pace pace;

    /// <summary>Everything since the command "state" told it last.</summary>
    private readonly List<string> said = [];

    public EarCommands(ScriptPlayer player)
    {
        pace = player.Pace;
        // Dispose can take this off again because delegates for the same method of the same list
        // are equal; the list must therefore stay the same object.
        Speech.Began += said.Add;
        player.Add("read", ReadUntil);
        player.Add("press", _ => Press());
        player.AddState("said", () => new JArray(said));
        player.TellsState += said.Clear;
        player.AddState("readable", () => ScreenReader.IsActive ? new JArray(ScreenReader.Elements.Select(element => element.Spoken)) : null);
    }

    public void Dispose() => Speech.Began -= said.Add;

    /// <summary>Swipes on until the text is read; gives up after a full round, unless another view comes meanwhile.</summary>
    private void ReadUntil(ScriptLine line)
    {
        var text = line.Text("a text");
        line.End();
        if (!ScreenReader.IsActive) throw new ScriptException("The screen reader is off; F7 switches it on.");
        var heard = new List<ReaderElement>();
        // Text that is already in focus needs no swipe. The five seconds alone don't end the
        // search: with A, B and C to read, it gives up only when a swipe lands on one of them
        // again after that time.
        for (var end = Clock.RealTime + Patience; !IsMeant(text);)
        {
            Swipe();
            if (ScreenReader.Focused is not { } focused || !heard.Contains(focused)) heard.Add(ScreenReader.Focused!);
            else if (Clock.RealTime > end)
            {
                var told = heard.OfType<ReaderElement>().Where(element => element.Exists()).Select(element => element.Spoken);
                throw new ScriptException($"\"{text}\" isn't read. It reads: {string.Join(" | ", told)}");
            }
        }
    }

    /// <summary>
    /// Looks for the text as written, or as a term's translation, with case counting. An empty
    /// translation must be left out, as every string contains the empty one.
    /// </summary>
    private static bool IsMeant(string text) =>
        ScreenReader.Focused.OrNull()?.Spoken is { } spoken
        && (spoken.Contains(text, StringComparison.Ordinal) || Localisation.Translate(text) is { Length: > 0 } term && spoken.Contains(term, StringComparison.Ordinal));

    private void Swipe()
    {
        var from = Screen.Size / 2;
        InputFeed.Press(0, from);
        pace.Pass(TapTime);
        InputFeed.Move(0, from + new Vector2(SwipeLength, 0));
        InputFeed.Release(0);
        pace.Pass(TapTime);
    }

    /// <summary>A double tap, wherever the finger happens to be.</summary>
    private void Press()
    {
        for (var i = 0; i < 2; i++)
        {
            InputFeed.Press(0, Screen.Size / 2);
            pace.Pass(TapTime);
            InputFeed.Release(0);
            pace.Pass(TapTime);
        }
        pace.Pass(Pause);
    }
}
