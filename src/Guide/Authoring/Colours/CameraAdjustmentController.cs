namespace Lumavo.UI.GuideMode.EditTools.CameraAdjustment;

/// <summary>
/// Gives the camera's picture the colours that the current scene wants; what stands in the scene keeps its own. Authors change
/// them in the scene's record, and the picture follows.
/// </summary>
public sealed class CameraAdjustmentController : Component
{
    private const float FadeSeconds = 2;

    private Tween? fade;

    /// <summary>An edit, or another scene, brought other colours.</summary>
    public event Action? OnColoursChanged;

    private static Global Global => Global.Instance;

    private static CameraAdjustment? OfScene => Global.contentManager.currentScene?.cameraAdjustment;

    private static UndoRedoStack? History => UndoRedoController.Instance?.undoRedoStack;

    /// <summary>Copies of what the current scene has.</summary>
    public List<CameraAdjustmentProperty> Values => (OfScene ?? new()).Complete();

    protected override void OnCreated() => Show(CameraAdjustment.GetNeutralPreset().properties!);

    protected override void OnStarted() => Global.arCalibrationManager.OnARChanged += LeaveNeutral;

    /// <summary>The picture takes on the colours of the current scene.</summary>
    public void Activate()
    {
        fade?.Kill();
        var before = CameraLook.Present;
        var values = Values;
        Show(values);
        var after = CameraLook.Present;
        if (before != after) fade = Tweens.Between(0, 1, FadeSeconds, share => CameraLook.Between(before, after, share).Show()).WhenDone(() => Show(values));
        OnColoursChanged.Raise();
    }

    /// <summary>Shows a value at once, and only that: the finger may go on.</summary>
    public void SetProperty(CameraAdjustmentProperty value)
    {
        fade?.Complete();
        CameraLook.Show(value);
    }

    /// <summary>Shows a value at once, and gives it to the current scene.</summary>
    public void TakeProperty(CameraAdjustmentProperty value)
    {
        SetProperty(value);
        if (OfScene is { } colours) colours.properties = colours.Complete().ConvertAll(own => own.shaderProperty == value.shaderProperty ? value.Clone() : own);
        OnColoursChanged.Raise();
    }

    /// <summary>What the finger has left is one step, if it has changed anything.</summary>
    public void SaveUndoAction(CameraAdjustmentProperty value) => Change([value]);

    /// <summary>All values of a set are one step.</summary>
    public void Apply(CameraAdjustment colours) => Change(colours.Complete());

    private void Change(List<CameraAdjustmentProperty> values)
    {
        var before = Values;
        var changed = values.FindAll(value => !before.Exists(value.IsSame));
        foreach (var value in changed)
        {
            var step = new CameraAdjustmentUndoAction(value, before.Find(old => old.shaderProperty == value.shaderProperty)!);
            if (value == changed[^1]) step.actionValues.numberOfPropertiesInPreset = changed.Count - 1;
            TakeProperty(value);
            History?.Record(step);
        }
        if (changed.Count > 0) Global.databaseManager.KeepEdit();
    }

    /// <summary>The next place is looked for in the colours that it has.</summary>
    private void LeaveNeutral()
    {
        if (Global.arCalibrationManager.IsAREnabled) return;
        fade?.Kill();
        Show(CameraAdjustment.GetNeutralPreset().properties!);
    }

    private static void Show(List<CameraAdjustmentProperty> values) => values.ForEach(CameraLook.Show);
}
