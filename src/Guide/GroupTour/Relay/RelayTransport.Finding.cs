namespace Lumavo.Network;

// How guide and guests come together, and come together again.
public sealed partial class RelayTransport
{
    private const double BetweenLooks = 3, BetweenLooksWhenLost = 1;

    /// <summary>So long a guest waits for the guide it has lost.</summary>
    private const double Loyalty = 30;

    /// <summary>A device that has rested longer than that without its guide may be in other hands, and asks anew.</summary>
    private const double Memory = 300;

    private const int MostGroups = 200;

    /// <summary>The one that the guest has picked among several, or has begun a tour with.</summary>
    private GroupName? picked;

    private TaskCompletionSource wake = new();

    private double lastLed = double.NegativeInfinity;

    private bool wasLed;

    /// <summary>A guide has taken over this guest's device, or was sought for half a minute in vain.</summary>
    public event Action? OnLedChanged;

    /// <summary>A guide leads this guest's device, or did so a moment ago.</summary>
    public bool IsLed => UserManager.CurrentPersona is Guest && Clock.RealTime - lastLed < Loyalty;

    private static bool IsResting => Global.Instance.idleScreen.IsVisible();

    /// <summary>Every guest looks for a guide. Who leads goes on leading as a creator.</summary>
    protected override void OnStarted()
    {
        UserManager.OnPersonaChanged += FollowPersona;
        FollowPersona(UserManager.CurrentPersona);
        Global.Instance.contentManager.OnCurrentSceneChanged += () => sceneCame = Now;
        Global.Instance.guideModeController.OnTourStateChanged += StayWithGuide;
    }

    protected override void OnDestroyed() => UserManager.OnPersonaChanged -= FollowPersona;

    protected override void OnUpdate()
    {
        if (GuideId != "") lastLed = Clock.RealTime;
        else if (Group is not null && IsResting && Clock.RealTime - lastLed > Memory) (picked, Group) = (null, null);
        if (wasLed == IsLed) return;
        wasLed = IsLed;
        OnLedChanged.Raise();
    }

    private void FollowPersona(Persona persona)
    {
        if (persona is Creator && IsLeading) return;
        Stop();
        lastLed = double.NegativeInfinity;
        if (persona is Guest) Start();
    }

    private void StayWithGuide()
    {
        if (GuideId != "" && Global.Instance.guideModeController.isTourStarted) picked = Group;
    }

    private async Task Lead(CancellationToken token)
    {
        while (true)
        {
            if (connection.IsConnected && GuideId == "") await OpenGroup();
            await Pause(BetweenLooksWhenLost, token);
        }
    }

    /// <summary>Of two guides with the same number the later one draws another.</summary>
    private async Task OpenGroup()
    {
        var name = GroupName.OfThisDevice();
        while ((await requests.Create(AppId, name.ToString())).Lobby is { } opened)
        {
            var older = (await ListGroups()).SkipWhile(group => group.lobbyId != opened.lobbyId).Select(group => GroupName.OfLobby(group.lobbyId)!).ToList();
            if (older.Exists(other => other.Number == name.Number && other.Mark != name.Mark))
            {
                name = GroupName.Draw([.. older.Select(other => other.Number)]);
                continue;
            }
            if (run is not null) Enter(opened, connection.UserId);
            return;
        }
    }

    /// <summary>An author's device begins as a guest's, too, until its login has been let in; nobody may lead it away meanwhile.</summary>
    private async Task Follow(CancellationToken token)
    {
        while (true)
        {
            if (connection.IsConnected && Global.Instance.KnowsVisitor && (GuideId == "" || IsResting)) await Look();
            await Pause(GuideId == "" && Group is not null ? BetweenLooksWhenLost : BetweenLooks, token);
        }
    }

    /// <summary>Ends as soon as there is a line again.</summary>
    private async Task Pause(double seconds, CancellationToken token)
    {
        var pause = wake = new();
        var end = Timers.After(seconds, () => pause.TrySetResult(), real: true);
        await pause.Task;
        end.Abort();
        token.ThrowIfCancellationRequested();
    }

    private async Task Look()
    {
        var open = await ListGroups();
        var names = open.Select(group => GroupName.OfLobby(group.lobbyId)!).Distinct().OrderBy(name => name.Number).ToList();
        if (run is null) return;
        // Who has just lost their guide waits for that one. Everybody else can still put right whom they follow.
        bool mayPick = names.Count > 1 && IsResting && (GuideId != "" || !IsLed);
        Global.Instance.idleScreen.OfferGuides(
            mayPick ? [.. names.Select(name => name.Number)] : [], GuideId != "" ? Group?.Number : null, asks: picked is null || !names.Contains(picked),
            number => Pick(names.Find(name => name.Number == number)!));
        if (Choose(names) is not { } wanted || GuideId != "" && wanted == Group) return;
        var answer = await requests.Join(AppId, open.First(group => GroupName.OfLobby(group.lobbyId) == wanted).lobbyId);
        if (run is not null && answer.Lobby is { } lobby) Enter(lobby, lobby.host);
    }

    private void Pick(GroupName name)
    {
        picked = name;
        Look().Forget();
    }

    /// <summary>The one that was picked, the one it was in, or the only one; that only for a guest who has nothing else to see.</summary>
    private GroupName? Choose(List<GroupName> open)
    {
        if (picked is not null && open.Contains(picked)) return picked;
        if (Group is not null && open.Contains(Group)) return Group;
        return open.Count == 1 && IsResting && !IsLed ? open[0] : null;
    }

    /// <summary>The newest first.</summary>
    private async Task<List<LobbyData>> ListGroups() =>
        (await requests.GetList(AppId, MostGroups)).Lobbies?.Where(group => GroupName.OfLobby(group.lobbyId) is not null).ToList() ?? [];
}
