using System.Numerics;

/// <summary>Something appears softly each time it is shown.</summary>
internal sealed class SoftEntrance(CanvasGroup group) : Component, IUiComponent
{
    private const float Seconds = 0.25f, FromScale = 0.94f;

    protected override void OnEnabled()
    {
        group.Alpha = 0;
        Node.LocalScale = new(FromScale);
        group.FadeTo(1, Seconds);
        Node.ScaleTo(1, Seconds).Eased(Ease.OutCubic);
    }
}

/// <summary>Leads a drawn phone to and fro over an arc, as a hand would over the floor.</summary>
internal sealed class SwingingPhone(Node phone) : Component, IUiComponent
{
    private const float Reach = 190, Rise = 40, Tilt = 14, SecondsThereAndBack = 3.2f;

    protected override void OnUpdate()
    {
        float swing = MathF.Sin((float)(Clock.Time % SecondsThereAndBack) / SecondsThereAndBack * MathF.Tau);
        phone.Rect.Pin(0.5f, 0.5f, 150, 150, swing * Reach, -swing * swing * Rise);
        phone.LocalRotation = Angles.ToRotation(0, 0, -swing * Tilt);
    }
}
