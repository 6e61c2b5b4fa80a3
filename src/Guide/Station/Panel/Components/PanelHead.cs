namespace Lumavo.UI.Panels.POIPanel.Components;

/// <summary>The sheet's head: small with the voice's button, open with the scenes' progress; turns from one to the other with the sheet.</summary>
public sealed partial class PanelHead : PoiComponentBase
{
    private const float PlayerHeight = 450, TurnSeconds = 0.2f;
    private const double Fresh = 0.2;

    /// <summary>What the small line says.</summary>
    private readonly record struct Facts(SceneRecord? Scene, string? Language, int Second, float Length, float Metres);

    private double told = double.NegativeInfinity;
    private Facts said;

    /// <summary>From 0 to 1 while the head turns because the player below has been scrolled away, or is back.</summary>
    private float turned;

    protected override void OnCreated()
    {
        base.OnCreated();
        if (poiPanelLayoutController is { } sheet) sheet.OnPanelMoved += Turn;
        Turn();
    }

    protected override void OnDestroyed()
    {
        if (poiPanelLayoutController.Exists()) poiPanelLayoutController.OnPanelMoved -= Turn;
    }

    protected override void OnUpdate()
    {
        if (Clock.Time - told > Fresh) TellVoice();
        if (hasVoice && poiPanelLayoutController is { } sheet) FollowPlayer(sheet.scrollRect);
    }

    protected override void Refresh()
    {
        said = default;
        TellVoice();
    }

    /// <summary>
    /// The voice's button comes back when the player below has been scrolled away. The list rests anywhere, also beyond its end
    /// while a finger pulls, but the head only with one of its faces in front.
    /// </summary>
    private void FollowPlayer(ScrollView list)
    {
        float longest = list.Content!.Height - list.Viewport!.Height;
        float wanted = MathF.Min(list.Offset.Y, longest) > PlayerHeight ? 1 : 0;
        if (turned == wanted) return;
        float step = Clock.Delta / TurnSeconds;
        turned = Math.Clamp(wanted, turned - step, turned + step);
        Turn();
    }

    private void Turn()
    {
        if (poiPanelLayoutController is not { } sheet) return;
        float share = sheet.Openness * (1 - turned);
        Fade(open, share * 2 - 1);
        Fade(small, 1 - share * 2);
    }

    private static void Fade(CanvasGroup face, float alpha)
    {
        face.Alpha = Math.Clamp(alpha, 0, 1);
        face.Interactable = face.BlocksInput = alpha > 0.5f;
    }

    private void TellVoice()
    {
        told = Clock.Time;
        bool isOnTheWay = AppStatus.Instance is { arState: AppStatus.ARState.directingToScene };
        var source = hasVoice && Global.audioManager is { State: VoiceState.Playing or VoiceState.Paused } ? Global.mainAudioSource.OrNull() : null;
        float length = source?.Clip.OrNull()?.Length ?? 0;
        Say(new(Content.currentScene, Localisation.CurrentCode, (int)(source?.Time ?? 0), length, isOnTheWay ? MetresLeft : 0));
        BeLow(isOnTheWay);
        if (!hasVoice) return;
        playButton!.Active = !isOnTheWay;
        voiceLine!.Active = length > 0;
        voiceProgress!.Fill = length > 0 ? MathF.Round(source!.Time / length, 3) : 0;
    }

    /// <summary>Words are made anew only when they would be others.</summary>
    private void Say(Facts now)
    {
        if (now == said) return;
        said = now;
        string rest = now.Length > 0 ? $"{TimeText.Of(now.Second)} / {TimeText.Of(now.Length)}"
            : now.Metres > 0 ? CurrentLocationManager.FormatDistance(now.Metres)
            : Network.GroupRole.IsLed ? Global.GetTermTranslationOrTerm("Panel.GuideLeads") : "";
        string all = FactLine.Of(SceneNumber(), rest);
        // Large letters leave room for the time only.
        bool fits = rest == "" || place.Node.Rect.Width <= 0 || place.Measure(all).X <= place.Node.Rect.Width + 1;
        place.Text = fits ? all : rest;
    }

    /// <summary>As exact as the signs in the place tell them.</summary>
    private static float MetresLeft => Global.currentLocationManager is { currentNavigationTargetDist: > 1 and var metres } ? MathF.Round(metres, 1) : 0;

    /// <summary>Nothing where there is only one scene.</summary>
    private static string SceneNumber()
    {
        var scenes = Content.ActiveScenes;
        int index = Content.currentScene is { } scene ? scenes.IndexOf(scene) : -1;
        return index < 0 || scenes.Count < 2 ? "" : Global.GetTermTranslationOrTerm("Panel.SceneOf")
            .Replace("{number}", (index + 1).ToString(Localisation.Culture), StringComparison.Ordinal)
            .Replace("{count}", scenes.Count.ToString(Localisation.Culture), StringComparison.Ordinal);
    }
}
