namespace Lumavo.Network;

/// <summary>What a guest's device asks the guide's.</summary>
public enum GuideQuestion
{
    /// <summary>Where the tour stands.</summary>
    Everything,

    /// <summary>Where voice and films are.</summary>
    Media,

    /// <summary>What the things of the scene have been made to do.</summary>
    Things,
}

/// <summary>
/// Questions that the guide's device still has to answer. Each device hears each answer once a second at most, and many are
/// answered one after the other, so that the relay can carry it all. None is lost.
/// </summary>
internal sealed class GuideQuestions(Func<GuideQuestion, string, Task> answer, Func<bool> isLineFull, CancellationToken end)
{
    private const double BetweenAnswers = 1;

    private readonly List<(GuideQuestion What, string Peer)> open = [];
    private readonly Dictionary<(GuideQuestion What, string Peer), double> answered = [];
    private bool isAnswering;

    /// <summary>Asked twice before it is answered, it is answered once.</summary>
    public void Ask(GuideQuestion what, string peer)
    {
        if (!open.Contains((what, peer))) open.Add((what, peer));
        if (!isAnswering) AnswerAll().Forget();
    }

    /// <summary>It has left, and its id may soon be another's.</summary>
    public void Forget(string peer)
    {
        open.RemoveAll(question => question.Peer == peer);
        foreach (var what in Enum.GetValues<GuideQuestion>()) answered.Remove((what, peer));
    }

    private async Task AnswerAll()
    {
        isAnswering = true;
        try
        {
            while (open.Count > 0)
            {
                int next = isLineFull() ? -1 : open.FindIndex(IsDue);
                if (next < 0) await Clock.Delay(0, real: true, end);
                else await Answer(open[next]);
            }
        }
        finally
        {
            isAnswering = false;
        }
    }

    private bool IsDue((GuideQuestion, string) question) => !answered.TryGetValue(question, out double last) || Clock.RealTime - last >= BetweenAnswers;

    /// <summary>One that fails doesn't keep the others waiting.</summary>
    private async Task Answer((GuideQuestion What, string Peer) question)
    {
        open.Remove(question);
        answered[question] = Clock.RealTime;
        try
        {
            await answer(question.What, question.Peer);
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            Log.Exception(error);
        }
    }
}
