/*
 * Builds an overlay card at the right with one row per host operation and, below, a scrolling log
 * of what went over the wire. Build makes the rows, then AddLines replays the last sayings from
 * the Wire, and a Listener on the log window passes new ones to Tell while it is enabled. A row's
 * button hands the operation's name and its stored text to the host. Step builds the card anew
 * when the channel's list of operations is replaced.
 */
using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation.Panel;

namespace Lumavo.Simulation.Hosting;

/// <summary>For those who build a host: every operation of the guide with its text, and all that was said. F6 opens and closes it.</summary>
internal sealed class WirePanel(HostApp host, Wire wire) : Overlay("Wire")
{
    private const float Width = 1095, RowHeight = 75, FieldWidth = 405;

    /// <summary>What was said before that is hardly looked for, and each line takes time to lay out.</summary>
    private const int MostLines = 60;

    /// <summary>What stands in the fields, by the operation's name; it stays while the program runs.</summary>
    private readonly Dictionary<string, string> texts = [];

    /// <summary>
    /// The list the rows were last built from, set in Build, so that Step can notice another one.
    /// </summary>
    private IReadOnlyList<HostOperation>? shown;
    private Node? lines;

    /// <summary>The guide tells what it can do when it starts, which may be later.</summary>
    public override void Step()
    {
        base.Step();
        // Two lists are compared by reference, not by content: a new list object leads to a
        // rebuild even if it holds the same operations.
        if (!IsOpen || shown == HostChannel.Operations) return;
        // Close forgets its root at once, though the old card still fades, so IsOpen is false by
        // the next line and Toggle opens a new card instead of closing.
        Close();
        Toggle();
    }

    protected override bool FitsOnDesk => DeviceLayer.RoomOnDesk > Width + 2 * Margin;

    protected override void Build(Node root)
    {
        var card = root.Child("Card");
        card.Rect.Anchor(new(1, 0), Vector2.One);
        card.Rect.Pivot = new(1, 0.5f);
        // A negative height counts from the anchors, which span the parent: the card is 96 shorter
        // than the root. Its width gives way on a narrow one: a root of 1080 leaves 984 instead of
        // 1095.
        card.Rect.SizeDelta = new(Math.Min(Width, root.Rect.Width - 2 * Margin), -2 * Margin);
        card.Rect.Anchored = new(-Margin, 0);
        card.Add(new RoundedImage { Colour = Colour.White, Radii = new(72) });
        card.Add(new Shadow());
        card.Add(new VerticalLayout { Padding = new(60, 60, 48, 48), ExpandsWidth = true });

        var head = card.Child("Head");
        head.Add(new HorizontalLayout { Alignment = Alignment.MiddleLeft });
        head.Text(DeviceLayer.Say("Wire.Title"), DeviceLook.Title, DeviceLook.Ink).Node.Add(new LayoutElement { FlexibleWidth = 1 });
        head.Text(DeviceLayer.Say("Wire.Close"), DeviceLook.Small, DeviceLook.Third);
        card.Field("Gap", float.NaN, 18);
        shown = HostChannel.Operations;
        foreach (var operation in shown) AddCall(card, operation);
        if (host.CanTest) AddTest(card);
        card.Field("Gap", float.NaN, 24);
        card.Field("Line", float.NaN, 3).Add(new Image { Colour = DeviceLook.Line, TakesTouches = false });
        card.Field("Gap", float.NaN, 24);
        card.Text(DeviceLayer.Say("Wire.Said"), DeviceLook.Strong, DeviceLook.Ink);
        AddLines(card);
    }

    private void AddCall(Node card, HostOperation operation)
    {
        string called = operation.Name;
        var row = card.Field(called, float.NaN, RowHeight);
        row.Add(new HorizontalLayout { Spacing = 24, Alignment = Alignment.MiddleLeft });
        var name = row.Text(called, DeviceLook.Small, DeviceLook.Ink);
        name.Weight = 600;
        name.Node.Add(new LayoutElement { FlexibleWidth = 1 });
        if (operation.Example is { } example)
        {
            // The example goes in only the first time. After that the dictionary holds what was
            // typed, and a rebuilt row shows that again.
            texts.TryAdd(called, example);
            AddField(row, texts[called]).ValueChanged += typed => texts[called] = typed;
        }
        var send = row.Field("Send", RowHeight, RowHeight);
        // The text is looked up at the click, not when the row is built, so what was typed last is
        // sent. An operation that never had an example has no entry and sends the default given
        // here.
        send.Add(new Button { Face = send.Add(new TouchSurface()) }).Click += () => host.Call(called, texts.GetValueOrDefault(called, ""));
        send.Icon("send-horizontal", 42, DeviceLook.On);
    }

