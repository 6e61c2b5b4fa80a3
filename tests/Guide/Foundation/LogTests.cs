/*
 * Checks the log window and what reaches the console. OpenWindow enters an edition, presses the
 * log key and hands back the window's LogLogic; the tests then log through LogToUI and read the
 * lines from the views of adminLogger. Which views are open is kept in the preferences under
 * "GuideLogs".
 */
using static Lumavo.General.Logger;

namespace Lumavo.Tests.Foundation;

public class LogTests : GuideTest
{
    private static LogLogic OpenWindow()
    {
        Enter("self-guided");
        Host.Run(0.5);
        InputFeed.KeyDown(DeveloperTools.LogKey);
        // The key press takes effect only while the host runs, so the window can't be fetched
        // before this.
        Host.Run(1);
        return Global.Instance.guideLog!.Get<LogLogic>()!;
    }

    [Fact]
    public void The_window_lists_what_is_logged_and_shows_the_two_values()
    {
        var window = OpenWindow();
        Assert.Equal([LogType.Logic, LogType.ARTracking, LogType.Scenes], window.AddedLogs.Order());
        Assert.Equal("001", Global.Instance.adminLogger.StationIDText!.Text);
        LogToUI(LogType.Scenes, "A scene appears");
        LogToUI(LogType.StationID, "101");
        Host.Run(0.1);
        Assert.Matches(@"^#\d{3} \[\d\d:\d\d:\d\d\] A scene appears\n$", Global.Instance.adminLogger[LogType.Scenes]!.Data[^1].log);
        Assert.Equal("101", Global.Instance.adminLogger.StationIDText!.Text);
    }

    [Fact]
    public void A_view_keeps_the_newest_1001_lines_with_their_numbers()
    {
        OpenWindow();
        int first = Global.Instance.adminLogger[LogType.ARTracking]!.Data.Count;
        Assert.Equal(0, first);
        for (int i = 0; i < 1200; i++) LogToUI(LogType.ARTracking, "line");
        Host.Run(0.1);
        var lines = Global.Instance.adminLogger[LogType.ARTracking]!.Data;
        Assert.Equal(1001, lines.Count);
        // The 1200 lines are numbered from 0 to 1199. With 1001 kept, the oldest is 1200 - 1001 =
        // 199: numbers stay with their lines when older ones are dropped.
        Assert.StartsWith("#199 ", lines[0].log);
        Assert.StartsWith("#1199 ", lines[^1].log);
    }

    [Fact]
    public void The_views_that_were_open_are_opened_again()
    {
        // Has to be stored before the window opens. The ids are the numeric values of LogType: 2
        // is Scenes, and the 0 expected at the end is Logic.
        Preferences.Set("GuideLogs", """{"savedLogIds":[2]}""");
        var window = OpenWindow();
        Assert.Equal([LogType.Scenes], window.AddedLogs);
        Global.Instance.adminLogger[LogType.Scenes]!.Remove();
        window.logDropdown!.SetQuietly((int)LogType.Logic);
        window.AddLogView();
        Assert.Equal("""{"savedLogIds":[0]}""", Preferences.GetText("GuideLogs"));
    }

    [Fact]
    public void An_error_goes_to_the_console_as_one_without_its_time()
    {
        LogToUI(LogType.Logic, "Error: no ship");
        // The console gets the bare text, without the number and time that a line carries in the
        // window.
        Assert.Equal("Error: no ship", TakeErrors());
    }

    [Fact]
    public void Visitors_programs_say_only_what_went_wrong()
    {
        Restart();
        var heard = new List<string>();
        Log.Written += line => heard.Add(line.Text);
        LogToUI(LogType.Logic, "a scene appears");
        LogToConsole("it has a sound");
        LogToUI(LogType.Logic, "Error: no ship");
        // Of the three lines only the one beginning with "Error:" comes through; the ordinary ones
        // are held back, whichever method logged them.
        Assert.Equal(["Error: no ship"], heard);
        TakeErrors();
    }
}
