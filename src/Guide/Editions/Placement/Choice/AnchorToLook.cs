/// <summary>Carries the chosen number from the choice into the place.</summary>
public sealed class AnchorToLook : Component
{
    /// <summary>The numbers of the choice: where the stone's file says, or wherever the visitor likes.</summary>
    public const int AsTheStoneSays = 1, ByHand = 2;

    /// <summary>Scenes are counted as they are defined: the guide has the first two.</summary>
    private const int PlacementScene = 2;

    static AnchorToLook() => Host.OnReset(static () => Instance = null);

    /// <summary>The first one; it outlives its scene.</summary>
    public static AnchorToLook? Instance { get => field.OrNull(); private set; }

    public int ID;

    public void SetAnchorNumber(int number)
    {
        ID = number;
        Scenes.Load(PlacementScene);
    }

    /// <summary>The place once more, from its beginning.</summary>
    public void TryAgain() => SetAnchorNumber(ID);

    protected override void OnCreated()
    {
        if (Instance is not null)
        {
            Node.Destroy();
            return;
        }
        Instance = this;
        Scenes.Keep(Node);
    }
}
