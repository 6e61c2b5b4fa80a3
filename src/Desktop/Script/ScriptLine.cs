/*
 * Turns one line of text into words and hands them out through a cursor. Parse splits the line
 * once; a command then reads its arguments from left to right with Takes, Text and Number, each
 * moving the cursor past what it accepts. End closes the reading by refusing leftovers. Missing,
 * malformed or surplus words surface as a UsageException.
 */
using System.Globalization;
using System.Text;

namespace Lumavo.Desktop.Script;

/// <summary>One line of a script: a command and its words, where quotes hold a text together.</summary>
public sealed class ScriptLine
{
    private readonly List<string> words;
    /// <summary>
    /// Word 0 is the command, so arguments start at 1. The cursor only moves forward: the order of
    /// reads is the order of arguments.
    /// </summary>
    private int next = 1;

    private ScriptLine(List<string> words) => this.words = words;

    public string Command => words[0];
    public bool HasMore => next < words.Count;

    /// <summary>Reads a line; null for blank lines and comments.</summary>
    public static ScriptLine? Parse(string line)
    {
        var words = Split(line);
        return words.Count == 0 ? null : new ScriptLine(words);
    }

    /// <summary>Whether the next word is this one; if so, it is taken.</summary>
    public bool Takes(string word)
    {
        if (!HasMore || words[next] != word) return false;
        next++;
        return true;
    }

    public string Text(string what) =>
        HasMore ? words[next++] : throw new UsageException($"{Command} needs {what}.");

    public float Number(string what, float? otherwise = null)
    {
        // The default serves only when no word is left; a word that is no finite number still
        // throws.
        if (!HasMore && otherwise is { } value) return value;
        var word = Text(what);
        return float.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) && float.IsFinite(number)
            ? number
            : throw new UsageException($"{Command} needs {what}, a number, not \"{word}\".");
    }

    /// <summary>Whether all the words that are left are numbers, this many of them.</summary>
    public bool HasNumbers(int count) =>
        words.Count - next == count
        && words.Skip(next).All(word => float.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out _));

    public void End()
    {
        if (HasMore) throw new UsageException($"{Command} doesn't take \"{words[next]}\".");
    }

    private static List<string> Split(string line)
    {
        var words = new List<string>();
        var word = new StringBuilder();
        var inWord = false;
        var quoted = false;
        for (var i = 0; i < line.Length; i++)
        {
            var letter = line[i];
            // Inside quotes a backslash keeps the next character as it is, except that n becomes a
            // line break. Outside quotes it is an ordinary letter.
            if (letter == '\\' && quoted && i + 1 < line.Length) word.Append(line[++i] == 'n' ? '\n' : line[i]);
            else if (letter == '"') (quoted, inWord) = (!quoted, true);
            else if (quoted || !char.IsWhiteSpace(letter) && (letter != '#' || inWord)) { word.Append(letter); inWord = true; }
            else
            {
                if (inWord) words.Add(word.ToString());
                word.Clear();
                inWord = false;
                if (letter == '#') return words;
            }
        }
        if (quoted) throw new UsageException("A quotation mark is never closed.");
        if (inWord) words.Add(word.ToString());
        return words;
    }
}
