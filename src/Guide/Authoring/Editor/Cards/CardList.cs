namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>
/// What a record consists of, as cards in its order, with a dotted one at the end that adds. A card that was taken up goes where
/// the next touched one stands.
/// </summary>
public abstract class CardList<T> : Component, IUiComponent where T : class
{
    private readonly Dictionary<T, TimebaseContentInfo> cards = [];
    private TimebaseDynamicGridLayout grid = null!;
    private Node addContentCard = null!;

    /// <summary>The card that is up.</summary>
    public TimebaseContentInfo? entrySelected { get; private set; }

    private protected static Global Global => Global.Instance;

    protected abstract IList<T> Records { get; }

    /// <summary>What the last card says.</summary>
    protected abstract string AddTerm { get; }

    /// <summary>Whether the order can be changed.</summary>
    protected virtual bool CanMove => true;

    /// <summary>Shows what the record consists of now; cards that are there already stay.</summary>
    public void Refresh()
    {
        foreach (var (record, card) in cards.Where(entry => !Records.Contains(entry.Key)).ToArray())
        {
            card.PopIn();
            card.Node.Destroy();
            cards.Remove(record);
        }
        grid.items.Clear();
        foreach (var record in Records)
        {
            if (!cards.TryGetValue(record, out var card)) cards[record] = card = MakeCard(record);
            card.Show(TitleOf(record), PictureKeyOf(record), () => PictureOf(record));
            grid.items.Add(card.Node);
        }
        grid.items.Add(addContentCard);
        grid.Refresh();
    }

    /// <summary>Lets the card down that is up.</summary>
    public void LetGo() => entrySelected?.PopIn();

    protected abstract string TitleOf(T record);

    protected abstract Task<Texture?> PictureOf(T record);

    /// <summary>Changes when the picture does.</summary>
    protected virtual object PictureKeyOf(T record) => record;

    protected abstract void Bind(TimebaseContentInfo card, T record);

    protected abstract void Add();

    /// <summary>Takes the record out of the list, perhaps after a question, and stores that.</summary>
    protected abstract void Remove(T record);

    /// <summary>The order has changed.</summary>
    protected abstract void KeepOrder();

    private protected virtual IEnumerable<CardSwitch> SwitchesOf(T record) => [];

    protected override void OnCreated()
    {
        grid = TimebaseDynamicGridLayout.Build(Node);
        addContentCard = AddCard.Build(Node, AddTerm, () =>
        {
            LetGo();
            Add();
        });
    }

    protected override void OnDisabled() => LetGo();

    private TimebaseContentInfo MakeCard(T record)
    {
        var card = TimebaseContentInfo.Build(Node);
        Bind(card, record);
        card.OnPopOut += _ => TakeUp(card, record);
        card.OnPopIn += _ => PutDown(card);
        card.OnClick += _ => PutBefore(card, record);
        return card;
    }

    private void TakeUp(TimebaseContentInfo card, T record)
    {
        LetGo();
        entrySelected = card;
        string hint = CanMove && Records.Count > 1 ? "Editor.Card.Put" : "";
        CardTray.Of(Node).Show(card.Node, LetGo, TitleOf(record), hint, () => PictureOf(record), SwitchesOf(record), () => Remove(record));
    }

    private void PutDown(TimebaseContentInfo card)
    {
        if (entrySelected != card) return;
        entrySelected = null;
        CardTray.Of(Node).Hide();
    }

    private void PutBefore(TimebaseContentInfo clicked, T record)
    {
        if (entrySelected is not { } moving) return;
        var moved = cards.First(entry => entry.Value == moving).Key;
        LetGo();
        int from = Records.IndexOf(moved), to = Records.IndexOf(record);
        if (clicked == moving || !CanMove || from < 0 || to < 0) return;
        Records.RemoveAt(from);
        Records.Insert(to, moved);
        Refresh();
        KeepOrder();
    }
}
