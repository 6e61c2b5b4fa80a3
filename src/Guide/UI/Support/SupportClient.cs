namespace Lumavo.UI;

/// <summary>Who asks; both are empty as long as nobody has said.</summary>
public sealed record SupportIdentity(string Email, string Name);

/// <summary>The support desk as the guide knows it: where it is, who asks, and in which language its articles are read.</summary>
public sealed class SupportClient : Component
{
    private const string EmailKey = "SupportEmail", NameKey = "SupportName";

    /// <summary>Only where a server answers; articles can be read without one.</summary>
    public SupportProvider? Provider { get; private set; }

    public string Locale { get; set; } = "en";

    /// <summary>Kept on the device, so that nobody is asked twice.</summary>
    public SupportIdentity Identity
    {
        get => new(Preferences.GetText(EmailKey), Preferences.GetText(NameKey));
        set
        {
            Preferences.Set(EmailKey, value.Email);
            Preferences.Set(NameKey, value.Name);
            Preferences.Save();
        }
    }

    /// <summary>None as long as no server was named for a desk that is only a path.</summary>
    public static string? AddressOf(ProjectConfiguration settings) =>
        SettingAddress.Resolve(settings.supportDeskURL) is { } address && !new Uri(address).IsFile ? address.TrimEnd('/') : null;

    protected override void OnCreated()
    {
        if (AddressOf(Global.Instance.settings) is { } address) Provider = new(address);
    }
}
