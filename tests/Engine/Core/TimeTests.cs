/*
 * Checks timers, routines, tweens, background work, focus and events against a clock that the
 * tests move by hand. Host.Step makes one frame of the given length and Host.Run lets a stretch of
 * time pass, so most expected values can be worked out exactly. Callbacks write words into the
 * diary, which is new for each test because xUnit makes a new object each time.
 */
using System.Collections;

namespace Lumavo.Engine.Tests.Core;

public sealed class TimeTests : HostTest
{
    /// <summary>
    /// Does nothing itself; routines are started on a component and need one to belong to.
    /// </summary>
    private sealed class Plain : Component;

    private readonly List<string> diary = [];

    [Fact]
    public void Timers_run_by_due_time_never_in_the_frame_that_made_them()
    {
        Timers.After(0.2, () => diary.Add("late"));
        Timers.After(0.1, () =>
        {
            diary.Add("early");
            // Even with no delay, a timer made during a frame waits for the next one.
            Timers.After(0, () => diary.Add("next"));
        });
        Timers.NextFrame(() => diary.Add("first"));
        Assert.Empty(diary);
        Host.Step(0.25);
        Assert.Equal(["first", "early", "late"], diary.Order(Comparer<string>.Create((a, b) => Rank(a) - Rank(b))));
        Host.Step(0.01);
        Assert.Equal("next", diary[^1]);

        // A word outside the list ranks -1 and would stand in front, so a "next" that came too
        // early fails the comparison.
        static int Rank(string name) => Array.IndexOf(["first", "early", "late"], name);
    }

    [Fact]
    public void An_interval_runs_once_a_frame_and_drops_what_it_missed()
    {
        int runs = 0;
        // The first step passes the times 0, 0.1 and 0.2 but runs the action once. At 0.26 nothing
        // has been made up for, and at 0.36 the second run comes.
        var timer = Timers.Every(0, 0.1, () => runs++);
        Host.Step(0.25);
        Host.Step(0.01);
        Assert.Equal(1, runs);
        Host.Step(0.1);
        Assert.Equal(2, runs);
        timer.Abort();
        Host.Run(1);
        Assert.Equal(2, runs);
    }

    [Fact]
    public void A_routine_takes_its_first_step_at_once_and_ends_with_its_node()
    {
        var plain = new Node("N").Add(new Plain());
        // "0" is written before StartRoutine returns and "1" in the next frame. Then 0.2 seconds
        // are waited for: after 0.1 nothing happens, after 0.25 Inner runs and "2" follows in the
        // same frame.
        var routine = plain.StartRoutine(Steps());
        Assert.Equal(["0"], diary);
        Host.Step(0.1);
        Assert.Equal(["0", "1"], diary);
        Host.Step(0.1);
        Assert.Equal(["0", "1"], diary);
        Host.Step(0.15);
        Assert.Equal(["0", "1", "inner", "2"], diary);
        // The routine hangs in a wait that never ends; switching its node off stops it and still
        // runs its finally block.
        plain.Node.Active = false;
        Assert.False(routine.IsRunning);
        Assert.Equal("finally", diary[^1]);

        IEnumerator Steps()
        {
            try
            {
                diary.Add("0");
                yield return null;
                diary.Add("1");
                yield return Wait.Seconds(0.2);
                yield return Inner();
                diary.Add("2");
                yield return Wait.Until(() => false);
            }
            finally { diary.Add("finally"); }
        }

        IEnumerator Inner()
        {
            diary.Add("inner");
            yield break;
        }
    }

    [Fact]
    public void A_stopped_routine_takes_along_its_own_steps_but_no_other_routine()
    {
        var (one, other) = (new Node("N").Add(new Plain()), new Node("M").Add(new Plain()));
        // Two ways to wait: "waiting" yields a routine that runs on its own on another node, while
        // "outer" yields a bare enumerator, which becomes part of itself. Stopping the first
        // leaves the other routine running; stopping the second ends Own and runs its finally
        // block.
        var independent = other.StartRoutine(new object[] { Wait.Until(() => false) }.GetEnumerator());
        var waiting = one.StartRoutine(new object[] { independent }.GetEnumerator());
        var outer = one.StartRoutine(new object[] { Own() }.GetEnumerator());
        waiting.Stop();
        outer.Stop();
        Assert.True(independent.IsRunning);
        Assert.Equal(["own", "ended"], diary);

        IEnumerator Own()
        {
            diary.Add("own");
            try { yield return Wait.Until(() => false); }
            finally { diary.Add("ended"); }
        }
    }

