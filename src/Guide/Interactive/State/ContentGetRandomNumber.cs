using System.Numerics;

namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>Draws numbers between a smallest and a largest one.</summary>
[Content("ContentGetRandomNumber")]
public sealed class ContentGetRandomNumber : Component
{
    /// <summary>Whole numbers stay below the largest one.</summary>
    [Setting] public Vector2 randomRange;

    [Setting] public InteractivePrefabIntEvent onRandomInt = new();
    [Setting] public InteractivePrefabFloatEvent onRandomFloat = new();

    [Operation]
    public void GetRandomInt()
    {
        int least = (int)randomRange.X, most = (int)randomRange.Y;
        onRandomInt.Raise(most > least ? Random.Shared.Next(least, most) : least);
    }

    [Operation]
    public void GetRandomFloat() => onRandomFloat.Raise(float.Lerp(randomRange.X, randomRange.Y, Random.Shared.NextSingle()));
}
