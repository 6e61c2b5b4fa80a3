using System.ComponentModel;
using System.Diagnostics;
using PuppeteerSharp;

namespace Lumavo.Engine;

/// <summary>The browser behind all pages: a program of its own without a window. It starts with the first page.</summary>
internal static class Browser
{
    /// <summary>Any of them will do; the lightest come first.</summary>
    private static readonly string[] Known = ["chromium-headless-shell", "chromium", "chromium-browser", "google-chrome", "google-chrome-stable"];

    private static readonly TimeSpan LongestEnd = TimeSpan.FromSeconds(5);
    private static readonly Lock Gate = new();
    private static Task<IBrowser>? running;

    static Browser() => Host.OnReset(() => Programs = Known);

    /// <summary>Names of programs, wherever the system finds them.</summary>
    public static IReadOnlyList<string> Programs { get; set; } = Known;

    /// <summary>What pages remember.</summary>
    public static string Memory => Path.Combine(Files.DataFolder, "browser");

    public static bool IsRunning => running is not null;

    /// <summary>The one that runs; one that has died is started anew. None when this machine has no browser.</summary>
    public static async Task<IBrowser?> Open()
    {
        if (Find() is not { } program) return null;
        Task<IBrowser> opening;
        lock (Gate)
        {
            bool isUsable = running is { IsFaulted: false, IsCanceled: false } && running is not { IsCompletedSuccessfully: true, Result.IsConnected: false };
            opening = isUsable ? running! : running = Launch(program, Memory);
        }
        return await opening.ConfigureAwait(false);
    }

    /// <summary>The data folder is free when this returns.</summary>
    public static void Stop()
    {
        Task<IBrowser>? ending;
        lock (Gate) (ending, running) = (running, null);
        if (ending is null) return;
        try
        {
            if (!ending.Wait(LongestEnd) || ending.Result.Process is not { HasExited: false } program) return;
            program.Kill(entireProcessTree: true);
            program.WaitForExit(LongestEnd);
        }
        catch (Exception error) when (error is AggregateException or InvalidOperationException or Win32Exception)
        {
            Debug.WriteLine("The browser had ended by itself: " + error.Message);
        }
    }

    private static string? Find()
    {
        var folders = (Environment.GetEnvironmentVariable("PATH") ?? "").Split(Path.PathSeparator, StringSplitOptions.RemoveEmptyEntries);
        return Programs.SelectMany(name => folders.Select(folder => Path.Combine(folder, name))).FirstOrDefault(File.Exists);
    }

    /// <summary>Commands go through a pipe: no port is open, and the browser ends with this program, however that ends.</summary>
    private static async Task<IBrowser> Launch(string program, string memory)
    {
        var launcher = new Launcher();
        var launching = launcher.LaunchAsync(new()
        {
            ExecutablePath = program,
            HeadlessMode = HeadlessMode.Shell,
            Pipe = true,
            UserDataDir = memory,
            DefaultViewport = null,
            // Its own walls need rights that only root lacks.
            Args = ["--autoplay-policy=no-user-gesture-required", .. Environment.IsPrivilegedProcess ? (string[])["--no-sandbox"] : []],
        });
        // The first question to one that dies at its start may stay open for minutes.
        if (launcher.Process?.Process is { } started && await Task.WhenAny(launching, started.WaitForExitAsync()).ConfigureAwait(false) != launching)
            throw new PuppeteerException("the browser has ended at its start");
        return await launching.ConfigureAwait(false);
    }
}
