using System.Numerics;

/// <summary>Remembers from scene to scene which anchor is meant, and how the façade stood last.</summary>
public sealed class AnchorManager : Component
{
    static AnchorManager() => Host.OnReset(static () => main = null);

    /// <summary>The first one; it outlives its scene.</summary>
    public static AnchorManager? main { get => field.OrNull(); private set; }

    public string activeanchorid = "";
    public bool bIslookingForAnchor;

    public Vector3 imagePos = new(0, 5.11f, 31.87f), imageScale = new(1.572f, 1, 1);
    public Quaternion imageRot = Quaternion.Identity;

    public void CacheFassadeImageTransformation(Vector3 position, Quaternion rotation, Vector3 scale) => (imagePos, imageRot, imageScale) = (position, rotation, scale);

    protected override void OnCreated()
    {
        if (main is not null)
        {
            Node.Destroy();
            return;
        }
        main = this;
        Scenes.Keep(Node);
    }
}
