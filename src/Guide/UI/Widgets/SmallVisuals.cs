/*
 * Drives three small displays: a smoothed frame rate, a node that appears late and a badge for
 * unread answers. The frame rate is worked out anew on each update, whereas the badge waits for
 * messages and the late node for a timer. The last two hide by switching off their own node.
 */
using System.Globalization;

namespace Lumavo.UI;

/// <summary>Frames per second, smoothed.</summary>
public sealed class FPS_ : Component, IUiComponent
{
    private const float Smoothing = 0.5f;

    private float fps = 60;

    protected override void OnUpdate()
    {
        float delta = Clock.Delta;
        if (delta <= 0) return;
        // A slow frame moves the average further than a quick one: at 60 fps, a frame of 0.1 s
        // weighs 0.1 / 0.6, a sixth, and pulls the figure towards 10, to about 52.
        fps += (1 / delta - fps) * Math.Clamp(delta / (delta + Smoothing), 0, 1);
        if (Node.Get<TextGraphic>() is { } text) text.Text = MathF.Round(fps).ToString("0", CultureInfo.InvariantCulture) + "fps";
    }
}

/// <summary>Whoever activates its node sees it only a moment later.</summary>
public sealed class DelayedEnabler : Component
{
    private bool triggeredEnable;

    public float delayTime = 1;

    protected override void OnEnabled()
    {
        if (triggeredEnable)
        {
            triggeredEnable = false;
            return;
        }
        Node.Active = false;
        Timers.After(delayTime, () =>
        {
            if (!this.Exists()) return;
            // Must be set before the node goes active again, so that the OnEnabled this causes
            // uses up the flag instead of hiding the node once more.
            triggeredEnable = true;
            Node.Active = true;
        });
    }
}

/// <summary>A badge with the number of unread answers from the support desk.</summary>
public sealed class ZendeskNotificationListener(TextGraphic text) : Component, IUiComponent
{
    protected override void OnCreated()
    {
        Messages.Get<NewZendeskMessage>().AddListener(Count);
        Messages.Get<AllZendeskMessagesRead>().AddListener(Clear);
        Clear();
    }

    protected override void OnDestroyed()
    {
        Messages.Get<NewZendeskMessage>().RemoveListener(Count);
        Messages.Get<AllZendeskMessagesRead>().RemoveListener(Clear);
    }

    private void Count(int unread)
    {
        text.Text = unread.ToString(CultureInfo.InvariantCulture);
        Node.Active = unread != 0;
    }

    private void Clear() => Node.Active = false;
}
