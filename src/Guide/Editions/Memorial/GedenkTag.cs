namespace Lumavo.General;

/// <summary>What a thing of the memorial is for when it is tapped.</summary>
public sealed class GedenkTag : Component
{
    public string text = "";
}
