/// <summary>Leaves an anchor where the façade stands, and tells the edition's server, so that others find the house there.</summary>
internal sealed class PlaceKeeper(Button button, Node facade, SQLDataUpdater server) : Component
{
    private const int Days = 365;

    protected override void OnCreated() => button.Click += () => Keep().Forget();

    /// <summary>
    /// The button stays locked while this runs and opens again only when the attempt failed, so a
    /// place that was kept isn't left twice from here.
    /// </summary>
    private async Task Keep()
    {
        button.Interactable = false;
        Say("ortWirdBehalten");
        // Without an id the pattern fails and the server isn't asked; true takes both an id and
        // the server's success.
        bool isKept = await Leave() is { } id && await server.DataUpdater(id);
        if (!this.Exists()) return;
        Say(isKept ? "ortIstBehalten" : "ortNichtBehalten");
        button.Interactable = !isKept;
    }

    private async Task<string?> Leave()
    {
        if (ArAnchors.Current is not { } anchors) return null;
        var spot = anchors.Create(facade.WorldPose);
        var kept = anchors.Host(spot, Days);
        while (kept is { State: ArKeptState.InProgress } && this.Exists()) await Task.Yield();
        // Goes whether hosting succeeded or not, because only the id in kept is needed from here
        // on.
        spot.OrNull()?.Node.Destroy();
        if (kept is { State: ArKeptState.Success }) return kept.AnchorId;
        Log.Warning($"The place can't be kept: {kept?.State}.");
        return null;
    }

    private void Say(string key)
    {
        var label = button.Node.Find<LocalizeVardu>()!;
        label.localizationKey = key;
        label.UpdateLocale();
    }
}
