/*
 * Turns the command line into one unchanging record that the start of the program goes by. Parse
 * begins with the defaults and folds each option into a new copy; a word it can't follow ends it
 * with a UsageException, which Launcher.Run tells on the terminal and answers with status 1.
 * Launcher then makes further copies: it fills in Data, Album and Anchors, the last two having no
 * option here, and swaps Showing and Script when there is no display. Script commands throw
 * UsageException too, for values they can't use.
 */
namespace Lumavo.Desktop;

/// <summary>What the command line says.</summary>
public sealed record Options
{
    public string Edition { get; init; } = "demo";
    /// <summary>
    /// Null when not given; PlaceDoor.Open takes a null name for "town".
    /// </summary>
    public string? Place { get; init; }
    public string Device { get; init; } = "tablet";
    /// <summary>
    /// Absolute if given, since Parse resolves it against the working directory. While it is null,
    /// Launcher takes the user's own folder for a person at a window, and otherwise a temporary one
    /// that it deletes afterwards.
    /// </summary>
    public string? Data { get; init; }

    /// <summary>Where pictures and films are kept; none keeps them in the data folder.</summary>
    public string? Album { get; init; }

    /// <summary>Where anchors lie that other copies find, too; none keeps them with the device.</summary>
    public string? Anchors { get; init; }

    /// <summary>
    /// Kept as typed: the callback in Program tries server and relay, and refuses bad ones, before
    /// it loads the edition.
    /// </summary>
    public string? Server { get; init; }
    public string? Relay { get; init; }
    public string? Link { get; init; }
    public string Title { get; init; } = "Lumavo";

    /// <summary>Which of how many windows; none has the desktop to itself.</summary>
    public (int Number, int Count)? Tile { get; init; }

    /// <summary>
    /// Null means that a person plays, which needs a window: without one, Launcher.RunOnce refuses
    /// to go on.
    /// </summary>
    public string? Script { get; init; }
    /// <summary>
    /// The last of --headless and --offscreen wins. Only while this is Window does Launcher catch a
    /// WindowException and start again with Pictures.
    /// </summary>
    public Showing Showing { get; init; } = Showing.Window;
    public bool RealPace { get; init; }
    public bool Developer { get; init; }
    public bool Help { get; init; }

    /// <summary>
    /// Nothing ties this text to the switch in Parse or to the names that the script commands
    /// register, so a new option or command has to be written here by hand as well.
    /// </summary>
    public const string HelpText = """
        Lumavo: walk through a simulated town with a guide in your hand.

          ./run [OPTIONS]

          --edition NAME|DIR     the guide's content and look: a folder of editions/ or your own
          --place NAME|DIR       the town to walk through: a folder of places/ or your own
          --device NAME          what you hold in your hand: tablet (as if you say nothing), phone or small-phone
          --data DIR             where settings, downloads and pictures are kept; each folder is a device of its own,
                                 and each edition an app of its own on it
          --server URL           take tours and media from this server, as ./serve prints it
          --relay LINE           walk with a group: take this relay, as ./relay prints it
          --link LINK            open the program with a link, e.g. one that joins a shared tour
          --title TEXT           what stands above the window
          --tile N/COUNT         stand beside other copies' windows, as the Nth of so many
          --developer            write logs; F3 opens the log window, F4 aids for the camera view, F5 counts frames

        In the window: the mouse is your finger, W A S D walks, the right button looks round, G takes you
        to the chosen place, F1 shows all keys.

          --script FILE|-        play commands, one a line, from a file or from standard input
          --headless             without a window, as fast as it can; draws nothing
          --offscreen            likewise, but can take pictures
          --pace real            keeps step with the real clock all the same

        Commands: tap "TEXT" · tap X Y · drag X1 Y1 X2 Y2 SECONDS · slide "NAME" VALUE · pinch FACTOR · twist DEGREES
        type "TEXT" · key NAME · walk-to station "TITLE" [METRES] · walk X Z · look-at "THING" · look YAW PITCH · orbit DEGREES · link "ADDRESS"
        wait SECONDS · wait-for "TEXT" [SECONDS] · wait-for state KEY VALUE [SECONDS] · expect "TEXT" · expect-not "TEXT"
        expect state KEY VALUE · state · resources · frames · screenshot FILE.png · away SECONDS · restart
        read "TEXT" (swipes on until the screen reader says it; F7 switches that on) · press (what it read)
        pick FILE (answers the open or the next question for a file)
        Each answers with a line of JSON; the first that fails ends the run. Places (X Y) are pixels from the top
        left of a screenshot, which is 1280 wide and 800 high.

        Without a window the program's clock stands still while files, films and pictures are being read, for up to
        a minute each: a command may take long, and "frames" tells the longest wait as "longest ms".
        """;

