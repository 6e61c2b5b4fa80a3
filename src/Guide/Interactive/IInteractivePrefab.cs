namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>A piece that gets ready before its first start.</summary>
public interface IInteractivePrefab
{
    void PreparePrefab();
}
