using Lumavo.Network;

namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>The card of one medium: its picture, its name, what it is and whose.</summary>
public sealed partial class ObjectItemCellManager : TimebaseItem<ObjectItemData>
{
    private const float FadeSeconds = 0.2f;

    private SceneObjectRecord? shown;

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
        if (shown == data.sceneObject) return;
        shown = data.sceneObject;
        name.Text = data.FileName;
        kind.Text = $"{Say("Edit.Kind." + data.type)}, {WhereFrom(data)}";
        kindIcon.Name = emptyIcon.Name = IconOf(data.type);
        actionsButton.Active = data.IsOwn;
        progress.Active = false;
        AskForPicture();
    }

    /// <summary>A card comes back from the pool with what it showed last.</summary>
    protected override void OnEnabled()
    {
        if (Data != null) AskForPicture();
    }

    protected override void OnDisabled()
    {
        Page.Pictures.Forget(this);
        Clear();
    }

    /// <summary>Answers when there is one, or none.</summary>
    internal async Task LoadPicture()
    {
        var record = shown!;
        var picture = await record.GetThumbnail();
        if (picture == null || shown != record || !this.Exists() || !Node.ActiveInTree) return;
        image.Texture = picture;
        FitPicture();
        image.FadeTo(1, FadeSeconds);
        emptyIcon.FadeTo(0, FadeSeconds);
    }

    private void AskForPicture()
    {
        Clear();
        Page.Pictures.Ask(this);
    }

    private void Clear()
    {
        Tweens.Kill(image);
        Tweens.Kill(emptyIcon);
        image.Texture = null;
        image.Colour = Colour.White.WithAlpha(0);
        emptyIcon.Colour = emptyIcon.Colour.WithAlpha(1);
    }

    private static string WhereFrom(ObjectItemData data)
    {
        if (data.IsOwn) return Say("Media.Yours");
        return MediaFolders.IsForAll(data.description) ? Say("Media.ForAll") : data.rootUserFolder;
    }

    private static string Say(string term) => Global.Instance.GetTermTranslationOrTerm(term);

    private static string IconOf(ObjectAssetType type) => type switch
    {
        ObjectAssetType.Image => "image",
        ObjectAssetType.Video => "film",
        ObjectAssetType.VideoLoop => "repeat",
        ObjectAssetType.Audio => "music",
        _ => "box",
    };
}
