using Lumavo.Engine;
using Lumavo.General;
using Lumavo.Network;
using Lumavo.UI.Widgets;
using Lumavo.Users;
using Newtonsoft.Json.Linq;

namespace Lumavo.Desktop.Script;

/// <summary>What the guide itself would say about where it stands.</summary>
internal static class GuideStates
{
    public static void AddTo(ScriptPlayer player)
    {
        player.AddState("ui", () => AppStatus.Instance?.appUIState.ToString());
        player.AddState("ar", () => AppStatus.Instance?.arState.ToString());
        player.AddState("persona", () => UserManager.CurrentPersona.GetType().Name);
        player.AddState("tour", () => Content.currentTour?.tourID);
        player.AddState("station", () => Content.currentStation?.stationID);
        player.AddState("scene", () => Content.currentScene?.sceneID);
        player.AddState("popup", () => Scenes.Find<PopupWindow>() is { } popup && Sight.TextsOf(popup.Node).ToArray() is { Length: > 0 } texts ? new JArray(texts) : null);
        player.AddState("audio", Audible);
        player.AddState("group", Group);
    }

    private static ContentManager Content => Global.Instance.contentManager;

    /// <summary>The scene's time is the guide's, so that all devices of a group can be compared.</summary>
    private static JObject? Group()
    {
        if (Global.Instance is not { relayTransport: { PeerId: not "" } transport }) return null;
        var bus = MultipeerManager.Instance!;
        return new JObject
        {
            ["role"] = transport.IsLed ? "guest" : "guide",
            ["number"] = transport.Group?.Number,
            ["here"] = bus.GetConnectedPeerCount(),
            ["ready"] = bus.GetCalibratedPeerCount(),
            ["started"] = Global.Instance.guideModeController.isTourStarted,
            ["scene since"] = transport.SceneCame,
        };
    }

    private static JArray Audible() => new(Scenes.FindAll<AudioSource>().Where(source => source.IsPlaying).Select(source => new JObject
    {
        ["clip"] = source.Clip.OrNull()?.Name,
        ["time"] = Math.Round(source.Time, 1),
    }));
}
