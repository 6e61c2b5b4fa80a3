using Lumavo.Desktop;
using Lumavo.Engine;
using Lumavo.Gallery;

return Launcher.Run(args, _ => Scenes.Define("Gallery", _ => new Node("Browser").Add(new Browser(new Node("Gallery")))));
