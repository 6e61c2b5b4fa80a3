using Newtonsoft.Json;

namespace Lumavo.General;

// What the host is told, and the tour that must be there before.
public sealed partial class FlutterManager
{
    private const double Pause = 3;

    /// <summary>Tells the host that a candle was lit.</summary>
    public void OnAddCounterClicked() => Send("""{"id": 2,   "methodname": "addcounter"}""");

    /// <summary>From now on stations can be opened.</summary>
    public void SendReadyEvent() => Send("""{"id": 1,   "methodname": "readyToLoadStation"}""");

    private static void Send(string message) => HostChannel.Send(message);

    /// <summary>Tries until there is a tour; the host waits for it.</summary>
    private async Task FetchContent()
    {
        while (await DownloadTour() is false) await Clock.Delay(Pause, real: true, Alive);
        SendReadyEvent();
    }

    private async Task<bool> DownloadTour()
    {
        if (SettingAddress.Resolve(Global.settings.memorivaURL) is not { } address) return false;
        Log.Info(address);
        var answer = await Http.Get(address, Alive);
        if (!answer.IsSuccess)
        {
            Log.Warning((answer.Outcome == HttpOutcome.HttpError ? "HTTP Error: " : "Error: ") + answer.Error);
            return false;
        }
        try
        {
            string text = answer.Text;
            var tour = await Work.Run(() => DatabaseText.ReadFile(text), Alive);
            // A guide that was ended while it read has no use for a tour.
            Alive.ThrowIfCancellationRequested();
            Global.databaseManager.LoadFromParsedJSON(tour);
            Log.Info("Successfully downloaded hosted Memoriva JSON");
            return true;
        }
        catch (JsonException mistake)
        {
            Log.Warning($"There is no tour at {address}: {mistake.Message}");
            return false;
        }
    }
}
