/*
 * Keeps what the host sends in static fields and tells listeners: a new count at once, a new image
 * address at the next update that finds it changed.
 */
namespace Lumavo.General;

public sealed partial class FlutterManager
{
    private static string LastMemorivaImageURL = "";

    public void UpdateStoneImageURL(string address) => CurrentMemorivaImageURL = address;

    public void SetCondolencesCount(string text)
    {
        if (!int.TryParse(text, out int count)) return;
        CurrentMemorivaCondolencesCounter = count;
        OnCondolencesCountChanged?.Invoke();
    }

    protected override void OnCreated() => Instance ??= this;

    protected override void OnUpdate()
    {
        if (CurrentMemorivaImageURL == LastMemorivaImageURL) return;
        // Remembered before the event, so an address set by a listener is noticed at the next
        // update.
        LastMemorivaImageURL = CurrentMemorivaImageURL;
        OnMemorivaImageURLChanged?.Invoke();
    }

    private static void Send(string message) => Log.Info(message);
}
