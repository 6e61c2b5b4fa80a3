namespace Lumavo.UI.Widgets;

/// <summary>What one prompt says and asks. Texts may be terms.</summary>
public sealed record PromptRequest(string promptTitle, string promptMessage, Icon promptIcon, bool closeOnLostFocus)
{
    public PromptButton[] promptButtons { get; init; } = [];

    /// <summary>Somebody waits for the answer and does nothing else until it comes.</summary>
    public bool isAwaited { get; init; }

    public IReadOnlyList<string> bulletPoints { get; init; } = [];

    public Sprite? promptImage { get; init; }

    /// <summary>Builds what stands in the picture's place.</summary>
    public Action<Node>? promptPicture { get; init; }
}
