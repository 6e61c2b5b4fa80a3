namespace Lumavo.AR;

/// <summary>Lights placed things like the place around them, as the camera sees it.</summary>
public sealed class LightEstimation(SunLight light) : Component
{
    private const double BetweenLooks = 0.2;

    /// <summary>White in the full sun stays just white.</summary>
    private const float SunShare = 1.1f, SkyShare = 0.55f;

    /// <summary>How bright the camera finds a clear day.</summary>
    private const float Day = 0.75f;

    /// <summary>In the shade there is still the light of the sky.</summary>
    private static readonly Colour ShadeOfDay = Colour.Hex("#5C6268");

    private const ArLights Wanted = ArLights.Brightness | ArLights.Temperature | ArLights.Harmonics;

    private ArCamera? source;
    private double lastFrameTime;

    /// <summary>Pictures and films keep this much of their own light in the night, to be seen at all.</summary>
    private const float OwnLight = 0.4f, LeastChange = 0.01f;

    /// <summary>How bright pictures and films are, which no light falls on.</summary>
    public static float OnPictures { get; private set; } = 1;

    static LightEstimation() => Host.OnReset(() => OnPictures = 1);

    /// <summary>What a shadow leaves of the ground: the less light there is, the darker and the fainter.</summary>
    public static Colour Shade
    {
        get
        {
            float share = Math.Min(1, Ambient.Colour.R / (SkyShare * Day));
            return CameraLook.Present.Grade(new(ShadeOfDay.R * share, ShadeOfDay.G * share, ShadeOfDay.B * share, share));
        }
    }

    /// <summary>Shines only while AR is on.</summary>
    public static void Build(Node root, Global global)
    {
        var sun = root.Child("Sun");
        var light = sun.Add(new SunLight { Enabled = false });
        sun.Add(new LightEstimation(light));
        global.sceneLightManager = sun.Add(new SceneLightManager(light, sun.Add(new SunController())));
    }

    protected override void OnStarted()
    {
        Global.Instance.arCalibrationManager.OnARChanged += Follow;
    }

    protected override void OnDestroyed()
    {
        Global.Instance.arCalibrationManager.OnARChanged -= Follow;
    }

    private void Follow()
    {
        if (source.Exists()) source.Frame -= Apply;
        source = Global.Instance.arCalibrationManager.IsAREnabled ? ArCamera.Current : null;
        light.Enabled = source.Exists();
        Ambient.Harmonics = null;
        if (!source.Exists()) return;
        source.RequestedLight |= Wanted;
        source.Frame += Apply;
    }

    private void Apply(ArFrame frame)
    {
        if (Clock.Time - lastFrameTime < BetweenLooks) return;
        lastFrameTime = Clock.Time;
        var seen = frame.Light;
        if (seen.Brightness is { } brightness)
        {
            light.Intensity = SunShare * brightness;
            float around = SkyShare * brightness;
            Ambient.Colour = new(around, around, around);
            LightPictures(OnPicture(brightness));
        }
        Ambient.Harmonics = seen.Harmonics;
        if (seen.Temperature is { } temperature) light.Temperature = temperature;
    }

    /// <summary>How bright a picture is where the camera finds the place so bright.</summary>
    internal static float OnPicture(float brightness) => OwnLight + (1 - OwnLight) * Math.Min(1, brightness / Day);

    private static void LightPictures(float share)
    {
        if (MathF.Abs(share - OnPictures) < LeastChange) return;
        OnPictures = share;
        foreach (var picture in Global.Instance.objectsOrigin.FindAll<TimedSurfaceBehaviour>()) picture.TakeLight();
    }
}
