/*
 * Sorts the runs of a line from reading order into their order on screen. Each run gets a level,
 * even for left to right and odd for right to left, and stretches are then reversed from the
 * highest level down. The input list stays untouched.
 */
using Topten.RichTextKit;

namespace Lumavo.Engine;

/// <summary>The order in which the runs of a line stand from left to right.</summary>
internal static class VisualOrder
{
    public static FontRun[] Of(IReadOnlyList<FontRun> runs, bool isRightToLeft)
    {
        var ordered = new FontRun[runs.Count];
        for (int i = 0; i < ordered.Length; i++) ordered[i] = runs[i];
        if (ordered.Length < 2) return ordered;

        Span<int> levels = ordered.Length <= 64 ? stackalloc int[ordered.Length] : new int[ordered.Length];
        int highest = 0;
        for (int i = 0; i < ordered.Length; i++)
        {
            levels[i] = Level(ordered[i], i > 0 ? levels[i - 1] : 0, isRightToLeft);
            highest = Math.Max(highest, levels[i]);
        }
        for (int level = highest; level > 0; level--)
            for (int i = 0; i < ordered.Length; i++)
            {
                if (levels[i] < level) continue;
                int end = i;
                while (end + 1 < ordered.Length && levels[end + 1] >= level) end++;
                Array.Reverse(ordered, i, end - i + 1);
                // The levels turn with the runs, so that the lower passes still match them. In
                // left-to-right text, a word, Hebrew, a number and a word have levels 0, 1, 2, 0,
                // and the number ends up left of the Hebrew.
                levels[i..(end + 1)].Reverse();
                i = end;
            }
        return ordered;
    }

    private static int Level(FontRun run, int before, bool isRightToLeft)
    {
        if (run.RunKind == FontRunKind.TrailingWhitespace) return isRightToLeft ? 1 : 0;
        if (run.Direction == TextDirection.RTL) return 1;
        if (isRightToLeft) return 2;
        // A number belongs to the right-to-left words before it.
        return before > 0 && IsNumber(run) ? 2 : 0;
    }

    /// <summary>
    /// One letter rules a run out, so "12:30" is a number and "12a" is not.
    /// </summary>
    private static bool IsNumber(FontRun run)
    {
        bool hasDigit = false;
        foreach (int character in run.CodePoints)
        {
            if (character < 0x10000 && char.IsLetter((char)character)) return false;
            hasDigit |= character < 0x10000 && char.IsDigit((char)character);
        }
        return hasDigit;
    }
}
