/*
 * Lets one of three queued questions fail and checks that the others are still answered and the
 * error is reported.
 */
namespace Lumavo.Tests.GroupTour;

public sealed class GuideQuestionsTests : HostTest
{
    [Fact]
    public void An_answer_that_fails_keeps_no_other_device_waiting()
    {
        LeaveTestRunner();
        var answered = new List<string>();
        // The line counts as full before frame 3, so questions can pile up behind Anna's, whose
        // answer throws.
        var questions = new GuideQuestions((_, peer) =>
        {
            if (peer == "anna") throw new InvalidDataException("Anna's line broke.");
            answered.Add(peer);
            return Task.CompletedTask;
        }, isLineFull: static () => Clock.Frame < 3, CancellationToken.None);
        foreach (string peer in (string[])["anna", "ben", "carla"]) questions.Ask(GuideQuestion.Everything, peer);
        Host.Run(0.5);
        Assert.Equal(["ben", "carla"], answered);
        Assert.Contains("Anna's line broke.", TakeErrors());
    }
}
