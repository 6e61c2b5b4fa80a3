/*
 * Builds a scrolling column of buttons, switches and sliders that write straight into the place's
 * settings and into the engine's static state, such as Device, Sensors, Network and Clock. Build
 * lays out the card and Fill adds the controls, each with a function that reads the value or words
 * it and one that changes it. Switches are also listed in a field, so that Step can show changes
 * made elsewhere while the panel is open. Sliders take their value once, when they are built.
 * Choosing another place closes the panel and starts the move there.
 */
using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation.Phone;

namespace Lumavo.Simulation.Panel;

/// <summary>Sets what the visitor can't: the time of day, the weather of the networks, the manners of the phone. F2 opens and closes it.</summary>
internal sealed class SimulationPanel(SimulatedPlace place) : Overlay("Simulation")
{
    private const float Width = 960;
    /// <summary>
    /// The speed slider runs over the indices of this array, so its range follows when an entry is
    /// added.
    /// </summary>
    private static readonly float[] Speeds = [1, 2, 4, 8, 16];

    /// <summary>
    /// Belongs to the card that was built last: AddSwitch fills it and Step reads it.
    /// </summary>
    private readonly List<(Toggle Toggle, Func<bool> IsOn)> switches = [];

    protected override bool FitsOnDesk => DeviceLayer.RoomOnDesk > Width + 2 * Margin;

    /// <summary>At the left of the desk, where a hanging device never is, or over the device's right side.</summary>
    protected override void Build(Node root)
    {
        var card = root.Child("Card");
        // One number serves as anchor and pivot: 0 holds the card to the left edge, 1 to the
        // right. The margin's sign below turns with it, so the card is always moved inwards.
        int side = FitsOnDesk ? 0 : 1;
        card.Rect.Anchor(new(side, 0), new(side, 1));
        card.Rect.Pivot = new(side, 0.5f);
        card.Rect.SizeDelta = new(Math.Min(Width, root.Rect.Width - 2 * Margin), -2 * Margin);
        card.Rect.Anchored = new(side == 0 ? Margin : -Margin, 0);
        card.Add(new RoundedImage { Colour = Colour.White, Radii = new(72) });
        card.Add(new Shadow());

        var window = card.Child("Window");
        // Keeps the rows clear of the card's round corners at top and bottom; what scrolls beyond
        // is cut off by the mask.
        window.Rect.Fill(0, 0, 48, 48);
        window.Add(new TouchSurface());
        window.Add(new Mask());
        var column = window.Child("Column");
        column.Rect.Anchor(new(0, 1), Vector2.One);
        column.Rect.Pivot = new(0.5f, 1);
        // The column hangs from the window's top and the SizeFitter sets its height, so 100 is
        // only a start.
        column.Rect.SizeDelta = new(0, 100);
        column.Add(new VerticalLayout { Padding = new(60, 60, 12, 12), Spacing = 6, ExpandsWidth = true });
        column.Add(new SizeFitter { Vertical = Fit.Preferred });
        window.Add(new ScrollView { Content = column.Rect, Viewport = window.Rect });
        Fill(column);
    }

    /// <summary>Keys change the same things.</summary>
    public override void Step()
    {
        base.Step();
        if (!IsOpen) return;
        // Only shows the state. Setting IsOn, as the click on a row does, is the way to make a
        // change.
        foreach (var (toggle, isOn) in switches) toggle.SetQuietly(isOn());
    }

