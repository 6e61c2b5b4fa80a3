namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>While no place is open, says what comes next: for a tour that has just begun, a name for its first place.</summary>
internal sealed class FirstStep(StationOrganizer page) : Component, IUiComponent
{
    private const float Margin = 24;

    private EmptyPage? hint;

    /// <summary>Beside the list where there is room, else below its only row.</summary>
    private Node Place => page.HasRoomBeside ? page.startingStackedView.Node : page.scrollList.Node.Parent!;

    /// <summary>The tour has one place, and that has no name.</summary>
    private static StationRecord? Unnamed =>
        Global.Instance.databaseManager.stations is [var only] && Localisation.TranslateIntoAny(only.titleTerm) == "" ? only : null;

    protected override void OnCreated()
    {
        page.OnInitializedItemList += Show;
        page.scrollList.Node.Add(new SizeWatch(Show));
        Show();
    }

    private void Show()
    {
        if (hint?.Node.Parent != Place)
        {
            hint?.Node.Destroy();
            hint = EmptyPage.Build(Place, NameFirstPlace);
        }
        if (!page.HasRoomBeside) hint.Node.Rect.Fill(0, 0, page.scrollList.EndOf(0), Margin);
        if (Unnamed != null) hint.Show("map-pin", "Editor.FirstPlace", "Editor.FirstPlace.Hint", "Editor.FirstPlace.Name", "pencil");
        else if (!page.HasRoomBeside || !page.Shown.Any()) hint.Node.Active = false;
        else hint.Show("map-pin", "Editor.ChoosePlace", "Editor.ChoosePlace.Hint", null);
    }

    private void NameFirstPlace()
    {
        if (Unnamed is { } station && page.Open(station) is StationListItemManager editor) editor.AskForTitle();
    }
}
