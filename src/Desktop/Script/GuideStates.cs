/*
 * Gives a script the guide's own view of itself, as values that "state" prints and that "wait-for
 * state" and "expect state" compare. AddTo registers a function for each key with the player, so a
 * value is worked out when it is asked for, not when it is registered. All of them go through the
 * local Add, which answers null until Global is there; the helpers below count on that.
 */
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
        Add("ui", () => AppStatus.Instance?.appUIState.ToString());
        Add("ar", () => AppStatus.Instance?.arState.ToString());
        Add("persona", () => UserManager.CurrentPersona.GetType().Name);
        Add("tour", () => Content.currentTour?.tourID);
        Add("station", () => Content.currentStation?.stationID);
        Add("scene", () => Content.currentScene?.sceneID);
        // Null both without a popup and with one that shows no text, so a script can't tell these
        // two apart.
        Add("popup", () => Scenes.Find<PopupWindow>() is { } popup && Sight.TextsOf(popup.Node).ToArray() is { Length: > 0 } texts ? new JArray(texts) : null);
        Add("audio", Audible);
        Add("films", Films);
        Add("group", Group);

        // Nothing during the splash: asking then would make managers beside those of the main scene.
        void Add(string key, Func<JToken?> value) => player.AddState(key, () => Global.isInstantiated ? value() : null);
    }

    /// <summary>
    /// Reads Global.Instance unguarded, so use it only in functions that are registered through
    /// Add.
    /// </summary>
    private static ContentManager Content => Global.Instance.contentManager;

    /// <summary>The scene's time is the guide's, so that all devices of a group can be compared.</summary>
    private static JObject? Group()
    {
        // Without a relay transport, or while its PeerId is empty, there is no group to tell of.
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

    /// <summary>
    /// An empty array, not null, when nothing plays. Times are rounded to tenths: 12.34 is told as
    /// 12.3.
    /// </summary>
    private static JArray Audible() => new(Scenes.FindAll<AudioSource>().Where(source => source.IsPlaying).Select(source => new JObject
    {
        ["clip"] = source.Clip.OrNull()?.Name,
        ["time"] = Math.Round(source.Time, 1),
    }));

    /// <summary>
    /// A player that runs but has no texture yet shows no picture, and is left out.
    /// </summary>
    private static JArray Films() => new(Scenes.FindAll<VideoPlayer>().Where(player => player is { IsPlaying: true, Texture: not null }).Select(player => new JObject
    {
        ["film"] = Path.GetFileNameWithoutExtension(player.Url),
        ["time"] = Math.Round(player.Time, 1),
    }));
}
