using System.Diagnostics;
using System.IO.Pipes;
using System.Security.Cryptography;
using System.Text;

namespace Lumavo.Engine;

/// <summary>
/// Sees to it that a data folder is used by one running copy only. A second start hands its link to the first and ends.
/// </summary>
public sealed class OnlyCopy : IDisposable
{
    private const byte Understood = 1;
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(3);

    private readonly CancellationTokenSource end = new();
    private readonly FileStream hold;

    private OnlyCopy(FileStream hold, string pipe)
    {
        this.hold = hold;
        Listen(pipe, end.Token).Forget();
    }

    /// <summary>None when another copy runs on this folder; it has then been told of the link. Throws when nobody can write there.</summary>
    public static OnlyCopy? Start(string dataFolder, string? link)
    {
        Directory.CreateDirectory(dataFolder);
        var pipe = PipeOf(dataFolder);
        try
        {
            return new(new FileStream(Path.Combine(dataFolder, DataFolder.Running), FileMode.Create, FileAccess.Write, FileShare.None), pipe);
        }
        catch (IOException) when (CanWriteTo(dataFolder))
        {
            HandOver(pipe, link);
            return null;
        }
    }

    /// <summary>Whether a copy has ever used this folder, or does so now.</summary>
    public static bool HasRunIn(string dataFolder) => File.Exists(Path.Combine(dataFolder, DataFolder.Running));

    public void Dispose()
    {
        end.Cancel();
        hold.Dispose();
    }

    private static bool CanWriteTo(string folder)
    {
        try
        {
            using var probe = new FileStream(
                Path.Combine(folder, Path.GetRandomFileName()), FileMode.CreateNew, FileAccess.Write, FileShare.None, 1, FileOptions.DeleteOnClose);
            return true;
        }
        catch (Exception refusal) when (refusal is IOException or UnauthorizedAccessException)
        {
            return false;
        }
    }

    // A call can fall between two turns of the listener and be lost, so each is repeated until it is answered.
    private static void HandOver(string pipe, string? link)
    {
        var started = Stopwatch.GetTimestamp();
        while (!Tell(pipe, link ?? ""))
        {
            if (Stopwatch.GetElapsedTime(started) < Patience) continue;
            Log.Warning("The program runs already, but does not answer.");
            return;
        }
    }

    private static bool Tell(string pipe, string link)
    {
        using var way = new NamedPipeClientStream(".", pipe, PipeDirection.InOut, PipeOptions.CurrentUserOnly);
        try
        {
            way.Connect(Patience);
            using var writer = new StreamWriter(way, leaveOpen: true);
            writer.WriteLine(link.ReplaceLineEndings(""));
            writer.Flush();
            return way.ReadByte() == Understood;
        }
        catch (Exception silence) when (silence is TimeoutException or IOException)
        {
            return false;
        }
    }

    private static async Task Listen(string pipe, CancellationToken end)
    {
        while (!end.IsCancellationRequested)
        {
            try
            {
                await using var way = new NamedPipeServerStream(
                    pipe, PipeDirection.InOut, 1, PipeTransmissionMode.Byte, PipeOptions.CurrentUserOnly | PipeOptions.Asynchronous);
                await way.WaitForConnectionAsync(end).ConfigureAwait(false);
                using var reader = new StreamReader(way, leaveOpen: true);
                if (await reader.ReadLineAsync(end).ConfigureAwait(false) is not { } link) continue;
                // The main thread may rest with its window minimised, and hears of the link once that is back.
                Rendering.Drawing.Window?.CallToFront();
                if (link.Length > 0) MainThread.Run(() => Links.TellOpened(link));
                way.WriteByte(Understood);
            }
            catch (OperationCanceledException)
            {
                return;
            }
            catch (IOException broken)
            {
                Log.Warning($"A second start was not understood: {broken.Message}");
            }
        }
    }

    // The folder's path may be longer than a pipe's name.
    private static string PipeOf(string dataFolder) =>
        "lumavo-" + Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(Files.TruePath(dataFolder))), 0, 8);
}
