namespace Lumavo.UI;

/// <summary>Arranges something for letters so many times larger than designed, now and whenever the device's owner changes them.</summary>
internal sealed class LetterWatch(Action<float> arrange) : Component, IUiComponent
{
    protected override void OnEnabled()
    {
        Device.TextChanged += Arrange;
        Arrange();
    }

    protected override void OnDisabled() => Device.TextChanged -= Arrange;

    private void Arrange() => arrange(NativeFontSettings.GetFontScale());
}
