using System.Numerics;

namespace Lumavo.General;

/// <summary>Gives a board in the world a plain back: from behind only its ground is seen, no mirrored words, and nothing can be pressed.</summary>
[Content("PlainBack")]
public sealed class PlainBack : Component
{
    /// <summary>The side that nobody printed on.</summary>
    private static readonly Colour Shade = new(0.9f, 0.88f, 0.84f);

    /// <summary>What lies on the front, as it was when the visitor went behind the board.</summary>
    private readonly List<(CanvasGroup Group, float Alpha, bool BlocksInput)> hidden = [];

    private bool isSeenFromBehind;
    private Colour front;

    protected override void OnUpdate()
    {
        if (Surroundings.CameraNode is { } eye) Show(Vector3.Dot(eye.Position - Node.Position, Node.Forward) > 0);
    }

    private void Show(bool back)
    {
        if (back == isSeenFromBehind) return;
        isSeenFromBehind = back;
        if (Node.Get<RoundedImage>() is { } ground)
        {
            if (back) front = ground.Colour;
            ground.Colour = back ? front * Shade : front;
        }
        if (back) Hide();
        else BringBack();
    }

    private void Hide()
    {
        foreach (var child in Node.Children)
        {
            var group = child.GetOrAdd<CanvasGroup>();
            hidden.Add((group, group.Alpha, group.BlocksInput));
            (group.Alpha, group.BlocksInput) = (0, false);
        }
    }

    private void BringBack()
    {
        foreach (var (group, alpha, blocksInput) in hidden) (group.Alpha, group.BlocksInput) = (alpha, blocksInput);
        hidden.Clear();
    }
}
