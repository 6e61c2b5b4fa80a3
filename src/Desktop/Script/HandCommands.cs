/*
 * Plays the touches and keys of a script as a hand would make them. The constructor registers each
 * command with the player; a handler reads its words from the ScriptLine, feeds InputFeed and lets
 * the program run on through Pace, as input without steps between would come all at once. Gestures
 * that take time go through Over, which calls back with a share from 0 to 1. Places are in the
 * device's pixels, with y upwards, and ReadPlace converts a script's numbers to them.
 */
using System.Numerics;
using Lumavo.Engine;

namespace Lumavo.Desktop.Script;

/// <summary>What hands do with the device: touch, drag, pinch, twist, type.</summary>
internal sealed class HandCommands
{
    private const double TapTime = 0.08, GestureTime = 0.4, LongestGlide = 3, Patience = 1;

    /// <summary>Nobody finds the next thing to touch sooner.</summary>
    private const double Glance = 0.4;

    private readonly Pace pace;
    /// <summary>
    /// Minus infinity keeps the first tap from waiting, as adding Glance leaves it in the past.
    /// </summary>
    private double lastTap = double.NegativeInfinity;

    public HandCommands(ScriptPlayer player)
    {
        pace = player.Pace;
        player.Add("tap", Tap);
        player.Add("drag", Drag);
        player.Add("slide", Slide);
        player.Add("pinch", line => Spread(line.Number("a factor"), 0));
        player.Add("twist", line => Spread(1, line.Number("degrees")));
        player.Add("type", Type);
        player.Add("key", Strike);
        player.Add("pick", Pick);
        player.Add("away", LeaveFor);
    }

    private void Tap(ScriptLine line)
    {
        // Two numbers are taken at once as a place; only a name waits until its target stands
        // still.
        var place = line.HasNumbers(2) ? ReadPlace(line) : StillPlace(line.Text("a text, a term, a node's name or a place"));
        line.End();
        // Set before the touch, so the touch counts towards Glance: it takes 0.16 of the 0.4
        // seconds, and a tap by name right after it waits about 0.24 more.
        lastTap = Clock.RealTime;
        if (!Desk.TakesTouch(place))
        {
            // Turns device pixels into the desk's own. If the area began at x = -100 and were 640
            // wide on a desk of 1280, a place at 220 would become (220 + 100) * 1280 / 640 = 640.
            Desk.Click((place - Desk.Area.Position) * Desk.Size / Desk.Area.Size);
            pace.Pass(2 * TapTime);
            return;
        }
        InputFeed.Press(0, place);
        pace.Pass(TapTime);
        InputFeed.Release(0);
        pace.Pass(TapTime);
    }

    /// <summary>A person gives what is just appearing a moment, and doesn't aim at what still moves, such as a list after a swipe.</summary>
    private Vector2 StillPlace(string name)
    {
        ScriptException? refusal = null;
        Vector2? before = null;
        while (Clock.RealTime < lastTap + Glance) pace.Step();
        // Each round sets either a place or a refusal and clears the other. Two looks in a row
        // less than a pixel apart count as still. A refusal is borne only in the first second;
        // later it goes straight to the script.
        for (var (start, now) = (Clock.RealTime, Clock.RealTime); now < start + LongestGlide; now = Clock.RealTime)
        {
            try
            {
                var place = Sight.PlaceToTouch(Sight.Find(name));
                if (before is { } last && Vector2.Distance(place, last) < 1) return place;
                (before, refusal) = (place, null);
            }
            catch (ScriptException reason) when (now < start + Patience)
            {
                (before, refusal) = (null, reason);
            }
            pace.Step();
        }
        // After three seconds a target that still moves is touched where it was seen last.
        return before ?? throw refusal!;
    }

    private void Drag(ScriptLine line)
    {
        // The four numbers are read in the order written, x before y, start before end.
        var (from, to) = (ReadPlace(line), ReadPlace(line));
        InputFeed.Press(0, from);
        pace.Step();
        Over(line.Number("seconds", 0.3f), share => InputFeed.Move(0, Vector2.Lerp(from, to, share)));
        InputFeed.Release(0);
        pace.Step();
    }

