namespace Lumavo.UI.GuideMode;

/// <summary>One thing in a list of the editor, or the editor of that thing.</summary>
public abstract class TimebaseItem : Component, IUiComponent
{
    /// <summary>The page that it belongs to.</summary>
    public AbstractOrganizer? parentOrganizer { get => field ??= Node.Above<AbstractOrganizer>(); set; }

    /// <summary>Shows its record as it is now.</summary>
    public abstract void RefreshCellView();
}

/// <summary>Everything about one record on a page of its own, which follows the language and what is changed elsewhere.</summary>
public abstract class RecordEditor : TimebaseItem
{
    protected static DatabaseManager Database => Global.Instance.databaseManager;

    /// <summary>Stores what has just changed; all who show it, this view too, hear of it.</summary>
    protected static void Keep() => Database.KeepTourEdit();

    /// <summary>The record may have been deleted meanwhile.</summary>
    protected abstract void ShowAgain();

    protected override void OnEnabled()
    {
        Localisation.Localised += ShowAgain;
        Database.OnTourEdited += ShowAgain;
        // Its author may have been at work in the camera view.
        ShowAgain();
    }

    protected override void OnDisabled()
    {
        Localisation.Localised -= ShowAgain;
        Database.OnTourEdited -= ShowAgain;
    }
}

/// <summary>A row or card of a list, which shows now this record and now that.</summary>
public abstract class TimebaseItem<T> : TimebaseItem where T : class
{
    public T? Data { get; private set; }

    protected bool IsChosen => Data != null && parentOrganizer!.IsChosen(Data);

    public void SetData(T data)
    {
        Data = data;
        RefreshCellView();
    }

    /// <summary>Only while there is something to show.</summary>
    protected abstract void Show(T data);

    public sealed override void RefreshCellView()
    {
        if (Data != null) Show(Data);
    }
}
