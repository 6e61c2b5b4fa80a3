/// <summary>What the buttons of the choice press.</summary>
public sealed class SetAnchorID : Component
{
    public void SetID(int id) => AnchorToLook.Instance?.SetAnchorNumber(id);
}
