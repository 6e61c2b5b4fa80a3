using System.Numerics;

namespace Lumavo.UI;

/// <summary>How much larger or smaller one class of devices shows an element, upright and turned.</summary>
public readonly record struct ScaleSet(MobileDeviceClassByScreen deviceClass, float portraitScale, float landscapeScale);

/// <summary>Scales for all classes of devices, and the class whose scales the others take.</summary>
public sealed class OrientationScalerPreset
{
    private const float Unlisted = 0.9f;

    public List<ScaleSet> scaleDefinitions = [];

    public MobileDeviceClassByScreen fallbackDeviceClass
    {
        get;
        set
        {
            field = value;
            DetectDeviceOrientationChange.Instance?.TriggerOrientationChangeEvent();
        }
    } = MobileDeviceClassByScreen.iPadPro;

    /// <summary>An exact entry ends the search; of several fallback entries before it the last counts.</summary>
    public float ScaleFor(MobileDeviceClassByScreen device, bool isLying)
    {
        var found = new ScaleSet(device, Unlisted, Unlisted);
        foreach (var set in scaleDefinitions)
        {
            if (set.deviceClass == device || set.deviceClass == fallbackDeviceClass) found = set;
            if (set.deviceClass == device) break;
        }
        return isLying ? found.landscapeScale : found.portraitScale;
    }
}

/// <summary>Keeps an element at the scale that suits the device and how it is held.</summary>
public abstract class AbstractOrientationScaler(OrientationScalerPreset? scalesPreset) : Component
{
    protected abstract void Init();

    protected abstract bool TestScaleElement();

    protected abstract void SetScaling(float value);

    protected override void OnEnabled()
    {
        Init();
        DetectDeviceOrientationChange.Listen(Apply);
        Apply();
    }

    protected override void OnDisabled() => DetectDeviceOrientationChange.Forget(Apply);

    private void Apply()
    {
        if (scalesPreset is null || !TestScaleElement()) return;
        var device = MobileDeviceInfo.GetDeviceClassByScreenSize(scalesPreset.fallbackDeviceClass);
        SetScaling(scalesPreset.ScaleFor(device, Screen.Width > Screen.Height));
    }
}

/// <summary>Scales a whole canvas.</summary>
public sealed class OrientationCanvasScaler(OrientationScalerPreset? scalesPreset) : AbstractOrientationScaler(scalesPreset)
{
    private Canvas? canvas;

    protected override void Init() => canvas = Node.Get<Canvas>();

    protected override bool TestScaleElement() => canvas is not null;

    protected override void SetScaling(float value) => canvas!.ScaleFactor = value;
}

/// <summary>Scales one element with all that stands on it. Nothing here creates it.</summary>
public sealed class OrientationScaler(OrientationScalerPreset? scalesPreset) : AbstractOrientationScaler(scalesPreset), IUiComponent
{
    protected override void Init() { }

    protected override bool TestScaleElement() => Node.Rect is not null;

    protected override void SetScaling(float value) => Node.LocalScale = new Vector3(value);
}

/// <summary>Scales the panel of a document. Nothing here creates it.</summary>
public sealed class OrientationUIDocumentScaler(OrientationScalerPreset? scalesPreset) : AbstractOrientationScaler(scalesPreset)
{
    private UiDocument? _uiDocument;

    protected override void Init() => _uiDocument = Node.Get<UiDocument>();

    protected override bool TestScaleElement() => _uiDocument is not null;

    protected override void SetScaling(float value) => _uiDocument!.Scale = value;
}
