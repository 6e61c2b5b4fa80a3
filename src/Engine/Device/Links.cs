using System.ComponentModel;
using System.Diagnostics;

namespace Lumavo.Engine;

/// <summary>Addresses that leave the program or open it.</summary>
public static class Links
{
    static Links() => Host.OnReset(() =>
    {
        Opened = null;
        Left = null;
    });

    /// <summary>The address that the program was opened with.</summary>
    public static string? Launch => Host.Options.LaunchLink;

    /// <summary>A link opened while the program runs.</summary>
    public static event Action<string>? Opened;

    /// <summary>An address was handed to the desktop; without a window this is all that happens.</summary>
    public static event Action<string>? Left;

    /// <summary>Only absolute http, https, mailto and tel addresses, never through a shell; false when refused.</summary>
    public static bool Open(string address)
    {
        if (!IsAllowed(address, out var link))
        {
            Log.Warning("An address was not opened: only complete web, mail and telephone addresses are.");
            return false;
        }
        Left.Raise(link);
        return Host.IsStepped || HandToDesktop(link);
    }

    internal static void TellOpened(string address) => Opened.Raise(address);

    private static bool IsAllowed(string address, out string link)
    {
        link = "";
        if (!Uri.TryCreate(address.Trim(), UriKind.Absolute, out var uri)) return false;
        link = uri.AbsoluteUri;
        return uri.Scheme switch
        {
            "http" or "https" => uri.Host.Length > 0,
            "mailto" or "tel" => true,
            _ => false,
        };
    }

    private static bool HandToDesktop(string link)
    {
        try
        {
            // On Windows and macOS this asks the system for the program that is registered for the address.
            using var opener = OperatingSystem.IsLinux()
                ? Process.Start(new ProcessStartInfo("xdg-open", [link]) { UseShellExecute = false })
                : Process.Start(new ProcessStartInfo(link) { UseShellExecute = true });
            return true;
        }
        catch (Win32Exception refusal)
        {
            Log.Warning($"Nothing on this computer opens such addresses: {refusal.Message}");
            return false;
        }
    }
}