    private static TextField AddField(Node row, string text)
    {
        var field = row.Field("Field", FieldWidth, RowHeight - 12);
        field.Add(new RoundedImage { Colour = DeviceLook.Quiet, Radii = new(21) });
        field.Add(new Mask());
        var label = field.Text("", DeviceLook.Small, DeviceLook.Second);
        label.Wraps = false;
        label.Node.Rect.Fill(24, 24, 0, 0);
        var typing = field.Add(new TextField { Label = label });
        typing.SetQuietly(text);
        return typing;
    }

    /// <summary>The guide's bridge rests there: what a host hears is sent by hand.</summary>
    private void AddTest(Node card)
    {
        card.Field("Gap", float.NaN, 12);
        card.Button(DeviceLayer.Say("Wire.Test"), DeviceLook.Quiet, DeviceLook.Ink).Click += host.StartTest;
    }

    private void AddLines(Node card)
    {
        var window = card.Child("Window");
        // With no minimum or preferred height the log takes just what the rows above leave free,
        // and scrolls instead of stretching the card.
        window.Add(new LayoutElement { MinimumHeight = 0, PreferredHeight = 0, FlexibleHeight = 1 });
        window.Add(new TouchSurface());
        window.Add(new Mask());
        // Must be set before the first Tell, which adds its line here.
        lines = window.Child("Lines");
        lines.Rect.Anchor(new(0, 1), Vector2.One);
        lines.Rect.Pivot = new(0.5f, 1);
        lines.Rect.SizeDelta = new(0, 100);
        lines.Add(new VerticalLayout { Padding = new(0, 0, 12, 0), Spacing = 12, ExpandsWidth = true });
        lines.Add(new SizeFitter { Vertical = Fit.Preferred });
        window.Add(new ScrollView { Content = lines.Rect, Viewport = window.Rect });
        window.Add(new Listener(wire, Tell));
        // Goes from older to newer, as each Tell puts its line on top. Of 75 sayings, numbers 16
        // to 75 are told and 75 ends up first.
        foreach (var saying in wire.Said.TakeLast(MostLines)) Tell(saying);
    }

    /// <summary>The latest stands at the top, where it is seen at once.</summary>
    private void Tell(Wire.Saying saying)
    {
        var line = lines!.Child("Line");
        line.SiblingIndex = 0;
        line.Add(new HorizontalLayout { Spacing = 24, Alignment = Alignment.UpperLeft });
        line.Text(saying.At.ToString("H:mm:ss", Localisation.Culture), DeviceLook.Small, DeviceLook.Third)
            .Node.Add(new LayoutElement { PreferredWidth = 150, MinimumWidth = 150 });
        line.Field("Way", 42, 48).Add(new IconImage
        {
            Name = saying.IsAnswer ? "arrow-left" : "arrow-right", Colour = saying.IsAnswer ? DeviceLook.Accent : DeviceLook.On, TakesTouches = false,
        });
        line.Text(saying.Text, DeviceLook.Small, DeviceLook.Ink).Node.Add(new LayoutElement { PreferredWidth = 0, FlexibleWidth = 1 });
        // New lines enter at index 0, so the last child is the oldest. One comes in per call, so
        // taking out one is enough to keep to the limit.
        if (lines.Children.Count > MostLines) lines.Children[^1].Destroy();
    }

    /// <summary>Hears the wire as long as the panel is open.</summary>
    private sealed class Listener(Wire wire, Action<Wire.Saying> tell) : Component
    {
        protected override void OnEnabled() => wire.Came += tell;

        /// <summary>
        /// The wire lives on when the panel closes. If this subscription stayed, the next opening
        /// would add a second one and each saying would be written twice.
        /// </summary>
        protected override void OnDisabled() => wire.Came -= tell;
    }
}