    private void Fill(Node column)
    {
        // The toggles of the last opening went with their card, and Step must not write to them.
        switches.Clear();
        var settings = place.Settings;
        column.Text(DeviceLayer.Say("Place.Title"), DeviceLook.Title, DeviceLook.Ink);
        foreach (var other in Others()) AddChoice(column, other);

        // The label ignores the slider's value and reads place.Hour, which works because AddSlider
        // makes the change before it asks for the words.
        AddSlider(column, _ => $"{DeviceLayer.Say("Place.Hour")}  {Clocked(place.Hour)}", place.Hour, 0, 24, false, hour => settings.Hour = hour);
        // With no setting the lamps follow the dark. The first switch by hand, on or off, sets a
        // value, and nothing in this panel takes it back to none.
        AddSwitch(column, "Place.Lamps", () => settings.Lamps ?? place.IsDark, on => settings.Lamps = on);
        AddSwitch(column, "Place.Covered", () => settings.Covered, on => settings.Covered = on);
        AddSwitch(column, "Place.Hangs", () => settings.Hangs, on => settings.Hangs = on);
        AddSwitch(column, "Place.Drift", () => settings.Drift, on => settings.Drift = on);
        AddSwitch(column, "Place.Jumps", () => settings.JumpsAfterLoss, on => settings.JumpsAfterLoss = on);

        // Without a setting the slider starts at the place's own accuracy, and nothing is stored
        // until it is moved.
        var accuracy = settings.BestAccuracy ?? place.Data.Reception.Accuracy;
        AddSlider(column, metres => DeviceLayer.Say("Place.Accuracy", metres), accuracy, 1, 60, true, metres => settings.BestAccuracy = metres);
        AddSwitch(column, "Place.NoSignal", () => settings.NoSignal, on => settings.NoSignal = on);
        // The slider's whole numbers 0 to 2 are cast to ServiceManner, whose names also make the
        // terms. A further manner needs a higher maximum here and a term of its own.
        AddSlider(
            column, manner => DeviceLayer.Say("Place.Services", DeviceLayer.Say($"Place.{(ServiceManner)manner}")),
            (float)settings.Services, 0, 2, true, manner => settings.Services = (ServiceManner)manner);
        AddSwitch(column, "Place.Offline", () => Network.IsOffline, on => Network.IsOffline = on);
        AddSwitch(column, "Place.Reader", () => ScreenReader.IsSystemReaderOn, on => ScreenReader.IsSystemReaderOn = on);
        if (place.HostApp is not null) AddSwitch(column, "Place.OwnReader", () => ScreenReader.IsEnabled, on => ScreenReader.IsEnabled = on);
        AddSlider(
            column, size => DeviceLayer.Say("Place.Letters", Math.Round(size * 100)),
            Device.FontScale, 0.85f, 2.5f, false, size => Device.FontScale = size).Node.Name = "Place.Letters";
        AddSwitch(column, "Place.Bold", () => Device.BoldText, on => Device.BoldText = on);
        AddSwitch(column, "Place.Contrast", () => Device.HighContrastText, on => Device.HighContrastText = on);
        AddSwitch(column, "Place.Keyboard", () => Device.ShowsKeyboard, on => Device.ShowsKeyboard = on);
        AddSlider(column, _ => DeviceLayer.Say("Place.Volume"), Device.MediaVolume, 0, Device.MediaVolumeSteps, true, steps => Device.MediaVolume = (int)steps);
        AddSlider(column, _ => DeviceLayer.Say("Place.Brightness"), Sensors.Brightness, 0, 1, false, brightness => Sensors.Brightness = brightness);
        // A scale that isn't in the array gives -1 and is shown as the first speed. The clock
        // itself is left alone until the slider moves: a scale of 3 stays 3 behind a label for 1,
        // and index 3 then sets 8.
        var speed = Math.Max(0, Array.IndexOf(Speeds, Clock.Scale));
        AddSlider(column, index => DeviceLayer.Say("Place.Speed", Speeds[(int)index]), speed, 0, Speeds.Length - 1, true, index => Clock.Scale = Speeds[(int)index]);

        column.Field("Gap", float.NaN, 24);
        column.Button(DeviceLayer.Say("Place.Permissions"), DeviceLook.Quiet, DeviceLook.Ink).Click += Permissions.OpenSettings;
    }

    /// <summary>The other places that lie beside this one.</summary>
    private IEnumerable<string> Others()
    {
        // Null when the place's folder is a root, which has nothing beside it; then no buttons are
        // offered.
        var beside = Path.GetDirectoryName(place.Data.Folder);
        return beside == null ? [] : Directory.EnumerateDirectories(beside)
            .Where(folder => folder != place.Data.Folder && File.Exists(Path.Combine(folder, Places.PlaceFile.FileName)))
            .Order();
    }

    private void AddChoice(Node column, string folder) =>
        column.Button(Path.GetFileName(folder), DeviceLook.Quiet, DeviceLook.Ink).Click += () =>
        {
            // The panel goes first, as its controls are bound to the place that is being left. The
            // move isn't awaited.
            Close();
            place.GoTo(folder).Forget();
        };

    private void AddSwitch(Node column, string term, Func<bool> isOn, Action<bool> change)
    {
        var row = column.Field(term, float.NaN, 138);
        row.Add(new HorizontalLayout { Spacing = 36, Alignment = Alignment.MiddleLeft });
        row.Text(DeviceLayer.Say(term), DeviceLook.Body, DeviceLook.Ink).Node.Add(new LayoutElement { FlexibleWidth = 1 });
        var toggle = row.Switch(isOn());
        toggle.Changed += change;
        // Without this entry the switch would still work, but wouldn't follow a change made by a
        // key.
        switches.Add((toggle, isOn));
        // Its words switch it too.
        var ground = row.Add(new TouchSurface());
        row.Add(new Button { Face = ground }).Click += () => toggle.IsOn = !toggle.IsOn;
    }

    private static Slider AddSlider(Node column, Func<float, string> say, float value, float minimum, float maximum, bool wholeNumbers, Action<float> change)
    {
        column.Field("Gap", float.NaN, 18);
        var label = column.Text(say(value), DeviceLook.Body, DeviceLook.Ink);
        var slider = column.Slider(value, minimum, maximum, wholeNumbers);
        slider.Changed += changed =>
        {
            // The change comes before the words, since some labels read the changed state instead
            // of the number they are given.
            change(changed);
            label.Text = say(changed);
        };
        return slider;
    }

    /// <summary>
    /// The slider reaches 24, but a TimeOnly ends before midnight and would throw. The limit of
    /// 23.99 hours is 23:59:24, so the right end shows the day's last minute.
    /// </summary>
    private static string Clocked(float hour) => TimeOnly.FromTimeSpan(TimeSpan.FromHours(Math.Clamp(hour, 0, 23.99))).ToString("t", Localisation.Culture);
}
