using System.Numerics;
using Lumavo.Desktop.Script;
using Lumavo.Engine;

namespace Lumavo.Desktop.Tests;

public sealed class ReaderTests
{
    private const int Step = 48;

    /// <summary>After each step of a visit by ear, whatever a finger could press there is also found by the reader, and has a name.</summary>
    [Theory, InlineData("tablet"), InlineData("phone")]
    public void The_reader_reaches_all_that_a_finger_can_press(string device)
    {
        using var visit = Visit.Start(device: device);
        var silent = new List<string>();
        foreach (var line in File.ReadLines(Path.Combine(Tour.Root, "tests", "visits", "reader.txt")))
        {
            visit.Do(line);
            if (!ScreenReader.IsActive || !line.StartsWith("wait ", StringComparison.Ordinal)) continue;
            var read = ScreenReader.Elements;
            silent.AddRange(Pressable().Where(button => !read.Exists(element => button.IsInside(element.Node) && char.IsLetterOrDigit(element.Spoken[0])))
                .Select(button => $"{line}: {Sight.PathOf(button)}"));
        }
        Assert.True(silent.Count == 0, string.Join("\n", silent.Distinct()));
    }

    /// <summary>Found by feeling over the whole screen.</summary>
    private static HashSet<Node> Pressable()
    {
        var found = new HashSet<Node>();
        for (float x = Step / 2; x < Screen.Width; x += Step)
            for (float y = Step / 2; y < Screen.Height; y += Step)
                if (Pointer.HitTest(new Vector2(x, y))?.Above<Control>() is { IsInteractable: true } control) found.Add(control.Node);
        return found;
    }
}
