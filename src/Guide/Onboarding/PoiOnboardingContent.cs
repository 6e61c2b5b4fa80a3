using System.Numerics;

namespace Lumavo.UI.Onboarding;

/// <summary>Introduces the sheet of places on the last page of the introduction, with its voice.</summary>
public sealed class PoiOnboardingContent(PicturePlace picture) : Component
{
    private const float Settling = 0.25f, PhoneOffset = 150, TabletOffset = 300, ToastDelay = 1, ToastSeconds = 7;

    private Pager? _swipePager;
    private Padding usual;

    /// <summary>For what the words were placed last: a turned device gives the sheet another width and height.</summary>
    private (float Position, float Width, Vector2 Screen) arranged;

    private static Global Global => Global.Instance;

    /// <summary>The spoken welcome; in languages without one the sheet stays away.</summary>
    private static string Voice => "sounds/welcome-" + Localisation.CurrentCode;

    private static bool HasVoice => Resources.KindOf(Voice) == typeof(AudioClip);

    private static PoiBehaviour? poiPanel => Global.poiPanel.OrNull() as PoiBehaviour;

    /// <summary>Then the page's own words need the screen for themselves.</summary>
    private static bool HasLargeLetters => NativeFontSettings.GetFontScale() > 1.4f;

    private static bool HasSheet => HasVoice && !HasLargeLetters;

    private bool IsOnLastPage => _swipePager!.Index + 1 == _swipePager.Pages.Count;

    protected override void OnCreated() => Global.onboardingController.OnOnboardingHide += OnClosedOnboarding;

    protected override void OnStarted()
    {
        usual = Node.Get<HorizontalLayout>()!.Padding;
        _swipePager = Node.Above<Pager>()!;
        _swipePager.PageChanged += _ => Follow();
        Device.TextChanged += FollowLetters;
    }

    protected override void OnDestroyed() => Device.TextChanged -= FollowLetters;

    protected override void OnLateUpdate()
    {
        if (poiPanel?.PanelLayoutController is not { } sheet) return;
        var now = (sheet.Position, sheet.panel.Width, Screen.Size);
        if (now == arranged) return;
        arranged = now;
        MakeRoom();
    }

    private void FollowLetters()
    {
        if (Node.ActiveInTree && Global.onboardingController.isVisible) Follow();
    }

    private void Follow()
    {
        if (poiPanel is not { } panel) return;
        MakeRoom();
        if (!IsOnLastPage || !HasSheet)
        {
            if (Global.audioManager.isAudioStarted) Global.audioManager.StopAllAudio();
            panel.Hide(fully: true);
        }
        else
        {
            Timers.After(Settling, () =>
            {
                if (IsOnLastPage && panel.Exists() && Global.onboardingController.isVisible) Present(panel);
            });
        }
    }

    private static void Present(PoiBehaviour panel) =>
        panel.Populate(PoiBehaviourBase.Location.All, () => panel.Hide(fully: true, () =>
        {
            panel.onboardingContentDelegate = () => Fill(panel);
            panel.Populate(PoiBehaviourBase.Location.All, () =>
            {
                bool isPhone = MobileDeviceInfo.GetDeviceType() == MobileDeviceInfo.MobileDeviceType.Phone;
                panel.Show(navBarContentOnly: true, navBarUpperPartOnly: false, isPhone ? PhoneOffset : TabletOffset, () =>
                {
                    if (Global.onboardingController.isVisible) Global.audioManager.OnAudioPlayButton();
                });
            });
        }));

    /// <summary>The button that leads on stays on the page, where it is always seen.</summary>
    private static void Fill(PoiBehaviour panel)
    {
        var sheet = panel.PanelLayoutController;
        panel.contentQueue.Enqueue(() => sheet.navBarContent.Say("Title", "Onboarding.Voice.Title"));
        // Whoever goes back may choose a language without one.
        if (HasVoice) panel.AddAudio(Voice, PoiBehaviourBase.Location.NavigationBar);
        panel.AddText(Global.GetTermTranslationOrEmpty("Onboarding.Voice.Text"), PoiBehaviourBase.Location.ScrollList);
    }

    /// <summary>The page's words stand on the sheet, as wide as it is; where there is no room above it, beside it.</summary>
    private void MakeRoom()
    {
        if (!this.Exists() || !Node.ActiveInTree || poiPanel is not { } panel) return;
        var sheet = panel.PanelLayoutController;
        float scale = Node.Above<Canvas>()!.ScaleFactor, height = MathF.Max(0, sheet.Position - Screen.SafeArea.Y / scale);
        bool isLow = LowScreen.IsLow(Screen.Height / scale);
        picture.Covered = isLow ? Math.Clamp(height / sheet.AtHead, 0, 1) : 0;
        Node.Rect.Anchored = new(0, isLow ? 0 : height);
        Node.Get<HorizontalLayout>()!.Padding = !HasSheet ? usual
            : !isLow ? Above(sheet.panel, scale)
            : height > 0 ? usual with { Right = usual.Right + (int)sheet.panel.Width }
            : usual;
    }

    private Padding Above(UiRect sheet, float scale)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        sheet.GetWorldCorners(corners);
        var safe = Screen.SafeArea;
        var (before, after) = ((int)((corners[0].X - safe.X) / scale), (int)((safe.Right - corners[2].X) / scale));
        if (sheet.IsMirrored) (before, after) = (after, before);
        return usual with { Left = Math.Max(usual.Left, before), Right = Math.Max(usual.Right, after) };
    }

    private static void OnClosedOnboarding()
    {
        // The sheet is emptied later, when a story on the map may already have its voice back.
        poiPanel?.PanelLayoutController.navBarContent.Find<PoiAudioComponent>()?.LetGo();
        if (!Global.settings.HasIntroductionMusic) return;
        Global.audioManager.StopAllAudio();
        Timers.After(ToastDelay, () =>
        {
            if (!Global.arCalibrationManager.IsAREnabled) Global.infoOverlay.ShowTerm("Toast.ClosedOnboardingIntroAudio", Icon.GoBack, timeout: ToastSeconds);
        });
    }
}
