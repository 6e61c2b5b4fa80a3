/*
 * Shows the values that the colour controller holds for the camera's picture, and keeps the list
 * of presets. Changes come back through Show, which hands each value to the control registered for
 * its shader property. Presets live in KeptColours; LoadPresets builds their list anew after each
 * save. Saving runs from a popup through SavePreset, which asks again until the name is usable or
 * the author cancels. Events of the controller, the hand, the scene and the language are heard
 * only while the window is enabled.
 */
using System.Globalization;

namespace Lumavo.UI.GuideMode.EditTools.CameraAdjustment;

/// <summary>Where authors give the camera's picture its colours: under their finger, or with a name that they have kept.</summary>
public sealed partial class ColoursWindow : Component, IUiComponent
{
    /// <summary>
    /// NameBlends fills the options in this order, and the blend's value is kept across a refill,
    /// so moving an entry changes which name belongs to a value.
    /// </summary>
    private static readonly string[] Blends = ["Edit.Colours.Normal", "Edit.Colours.Multiply", "Edit.Colours.Screen", "Edit.Colours.Overlay"];

    private static Global Global => Global.Instance;

    private static CameraAdjustmentController Colours => Global.cameraAdjustmentController;

    private static ObjectManipulation Hand => Global.objectManipulation;

    public PanelHandler Panel => window.Panel;

    protected override void OnStarted()
    {
        Panel.OnViewOpened += Colours.Activate;
        Panel.OnViewOpened += LetGoOnPhone;
    }

    protected override void OnEnabled()
    {
        Colours.OnColoursChanged += Show;
        Global.contentManager.OnCurrentSceneChanged += FollowScene;
        Hand.OnObjectSelected += MakeRoom;
        Hand.OnToolChanged += MakeRoom;
        Localisation.Localised += NameBlends;
        // Nothing was heard while the window was disabled, so names, presets and values are all
        // renewed here.
        NameBlends();
        LoadPresets();
        Show();
    }

    protected override void OnDisabled()
    {
        Colours.OnColoursChanged -= Show;
        Global.contentManager.OnCurrentSceneChanged -= FollowScene;
        Hand.OnObjectSelected -= MakeRoom;
        Hand.OnToolChanged -= MakeRoom;
        Localisation.Localised -= NameBlends;
        Panel.PutAway();
    }

    private void FollowScene()
    {
        if (Panel.isOpen) Colours.Activate();
        else Show();
    }

    /// <summary>On an upright phone both windows have the same place.</summary>
    private void LetGoOnPhone()
    {
        if (Panel.isStatic) Hand.DropAndDeselect();
    }

    private void MakeRoom()
    {
        // Something in the hand folds the window in either case; a mere selection does so only
        // where the panel is static.
        bool isInWay = Hand.pickedUpObject || Panel.isStatic && Hand.selectedObject != null;
        if (isInWay && Panel.isOpen) Panel.FoldOut(false);
    }

    private void Show()
    {
        window.Subtitle.SetTerm(Global.contentManager.currentScene is { } scene ? SceneOrganizer.TitleOf(scene) : "");
        // Neither lookup is checked: each value needs a shader property, and controls needs an
        // entry for it.
        foreach (var value in Colours.Values) controls[value.shaderProperty!](value);
    }

    /// <summary>Without an amount, neither tint nor blending shows anything.</summary>
    private void OfferTint(float amount) => tint.slider.Interactable = blend.Interactable = amount > 0;

    private void NameBlends()
    {
        blend.Options.Clear();
        blend.Options.AddRange(Blends.Select(Global.GetTermTranslationOrTerm));
        blend.SetQuietly(blend.Value);
    }

    private void LoadPresets()
    {
        // Walks a copy, so that destroying entries can't disturb the enumeration.
        foreach (var entry in presets.Children.ToList()) entry.DestroyNow();
        // Each entry gets LoadPresets as its callback, so it can have the whole list rebuilt,
        // itself included.
        foreach (var preset in KeptColours.Load()) CameraPresetScript.Build(presets, preset, LoadPresets);
        CameraPresetScript.BuildNew(presets, ShowSavePresetPopup);
    }

    private void ShowSavePresetPopup() => AskForName("Popup.CameraPreset.Save", "Popup.CameraPreset.Name");

    private void AskForName(string title, string message) =>
        Global.CreatePopup(title, message, [new("Button.Save", SavePreset, "", inputFieldHeight: 100), new("Button.Cancel")]);

    private void SavePreset(string typed)
    {
        // Splits at any white space: "  Warm   evening " becomes "Warm evening". The comparison
        // below is exact, so "warm evening" would count as another name.
        string name = string.Join(' ', typed.Split(default(char[]), StringSplitOptions.RemoveEmptyEntries));
        if (name.Length == 0)
            AskForName("Popup.Error.CameraPreset.NoName.Title", "Popup.Error.CameraPreset.TryAgain");
        else if (KeptColours.Load().Exists(kept => kept.name == name))
            AskForName("Popup.Error.CameraPreset.NameAlreadyExists.Title", "Popup.Error.CameraPreset.NameAlreadyExists.Message");
        else
        {
            var values = Colours.Values;
            // The values must contain one for the tint; its three numbers also become the preset's
            // own colour.
            var colour = values.Find(value => value.shaderProperty == CameraAdjustment.Tint)!;
            KeptColours.Keep(new() { name = name, color = new(colour.value1, colour.value2, colour.value3), properties = values });
            LoadPresets();
        }
    }

    /// <summary>
    /// Halves go to the even neighbour: 2.5 gives "2" and 3.5 gives "4".
    /// </summary>
    private static string Figures(float value) => MathF.Round(value).ToString(CultureInfo.InvariantCulture);
}
