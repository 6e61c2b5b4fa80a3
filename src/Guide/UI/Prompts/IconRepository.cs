namespace Lumavo.UI.IconRepository;

/// <summary>The drawings behind the icons of prompts, toasts and panels, in the order of their names. An edition may bring its own.</summary>
public sealed class IconRepository : ConfigurationObject
{
    /// <summary><paramref name="sprite"/> names a line drawing.</summary>
    public sealed record Icon(string name, string sprite);

    public List<Icon> icons = [];

    /// <summary>None for icons without a drawing.</summary>
    public string? GetIcon(UI.IconRepository.Icon icon) => (int)icon < icons.Count ? icons[(int)icon].sprite : null;
}
