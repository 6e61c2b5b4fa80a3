namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>The card of one medium: its picture, its name, what it is and whose.</summary>
public sealed partial class ObjectItemCellManager : TimebaseItem<ObjectItemData>
{
    private ObjectOrganizer Page => (ObjectOrganizer)parentOrganizer!;

    public void OnSelect()
    {
        if (Data != null && !Page.isScrolling) Page.Take(this, Data);
    }

    public void ToggleContextMenu() => Global.Instance.timebaseManager.ToggleContextMenu(Data!.sceneObject);

    /// <summary>What hasn't come yet lies under a shade. Cards that show something else by now stay as they are.</summary>
    internal void ShowProgress(ObjectItemData medium, float share)
    {
        if (!this.Exists() || Data != medium) return;
        progress.Active = share < 1;
        if (share >= 1) return;
        shade.Fill = 1 - share;
        percentage.Text = $"{share * 100:0} %";
    }

    protected override void Show(ObjectItemData data)
    {
        name.Text = data.FileName;
        kind.Text = string.Join(", ", new[] { Say("Edit.Kind." + data.type), WhereFrom(data) }.Where(part => part != ""));
        kindIcon.Name = standIn.Name = ObjectKind.Of(data.type).Icon;
        actionsButton.Active = data.IsOwn;
        progress.Active = false;
        picture.Show(data.assetAddress, data.sceneObject.GetThumbnail);
    }

    private static string WhereFrom(ObjectItemData data)
    {
        if (data.IsOwn) return Say("Media.Yours");
        return MediaFolders.IsForAll(data.description) ? Say("Media.ForAll") : data.rootUserFolder;
    }

    private static string Say(string term) => Global.Instance.GetTermTranslationOrTerm(term);
}
