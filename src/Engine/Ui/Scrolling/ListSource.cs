namespace Lumavo.Engine;

/// <summary>What a recycling list shows.</summary>
public interface IListSource
{
    int Count { get; }

    /// <summary>Height (or width) of the entry in units.</summary>
    float SizeOf(int index);

    /// <summary>Takes a cell from the list's pool by template and fills it.</summary>
    ListCell CellFor(RecyclingList list, int index);
}

/// <summary>One row; inactive while pooled.</summary>
public class ListCell : Component, IUiComponent
{
    public int Index { get; internal set; } = -1;

    /// <summary>What it was made from; its pool.</summary>
    internal Template? Template { get; set; }

    /// <summary>Called when the visible cells are asked to show their data again.</summary>
    public virtual void Refresh() { }
}
