using Lumavo.Engine;
using Lumavo.Gallery;

Scenes.Define("Gallery", _ => new Node("Browser").Add(new Browser(new Node("Gallery"))));
Host.Start(new() { Mode = HostMode.Window });
Scenes.Load(0);
Host.Play();