    [Fact]
    public void A_delay_leaves_nothing_behind_on_its_token()
    {
        using var life = new CancellationTokenSource();
        var held = Delayed();
        // 0.1 seconds are more than the delay of 0.05, so it is over while its token source still
        // lives. A registration left on the token would keep the task from being collected.
        Host.Run(0.1);
        GC.Collect();
        Assert.False(held.IsAlive);

        // A method of its own, so that no local variable of the test holds the task; only the weak
        // reference comes out.
        WeakReference Delayed()
        {
            var task = Clock.Delay(0.05, token: life.Token);
            return new(task);
        }
    }

    [Fact]
    public void A_tween_shows_its_start_before_drawing_counts_from_the_next_frame_and_kill_excludes_completion()
    {
        // A value the tween cannot give, which shows that nothing has been set before the first
        // frame.
        float value = -1;
        var tween = Tweens.Between(10, 20, 1, x => value = x).Eased(Ease.Linear).WhenDone(() => diary.Add("done")).WhenKilled(() => diary.Add("killed"));
        Assert.Equal(-1, value);
        // The first frame shows the start, 10, and counts no time. The second counts 0.25 of one
        // second: 10 + 0.25 * 10 = 12.5.
        Host.Step(0.25);
        Assert.Equal(10, value);
        Host.Step(0.25);
        Assert.Equal(12.5f, value);
        tween.Kill();
        Host.Run(2);
        Assert.Equal(12.5f, value);
        Assert.Equal(["killed"], diary);

        // With a duration of zero, the end value and the completion are still told within two
        // frames.
        Tweens.Between(0, 1, 0, x => value = x).WhenDone(() => diary.Add("done"));
        Host.Step(0.1);
        Host.Step(0.1);
        Assert.Equal(1, value);
        Assert.Equal(["killed", "done"], diary);
    }

    [Theory]
    [InlineData(LoopKind.Restart, 0.5f), InlineData(LoopKind.Yoyo, 0.5f), InlineData(LoopKind.Incremental, 1.5f)]
    public void Loops_restart_return_or_go_on(LoopKind kind, float atOneAndAHalf)
    {
        float value = 0;
        var tween = Tweens.Between(0, 1, 1, x => value = x).Eased(Ease.Linear).Looped(2, kind);
        // Shows the start without counting, so the 1.5 seconds that follow end in the middle of
        // the second loop: 0.5 from the start again, 1 - 0.5 on the way back, or 1 + 0.5 going on.
        Host.Step(0.1);
        Host.Run(1.5);
        Assert.Equal(atOneAndAHalf, value, 0.001f);
        // Now 2.1 seconds are counted and both loops are over: Yoyo is back at 0, Restart ends at
        // 1, Incremental at 2.
        Host.Run(0.6);
        Assert.False(tween.IsPlaying);
        Assert.Equal(kind == LoopKind.Yoyo ? 0 : kind == LoopKind.Restart ? 1 : 2, value, 0.001f);
    }

    [Fact]
    public void A_sequence_runs_its_parts_in_order()
    {
        float first = 0, second = 0;
        Tweens.Sequence()
            .Append(Tweens.Between(0, 1, 0.5f, x => first = x))
            .Call(() => diary.Add("between"))
            .Append(Tweens.Between(0, 1, 0.5f, x => second = x))
            .WhenDone(() => diary.Add("end"));
        Host.Step(0.1);
        // 0.4 of the first 0.5 seconds, so neither the call between the parts nor the second part
        // has begun.
        Host.Run(0.4);
        Assert.Equal(0, second);
        Assert.Empty(diary);
        Host.Run(0.7);
        Assert.Equal((1f, 1f), (first, second));
        Assert.Equal(["between", "end"], diary);
    }

    [Fact]
    public void Tweens_in_a_sequence_are_done_when_their_part_is_over()
    {
        var first = Tweens.Between(0, 1, 0.3f, _ => { }).WhenDone(() => diary.Add("first"));
        var second = Tweens.Between(0, 1, 0.7f, _ => { }).WhenDone(() => diary.Add("second"));
        var endless = Tweens.Between(0, 1, 0.2f, _ => { }).Looped(-1).WhenKilled(() => diary.Add("endless"));
        // One round lasts 0.3 + 0.7 = 1 second, as the endless tween only joins the second part
        // and does not lengthen it. It never completes by itself, so it reports being killed. In
        // spite of two rounds each word comes once.
        Tweens.Sequence().Append(first).Append(second).Join(endless).Looped(2).WhenDone(() => diary.Add("all"));
        var awaited = first.Done;
        Host.Step(0.1);
        Host.Run(0.5);
        Assert.True(awaited.IsCompleted);
        Assert.True(second.IsPlaying);
        Host.Run(2);
        Assert.Equal(["first", "second", "endless", "all"], diary);
    }