    private void Slide(ScriptLine line)
    {
        var name = line.Text("a slider's name");
        var value = line.Number("a value");
        line.End();
        // Called only for the wait; the place itself isn't used, since the finger goes to the
        // handle.
        StillPlace(name);
        if (Sight.Find(name).Find<Slider>() is not { } slider) throw new ScriptException($"\"{name}\" is no slider.");
        var way = slider.Handle!.Node.Parent!;
        // Both ends are worked out before the finger goes down, because the drag changes
        // slider.Value.
        var (from, to) = (PlaceOf(slider.Value), PlaceOf(value));
        InputFeed.Press(0, from);
        pace.Step();
        Over(GestureTime, share => InputFeed.Move(0, Vector2.Lerp(from, to, share)));
        InputFeed.Release(0);
        pace.Step();

        Vector2 PlaceOf(float at)
        {
            var track = way.Rect.Local;
            // From 0 to 10, a value of 2.5 lies a quarter along the track, at half its height.
            return Pointer.ScreenPoint(way, track.Position + track.Size * new Vector2((at - slider.Minimum) / (slider.Maximum - slider.Minimum), 0.5f));
        }
    }

    // Two fingers on a circle about the middle of the screen; anticlockwise turns are positive.
    private void Spread(float factor, float degrees)
    {
        if (factor <= 0) throw new UsageException("pinch needs a factor above 0: 2 spreads the fingers, 0.5 brings them together.");
        // Keeps the wider end of the gesture at a fifth of the shorter side. With 800 pixels,
        // factor 2 goes from 80 to 160 and factor 0.5 from 160 to 80.
        var start = Math.Min(Screen.Width, Screen.Height) * 0.2f / Math.Max(1, factor);
        for (var finger = 0; finger < 2; finger++) InputFeed.Press(finger, Place(finger, 0));
        pace.Step();
        Over(GestureTime, share =>
        {
            for (var finger = 0; finger < 2; finger++) InputFeed.Move(finger, Place(finger, share));
        });
        for (var finger = 0; finger < 2; finger++) InputFeed.Release(finger);
        pace.Step();

        Vector2 Place(int finger, float share)
        {
            // Finger 1 is half a turn ahead, so the two stay opposite each other. Halfway through
            // a twist of 90 degrees both have turned by 45.
            var (sine, cosine) = MathF.SinCos((finger + degrees * share / 180) * MathF.PI);
            // The power makes the spread grow by equal ratios: halfway to factor 4 the distance
            // has doubled.
            return Screen.Size / 2 + new Vector2(cosine, sine) * start * MathF.Pow(factor, share);
        }
    }

    /// <summary>Answers the page that asks for a file, or else the next one that would.</summary>
    private void Pick(ScriptLine line)
    {
        var path = Path.GetFullPath(line.Text("a file"));
        if (!File.Exists(path)) throw new ScriptException($"There is no file {path}.");
        Picker.Choose(path);
        pace.Step();
    }

    /// <summary>The device goes into the pocket and comes out again.</summary>
    private void LeaveFor(ScriptLine line)
    {
        var seconds = line.Number("seconds");
        App.SetFocus(false);
        pace.Pass(seconds);
        App.SetFocus(true);
        pace.Step();
    }

    private void Type(ScriptLine line)
    {
        // Each line break becomes a stroke of Enter, and an empty line gives nothing but that
        // stroke.
        var lines = line.Text("a text").Split('\n');
        for (var i = 0; i < lines.Length; i++)
        {
            if (i > 0) Strike(Key.Enter, 0);
            if (lines[i].Length > 0) InputFeed.Type(lines[i]);
            pace.Step();
        }
    }

    private void Strike(ScriptLine line)
    {
        var name = line.Text("a key");
        // GetNames sorts by value, so Skip(1) drops None from the list as long as None has the
        // lowest one.
        if (!Enum.TryParse<Key>(name, ignoreCase: true, out var key) || key == Key.None)
            throw new UsageException($"There is no key {name}. Known are: {string.Join(", ", Enum.GetNames<Key>().Skip(1))}.");
        Strike(key, line.Number("seconds", 0));
    }

    private void Strike(Key key, double seconds)
    {
        InputFeed.KeyDown(key);
        // Even with 0 seconds the key is held for one step before it is let go.
        pace.Step();
        pace.Pass(seconds);
        InputFeed.KeyUp(key);
        pace.Step();
    }

    private void Over(double seconds, Action<float> move)
    {
        var start = Clock.RealTime;
        for (var share = 0f; share < 1;)
        {
            // The added sixtieth makes the first move leave the start. Over 0.4 seconds at 60
            // steps a second the first share is about 0.04, and some 24 moves follow in all. The
            // last share is exactly 1, so the gesture ends on its target; 0 seconds gives a single
            // move there.
            share = seconds > 0 ? (float)Math.Min(1, (Clock.RealTime - start + 1 / 60.0) / seconds) : 1;
            move(share);
            pace.Step();
        }
    }

    /// <summary>Scripts count as their screenshots do: pixels of the window, from the top left.</summary>
    private static Vector2 ReadPlace(ScriptLine line) =>
        Desk.ToDevice(new Vector2(line.Number("a place (x)"), Desk.Size.Y - line.Number("a place (y)")));
}
