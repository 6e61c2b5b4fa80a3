using System.Numerics;

namespace Lumavo.Engine;

/// <summary>
/// The simulated screen reader. While it is active a tap reads what lies under the finger, a sideways swipe goes to
/// the next element, and a double tap presses the one that was read.
/// </summary>
public static class ScreenReader
{
    private static Node? frame;

    static ScreenReader() => Host.OnReset(() =>
    {
        IsEnabled = IsSystemReaderOn = false;
        StateChanged = null;
        FocusChanged = null;
        Focused = null;
        frame = null;
    });

    /// <summary>The app's own reading mode.</summary>
    public static bool IsEnabled { get; set => Switch(ref field, value); }

    /// <summary>The device's reader, switched in the simulation panel.</summary>
    public static bool IsSystemReaderOn { get; set => Switch(ref field, value); }

    public static bool IsActive => IsEnabled && IsSystemReaderOn;

    public static ReaderElement? Focused { get; private set; }

    public static event Action? StateChanged;
    public static event Action<ReaderElement?>? FocusChanged;

    /// <summary>What can be read now, in the order of the tree.</summary>
    public static List<ReaderElement> Elements
    {
        get
        {
            var found = new List<ReaderElement>();
            foreach (var root in Scenes.AllRoots())
                if (root.ActiveInTree) found.AddRange(root.FindAll<ReaderElement>());
            return found.FindAll(element => element.IsReachable);
        }
    }

    /// <summary>Reads the element that many places further on.</summary>
    public static void Move(int places)
    {
        var elements = Elements;
        if (elements.Count == 0) return;
        int at = Focused is null ? -1 : elements.IndexOf(Focused);
        int next = at < 0 ? 0 : Math.Clamp(at + places, 0, elements.Count - 1);
        elements[next].Select(repeat: true);
    }

    internal static void Focus(ReaderElement element)
    {
        if (Focused != element)
        {
            Focused = element;
            Reveal(element.Node);
            Mark(element.Node);
            FocusChanged.Raise(element);
        }
        Speech.Speak(element.Spoken);
    }

    /// <summary>The touches that would otherwise go to the UI.</summary>
    internal static void Take(Tap tap)
    {
        if (tap.Count == 2 && Focused.OrNull() is { } focused)
        {
            Pointer.Click(focused.Node);
            return;
        }
        if (Pointer.HitTest(tap.Position)?.Above<ReaderElement>() is { IsReachable: true } element) element.Select(repeat: true);
    }

    internal static void Take(Swipe swipe)
    {
        var way = swipe.Current - swipe.Start;
        if (swipe.IsSwipe && MathF.Abs(way.X) > MathF.Abs(way.Y)) Move(way.X > 0 ? 1 : -1);
    }

    private static void Switch(ref bool flag, bool to)
    {
        if (flag == to) return;
        flag = to;
        if (!IsActive)
        {
            Focused = null;
            Mark(null);
        }
        StateChanged.Raise();
    }

    private static void Reveal(Node node)
    {
        if (node is not { HasRect: true } || node.Parent?.Above<ScrollView>() is not { Content: { } content } view || !node.IsInside(content.Node)) return;
        var corners = node.Rect.WorldCorners;
        var (low, high) = (content.Node.ToLocal(corners[0]), content.Node.ToLocal(corners[2]));
        var local = content.Local;
        view.Reveal(new(low.X - local.X, local.Top - high.Y, high.X - low.X, high.Y - low.Y));
    }

    private static void Mark(Node? node)
    {
        frame.OrNull()?.Destroy();
        frame = null;
        if (node is not { HasRect: true }) return;
        frame = node.Child("Reader Frame");
        frame.Rect.Fill(-12);
        frame.Add(new LayoutElement { Ignored = true });
        frame.Add(new RoundedImage { Colour = Colour.Clear, Radii = new(30), TakesTouches = false });
        frame.Add(new Border { Colour = Colour.Hex("#1E73D8"), Width = 9 });
    }
}

/// <summary>Something that the reader can speak.</summary>
public sealed class ReaderElement : Component
{
    /// <summary>None speaks the text below the node.</summary>
    public string Text { get; set; } = "";

    internal string Spoken => Text.Length > 0 ? Text : Node.Find<TextGraphic>()?.Text ?? "";

    /// <summary>Enabled, and so are all groups above.</summary>
    internal bool IsReachable
    {
        get
        {
            if (!IsActiveAndEnabled) return false;
            for (var node = Node; node is not null; node = node.Parent)
                if (node.Get<ReaderGroup>() is { Enabled: false }) return false;
            return true;
        }
    }

    /// <summary>Takes the reader's focus and speaks; what has the focus already speaks only with <paramref name="repeat"/>.</summary>
    public void Select(bool repeat = false)
    {
        if (!ScreenReader.IsActive || !IsActiveAndEnabled || ScreenReader.Focused == this && !repeat) return;
        ScreenReader.Focus(this);
    }
}

/// <summary>Switched off, it keeps the reader out of everything below it.</summary>
public sealed class ReaderGroup : Component;
