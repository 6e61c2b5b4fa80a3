/*
 * Turns one log into rows and serves them to a recycling list. Initialize, which needs type set
 * beforehand, registers the view with the Logger; UpdateFrom then takes over the lines it hasn't
 * read yet and reloads the list. The list asks back through IListSource for count, heights and
 * cells.
 */
namespace Lumavo.General;

/// <summary>One line of a view; higher while it is unfolded.</summary>
public sealed record LogData(string log)
{
    /// <summary>
    /// Lives with the line, not the cell, so an unfolded line stays so when its cell is reused.
    /// </summary>
    public float Height { get; set; } = LogController.lineHeight;
}

/// <summary>Shows the newest lines of one log.</summary>
public sealed partial class LogController : Component, IListSource
{
    public const float lineHeight = 40;

    /// <summary>A view drops a line only once it holds more than these.</summary>
    public static int visibleMessageCount = 1000;

    private readonly List<LogData> _data = [];
    /// <summary>
    /// Follows the numbering of LogLines, so it stays right when old lines are dropped there or
    /// here.
    /// </summary>
    private int nextLine;

    public Logger.LogType type;
    public TextGraphic? logLabel;
    public LogLogic? logLogic;
    public RecyclingList? enhancedScroller;

    public IReadOnlyList<LogData> Data => _data;

    int IListSource.Count => _data.Count;

    private static Logger Logger => Global.Instance.adminLogger;

    public void Initialize()
    {
        if (logLabel is not null) logLabel.Text = type.ToString();
        if (enhancedScroller is not null) enhancedScroller.Source = this;
        Logger[type] = this;
        Logger.loggingEnabled = true;
        if (Node.Above<UI.Panels.PanelHandler>() is { } window) window.OnDraggingStarted += FoldLines;
    }

    private void FoldLines()
    {
        if (!enhancedScroller.Exists()) return;
        foreach (var line in _data) line.Height = lineHeight;
        enhancedScroller.Remeasure();
    }

    /// <summary>Bound to the view's close button.</summary>
    public void Remove()
    {
        logLogic?.Forget(type);
        Node.Destroy();
    }

    internal void UpdateFrom(LogLines lines)
    {
        // The callback runs inside the lock of LogLines, so threads that add lines wait for it.
        nextLine = lines.Read(nextLine, (number, text) =>
        {
            // Checked before adding, so with a limit of 1000 the view settles at 1001 lines: the
            // 1002nd pushes out the first.
            if (_data.Count > visibleMessageCount) _data.RemoveAt(0);
            _data.Add(new LogData(FormattableString.Invariant($"#{number:000} {text}\n")));
        });
        if (!enhancedScroller.Exists()) return;
        enhancedScroller.Reload();
        if (Node.ActiveInTree) enhancedScroller.JumpTo(_data.Count - 1);
    }

    float IListSource.SizeOf(int index) => _data[index].Height;

    ListCell IListSource.CellFor(RecyclingList list, int index)
    {
        var cell = (LogCell)list.Take(LogCell.Template);
        cell.SetData(_data[index], this);
        return cell;
    }
}
