using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation.Visit;

namespace Lumavo.Simulation.Panel;

/// <summary>What a newcomer has to know next about keys and mouse.</summary>
public enum Lesson { Walking, Looking }

/// <summary>Names the keys when they are first needed, until the visitor has used them. Each lesson is given once per device.</summary>
internal sealed class KeyHint
{
    private const float Patience = 1.5f, Seconds = 0.25f, Top = 240, Margin = 48;

    /// <summary>A tablet's cards stand at the left.</summary>
    private const float BesideCards = 0.64f;

    private const float StepsToLearn = 2, TurnToLearn = 25;

    private Lesson? lesson;
    private Node? root;
    private float waited;
    private Vector2 from;
    private float turned, lastYaw;

    public void Step(Lesson? needed, Visitor visitor, float delta)
    {
        if (needed is { } other && Preferences.Has(KeyOf(other))) needed = null;
        if (needed != lesson) Begin(needed, visitor);
        if (lesson is not { } current) return;

        turned += MathF.Abs(Angles.Difference(lastYaw, visitor.Yaw));
        lastYaw = visitor.Yaw;
        waited += delta;
        if (root is null && waited > Patience) Show(current);
        var isLearned = current == Lesson.Walking ? (visitor.At - from).Length() > StepsToLearn : turned > TurnToLearn;
        if (!isLearned) return;
        Preferences.Set(KeyOf(current), 1);
        Begin(null, visitor);
    }

    private void Begin(Lesson? next, Visitor visitor)
    {
        (lesson, waited, from, turned, lastYaw) = (next, 0, visitor.At, 0, visitor.Yaw);
        if (!root.Exists()) return;
        root.Find<CanvasGroup>()!.FadeTo(0, Seconds).WhenDone(root.Destroy);
        root = null;
    }

    private void Show(Lesson current)
    {
        root = DeviceLayer.AddCanvas("Hint", order: -2);
        root.Add(new CanvasGroup { Alpha = 0, BlocksInput = false }).FadeTo(1, Seconds);
        var isTablet = Screen.Device.Class == DeviceClass.Tablet;
        var pill = root.Child("Pill");
        pill.Rect.Pin(isTablet ? BesideCards : 0.5f, 1, root.Rect.Width - 2 * Margin, 100);
        pill.Rect.Anchored = new(0, -Top - (Screen.Height - Screen.SafeArea.Top) * root.Rect.Height / Screen.Height);
        pill.Add(new RoundedImage { Colour = DeviceLook.Ink, Radii = new(48), TakesTouches = false });
        pill.Add(new HorizontalLayout { Padding = new(48, 48, 27, 27), Spacing = 30, Alignment = Alignment.MiddleCentre });
        pill.Add(new SizeFitter { Horizontal = isTablet ? Fit.Preferred : Fit.Unchanged, Vertical = Fit.Preferred });
        var icon = pill.Field("Icon", 60, 60);
        icon.Add(new IconImage { Name = current == Lesson.Walking ? "footprints" : "mouse-right", Colour = Colour.White, TakesTouches = false });
        var text = new RichLabel { Text = DeviceLayer.Say($"Keys.{current}"), Colour = Colour.White, TakesTouches = false };
        text.Apply(DeviceLook.Body);
        var words = pill.Child("Text");
        words.Add(text);
        if (!isTablet) words.Add(new LayoutElement { FlexibleWidth = 1, PreferredWidth = 0 });
    }

    private static string KeyOf(Lesson lesson) => lesson == Lesson.Walking ? "Learned.Walking" : "Learned.Looking";
}
