/*
 * Defines the gallery's scene, where a browser gets a second root to work with, and launches it.
 */
using Lumavo.Desktop;
using Lumavo.Engine;
using Lumavo.Gallery;

return Launcher.Run(args, _ =>
{
    Scenes.Define("Gallery", scene => scene.Root("Browser").Add(new Browser(scene.Root("Gallery"))));
    return null;
}, show: Path.Combine(Tour.Root, "tests", "Gallery", "pictures.txt"));
