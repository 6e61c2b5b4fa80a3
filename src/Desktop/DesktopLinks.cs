using System.ComponentModel;
using System.Diagnostics;
using Lumavo.Engine;

namespace Lumavo.Desktop;

/// <summary>
/// Lets links of the edition's scheme open the program, also from a browser or a letter. They reach the copy of the same
/// edition that runs with the same data folder, or start one with the same arguments.
/// </summary>
public static class DesktopLinks
{
    private const string Program = "xdg-mime";

    /// <summary>
    /// Only on desktops that keep such a list for each user. Several editions may share a scheme; as only servers know what is
    /// shared, this program without one leaves the links to the edition that has them.
    /// </summary>
    public static void Register(string scheme, IReadOnlyList<string> arguments, bool hasServer)
    {
        if (!OperatingSystem.IsLinux() || !Uri.CheckSchemeName(scheme) || Environment.ProcessPath is not { } path) return;
        string name = $"lumavo-{scheme.ToLowerInvariant()}.desktop";
        string file = Path.Combine(Launcher.UsersData, "applications", name);
        string entry = EntryFor(scheme, path, arguments, Environment.CurrentDirectory);
        string? own = hasServer ? null : $"Exec={Quote(path)} ";
        Task.Run(() => Register(scheme, name, file, entry, own)).Forget();
    }

    /// <summary>What the desktop reads. All arguments are kept but for the link that the program was opened with.</summary>
    public static string EntryFor(string scheme, string program, IReadOnlyList<string> arguments, string folder)
    {
        int link = arguments.ToList().IndexOf("--link");
        var kept = arguments.Where((_, place) => link < 0 || place != link && place != link + 1);
        return $"""
            [Desktop Entry]
            Type=Application
            Name={App.Name}
            Exec={string.Join(' ', kept.Prepend(program).Select(Quote))} --link %u
            Path={folder}
            MimeType=x-scheme-handler/{scheme.ToLowerInvariant()};
            NoDisplay=true

            """;
    }

    /// <summary>Whoever gave the scheme to another program since the last start keeps that.</summary>
    /// <param name="own">An older entry with this line may stay; none replaces any.</param>
    private static void Register(string scheme, string name, string file, string entry, string? own)
    {
        try
        {
            if (File.Exists(file) && File.ReadAllText(file) is var known && (known == entry || own is not null && known.Contains(own, StringComparison.Ordinal))) return;
            // The arguments may hold a server's token.
            Files.WriteSecret(file, entry);
            using var list = Process.Start(
                new ProcessStartInfo(Program, ["default", name, $"x-scheme-handler/{scheme.ToLowerInvariant()}"]) { UseShellExecute = false })!;
            list.WaitForExit();
            if (list.ExitCode != 0) Log.Warning($"Links don't open the program: {Program} ended with {list.ExitCode}.");
        }
        catch (Exception problem) when (problem is Win32Exception or IOException or UnauthorizedAccessException)
        {
            Log.Info($"Links don't open the program: {problem.Message}");
            if (problem is Win32Exception) File.Delete(file);
        }
    }

    /// <summary>
    /// In quotes four letters need a backslash, and each backslash is written twice in such files. A percent sign would begin a
    /// field. What needs no quotes gets none: the plainest desktops take them for a part of the word.
    /// </summary>
    private static string Quote(string argument)
    {
        argument = argument.Replace("%", "%%", StringComparison.Ordinal);
        if (argument.Length > 0 && argument[0] != '#' && argument.All(static letter => char.IsLetterOrDigit(letter) || "_-./:@%+=,#".Contains(letter))) return argument;
        string escaped = string.Concat(argument.Select(static letter => letter is '"' or '`' or '$' or '\\' ? $"\\{letter}" : letter.ToString()));
        return $"\"{escaped.Replace("\\", @"\\", StringComparison.Ordinal)}\"";
    }
}
