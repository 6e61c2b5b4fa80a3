namespace Lumavo.Engine;

/// <summary>
/// The simulated screen reader. While it is active, a touch reads what lies under the finger, a sideways swipe goes to
/// the next element, and a double tap anywhere presses the one that was read. Nothing else hears these touches.
/// </summary>
public static class ScreenReader
{
    /// <summary>Seconds between two looks whether the focus can still be reached, and how long it may be gone: views change places in between.</summary>
    private const double LookEvery = 0.2, MayBeGone = 0.45;

    private static double nextLook, goneSince;

    /// <summary>Where the last swipe led; what comes up in the place of something gone is its neighbour.</summary>
    private static int place;

    private static ReaderElement? candidate;

    /// <summary>What came by itself and is on the screen as well is said once.</summary>
    private static string announced = "";

    static ScreenReader() => Host.OnReset(() =>
    {
        IsEnabled = IsSystemReaderOn = IsActive = false;
        StateChanged = SystemReaderChanged = null;
        FocusChanged = null;
        Focused = candidate = null;
        nextLook = place = 0;
        announced = "";
        goneSince = double.PositiveInfinity;
    });

    /// <summary>The app's own reading mode.</summary>
    public static bool IsEnabled { get; set => Switch(ref field, value); }

    /// <summary>Whether it reads. The app decides: it may leave reading to a host.</summary>
    public static bool IsActive { get; set => Switch(ref field, value); }

    /// <summary>The device's reader, switched by whoever sits at the desk.</summary>
    public static bool IsSystemReaderOn
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            SystemReaderChanged.Raise();
        }
    }

    public static ReaderElement? Focused { get; private set; }

    /// <summary>The mode or the reading itself was switched.</summary>
    public static event Action? StateChanged;

    public static event Action? SystemReaderChanged;
    public static event Action<ReaderElement?>? FocusChanged;

    /// <summary>What can be read now: the front-most view first, each in the order of its tree.</summary>
    public static List<ReaderElement> Elements => ReaderSight.Everything();

    /// <summary>Reads the element that many places further on; after the last comes the first.</summary>
    public static void Move(int places)
    {
        var elements = Elements;
        if (elements.Count == 0) return;
        int at = Focused.OrNull() is { } focused ? elements.IndexOf(focused) : -1;
        if (at < 0) at = places > 0 ? place - 1 : place;
        place = Focused is null ? 0 : (at + places + elements.Count) % elements.Count;
        elements[place].Select(repeat: true);
    }

    /// <summary>Does what a finger on the focused element would do.</summary>
    public static void Press()
    {
        if (Focused.OrNull() is not { } focused || !ReaderSight.IsReachable(focused)) return;
        string before = focused.Spoken;
        // What comes of it is news, even if the same was said before.
        announced = "";
        if (focused.Node.Get<TextField>() is { } field) field.BeginEdit();
        else Pointer.Click(focused.Node);
        if (focused.Exists() && focused.IsActiveAndEnabled && focused.Spoken is var now && now != before) Speech.Speak(now);
    }

    /// <summary>What comes by itself is said after the present sentence, and the focus stays where it is.</summary>
    /// <param name="holds">Asked when its turn comes; what no longer holds stays unsaid.</param>
    public static void Announce(string text, Func<bool>? holds = null)
    {
        text = ReaderWords.Spell(text);
        if (!IsActive || text == announced || Focused.OrNull()?.Spoken == text) return;
        announced = text;
        Speech.Add(text, holds);
    }

    /// <summary>What lies under a finger, by name, also while the reader is off.</summary>
    public static string NameAt(System.Numerics.Vector2 place) => ReaderSight.At(place) is { } element ? ReaderWords.NameOf(element) : "";

    /// <summary>The first words below a node that can be read now, else whatever else is there.</summary>
    public static ReaderElement? FirstIn(Node node)
    {
        var inside = Elements.FindAll(element => element.Node.IsInside(node));
        return inside.Find(element => element.IsLabel) ?? inside.FirstOrDefault();
    }

    internal static void Focus(ReaderElement element)
    {
        goneSince = double.PositiveInfinity;
        if (Focused != element)
        {
            Focused = element;
            ReaderSight.Reveal(element.Node);
            ReaderFrame.Show(element.Node);
            FocusChanged.Raise(element);
        }
        if (element.Spoken is var words && words != announced) Speech.Speak(words);
        announced = "";
    }

    /// <summary>Each frame, after the hands.</summary>
    internal static void Step()
    {
        if (!IsActive) return;
        ReaderHand.Step();
        ReaderFrame.Follow();
        if (Clock.RealTime < nextLook) return;
        nextLook = Clock.RealTime + LookEvery;
        if (Focused.OrNull() is { } focused && ReaderSight.IsReachable(focused)) goneSince = double.PositiveInfinity;
        else if (double.IsInfinity(goneSince)) goneSince = Clock.RealTime;
        else if (Clock.RealTime - goneSince >= MayBeGone) BeginAnew();
    }

    /// <summary>Reads the first words of what lies in front.</summary>
    public static void ReadFromStart() => FirstWords()?.Select(repeat: true);

    private static ReaderElement? FirstWords()
    {
        var elements = Elements;
        return elements.Find(static element => ReaderWords.Below(element.Node).Length > 0) ?? elements.FirstOrDefault();
    }

    /// <summary>Another view has come: it is read from its first words on.</summary>
    private static void BeginAnew()
    {
        if (FirstWords() is not { } first) return;
        // A view that is still being laid out shows its parts one after the other.
        if (candidate == first) first.Select(repeat: true);
        candidate = first;
    }

    private static void Switch(ref bool flag, bool to)
    {
        if (flag == to) return;
        flag = to;
        if (!IsActive)
        {
            Focused = null;
            ReaderHand.LetGo();
            ReaderFrame.Hide();
            Speech.Stop();
        }
        // The arrow keys lead through the screen now.
        else Keys.Listener?.EndEdit(EditEnd.Deselected);
        StateChanged.Raise();
    }
}
