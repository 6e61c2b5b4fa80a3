/*
 * Connects a post-processing volume with rows of sliders and with the title field of the object's
 * record, which serves as storage. When content is downloaded, stored values go into the volume
 * first and the rows are then built from it. A moved slider writes straight to the volume and
 * marks a change; a repeating timer picks up the mark and saves. Loading and saving are both bound
 * to the owner's login, while the sliders work for everybody.
 */
namespace Lumavo.General;

/// <summary>Sliders for the glow and colours of a scene. What the tour's owner sets is kept with the object; others only play.</summary>
[Content("BloomDebugUIController")]
public sealed class BloomDebugUIController : ContentSceneBehaviour
{
    /// <summary>
    /// Bundles the many changes of one drag: twenty slider events within a second lead to a single
    /// save.
    /// </summary>
    private const double SecondsBetweenSaves = 1;

    [Setting] public PostVolume? volume;

    /// <summary>Makes one row.</summary>
    [Setting] public Template? menuItemTemplate;

    [Setting] public Node? menuContainer;

    private CanvasGroup? canvasGroup;
    private Timer? saving;
    private bool valueChanged;

    /// <summary>
    /// False as well while nobody is logged in or the user's preferences are not there yet, so
    /// nothing is loaded or saved then.
    /// </summary>
    private static bool IsOwner => Global.Instance.userManager is { isLoggedIn: true, currentUserPrefs: { } user }
        && Global.Instance.databaseManager.BelongsToLogin(user.userEmail);

    public override Task<Results> DownloadContent(Action<float>? onProgress)
    {
        // Must come before Init, since each row takes its starting position from the volume; the
        // other way round the sliders would show the values from before loading.
        LoadValues();
        Init();
        return base.DownloadContent(onProgress);
    }

    public void Init()
    {
        if (!volume.Exists())
        {
            Log.Error("Bloom settings not found");
            return;
        }
        AddRow("Intensity", 3.5f, volume.Bloom, value => volume.Bloom = value);
        AddRow("Threshold", 1, volume.BloomThreshold, value => volume.BloomThreshold = value);
        AddRow("Color Filter Hue", 1, GetHue(volume.Filter), value => volume.Filter = ShiftHue(volume.Filter, value));
        AddRow("Color Filter Intensity", 1, GetSaturation(volume.Filter), value => volume.Filter = ShiftSaturation(volume.Filter, value));
        AddRow("Post Exposure", 2.5f, volume.Exposure, value => volume.Exposure = value);
    }

    public void LoadValues()
    {
        // Read gives null for an ordinary title, and the volume then keeps its own values. A value
        // missing from the stored text likewise leaves its setting as it is.
        if (!IsOwner || !volume.Exists() || PostProcessingSettings.Read(ObjectRecord?.arTitle ?? "") is not { } stored) return;
        volume.Bloom = stored.bloomIntensity ?? volume.Bloom;
        volume.BloomThreshold = stored.bloomThreshold ?? volume.BloomThreshold;
        if (stored.colorFilterHue is { } hue) volume.Filter = ShiftHue(volume.Filter, hue);
        if (stored.colorFilterSaturation is { } saturation) volume.Filter = ShiftSaturation(volume.Filter, saturation);
        volume.Exposure = stored.postExposure ?? volume.Exposure;
    }

    /// <summary>A title that somebody has given the object is worth more than the sliders.</summary>
    public void SaveValues()
    {
        if (ObjectRecord is not { } record)
        {
            Log.Error("ObjectRecord is null");
            return;
        }
        // Only an empty title or one that Read recognises as earlier settings may be overwritten;
        // a title such as "Poppy" stops the save.
        if (!IsOwner || !volume.Exists() || (record.arTitle.Length > 0 && PostProcessingSettings.Read(record.arTitle) == null)) return;
        record.arTitle = new PostProcessingSettings
        {
            bloomIntensity = volume.Bloom, bloomThreshold = volume.BloomThreshold,
            colorFilterHue = GetHue(volume.Filter), colorFilterSaturation = GetSaturation(volume.Filter), postExposure = volume.Exposure,
        }.Write();
        Global.Instance.databaseManager.SaveFile(updateTimestamp: true).Forget();
    }

    public static float GetHue(Colour color) => color.ToHsv().Hue;

    public static float GetSaturation(Colour color) => color.ToHsv().Saturation;

    /// <summary>
    /// Replaces the hue rather than adding to it: a value of 0.3 gives hue 0.3 whatever it was
    /// before, with saturation and brightness taken from the old colour. A slider's position can
    /// therefore be passed in directly.
    /// </summary>
    public static Colour ShiftHue(Colour color, float hueShift) => color.ToHsv() is var (_, saturation, value) ? Colour.FromHsv(hueShift, saturation, value) : color;

    public static Colour ShiftSaturation(Colour color, float saturationShift) =>
        color.ToHsv() is var (hue, _, value) ? Colour.FromHsv(hue, saturationShift, value) : color;

    protected override void OnCreated()
    {
        canvasGroup = Node.Find<CanvasGroup>(includeInactive: true);
        EditToolbar.onShowToolbar += FollowEditing;
        EditToolbar.onHideToolbar += FollowEditing;
    }

    protected override void OnDestroyed()
    {
        EditToolbar.onShowToolbar -= FollowEditing;
        EditToolbar.onHideToolbar -= FollowEditing;
    }

    protected override void OnEnabled()
    {
        // Ends an earlier timer first, so that enabling repeatedly never leaves two of them
        // saving.
        saving?.Abort();
        saving = Timers.Every(SecondsBetweenSaves, SecondsBetweenSaves, SaveInTime);
        if (volume.Exists()) volume.Enabled = true;
    }

    protected override void OnDisabled()
    {
        // A change not saved by now stays marked in valueChanged, and the timer started by the
        // next enabling takes it up.
        saving?.Abort();
        if (volume.Exists()) volume.Enabled = false;
    }

    /// <summary>Placing puts everything on the scene's layer, where volumes mean nothing.</summary>
    protected override void OnUpdate()
    {
        if (volume is { IsDestroyed: false, Node.Layer: not 0 }) volume.Node.Layer = 0;
    }

    private void AddRow(string name, float maximum, float value, Action<float> change)
    {
        // The copy is created inactive and shown only once it is filled. Without a template, a row
        // component or a slider no row appears.
        if (menuItemTemplate?.Create(menuContainer.OrNull() ?? Node, active: false).Get<BloomDebugUIMenuItem>() is not { slider: { } slider } row) return;
        if (row.label.Exists()) row.label.Text = name;
        (slider.Minimum, slider.Maximum) = (0, maximum);
        slider.SetQuietly(value);
        // Attached after the starting value is set, so that filling the row does not count as a
        // change to be saved.
        slider.Changed += set =>
        {
            change(set);
            valueChanged = true;
        };
        row.Node.Active = true;
    }

    private void SaveInTime()
    {
        if (!valueChanged) return;
        // Cleared before saving, so a change that SaveValues turns down is not tried again each
        // second.
        valueChanged = false;
        SaveValues();
    }

    private void FollowEditing()
    {
        // Serves both toolbar events, because it asks for the present state: the sliders take no
        // input while the toolbar is shown.
        if (canvasGroup.Exists()) canvasGroup.Interactable = canvasGroup.BlocksInput = !EditToolbar.IsShown();
    }
}
