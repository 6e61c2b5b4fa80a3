namespace _Lumavo.Scripts.General.NativeFontSettings;

/// <summary>Shows a text as large and as bold as the device's owner has chosen. The designed size and weight stay as they are below it.</summary>
public sealed class NativeFontSettings : Component, IUiComponent
{
    public const float MAXSCALEFACTORHEADERS = 1.8f;

    /// <summary>A phone that is held across has room for few lines.</summary>
    private const float MostOnLowScreen = 1.2f;

    /// <summary>On the screen nothing begins smaller; in the room a unit may be a metre.</summary>
    private const float SmallestBase = 35;

    private const int Bold = 700;

    public float customInitialFontSize;
    public bool ignoreDeviceFontScaleSettings;

    /// <summary>What the device asks for, as far as views have room for it.</summary>
    public static float GetFontScale() =>
        Math.Clamp(NativeFontSettingsManager.GetFontScale(), 1, LowScreen.IsLow(Screen.Height / Screen.UnitScale) ? MostOnLowScreen : MAXSCALEFACTORHEADERS);

    protected override void OnEnabled()
    {
        Device.TextChanged += Apply;
        Apply();
    }

    protected override void OnDisabled() => Device.TextChanged -= Apply;

    private void Apply()
    {
        if (ignoreDeviceFontScaleSettings || Node.Get<TextGraphic>() is not { Size: > 0 } text) return;
        bool isInRoom = Node.Above<Canvas>()?.ShownBy is not null;
        float wanted = customInitialFontSize != 0 ? customInitialFontSize : isInRoom ? text.Size : MathF.Max(SmallestBase, text.Size);
        text.Enlargement = wanted / text.Size * GetFontScale();
        text.LeastWeight = NativeFontSettingsManager.GetIsBoldEnabled() ? Bold : 0;
    }
}

/// <summary>Gives every text of the scene, and of content when it is placed, its <see cref="NativeFontSettings"/>.</summary>
public sealed class NativeFontSettingsManager : Component
{
    static NativeFontSettingsManager() => Host.OnReset(static () => Source = new NativeFontSettingsAndroid());

    /// <summary>Whom all texts ask, also those of the splash.</summary>
    public static INativeFontSettings Source { get; set; } = new NativeFontSettingsAndroid();

    public static bool GetIsBoldEnabled() => Source.GetIsBold();

    public static float GetFontScale() => Source.GetFontScale();

    protected override void OnStarted()
    {
        AddNativeFontSettingsToTexts();
        Global.Instance.arSceneManager.OnUpdateCurrentARSceneGO += AddNativeFontSettingsToTexts;
    }

    protected override void OnDestroyed() => Global.Instance.arSceneManager.OnUpdateCurrentARSceneGO -= AddNativeFontSettingsToTexts;

    private static void AddNativeFontSettingsToTexts()
    {
        foreach (var text in Scenes.FindAll<TextGraphic>(includeInactive: true)) text.Node.GetOrAdd<NativeFontSettings>();
    }
}
