using System.Globalization;
using Lumavo.Engine;
using Lumavo.Simulation.Places;

namespace Lumavo.Simulation.Hosting;

/// <summary>The host's own texts, in a language of its own choice.</summary>
internal sealed class Words
{
    private readonly TermSource source = new("Host");
    private int language;

    /// <summary>Begins in the language that was chosen last, else in the device's own, else in the first one.</summary>
    /// <exception cref="PlaceException">There are no words at all.</exception>
    public Words(string sheet, string chosen)
    {
        Read(sheet);
        language = source.Languages.FindIndex(known => known.Code == chosen);
        if (language < 0) language = Math.Max(0, source.Languages.FindIndex(known => known.Name == Localisation.SystemLanguage));
    }

    public string Language => source.Languages[language].Code;

    /// <summary>As it calls itself.</summary>
    public string LanguageName => source.Languages[language].OwnName;

    private CultureInfo Culture => CultureInfo.GetCultureInfo(Language);

    public string Say(string term, object? value = null) => string.Format(Culture, source.GetText(term, Language), value);

    /// <summary>Goes on to the next language and answers its code.</summary>
    public string Next()
    {
        language = (language + 1) % source.Languages.Count;
        return Language;
    }

    private void Read(string sheet)
    {
        try
        {
            source.ImportCsv(Csv.TextOf(File.ReadAllBytes(sheet)), replace: true);
        }
        catch (Exception fault) when (fault is IOException or FormatException)
        {
            throw new PlaceException($"The host's words can't be read from {sheet}: {fault.Message}");
        }
    }
}
