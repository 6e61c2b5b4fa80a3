using System.ComponentModel;
using System.Diagnostics;
using System.Text;
using System.Text.RegularExpressions;

namespace Lumavo.Engine;

/// <summary>Says in one sentence why ffmpeg could not do something.</summary>
internal sealed class FfmpegException(string message, VideoFault fault, Exception? cause = null) : Exception(message, cause)
{
    public VideoFault Fault => fault;
}

/// <summary>Runs the ffmpeg programs. Call from workers only: every method waits.</summary>
internal static class Ffmpeg
{
    /// <summary>Sounds longer than this are cut.</summary>
    private const string LongestSound = "3600";

    /// <summary>Folder of the programs; empty = wherever the system finds them.</summary>
    public static string Folder { get; set; } = "";

    /// <summary>Decodes any sound that ffmpeg knows. It gets a file since some formats keep their index at the end.</summary>
    public static Sound DecodeSound(byte[] file, CancellationToken stop)
    {
        var path = Path.GetTempFileName();
        try
        {
            File.WriteAllBytes(path, file);
            using var program = FfmpegProcess.Start("ffmpeg",
                ["-v", "error", "-nostdin", "-protocol_whitelist", "file,pipe", "-i", path, "-map", "0:a:0", "-t", LongestSound,
                 "-af", "aformat=sample_fmts=s16:channel_layouts=stereo|mono", "-f", "wav", "pipe:1"], stop);
            var wave = program.ReadAll();
            return WaveFile.Read(wave.GetBuffer().AsSpan(0, (int)wave.Length)) ?? throw new InvalidDataException("a sound of an unknown kind");
        }
        finally
        {
            File.Delete(path);
        }
    }
}

/// <summary>One run of an ffmpeg program that writes into a pipe; disposing ends it.</summary>
internal sealed partial class FfmpegProcess : IDisposable
{
    /// <summary>A program that says nothing for so long hangs.</summary>
    private static readonly TimeSpan LongestSilence = TimeSpan.FromSeconds(40);

    private readonly Process process;
    private readonly StringBuilder complaints = new();
    private readonly CancellationToken stop;
    private readonly CancellationTokenRegistration stopping;

    private FfmpegProcess(Process process, CancellationToken stop)
    {
        this.process = process;
        this.stop = stop;
        process.ErrorDataReceived += (_, line) =>
        {
            lock (complaints)
                if (line.Data != null && complaints.Length < 2000) complaints.AppendLine(line.Data);
        };
        process.BeginErrorReadLine();
        stopping = stop.Register(End);
    }

    public Stream Output => process.StandardOutput.BaseStream;

    public Stream Input => process.StandardInput.BaseStream;

    public static FfmpegProcess Start(string program, IEnumerable<string> arguments, CancellationToken stop = default)
    {
        stop.ThrowIfCancellationRequested();
        var start = new ProcessStartInfo(Path.Combine(Ffmpeg.Folder, program), arguments)
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            RedirectStandardError = true,
            UseShellExecute = false,
            CreateNoWindow = true,
        };
        try
        {
            return new FfmpegProcess(Process.Start(start)!, stop);
        }
        catch (Win32Exception error)
        {
            throw new FfmpegException(
                $"The program \"{program}\" is needed for videos and AAC sounds, but can't be started: is ffmpeg installed?",
                VideoFault.NoDecoder, error);
        }
    }

    /// <summary>All that the program writes, with the end of <see cref="Finish"/>.</summary>
    public MemoryStream ReadAll()
    {
        using var watch = new System.Threading.Timer(_ => End(), null, LongestSilence, Timeout.InfiniteTimeSpan);
        var all = new MemoryStream();
        var buffer = new byte[1 << 16];
        while (Output.Read(buffer) is > 0 and var read)
        {
            all.Write(buffer, 0, read);
            watch.Change(LongestSilence, Timeout.InfiniteTimeSpan);
        }
        Finish();
        all.Position = 0;
        return all;
    }

    /// <summary>Waits for the end and throws what the program complained about if it failed.</summary>
    public void Finish()
    {
        process.WaitForExit();
        stop.ThrowIfCancellationRequested();
        if (process.ExitCode != 0) throw new FfmpegException(Complaint, HasComplained ? VideoFault.Source : VideoFault.Interrupted);
    }

    /// <summary>Whoever is killed has no time for it; who is content with a damaged file may still do it.</summary>
    public bool HasComplained
    {
        get { lock (complaints) return complaints.Length > 0; }
    }

    /// <summary>The program's last words, in one line and without what addresses may carry in secret.</summary>
    public string Complaint
    {
        get
        {
            lock (complaints)
            {
                var lines = complaints.ToString().Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
                return lines.Length == 0 ? "ffmpeg ended early" : "ffmpeg: " + Queries().Replace(lines[^1], "");
            }
        }
    }

    public void Dispose()
    {
        stopping.Dispose();
        End();
        process.Dispose();
    }

    [GeneratedRegex(@"\?[^\s:]*")]
    private static partial Regex Queries();

    private void End()
    {
        try
        {
            if (!process.HasExited) process.Kill();
        }
        catch (Exception error) when (error is InvalidOperationException or Win32Exception)
        {
            Debug.WriteLine("ffmpeg had ended by itself: " + error.Message);
        }
    }
}
