using Lumavo.Desktop;
using Lumavo.Desktop.Script;
using Lumavo.Engine;
using Lumavo.General;

return Launcher.Run(args, options =>
{
    var edition = Edition.Load(options.Edition);
    Scenes.Define("Main", scene => MainScene.Build(scene, edition));
}, GuideState.AddTo);
