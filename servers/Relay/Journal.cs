using Lumavo.Engine;

namespace Lumavo.Relay;

/// <summary>What whoever runs the relay reads beside its address.</summary>
internal static class Journal
{
    /// <summary>Runs on the calling thread.</summary>
    public static event Action<string>? Written;

    public static void Write(string text)
    {
        Terminal.Remark(text);
        Written?.Invoke(text);
    }
}
