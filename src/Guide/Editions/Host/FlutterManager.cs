namespace Lumavo.General;

/// <summary>The one place through which the app that hosts the guide drives it, and through which the guide answers.</summary>
public sealed partial class FlutterManager : Component
{
    /// <summary>None outside of editions that another app hosts.</summary>
    public static FlutterManager? Instance { get; private set; }

    /// <summary>Where the picture on the stone lies; empty while nobody looks at one.</summary>
    public static string CurrentMemorivaImageURL = "";

    /// <summary>Raised one frame after <see cref="CurrentMemorivaImageURL"/> has changed.</summary>
    public static event Action? OnMemorivaImageURLChanged;

    /// <summary>How many candles the host has counted for the stone.</summary>
    public static int CurrentMemorivaCondolencesCounter;

    public static event Action? OnCondolencesCountChanged;

    /// <summary>Tells the host that a candle was lit.</summary>
    public void OnAddCounterClicked() => Send("""{"id": 2,   "methodname": "addcounter"}""");
}
