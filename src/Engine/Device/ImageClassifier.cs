namespace Lumavo.Engine;

/// <summary>The device's own sense for what its camera sees. It looks only while somebody listens, and twice a second.</summary>
public static class ImageClassifier
{
    /// <summary>What it says when it recognises nothing.</summary>
    public const string Nothing = "No match";

    static ImageClassifier() => Host.OnReset(() => Classified = null);

    /// <summary>Labels with confidences from 0 to 1, the surest first: "K13left,0.82;K04,0.12".</summary>
    public static event Action<string>? Classified;

    public static bool IsWanted => Classified is not null;

    public static void Tell(string message) => Classified.Raise(message);
}