    [Fact]
    public void Background_work_comes_back_in_order_of_start()
    {
        _ = Collect();
        // One short frame has to bring both results, although the first work sleeps for 60
        // milliseconds. "quick" is ready long before and still has to come second.
        Host.Step(0.01);
        Assert.Equal(["slow", "quick"], diary);

        async Task Collect()
        {
            var slow = Note(Work.Run(() => { Thread.Sleep(60); return "slow"; }));
            var quick = Note(Work.Run(() => "quick"));
            await Task.WhenAll(slow, quick);
        }

        async Task Note(Task<string> work) => diary.Add(await work);
    }

    [Fact]
    public void A_wait_on_the_clock_inside_work_doesnt_hold_up_the_frames()
    {
        var work = Work.Run(async () =>
        {
            // Frames must not wait for this work: the clock moves only with them, so both would
            // stand still for good. After 2 seconds the delay of 3 is still open, after 3.5 it is
            // over.
            await Clock.Delay(3, real: true);
            return true;
        });
        Host.Run(2);
        Assert.False(work.IsCompleted);
        Host.Run(1.5);
        Assert.True(work.IsCompleted);
    }

    [Fact]
    public void The_end_waits_for_work_on_this_machine_and_for_nobody_else()
    {
        bool isPainted = false;
        // Never answered, so Host.Quit would not return if it waited for what was asked with
        // Work.Ask.
        var answer = new TaskCompletionSource<bool>();
        Work.Ask(() => answer.Task);
        Work.Run(() =>
        {
            Thread.Sleep(100);
            isPainted = true;
        });
        // Any line logged during the end lands in the diary and fails the test. The event is
        // static, so the handler is taken off again afterwards.
        Log.Written += Complain;
        Host.Quit();
        Log.Written -= Complain;
        Assert.True(isPainted);
        Assert.Empty(diary);

        void Complain(LogLine line) => diary.Add(line.Text);
    }

    [Fact]
    public void Without_focus_one_more_frame_runs_and_overdue_real_timers_fire_once_on_return()
    {
        Host.Run(0.1);
        int frames = 0, real = 0;
        Timers.EveryFrame(() => frames++);
        Timers.Every(1, 1, () => real++, real: true);
        App.FocusChanged += focus => diary.Add(focus ? "back" : "away");
        App.SetFocus(false);
        Host.Run(10);
        // Ten seconds without focus add no more frames than this.
        Assert.Equal(2, frames);
        double time = Clock.Time;
        App.SetFocus(true);
        Host.Step(0.01);
        Assert.Equal(["away", "back"], diary);
        // The real timer was due about ten times while away but fires once.
        Assert.Equal(1, real);
        // The time away is not added to Clock.Time, which moves on only by the one step of 0.01,
        // compared to three decimals.
        Assert.Equal(0.01, Clock.Time - time, 3);
    }

    [Fact]
    public void Focus_lost_and_regained_between_two_frames_tells_both()
    {
        Host.Run(0.1);
        App.FocusChanged += focus => diary.Add(focus ? "back" : "away");
        // Both changes happen before a frame runs; they must not cancel each other out.
        App.SetFocus(false);
        App.SetFocus(true);
        Host.Step(0.01);
        Assert.Equal(["away", "back"], diary);
    }

    [Fact]
    public void A_plain_event_reaches_also_a_destroyed_listener_and_a_wired_one_does_not()
    {
        var listener = new Node("N").Add(new Listener(diary));
        Action plain = listener.Hear;
        var wired = new Wired();
        wired += listener.Hear;
        // Both events still hold the listener when it is destroyed. The single "heard" comes from
        // the plain delegate; the wired event leaves out a component that is gone.
        listener.DestroyNow();
        plain.Raise();
        wired.Raise();
        Assert.Equal(["heard"], diary);
    }

    private sealed class Listener(List<string> diary) : Component
    {
        public void Hear() => diary.Add("heard");
    }
}
