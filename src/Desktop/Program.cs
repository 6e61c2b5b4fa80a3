using Lumavo.Desktop;
using Lumavo.Desktop.Script;
using Lumavo.General;

return Launcher.Run(args, options => MainScene.Define(Edition.Load(options.Edition)), GuideState.AddTo);
