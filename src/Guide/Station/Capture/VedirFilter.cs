namespace Lumavo.General;

/// <summary>A look that the camera's picture has while the capture view is open, also in what is taken.</summary>
public sealed class VedirFilter : Component, IUiComponent
{
    /// <summary>A term: how the look is called.</summary>
    public required string filterName { get; init; }

    /// <summary>None leaves the picture as it is.</summary>
    public required PostProfile? profile { get; init; }

    public readonly Wired OnFilterDisabled = new();

    private static Camera? Camera => Global.Instance.arSetupManager.OrNull()?.arCamera.OrNull();

    /// <summary>Puts this look in the place of the one that was on.</summary>
    public void ActivateFilter()
    {
        foreach (var other in Node.Parent!.FindAll<VedirFilter>()) other.DisableFilter();
        Logger.LogToConsole("Activating vedir filter");
        if (profile is not null && Camera is { } camera) camera.Effects = profile;
    }

    /// <summary>What others have laid over the picture stays.</summary>
    public void DisableFilter()
    {
        if (profile is not null && Camera is { } camera && camera.Effects == profile) camera.Effects = null;
        OnFilterDisabled.Raise();
    }
}