    /// <summary>
    /// Reads from left to right, so a repeated option keeps its last value. --help doesn't end the
    /// reading: an unknown word after it still throws, and then no help is printed.
    /// </summary>
    public static Options Parse(IReadOnlyList<string> arguments)
    {
        var options = new Options();
        for (var i = 0; i < arguments.Count; i++)
        {
            // An arm that takes a value moves i on by itself. For "--device phone --help", i is 0
            // at the switch and 1 after OneOf, and the loop's own step brings it to 2, where
            // --help stands.
            options = arguments[i] switch
            {
                "--edition" => options with { Edition = Folder() },
                "--place" => options with { Place = Folder() },
                "--device" => options with { Device = OneOf("tablet", "phone", "small-phone") },
                "--data" => options with { Data = Path.GetFullPath(Folder()) },
                "--server" => options with { Server = Value() },
                "--relay" => options with { Relay = Value() },
                "--link" => options with { Link = Value() },
                "--title" => options with { Title = Value() },
                "--tile" => options with { Tile = Part() },
                "--script" => options with { Script = Value() },
                "--headless" => options with { Showing = Showing.Nothing },
                "--offscreen" => options with { Showing = Showing.Pictures },
                "--pace" => options with { RealPace = OneOf("real") == "real" },
                "--developer" => options with { Developer = true },
                "--help" or "-h" => options with { Help = true },
                var other => throw new UsageException($"There is no option {other}."),
            };

            // Moves i before it reads, so that afterwards arguments[i - 1] is the option's name;
            // the messages of the functions below rely on that, too. It takes whatever comes next,
            // even an empty word or one that begins with dashes.
            string Value() =>
                ++i < arguments.Count ? arguments[i] : throw new UsageException($"{arguments[i - 1]} needs a value.");

            // An empty word stops here, because Path.GetFullPath would throw an ArgumentException
            // on it, which Launcher.Run doesn't catch.
            string Folder() => Value() is { Length: > 0 } value ? value : throw new UsageException($"{arguments[i - 1]} needs the name of a folder.");

            (int, int) Part() =>
                Value().Split('/') is [var number, var count] && int.TryParse(number, out int nth) && int.TryParse(count, out int all) && nth > 0 && nth <= all
                    ? (nth, all) : throw new UsageException($"{arguments[i - 1]} needs two numbers, as in 2/3.");

            // Compares exactly: Phone is refused where phone is taken. With the single choice of
            // --pace it gives "real" or throws, so that option can only switch RealPace on.
            string OneOf(params string[] choices) =>
                Value() is var value && choices.Contains(value) ? value
                : throw new UsageException($"{arguments[i - 1]} is one of: {string.Join(", ", choices)}.");
        }
        return options;
    }
}

/// <summary>Where the program's picture goes.</summary>
public enum Showing { Window, Pictures, Nothing }

/// <summary>The command line or a script line that can't be followed, said so that its writer can mend it.</summary>
public sealed class UsageException(string message) : Exception(message);
