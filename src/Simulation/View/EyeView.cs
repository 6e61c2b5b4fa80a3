using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation.Phone;
using Lumavo.Simulation.Town;
using Lumavo.Simulation.Visit;

namespace Lumavo.Simulation.View;

/// <summary>While the phone hangs, the window shows the place as the visitor's own eyes see it.</summary>
internal sealed class EyeView(TownModel town, PlaceCamera camera) : IDisposable
{
    private RenderTexture? picture;

    /// <summary>How the window looks into the place; none while the phone is held up.</summary>
    public Lens? Lens { get; private set; }

    public void Show(Visitor visitor, Daylight light, bool on)
    {
        Desk.IsDeviceSmall = on;
        if (!on)
        {
            (Lens, Desk.Backdrop) = (null, null);
            return;
        }
        Lens = Phone.Lens.Of(visitor.Device, Desk.Size);
        if (!camera.IsReady)
        {
            camera.Open(forEyes: true);
            Desk.Backdrop = null;
            return;
        }
        FitPicture();
        camera.ShowEyes(Lens.Value, light, picture!);
        Desk.Backdrop = picture;
    }

    public void Dispose()
    {
        (Desk.Backdrop, Desk.IsDeviceSmall) = (null, false);
        picture?.Destroy();
    }

    private void FitPicture()
    {
        var (width, height) = ((int)Desk.Size.X, (int)Desk.Size.Y);
        var samples = Engine.Rendering.Drawing.Painters is { Cameras.Quality.IsSmooth: false } ? 1 : 4;
        if (picture.Exists() && (picture.Width, picture.Height, picture.Samples) == (width, height, samples)) return;
        picture?.Destroy();
        picture = new RenderTexture(width, height, samples) { Name = town.Place.Name };
    }
}
