using System.Numerics;

namespace Lumavo.General
{
    /// <summary>Base of what asks for room by the shape of its content; looks again whenever the screen has turned.</summary>
    public abstract class AbstractAspectFitter : Component
    {
        private const float FirstDelay = 0.5f;

        public abstract void UpdatePreferredSize();

        protected override void OnStarted()
        {
            Timers.After(FirstDelay, () =>
            {
                if (this.Exists()) UpdatePreferredSize();
            });
            DetectDeviceOrientationChange.Listen(UpdatePreferredSize);
        }

        protected override void OnDestroyed()
        {
            DetectDeviceOrientationChange.Forget(UpdatePreferredSize);
        }
    }
}

namespace Lumavo.UI
{
    /// <summary>Asks for the height that shows the picture undistorted.</summary>
    public sealed class ImageAspectLayoutFitter : AbstractAspectFitter, IUiComponent
    {
        public override void UpdatePreferredSize()
        {
            if (Node.Get<Image>()?.Sprite is { Texture: { } texture } && Node.Get<LayoutElement>() is { } element)
                element.PreferredHeight = Node.Rect.Width * texture.Height / texture.Width;
        }
    }

    /// <summary>Gives the aspect fitter of its node the shape of a rounded picture. Nothing here creates it.</summary>
    public sealed class RoundedImageRatioFitter(RoundedImage roundedImageComponent) : Component, IUiComponent
    {
        protected override void OnEnabled() => Timers.NextFrame(UpdateAspectRatio);

        public void UpdateAspectRatio()
        {
            if (this.Exists() && roundedImageComponent.Sprite is { Texture: { } texture } && Node.Get<AspectFitter>() is { } fitter)
                fitter.Ratio = (float)texture.Width / texture.Height;
        }
    }
}

namespace Lumavo.UI.Helpers
{
    /// <summary>Fits a texture of any shape into its parent: filling it, inside it, or along its longer side.</summary>
    public sealed class RawImageAspectFitter : Component, IUiComponent
    {
        private const float ModeDelay = 0.1f;

        public bool stretchToEnvelopeParent, stretchToFitInParent;

        protected override void OnEnabled() => UpdateAspectRatio();

        public void UpdateAspectRatio()
        {
            if (Node.Get<RawImage>()?.Texture is not { } texture || Node.Get<AspectFitter>() is not { } fitter) return;
            fitter.Ratio = (float)texture.Width / texture.Height;
            Timers.After(ModeDelay, () =>
            {
                if (this.Exists()) ChooseMode(fitter);
            });
        }

        private void ChooseMode(AspectFitter fitter)
        {
            var (rect, parent) = (Node.Rect, Node.Parent!.Rect);
            if (stretchToEnvelopeParent) fitter.Mode = AspectMode.EnvelopeParent;
            else if (stretchToFitInParent) fitter.Mode = AspectMode.FitInParent;
            else if (rect.Width >= parent.Width)
            {
                fitter.Mode = AspectMode.WidthControlsHeight;
                rect.SetSize(Axis.Horizontal, parent.Width);
            }
            else
            {
                fitter.Mode = AspectMode.HeightControlsWidth;
                rect.Top = rect.Bottom = 0;
            }
            Layout.Now(rect);
        }
    }
}
