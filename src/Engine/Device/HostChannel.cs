namespace Lumavo.Engine;

/// <summary>Something that a host may ask of the app, by its name and with one text.</summary>
/// <param name="Example">What a host would say with it; none where the text doesn't matter.</param>
/// <param name="TakesScreen">The app shows itself then.</param>
public sealed record HostOperation(string Name, string? Example = null, bool TakesScreen = false);

/// <summary>
/// The wire between the app and another one that hosts it. An operation's name and one text go in, texts come out, all
/// unchanged; what they mean is between those two.
/// </summary>
public static class HostChannel
{
    static HostChannel() => Engine.Host.OnReset(() =>
    {
        Operations = [];
        Called = null;
        Sent = null;
        UnloadWanted = null;
    });

    /// <summary>All that the app obeys; it says so when it starts.</summary>
    public static IReadOnlyList<HostOperation> Operations { get; set; } = [];

    /// <summary>The host calls an operation by its name.</summary>
    public static event Action<string, string>? Called;

    /// <summary>The app has said something.</summary>
    public static event Action<string>? Sent;

    /// <summary>The app wants to be ended, while its host goes on.</summary>
    public static event Action? UnloadWanted;

    /// <summary>For the host. A call for an app that doesn't run is lost.</summary>
    public static void Call(string operation, string text = "") => Called.Raise(operation, text);

    /// <summary>For the app.</summary>
    public static void Send(string text) => Sent.Raise(text);

    /// <inheritdoc cref="UnloadWanted"/>
    public static void Unload() => UnloadWanted.Raise();
}
