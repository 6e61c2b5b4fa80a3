using Lumavo.Desktop;
using Lumavo.General;

return Launcher.Run(args, options => new Tour(Edition.Load(options.Edition), options.Place));
