namespace Lumavo.Engine;

public enum LogKind { Info, Warning, Error, Exception }

public readonly record struct LogLine(LogKind Kind, string Text, string? Stack);

/// <summary>The program's log; the one part of the engine that any thread may call.</summary>
public static class Log
{
    static Log() => Host.OnReset(() => Written = null);

    /// <summary>Runs on the calling thread.</summary>
    public static event Action<LogLine>? Written;

    public static void Info(string text) => Write(new(LogKind.Info, text, null));

    public static void Warning(string text) => Write(new(LogKind.Warning, text, null));

    public static void Error(string text) => Write(new(LogKind.Error, text, Environment.StackTrace));

    public static void Exception(Exception error) =>
        Write(new(LogKind.Exception, $"{error.GetType().Name}: {error.Message}", error.ToString()));

    private static void Write(LogLine line)
    {
        if (Written is not { } listeners)
        {
            // An exception's stack begins with its words. An error tells people what is wrong with their files; only developers ask where it was noticed.
            if (line.Kind == LogKind.Exception) Terminal.Remark(line.Stack);
            else if (line.Kind != LogKind.Info) Terminal.Remark(App.IsDevelopment ? $"{line.Text}\n{line.Stack}".TrimEnd() : line.Text);
            return;
        }
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try { listener(line); }
            catch (Exception error) { Terminal.Remark(error.ToString()); }
        }
    }
}
