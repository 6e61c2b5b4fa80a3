namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>Brings pictures to the cards in view, a few at a time and the middle first. Cards that fly past get none.</summary>
internal sealed class CardPictures(AbstractOrganizer page) : Component
{
    private const int AtOnce = 4;

    /// <summary>Units a second; quicker than this nobody sees a picture.</summary>
    private const float Flying = 4000;

    /// <summary>A film that must be fetched as a whole doesn't hold up the others for longer.</summary>
    private const double Patience = 4;

    private readonly List<ObjectItemCellManager> waiting = [];
    private int coming;

    public void Ask(ObjectItemCellManager card)
    {
        if (!waiting.Contains(card)) waiting.Add(card);
    }

    public void Forget(ObjectItemCellManager card) => waiting.Remove(card);

    protected override void OnUpdate()
    {
        if (waiting.Count == 0 || coming >= AtOnce || MathF.Abs(page.scrollList.Scroll.Velocity.Y) > Flying) return;
        Bring(TakeNext()).Forget();
    }

    private ObjectItemCellManager TakeNext()
    {
        float middle = page.scrollList.Node.Position.Y;
        int next = 0;
        for (int i = 1; i < waiting.Count; i++)
            if (MathF.Abs(waiting[i].Node.Position.Y - middle) < MathF.Abs(waiting[next].Node.Position.Y - middle)) next = i;
        var card = waiting[next];
        waiting.RemoveAt(next);
        return card;
    }

    private async Task Bring(ObjectItemCellManager card)
    {
        coming++;
        var picture = card.LoadPicture();
        picture.Forget();
        await Task.WhenAny(picture, Clock.Delay(Patience, real: true));
        coming--;
    }
}
