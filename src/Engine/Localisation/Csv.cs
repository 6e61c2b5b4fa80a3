using System.Text;

namespace Lumavo.Engine;

/// <summary>
/// Rows of comma-separated values, with quotes around values that hold commas, quotes or line breaks. Spreadsheets of many
/// countries part them by semicolons or tabs instead, and save letters in a way of their own; they are read alike.
/// </summary>
public static class Csv
{
    private const string Separators = ",;\t";

    private static readonly UTF8Encoding Strict = new(encoderShouldEmitUTF8Identifier: false, throwOnInvalidBytes: true);

    /// <summary>What a sheet's file says.</summary>
    public static string TextOf(byte[] file)
    {
        const int windowsLatin = 1252;
        try
        {
            return Decode(Strict);
        }
        catch (DecoderFallbackException)
        {
            return Decode(CodePagesEncodingProvider.Instance.GetEncoding(windowsLatin)!);
        }

        string Decode(Encoding encoding)
        {
            using var reader = new StreamReader(new MemoryStream(file), encoding);
            return reader.ReadToEnd();
        }
    }

    /// <summary>Throws a <see cref="FormatException"/> that names the line where a quotation mark is out of place.</summary>
    public static List<string[]> Read(string text)
    {
        var rows = new List<string[]>();
        var row = new List<string>();
        var value = new StringBuilder();
        var quoted = false;
        int line = 1, opened = 0;
        // The first one in the headings; these hold none themselves.
        char separator = text.AsSpan().IndexOfAny(Separators + "\n") is >= 0 and var place && text[place] != '\n' ? text[place] : ',';

        for (var i = text.StartsWith('\uFEFF') ? 1 : 0; i < text.Length; i++)
        {
            var letter = text[i];
            if (letter == '\n') line++;
            if (quoted)
            {
                if (letter != '"') value.Append(letter);
                else if (i + 1 < text.Length && text[i + 1] == '"') value.Append(text[i++]);
                else if (i + 1 < text.Length && text[i + 1] != separator && text[i + 1] is not ('\r' or '\n')) throw Stray();
                else quoted = false;
                continue;
            }
            switch (letter)
            {
                case '"' when value.Length == 0:
                    (quoted, opened) = (true, line);
                    break;
                case var end when end == separator: EndValue(); break;
                case '\n': EndRow(); break;
                case '\r' when i + 1 < text.Length && text[i + 1] == '\n': break;
                default: value.Append(letter); break;
            }
        }
        if (quoted) throw Stray();
        if (value.Length > 0 || row.Count > 0) EndRow();
        return rows;

        FormatException Stray() => new($"a text begins with a quotation mark in line {opened} and doesn't end with one. Marks within a text are doubled.");

        void EndValue()
        {
            row.Add(value.ToString());
            value.Clear();
        }

        void EndRow()
        {
            EndValue();
            if (row is not [""]) rows.Add([.. row]);
            row.Clear();
        }
    }

    public static string Write(IEnumerable<IEnumerable<string>> rows)
    {
        var text = new StringBuilder();
        foreach (var row in rows) text.AppendJoin(',', row.Select(Quote)).Append('\n');
        return text.ToString();
    }

    private static string Quote(string value) =>
        value.AsSpan().IndexOfAny(",\"\r\n") < 0 ? value : $"\"{value.Replace("\"", "\"\"")}\"";
}
