/*
 * Listens to the host channel's static events from construction until Dispose, stamps each call
 * and answer with the time, keeps it in Said and passes it on through Came.
 */
using Lumavo.Engine;

namespace Lumavo.Simulation.Hosting;

/// <summary>Keeps what host and guide say to each other, word for word.</summary>
internal sealed class Wire : IDisposable
{
    /// <summary>One call or one answer.</summary>
    public sealed record Saying(DateTime At, bool IsAnswer, string Text);

    public Wire()
    {
        HostChannel.Called += NoteCall;
        HostChannel.Sent += NoteAnswer;
    }

    public List<Saying> Said { get; } = [];

    public event Action<Saying>? Came;

    public void Dispose()
    {
        HostChannel.Called -= NoteCall;
        HostChannel.Sent -= NoteAnswer;
    }

    private void NoteCall(string operation, string text) => Note(isAnswer: false, text.Length > 0 ? $"{operation}  {text}" : operation);

    private void NoteAnswer(string text) => Note(isAnswer: true, text);

    private void Note(bool isAnswer, string text)
    {
        var saying = new Saying(Clock.Now, isAnswer, text);
        // Stored before Came is raised, so whoever hears the event finds the saying in the list
        // already.
        Said.Add(saying);
        Came.Raise(saying);
    }
}
