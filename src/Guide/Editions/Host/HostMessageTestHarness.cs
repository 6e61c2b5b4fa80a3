using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.General;

/// <summary>Speaks with the host by hand, in scenes without a <see cref="FlutterManager"/>.</summary>
public sealed partial class HostMessageTestHarness : Component
{
    private const double DelayFlutterMessage = 0.1;

    /// <summary>The latest; none while the bridge does the talking.</summary>
    public static HostMessageTestHarness? main { get => field.OrNull(); private set; }

    /// <summary>Covers the scene while it is handed back.</summary>
    public Node? dummyScreen;

    public ArSession? aRSession;

    /// <summary>Where the bridge numbers its messages, this one names the stone.</summary>
    public int currentstoneid;

    static HostMessageTestHarness() => Host.OnReset(() => main = null);

    public void OnAddCounterClicked() => Send("addcounter");

    public void OnEasyTestClicked()
    {
        HostChannel.Send("test");
        Log.Info("The host was sent a test.");
    }

    public void OnQuitClicked()
    {
        if (dummyScreen.Exists()) dummyScreen.Active = true;
        Timers.After(DelayFlutterMessage, () =>
        {
            ResetTracking();
            Send("quit");
        });
    }

    public void RestartSession()
    {
        Log.Info("restart session is called");
        ResetTracking();
        Scenes.Load(Scenes.Active.Name);
    }

    /// <summary>Ends the guide; its host goes on.</summary>
    public void UnloadRuntime()
    {
        HostChannel.Unload();
        ResetTracking();
    }

    protected override void OnCreated() => main = this;

    protected override void OnDestroyed()
    {
        Log.Info("Ar session reset called");
        ResetTracking();
    }

    private void Send(string method)
    {
        string message = new JObject { ["id"] = currentstoneid, ["methodname"] = method }.ToString(Formatting.Indented);
        HostChannel.Send(message);
        Log.Info(message);
    }

    private void ResetTracking()
    {
        if (aRSession.Exists()) aRSession.Reset();
    }
}
