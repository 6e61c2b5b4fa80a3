using System.Numerics;

namespace Lumavo.UI;

/// <summary>Gives an element another share of its row or column on each kind of device, upright and lying.</summary>
public sealed class DeviceDependentFlexibleLayout(LayoutElement _layoutElement) : Component
{
    public int portraitPhoneFlexibleHeight = 1, landscapePhoneFlexibleHeight = 1, portraitTabletFlexibleHeight = 1, landscapeTabletFlexibleHeight = 1;
    public int portraitPhoneFlexibleWidth = 1, landscapePhoneFlexibleWidth = 1, portraitTabletFlexibleWidth = 1, landscapeTabletFlexibleWidth = 1;

    protected override void OnStarted()
    {
        DetectDeviceOrientationChange.Listen(Apply);
        Apply();
    }

    protected override void OnDestroyed() => DetectDeviceOrientationChange.Forget(Apply);

    private void Apply()
    {
        bool isLying = Screen.Width > Screen.Height;
        (_layoutElement.FlexibleWidth, _layoutElement.FlexibleHeight) = MobileDeviceInfo.GetDeviceType() == MobileDeviceInfo.MobileDeviceType.Tablet
            ? isLying ? (landscapeTabletFlexibleWidth, landscapeTabletFlexibleHeight) : (portraitTabletFlexibleWidth, portraitTabletFlexibleHeight)
            : isLying ? (landscapePhoneFlexibleWidth, landscapePhoneFlexibleHeight) : (portraitPhoneFlexibleWidth, portraitPhoneFlexibleHeight);
    }
}

/// <summary>Stops a scroll view from giving way when its text fits.</summary>
public sealed class DisableScrollingIfEnoughSpace(TextGraphic contentText, UiRect viewport) : Component
{
    private const float Delay = 1;

    protected override void OnStarted()
    {
        DetectDeviceOrientationChange.Listen(DisableScrolling);
        DisableScrolling();
    }

    protected override void OnDestroyed() => DetectDeviceOrientationChange.Forget(DisableScrolling);

    public void DisableScrolling() => Timers.After(Delay, () =>
    {
        if (this.Exists() && Node.Get<ScrollView>() is { } scroll) scroll.Elastic = viewport.Height < contentText.Node.Rect.Height;
    });
}

/// <summary>Lets touches a little outside a small button count as well.</summary>
public sealed class ButtonHitAreaExpander : Component, IUiComponent
{
    public int hitBoxPixelIncrease = 50;

    protected override void OnCreated()
    {
        var area = Node.Child("ButtonHitCollider");
        area.Rect.Fill(-hitBoxPixelIncrease);
        area.Add(new LayoutElement { Ignored = true });
        area.Add(new TouchSurface());
        area.SiblingIndex = 0;
    }
}

/// <summary>Lays its children in rows, as many in each as fit; without any it hides until it is marked again.</summary>
public sealed class FlexibleGridLayoutGroup : Component, IUiComponent
{
    private Timer? pending;

    public Padding padding;
    public float spacing;

    protected override void OnEnabled() => SetDirty();

    protected override void OnRectChanged() => SetDirty();

    /// <summary>Asks for a new layout, also while hidden.</summary>
    public void SetDirty()
    {
        if (pending is { IsActive: true }) return;
        pending = Timers.NextFrame(() =>
        {
            if (this.Exists()) Arrange();
        });
    }

    private void Arrange()
    {
        UiRect[] shown = [.. Node.Children.Where(child => child.Active).Select(child => child.Rect)];
        Node.Active = shown.Length > 0;
        if (shown.Length == 0) return;
        float x = padding.Left, y = padding.Top, end = Node.Rect.Width - padding.Right;
        foreach (var child in shown)
        {
            var size = child.Size;
            if (x + size.X > end) (x, y) = (padding.Left, y + size.Y + spacing);
            child.Pivot = child.AnchorMin = child.AnchorMax = Vector2.UnitY;
            child.SetSize(size);
            child.Anchored = new(x, -y);
            x += size.X + spacing;
        }
        float height = y + shown[0].Height + padding.Bottom;
        if (height != Node.Rect.Height) Node.Rect.SetSize(Axis.Vertical, height);
    }
}

/// <summary>Takes an ornament away where the screen is too low for it, as on a turned phone.</summary>
public sealed class OnlyOnHighScreens(Node ornament) : Component
{
    private const float Enough = 1300;

    protected override void OnEnabled()
    {
        DetectDeviceOrientationChange.Listen(Apply);
        Apply();
    }

    protected override void OnDisabled() => DetectDeviceOrientationChange.Forget(Apply);

    private void Apply() => ornament.Active = Screen.Height / Screen.UnitScale >= Enough;
}
