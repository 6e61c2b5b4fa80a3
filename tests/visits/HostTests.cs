/*
 * Plays the part of the host that opens the AR visit and waits to hear that it is over. Call sends
 * an operation through HostChannel, and the handler set in the constructor counts the quit
 * messages that come back. Each test enters and leaves in its own way and compares that count: a
 * visit that ends must be told exactly once.
 */
using Lumavo.Engine;
using Lumavo.General;

namespace Lumavo.Desktop.Tests;

public sealed class HostTests : IDisposable
{
    /// <summary>
    /// Compared character by character, including the three spaces before the name of the method.
    /// </summary>
    private const string Quit = """{"id": 0,   "methodname": "quit"}""";

    private readonly Visit visit = Visit.Start(edition: "memoriva");

    /// <summary>What the host calls goes on in the program's frames, not when the test runner finds time.</summary>
    private readonly SynchronizationContext? mainThread = SynchronizationContext.Current;

    private int quits;

    public HostTests()
    {
        // The count starts only after the first page is there, so nothing sent during the start is
        // included.
        visit.WaitFor("See it in AR");
        visit.Wait(1);
        HostChannel.Sent += text => quits += text == Quit ? 1 : 0;
    }

    public void Dispose() => visit.Dispose();

    private void Call(string operation, string text = "")
    {
        // What Call awaits continues on the context that is current now. The runner may have set
        // another since the field was read, so it is put back before each call.
        SynchronizationContext.SetSynchronizationContext(mainThread);
        HostChannel.Call(operation, text);
    }

    /// <summary>Before the camera is asked for, while content loads, in the view, on the way to the next station.</summary>
    [Fact]
    public void A_visitor_can_leave_at_any_moment_a_hundred_times_in_a_row()
    {
        Visit.AllowEverything();
        string[] stations = ["031", "012", "016"];
        for (int i = 0; i < 100; i++)
        {
            Call("LoadStation", "ar://" + stations[i % 3]);
            // Calculated from left to right, which scatters the waits between 0 and 0.7 seconds:
            // for i = 5 it is 5 * 5 % 11 = 3, so 0.21.
            visit.Wait(i % 7 * i % 11 * 0.07);
            // Every fifth round is sent on to the next station before it is closed.
            if (i % 5 == 0) Call("LoadStation", stations[(i + 1) % 3]);
            if (i % 4 == 0) visit.Wait(0.05);
            Call("CloseAR");
            // AR must be off as soon as the call returns; only the message to the host has a
            // moment more.
            Assert.False(Global.Instance.arCalibrationManager.IsAREnabled);
            visit.Wait(0.15);
            Assert.Equal(i + 1, quits);
        }
        // After a hundred visits broken off, a whole one must still reach its station.
        Call("LoadStation", "ar://016");
        visit.SweepFloor();
        visit.WaitForState("station", "016");
        Assert.True(Global.Instance.arCalibrationManager.IsAREnabled);
    }

    [Fact]
    public void The_guide_can_be_ended_at_any_moment_and_starts_anew()
    {
        Visit.AllowEverything();
        for (int i = 0; i < 24; i++)
        {
            if (i % 2 == 0) Call("LoadStation", i % 4 == 0 ? "031" : "016");
            // Again scattered, from 0 to 1.2 seconds: for i = 5 it is 25 % 13 = 12, so 1.2.
            visit.Wait(i * i % 13 * 0.1);
            HostChannel.Unload();
            visit.Wait(0.05);
            visit.WaitFor("Stones of our town");
        }
        visit.Wait(2);
        // Whoever is sent to a place before there is a tour comes back, too.
        quits = 0;
        Call("LoadStation", "016");
        visit.WaitForState("ui", "AR");
        Call("CloseAR");
        visit.Wait(0.2);
        Assert.Equal(1, quits);
    }

    [Fact]
    public void Readers_change_on_the_way_in_and_out()
    {
        Visit.AllowEverything();
        ScreenReader.IsEnabled = ScreenReader.IsSystemReaderOn = true;
        Call("LoadStation", "ar://016");
        visit.WaitFor("Memoriva.TalkbackWarning.title");
        visit.Wait(2);
        // While the reader of the system is on, the visit stops at the warning and AR stays off;
        // it goes on once that reader is off.
        Assert.False(Global.Instance.arCalibrationManager.IsAREnabled);
        ScreenReader.IsSystemReaderOn = false;
        visit.Wait(1.5);
        visit.WaitForState("ui", "AR");
        Assert.True(ScreenReader.IsActive);

        Call("CloseAR");
        visit.WaitFor("Memoriva.TalkbackReminder.title");
        visit.Do("away 2");
        visit.Wait(3);
        // On the way out it is the reverse: even after a time away, the host hears nothing until
        // the reader of the system is on again.
        Assert.Equal(0, quits);
        ScreenReader.IsSystemReaderOn = true;
        visit.Wait(1.5);
        Assert.Equal(1, quits);

        Call("LoadStation", "ar://016");
        visit.Wait(9.5);
        // If nobody reacts to the warning the visit gives up by itself, after 9.5 seconds at the
        // earliest and 10.5 at the latest.
        Assert.Equal(1, quits);
        visit.Wait(1);
        Assert.Equal(2, quits);
    }

    [Fact]
    public void Every_way_out_brings_the_host_back()
    {
        Leave("Not now", () => visit.Tap("Not now"));
        Leave("a refused camera", () =>
        {
            visit.Tap("Open the camera");
            visit.Tap("Don’t allow");
            visit.WaitFor("CameraDenied.Title");
            visit.Wait(1);
            visit.Tap("Got it");
            visit.Wait(1);
            visit.Tap("Not now");
        });
        // The ways above need the question about the camera; from here on it is already answered.
        Visit.AllowEverything();
        Leave("the cross", () => visit.Tap("Button.x"));
        Leave("a minimised window", () => visit.Do("away 5"));
        Leave("the host's own wish", () => Call("CloseAR"));
        Permissions.Set(DevicePermission.Camera, PermissionState.DeniedForGood);
        Leave("a camera refused for good", () => visit.Tap("Got it"));
        Call("LoadStation", "ar://999");
        visit.Wait(0.2);
        // Six ways out and the unknown station make seven.
        Assert.True(quits == 7, "Nobody came back from a station that doesn't exist.");

        // Each round starts from the same link, so it also proves that the way before led back to
        // the page. Silence fails the check, and so does a second message.
        void Leave(string way, Action leave)
        {
            int before = quits;
            visit.Tap("Hanna Feldt/Words/Foot/See");
            visit.Wait(1.5);
            Assert.True(quits == before, $"The host came back before {way}.");
            leave();
            visit.Wait(1.5);
            Assert.True(quits == before + 1, $"{way}: the host heard {quits - before} times that it is over.");
        }
    }
}
