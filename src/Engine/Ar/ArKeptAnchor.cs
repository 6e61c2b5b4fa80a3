namespace Lumavo.Engine;

/// <summary>An anchor on its way to or from where it is kept for later visits. Its node stands there once that has succeeded.</summary>
public sealed class ArKeptAnchor : Component
{
    public ArKeptState State { get; private set; } = ArKeptState.InProgress;

    /// <summary>By which it is found again; known from the start where it is looked for.</summary>
    public string AnchorId { get; private set; } = "";

    internal static ArKeptAnchor Await(Node parent, string id, Func<CancellationToken, Task<ArKeptSpot>> ask)
    {
        var kept = parent.Child("Kept Anchor").Add(new ArKeptAnchor { AnchorId = id });
        MainThread.Run(() => kept.Follow(ask(kept.Alive)));
        return kept;
    }

    private async Task Follow(Task<ArKeptSpot> asked)
    {
        var answer = await asked;
        if (!this.Exists()) return;
        if (answer.State == ArKeptState.Success)
        {
            AnchorId = answer.Id;
            Node.WorldPose = ArOrigin.Current?.ToWorld(answer.Pose) ?? answer.Pose;
            Node.Add(new ArAnchor());
        }
        State = answer.State;
    }
}
