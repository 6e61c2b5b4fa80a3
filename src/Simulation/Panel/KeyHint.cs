using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation.Visit;

namespace Lumavo.Simulation.Panel;

/// <summary>What a newcomer has to know next about keys and mouse, or that there is nothing to walk to.</summary>
public enum Lesson { Walking, Looking, Elsewhere }

/// <summary>A line on the desk below the device. It names the keys that are needed next until the visitor has used them, once per device; then only where all are told.</summary>
internal sealed class KeyHint
{
    private const float Seconds = 0.25f, Width = 1900, Height = 69, Below = 39;
    private const float StepsToLearn = 2, TurnToLearn = 25;

    private Lesson? lesson;
    private RichLabel? line;
    private (Lesson?, string Language) said;
    private Vector2 from;
    private float turned, lastYaw;

    public void Step(Lesson? needed, Visitor visitor)
    {
        if (needed is { } other and not Lesson.Elsewhere && Preferences.Has(KeyOf(other))) needed = null;
        if (needed != lesson) (lesson, from, turned, lastYaw) = (needed, visitor.At, 0, visitor.Yaw);
        if (lesson is { } current && HasLearned(current, visitor))
        {
            Preferences.Set(KeyOf(current), 1);
            lesson = null;
        }
        Say();
    }

    private bool HasLearned(Lesson current, Visitor visitor)
    {
        if (current == Lesson.Elsewhere) return false;
        turned += MathF.Abs(Angles.Difference(lastYaw, visitor.Yaw));
        lastYaw = visitor.Yaw;
        return current == Lesson.Walking ? (visitor.At - from).Length() > StepsToLearn : turned > TurnToLearn;
    }

    /// <summary>While the device hangs in the hand, the town fills the desk.</summary>
    private void Say()
    {
        line ??= Lay();
        line.Enabled = !Desk.IsDeviceSmall;
        line.Node.Rect.Anchored = new(0, -Desk.Area.Y / line.Node.Above<Canvas>()!.ScaleFactor - Below);
        if (said == (lesson, Localisation.CurrentCode)) return;
        said = (lesson, Localisation.CurrentCode);
        line.Text = lesson is { } current ? DeviceLayer.Say($"Keys.{current}") : $"<b>F1</b>  {DeviceLayer.Say("Keys.Title")}";
        line.Colour = line.Colour.WithAlpha(0);
        line.FadeTo(1, Seconds);
    }

    private static RichLabel Lay()
    {
        var root = DeviceLayer.AddCanvas("Hint", isOnDesk: true);
        var place = root.Child("Text");
        place.Rect.Pin(0.5f, 0, Width, Height);
        place.Rect.Pivot = new(0.5f, 1);
        var text = new RichLabel { Colour = DeviceLook.Second, Align = TextAlign.Centre, TakesTouches = false };
        text.Apply(DeviceLook.Body);
        return place.Add(text);
    }

    private static string KeyOf(Lesson lesson) => lesson == Lesson.Walking ? "Learned.Walking" : "Learned.Looking";
}
